#pragma once

// Tells the displays something while a hero stands on a plate: a heart is lost, coins come in.

#include "showcase/CKHkShowPlate.h"

class CKLocTextAccessor;

class CKHkShowDisplay : public CKClass<CKHkShowDisplay, CKHkShowPlate, 2, 391>
{
public:
    enum Deed : u8
    {
        k_Hearts,
        k_Spending,
        k_Holding,
        k_Hanging,
        k_Fight,
        k_Stock,
        k_Prompt,
        k_Crowd,
        k_AllMoves, // whoever stands there has learned them
        k_Switch,   // something that shows more
        k_DeedCount
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    Deed m_eDeed = k_Hearts;
    CKLocTextAccessor* m_pPrompt = nullptr; // of k_Switch: one for who is alone, and one for the second player
    CKBaseObject* m_pSwitched = nullptr;    // is on while somebody stands here

protected:
    void Begin() override;
    void Continue(const CKTimer& a_rTimer) override;
    void End() override;

private:
    void Switch(u16 a_ui16Message);

    u32 m_ui32Round = 0;    // how often it has begun
    f32 m_fTimeLeft = 0.0f; // of what runs out
};
