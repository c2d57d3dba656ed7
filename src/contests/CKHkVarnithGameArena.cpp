#include "contests/CKHkVarnithGameArena.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "fx/Chance.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

static const CKClassDescriptor<CKHkVarnithGameArena> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_Beaten,
    k_StrongBeaten, // in armour
    k_SecondsUp,
    k_Blows,
    k_Throws,
    k_Leaps,
    k_Slams,
    k_None,
};

Category FindCategory(HeroAttack a_eAttack)
{
    const u32 attack = u32(a_eAttack);
    if (attack >= 1 && attack <= 3)
        return k_Blows;
    if (attack >= 4 && attack <= 8)
        return k_Leaps;
    if ((attack >= 16 && attack <= 20) || attack == 22)
        return k_Throws;
    return attack >= 23 && attack <= 26 ? k_Slams : k_None;
}
} // namespace

CKHkVarnithGameArena::CKHkVarnithGameArena() : CKClass(k_Arena)
{
    m_Heroes.m_bOwnMoves = true;
}

void CKHkVarnithGameArena::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vFallPoint, m_fTimeLimit, m_ui8MoreMultiplier);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_Opponent.m_fAirAttackJump, m_Opponent.m_fAirSlamJump, m_Opponent.m_fDiveJump,
                 m_Opponent.m_fSweepReach, m_Pillar.m_pTarget, m_Pillar.m_pMesh, m_Pillar.m_pNode, m_Pillar.m_pShaft,
                 m_ui8ComboStep, m_fComboTime, m_Pillar.m_avPlaces, m_Pillar.m_fDelay, m_Pillar.m_fDelaySpread,
                 m_Pillar.m_fStandTime, m_Pillar.m_vCentre, m_Pillar.m_fMoveTime, m_Pillar.m_fTravel, m_aui16Points,
                 m_Opponent.m_aMoves, m_Opponent.m_aHolds, m_Opponent.m_aRows, m_Over, m_aOutcomes, m_Started,
                 m_aFallen, m_BothFallen, m_Voice.m_pLauncher, m_ui16CommentStep);
}

void CKHkVarnithGameArena::Activate()
{
    Super::Activate();
    m_Pillar.Assemble();
    m_Pillar.Hide();
}

// --- An attempt

void CKHkVarnithGameArena::SetUp()
{
    m_bRunning = false;
    m_Computer.End();
    m_Pillar.Hide();
    m_Heroes.SetFree(false);
    if (auto* pHeroes = CastTo<CKGrpQ4Hero>(CKGrpHeroBase::Get()))
        pHeroes->SetThrowsUncounted(true);
    m_Heroes.ReturnToStart();
}

void CKHkVarnithGameArena::Prepare()
{
    SetUp();
    ProtectHeroes(true);
    m_aFighters = {};
    m_i32CommentMark = 0;
    m_Pillar.Reset();
    if (CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get())
        pHeroes->SetCameraFocusHero(m_Heroes.Get(1)->GetHeroIndex());
    StartCountdown();
    for (const u32 player : {0, 1})
    {
        Game().ShowPlayerScore(player, true);
        Game().SetPlayerScore(player, 0, false);
    }
}

void CKHkVarnithGameArena::Begin()
{
    m_bRunning = true;
    m_Heroes.SetFree(true);
    ProtectHeroes(true); // letting go of them has ended it
    if (!m_Heroes.AreForTwo())
        m_Computer.Begin(*m_Heroes.Get(1), *m_Heroes.Get(0), m_Pillar, m_Opponent, m_ui8Difficulty);
    Game().StartEventTimer(m_fTimeLimit);
    m_Started.Send(this);
}

void CKHkVarnithGameArena::Play(const CKContestTime& a_rTime)
{
    if (!m_bRunning)
        return;
    CommentOnLead();
    m_Computer.Update(a_rTime);
    m_Pillar.Advance(a_rTime.m_fGame);
    RunCombos(a_rTime.m_fGame);
    TakeFalls();
}

void CKHkVarnithGameArena::TidyUp()
{
    m_bRunning = false;
    m_Computer.End();
    m_Pillar.Hide();
    ProtectHeroes(false);
    if (auto* pHeroes = CastTo<CKGrpQ4Hero>(CKGrpHeroBase::Get()))
    {
        pHeroes->SetThrowsUncounted(false);
        pHeroes->SetCameraFocusHero(CKGrpHeroBase::k_ui8NoSlot);
        pHeroes->SetAutoFocusDisabled(*this, false);
    }
}

// Nobody is knocked out here.
void CKHkVarnithGameArena::ProtectHeroes(bool a_bOn)
{
    for (const u32 player : {0, 1})
        if (CKHeroAccess* pHero = m_Heroes.Get(player))
            pHero->SetInvulnerable(*this, a_bOn);
}

// --- Points

void CKHkVarnithGameArena::Score(u32 a_ui32Player, u32 a_ui32Category, f32 a_fValue)
{
    m_Results.At(a_ui32Player, a_ui32Category) += a_fValue;
    Game().SetPlayerScore(a_ui32Player, u32(m_Results.GetPoints(a_ui32Player)), true);
}

void CKHkVarnithGameArena::ScoreHit(const CKHeroAccess& a_rHero, u8 a_ui8Type)
{
    constexpr u8 k_ui8Strong = 1;
    if (m_bRunning)
        Score(GetPlayer(a_rHero), a_ui8Type == k_ui8Strong ? k_StrongBeaten : k_Beaten, 1.0f);
}

void CKHkVarnithGameArena::ScoreAttack(const CKHeroAccess& a_rHero, HeroAttack a_eAttack, bool a_bMore)
{
    const Category eCategory = FindCategory(a_eAttack);
    if (!m_bRunning || eCategory == k_None)
        return;
    const u32 player = GetPlayer(a_rHero);
    const u32 multiplier = m_aFighters[player].m_ui32Multiplier + (a_bMore ? m_ui8MoreMultiplier : 0);
    Score(player, eCategory, f32(m_aui16Points[u32(a_eAttack)] * multiplier));
}

void CKHkVarnithGameArena::AddCombo(const CKHeroAccess& a_rThrower)
{
    if (!m_bRunning)
        return;
    const u32 player = GetPlayer(a_rThrower);
    Fighter& rFighter = m_aFighters[player];
    rFighter.m_ui32Multiplier =
        rFighter.m_ui32Multiplier == 1 ? m_ui8ComboStep : rFighter.m_ui32Multiplier + m_ui8ComboStep;
    rFighter.m_fComboLeft = m_fComboTime;
    Game().ShowPlayerMultiplier(player, rFighter.m_ui32Multiplier);
    m_Pillar.Sink();
}

void CKHkVarnithGameArena::RunCombos(f32 a_fSeconds)
{
    for (const u32 player : {0, 1})
    {
        Fighter& rFighter = m_aFighters[player];
        if (rFighter.m_ui32Multiplier == 1 || (rFighter.m_fComboLeft -= a_fSeconds) >= 0.0f)
            continue;
        rFighter.m_ui32Multiplier = 1;
        Game().HidePlayerMultiplier(player);
    }
}

// --- Who falls off

void CKHkVarnithGameArena::TakeFalls()
{
    for (const u32 player : {0, 1})
        if (m_bRunning && !m_aFighters[player].m_bFallen && m_Heroes.GetPoint(player).y <= m_vFallPoint.y)
            TakeFall(player);
    if (!m_bRunning || !m_aFighters[0].m_bFallen || !m_aFighters[1].m_bFallen)
        return;
    m_BothFallen.Send(this);
    End();
}

// A lone player who falls loses all.
void CKHkVarnithGameArena::TakeFall(u32 a_ui32Player)
{
    Fighter& rFighter = m_aFighters[a_ui32Player];
    rFighter.m_bFallen = true;
    rFighter.m_fComboLeft = 0.0f;
    m_aFallen[a_ui32Player].Send(this);
    m_Voice.Say(k_Fell);
    LeaveStage(a_ui32Player);
    FollowWhoStands();
    if (a_ui32Player == 0 && !m_Heroes.AreForTwo())
    {
        m_Results.BeginAttempt(0);
        Game().SetPlayerScore(0, 0, false);
        return End();
    }
    Score(a_ui32Player, k_SecondsUp, std::floor(m_fTimeLimit - Game().GetEventTimer()));
    m_Computer.End();
}

// Somebody has fallen: from now on the picture needn't show both.
void CKHkVarnithGameArena::FollowWhoStands()
{
    CKGrpHeroBase& rHeroes = *CKGrpHeroBase::Get();
    rHeroes.SetCameraFocusHero(CKGrpHeroBase::k_ui8NoSlot);
    rHeroes.SetAutoFocusDisabled(*this, true);
    if (!m_aFighters[1].m_bFallen)
        rHeroes.FocusCameraOnHero(m_Heroes.GetPoint(0), m_Heroes.GetPoint(1),
                                  rHeroes.GetHeroNode(m_Heroes.Get(1)->GetHeroIndex()), false, true);
}

void CKHkVarnithGameArena::End()
{
    if (!std::exchange(m_bRunning, false))
        return;
    for (const u32 player : {0, 1})
    {
        m_Results.At(player, k_Difficulty) = m_Heroes.AreForTwo() ? 1.0f : f32(m_ui8Difficulty);
        if (!m_aFighters[player].m_bFallen)
            m_Results.At(player, k_SecondsUp) = m_fTimeLimit;
        Game().SetPlayerScore(player, u32(m_Results.GetPoints(player)), false);
    }
    Game().StopEventTimer();
    m_Over.Send(this);
    const i32 ahead = m_Results.GetPoints(0) - m_Results.GetPoints(1);
    m_aOutcomes[ahead == 0 ? 2 : ahead > 0 ? 0 : 1].Send(this);
    if (!m_Voice.IsSaying(k_Fell))
        m_Heroes.AreForTwo() ? SayOne(k_Ahead) : SpeakOfLead(ahead > 0);
    m_Computer.End();
    m_Heroes.SetFree(false);
    TellWinner(ahead >= 0 ? 0 : 1);
}

// --- What is said

void CKHkVarnithGameArena::CommentOnLead()
{
    const i32 lead = m_Results.GetPoints(0) - m_Results.GetPoints(1);
    const i32 change = lead - m_i32CommentMark;
    if (m_ui16CommentStep == 0 || std::abs(change) < m_ui16CommentStep)
        return;
    if (m_Heroes.AreForTwo())
        SayOne(std::abs(m_i32CommentMark) < std::abs(lead) ? k_Ahead : k_Behind);
    else
        SpeakOfLead(change >= 0);
    m_i32CommentMark += change > 0 ? m_ui16CommentStep : -m_ui16CommentStep;
}

void CKHkVarnithGameArena::SpeakOfLead(bool a_bAhead)
{
    if (!Game().IsEventGame() && RandChance(0.5f))
        SayOne(a_bAhead ? k_StoryAhead : k_StoryBehind);
    else
        SayOne(a_bAhead ? k_Ahead : k_Behind);
}

void CKHkVarnithGameArena::SayOne(Comment a_eFirst)
{
    m_Voice.Say(u8(a_eFirst + (RandChance(0.5f) ? 1 : 0)));
}
