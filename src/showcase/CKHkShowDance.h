#pragma once

// Sends arrows to both dancers' displays, and answers them: mostly well.

#include "levelobjects/CKHkQ4DDR.h"

class CKLocTextAccessor;
class CKQ4InGameDDRInterface;

class CKHkShowDance : public CKClass<CKHkShowDance, CKHkQ4DDR, 2, 397>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void OnLevelRestart() override { m_bRunning = false; }
    void Update(const CKTimer& a_rTimer) override;
    void OnDanceStart() override;
    void OnDanceEnd() override;

    CKLocTextAccessor* m_pRatings = nullptr; // from the best to the worst

private:
    template <class Function>
    static void ForEachLane(Function a_Function);
    void Answer(CKQ4InGameDDRInterface& a_rLane) const;

    bool m_bRunning = false;
    bool m_bMissed = false;
    f32 m_fUntilNext = 0.0f;
    u32 m_ui32Arrow = 0;
    u32 m_ui32Combo = 0;
};
