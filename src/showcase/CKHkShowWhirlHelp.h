#pragma once

// Tells each player what he does in the whirlwind of both heroes, until it can't grow any more.

#include "engine/CKHkBase.h"
#include "input/CKInputActions.h"

#include <array>

class CKLocText;

class CKHkShowWhirlHelp : public CKClass<CKHkShowWhirlHelp, CKHkBase, 2, 479>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void Update(const CKTimer& a_rTimer) override;

    std::array<CKLocText*, k_ui32InputPlayerCount> m_apAdvice = {}; // by player
};
