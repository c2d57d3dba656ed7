#include "contests/CKContestInTurns.h"

#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "game/CKQ4GameManager.h"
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
    if (!m_Heroes.AreForTwo() && !HasGoal())
        DrawRival();
    ShowScores();
    Next();
}

// As good as one of those in the first records; the sleepiest is the last of them.
void CKContestInTurns::DrawRival()
{
    constexpr f32 k_fLast = CKQ4RecordTable::k_ui32RankCount - 1, k_fForm = 0.7f; // ranks, better or worse
    constexpr f32 k_fBetter = 1.5f; // ranks, with each difficulty; the champion himself stays away
    m_Results.TakeRecord(1, std::clamp(RandAround(k_fLast - k_fBetter * f32(m_ui8Difficulty), k_fForm), 0.0f, k_fLast));
    m_Results.KeepBest(1);
}

void CKContestInTurns::ShowScores()
{
    for (const u32 player : {0, 1})
    {
        const bool bGoal = player == 1 && HasGoal();
        Game().ShowPlayerScore(player, true);
        Game().SetPlayerScore(player, bGoal ? u32(m_fGoal) : u32(m_Results.GetBestPoints(player)), false);
    }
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
    Game().ShowNotice(StoryTurns::k_ui32YourTurn, StoryTurns::Describe(Game()));
    m_bReading = true;
}

bool CKContestInTurns::HasOutdoneAll() const
{
    const i32 best = std::max(m_Results.GetBestPoints(0), m_Results.GetBestPoints(1));
    return best > 0 && m_Results.GetPoints(m_ui8Player) > best;
}

// At once, so that whoever waits for his turn sees what he has to beat.
void CKContestInTurns::Count()
{
    m_bBest = m_Results.KeepBest(m_ui8Player);
    if (m_bBest)
        Game().SetPlayerScore(m_ui8Player, u32(m_Results.GetBestPoints(m_ui8Player)), true);
}

// Each turn has its page, faults as well. Only the best one of all comes again in a moment, after the last turn.
bool CKContestInTurns::HasNews() const
{
    return HasGoal() || !IsLastTurn() || !m_bBest;
}

std::optional<u32> CKContestInTurns::FindNextPlayer() const
{
    return m_Heroes.AreForTwo() && !IsLastTurn() ? std::optional(1u - m_ui8Player) : std::nullopt;
}

// Once everything has been said, he reads his result.
void CKContestInTurns::FinishTurn(f32 a_fSeconds)
{
    constexpr f32 k_fPageComes = 0.15f;
    if (m_bOver)
        return;
    if (!std::exchange(m_bCounted, true))
        Count();
    if (!m_Voice.IsSilent())
        return;
    if (!std::exchange(m_bShown, true))
    {
        m_fPageTime = 0.0f;
        if (HasNews() && (Game().IsEventGame() || !HasReachedGoal()))
            Game().RequestResultScreen();
        return;
    }
    m_fPageTime += a_fSeconds;
    if (m_fPageTime >= k_fPageComes)
        EndTurn();
}

void CKContestInTurns::EndTurn()
{
    const bool bWon = HasReachedGoal();
    const bool bGoesOn = !bWon && !IsLastTurn();
    if (HasGoal() && (!bGoesOn || (TellsEachMiss() && !StoryTurns::Get(Game()))))
        TellWinner(bWon ? 0 : 1);
    if (bGoesOn)
        return Next();
    m_bOver = true;
    m_Results.ShowBest();
    Announce(k_Over);
    if (bWon)
        Announce(k_Won);
    if (!HasGoal())
        TellResult();
}

void CKContestInTurns::TellResult()
{
    const i32 ahead = m_Heroes.AreForTwo() ? m_Results.GetBestPoints(0) - m_Results.GetBestPoints(1) : 0;
    TellWinner(ahead >= 0 ? 0 : 1);
    if (m_Heroes.AreForTwo())
        Announce(ahead == 0 ? k_Draw : ahead > 0 ? k_FirstIsAhead : k_SecondIsAhead);
}
