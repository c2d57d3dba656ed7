#pragma once

// The middle of a contest's display: countdown, attempts, fouls, the winner, and the clock.

#include "game/manager/CKContestClock.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <string>

class CKLocTextAccessor;
class CKSekensLauncherCpnt;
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
        k_WidenMessage, // until the next one is shown
        k_OutCount = 7
    };
    enum In : u8
    {
        k_MessageIsThere = 6, // its time begins
        k_InCount = 9
    };

    CKQ4InGameVarnithCenter();
    void TransferBody(CKBodyIo& a_rIo) override;
    void ResetLayout() override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void StartCountdown();
    void ShowWinner(); // until the contest has nothing more to say
    void ShowSeriesWinner(u32 a_ui32Player);
    void ShowAttemptCount(u8 a_ui8Attempt, u8 a_ui8Count);
    void ShowFalseStart();
    void ShowFoul();
    void HideMessage(); // and nothing follows
    bool IsMessageShown() const { return m_eMessage != ContestMessage::None; }

    // The game's own clock.
    void StartTimer();
    void StopTimer();
    void HideTimer() { m_bTimerHidden = true; } // it runs on

    f32 m_fMessageTime = 0.0f;
    f32 m_fWinnerTime = 0.0f;
    f32 m_fTimerWarning = 0.0f; // from here on in the warning colour
    CKColour m_TimerColor = {255, 255, 255, 255};
    CKColour m_TimerWarningColor = {255, 255, 255, 255};
    CKLocTextAccessor* m_pStageTexts = nullptr;
    CKSekensLauncherCpnt* m_pStageSequences = nullptr;
    CKSoundList* m_pStageSounds = nullptr;

private:
    void Announce(ContestMessage a_eMessage, const std::u16string& a_rsDetail = {});
    void UpdateMessage(f32 a_fSeconds);
    void UpdateTimer();

    ContestMessage m_eMessage = ContestMessage::None;
    bool m_bMessageIsThere = false;
    f32 m_fMessageTimeLeft = 0.0f;
    bool m_bTimerHidden = false;
};
