#pragma once

// The middle of a contest's display: countdown, attempts, fouls, the winner, and the clock.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKLocTextAccessor;
class CKSoundList;

class CKQ4InGameVarnithCenter : public CKClass<CKQ4InGameVarnithCenter, CKMenuInterfaceBase, 12, 453>
{
public:
    enum Bound : u8
    {
        k_TimerText,
        k_BoundCount
    };
    enum Out : u8
    {
        k_ShowMessage = 1,
        k_HideMessage,
        k_ShowTimer,
        k_HideTimer,
        k_MessageText,
        k_OutCount = 7
    };
    enum In : u8
    {
        k_MessageIsThere = 6,
        k_InCount = 9
    };

    CKQ4InGameVarnithCenter();
    void TransferBody(CKBodyIo& a_rIo) override;

    void StartCountdown();
    void ShowWinner();
    void ShowAttemptCount(u8 a_ui8Attempt, u8 a_ui8Count);
    void ShowFalseStart();
    void ShowFoul();
    void HideMessage();
    bool IsMessageShown() const { return false; }

    void StartTimer(f32 a_fSeconds); // down to 0
    void StartStopwatch();
    f32 StopTimer();  // answers where it stood
    void HideTimer(); // it runs on
    f32 GetTimer() const { return m_fTimer; }

    f32 m_fMessageTime = 0.0f;
    f32 m_fWinnerTime = 0.0f;
    f32 m_fTimerWarning = 0.0f; // from here on in the warning colour
    CKColour m_TimerColor = {255, 255, 255, 255};
    CKColour m_TimerWarningColor = {255, 255, 255, 255};
    CKLocTextAccessor* m_pStageTexts = nullptr;
    CKBaseObject* m_pStageSequences = nullptr;
    CKSoundList* m_pStageSounds = nullptr;

private:
    f32 m_fTimer = 0.0f;
};
