#include "contests/CKContestInTurns.h"

#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/manager/StoryTurns.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>
#include <utility>

void CKContestInTurns::StartTurns(u8 a_ui8Attempts)
{
    m_ui8Attempts = std::max<u8>(a_ui8Attempts, 1);
    m_ui8Attempt = 0;
    m_ui8Player = 1;
    m_bReading = false;
    m_bOver = false;
    Next();
}

void CKContestInTurns::Next()
{
    if (m_ui8Attempt > 0 && StoryTurns::Get(Game()))
        LetFriendTry();
    m_ui8Player = m_Heroes.AreForTwo() && m_ui8Player == 0 ? 1 : 0;
    m_ui8Attempt += m_ui8Player == 0;
    m_bCounted = m_bShown = false;
    m_SlowMotion.End();
    m_Voice.Stop();
    HideIcons();
    m_Heroes.ShowOnly(m_ui8Player);
    m_Results.BeginAttempt(m_ui8Player);
    Game().HidePlayerGauges(GetGauges());
    BeginTurn();
    if (!m_bReading)
        ShowAttempt(m_ui8Attempt, m_ui8Attempts);
}

i32 CKContestInTurns::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_NextAttempt)
        return CKHkVarnithGameBase::HandleMessage(a_ui16Message, a_rPayload);
    if (IsRunning())
        StartCountdown(); // its number has been read
    return k_Handled;
}

void CKContestInTurns::OnLevelStart()
{
    m_bReading = false;
    CKHkVarnithGameBase::OnLevelStart();
}

// Nobody reads two messages at once.
void CKContestInTurns::Update(const CKTimer& a_rTimer)
{
    CKHkVarnithGameBase::Update(a_rTimer);
    if (!m_bReading || !a_rTimer.IsRunning())
        return;
    const auto* pCentre = Game().GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre);
    if (pCentre && pCentre->IsNoticeShown())
        return;
    m_bReading = false;
    const CKHeroAccess* pHero = m_Heroes.Get(0);
    if (pHero && pHero->GetOwner() == this) // else it begins anew
        ShowAttempt(m_ui8Attempt, m_ui8Attempts);
}

// The best of all that the two have done counts.
void CKContestInTurns::LetFriendTry()
{
    PassTurn();
    Game().ShowNotice(GameText::YourTurn, StoryTurns::Describe(Game()));
    m_bReading = true;
}

// Once everything has been said, he reads his result; a story's player goes on at once when he has reached his goal.
void CKContestInTurns::FinishTurn(f32 a_fSeconds)
{
    constexpr f32 k_fPageComes = 0.15f;
    if (m_bOver)
        return;
    if (!std::exchange(m_bCounted, true))
    {
        m_Results.KeepBest(m_ui8Player);
        if (AnnouncesAtOnce() && IsEnd())
            AnnounceEnd();
    }
    if (!m_Voice.IsSilent())
        return;
    if (!std::exchange(m_bShown, true))
    {
        m_fPageTime = 0.0f;
        if (Game().IsEventGame() || !HasReachedGoal())
            Game().RequestResultScreen();
        return;
    }
    m_fPageTime += a_fSeconds;
    if (m_fPageTime >= k_fPageComes)
        EndTurn();
}

void CKContestInTurns::EndTurn()
{
    const bool bEnds = IsEnd();
    if (HasGoal() && (bEnds || (TellsEachMiss() && !StoryTurns::Get(Game()))))
        TellWinner(HasReachedGoal() ? 0 : 1);
    if (!bEnds)
        return Next();
    m_bOver = true;
    m_Results.ShowBest();
    if (!HasGoal())
        TellWinner(GetBestLead() >= 0 ? 0 : 1);
    if (!AnnouncesAtOnce())
        AnnounceEnd();
}

// Its last result needn't be read any more.
void CKContestInTurns::Conclude()
{
    if (m_bCounted && IsEnd())
        EndTurn();
}

void CKContestInTurns::AnnounceEnd()
{
    const i32 ahead = GetBestLead();
    Announce(k_Over);
    if (HasReachedGoal())
        Announce(k_Won);
    else if (!HasGoal() && m_Heroes.AreForTwo())
        Announce(ahead == 0 ? k_Draw : ahead > 0 ? k_FirstIsAhead : k_SecondIsAhead);
}
