#pragma once

// Shows each player the key for the ball at his feet.

#include "engine/CKHkBase.h"

#include <vector>

class CKLocText;

class CKHkShowBallHelp : public CKClass<CKHkShowBallHelp, CKHkBase, 2, 473>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void Update(const CKTimer& a_rTimer) override;

    std::vector<CKHkBase*> m_apBalls;
    CKLocText* m_pPrompt = nullptr;
};
