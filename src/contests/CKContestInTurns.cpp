#include "contests/CKContestInTurns.h"

#include "game/CKQ4GameManager.h"

#include <algorithm>
#include <utility>

void CKContestInTurns::StartTurns(u8 a_ui8Attempts)
{
    m_ui8Attempts = std::max<u8>(a_ui8Attempts, 1);
    m_ui8Attempt = 0;
    m_ui8Player = 1;
    m_bOver = false;
    Next();
}

void CKContestInTurns::Next()
{
    m_ui8Player = m_Heroes.AreForTwo() && m_ui8Player == 0 ? 1 : 0;
    m_ui8Attempt += m_ui8Player == 0;
    m_bShown = false;
    m_SlowMotion.End();
    m_Voice.Stop();
    HideIcons();
    m_Heroes.ShowOnly(m_ui8Player);
    m_Results.BeginAttempt(m_ui8Player);
    Game().HidePlayerGauges(m_ui8Player);
    BeginTurn();
    ShowAttempt(m_ui8Attempt, m_ui8Attempts);
}

// Once everything has been said, he reads his result.
void CKContestInTurns::FinishTurn(f32 a_fSeconds)
{
    constexpr f32 k_fPageComes = 0.15f;
    if (m_bOver || !m_Voice.IsSilent())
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
    m_Results.KeepBest(m_ui8Player);
    const bool bWon = HasReachedGoal();
    const bool bGoesOn = !bWon && (m_ui8Attempt < m_ui8Attempts || (m_Heroes.AreForTwo() && m_ui8Player == 0));
    if (HasGoal() && (!bGoesOn || TellsEachMiss()))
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
