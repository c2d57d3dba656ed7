#include "contests/CKArenaOpponent.h"

#include "contests/CKArenaPillar.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKAngles.h"
#include "core/CKBodyIo.h"
#include "core/CKShapes.h"
#include "enemies/CKHkQ4Enemy.h"
#include "fx/Chance.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

static constexpr f32 k_fSight = 20.0f;

void CKArenaOpponent::Tuning::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Grab, m_ui8FollowUp, m_fNear, m_ui8AtPillar, m_ui8AtPlayer, m_ui8Charge, m_fReaction,
                 m_fReactionSpread);
}

void CKArenaOpponent::Begin(CKHeroAccess& a_rHero, const CKHeroAccess& a_rPlayer, const CKArenaPillar& a_rPillar,
                            const Tuning& a_rTuning, u8 a_ui8Difficulty)
{
    *this = {};
    m_pHero = &a_rHero;
    m_pPlayer = &a_rPlayer;
    m_pPillar = &a_rPillar;
    m_pTuning = &a_rTuning;
    m_ui8Difficulty = a_ui8Difficulty;
    a_rHero.SetOwnerActionsAllowed(true);
}

// --- Choices

// In percent: what comes after the first hundred is never drawn.
template <std::size_t Count>
u8 CKArenaOpponent::Draw(const Tuning::Weights<Count>& a_raWeights) const
{
    u32 sum = 0;
    for (const auto& raWeights : a_raWeights)
        sum += raWeights[m_ui8Difficulty];
    u32 drawn = u32(RandInt()) * std::min(sum, 100u) / (k_i32RandMax + 1);
    for (u8 i = 0; i < Count; ++i)
    {
        if (drawn < a_raWeights[i][m_ui8Difficulty])
            return i;
        drawn -= a_raWeights[i][m_ui8Difficulty];
    }
    return 0;
}

f32 CKArenaOpponent::DrawReaction() const
{
    return RandAround(GetRow().m_fReaction, GetRow().m_fReactionSpread);
}

f32 CKArenaOpponent::GetReach(const CKHkQ4Enemy& a_rEnemy) const
{
    constexpr f32 k_fArm = 0.3f;
    return m_pHero->GetCollisionRadius() + a_rEnemy.GetCollisionRadius() + k_fArm;
}

bool CKArenaOpponent::ChooseToGrab()
{
    if (!m_pTarget->CanBeGrabbed())
        return false;
    m_bChosen = true;
    m_ui8Move = RandPercent(GetRow().m_ui8Grab) ? k_Grab : k_Strike;
    if (m_ui8Move == k_Strike)
        m_fReactionLeft -= DrawReaction();
    return true;
}

void CKArenaOpponent::ChooseMove()
{
    m_bChosen = m_bTouches = m_bJumpedTwice = false;
    if (!ChooseToGrab())
        m_ui8Move = Draw(m_pTuning->m_aMoves);
}

bool CKArenaOpponent::IsThere(const CKHkQ4Enemy* a_pEnemy)
{
    return a_pEnemy && a_pEnemy->IsTargetable() && !a_pEnemy->IsDormant();
}

bool CKArenaOpponent::KeepsTarget()
{
    if (IsThere(m_pTarget))
        return true;
    m_pHero->SetActionTarget(nullptr);
    m_pTarget = nullptr;
    m_eState = State::Seek;
    return false;
}

// --- What he is at

void CKArenaOpponent::Update(const CKContestTime& a_rTime)
{
    if (!m_pHero)
        return;
    switch (m_eState)
    {
    case State::Seek:
        return Seek();
    case State::Approach:
        return Approach();
    case State::Engage:
        return Engage(a_rTime.m_fGame);
    case State::Hold:
        return HandleHeld(a_rTime.m_ui32Sixtieths);
    case State::Throw:
        return Throw(a_rTime.m_ui32Sixtieths);
    }
}

void CKArenaOpponent::Seek()
{
    m_pTarget = m_pHero->FindFreeFoe(k_fSight);
    if (!m_pTarget)
        return;
    ChooseMove();
    m_eState = State::Approach;
}

void CKArenaOpponent::Approach()
{
    if (!KeepsTarget())
        return;
    if (CKHkQ4Enemy* pNearer = m_pHero->FindFreeFoe(k_fSight); pNearer && pNearer != m_pTarget)
    {
        m_pTarget = pNearer;
        m_bChosen = false;
        ChooseToGrab();
    }
    constexpr f32 k_fNever = -1.0f, k_fHigh = 0.3f, k_fSlamReach = 2.0f;
    const f32 distance = DistanceXZ(m_pTarget->m_vPosition, m_pHero->GetPosition());
    const bool bFalls = m_pHero->IsInAir() && m_pHero->GetVerticalSpeed() <= 0.0f;
    f32 reach = GetReach(*m_pTarget);
    switch (m_ui8Move)
    {
    case k_AirAttack:
        reach += k_fHigh;
        Jump(m_pTuning->m_fAirAttackJump);
        break;
    case k_AirSlam:
        reach = bFalls ? reach + k_fSlamReach : k_fNever;
        Jump(m_pTuning->m_fAirSlamJump);
        break;
    case k_Dive:
        reach -= k_fHigh;
        Jump(m_pTuning->m_fDiveJump);
        break;
    case k_Sweep:
        reach = m_pTuning->m_fSweepReach;
        break;
    }
    const bool bTouches = m_pHero->TouchesEnemy() && m_pHero->GetTouchedObject() == m_pTarget;
    const bool bReady = m_ui8Move == k_AirAttack || m_ui8Move == k_AirSlam ? m_pHero->IsInAir()
                        : m_ui8Move == k_Dive                              ? m_bJumpedTwice
                                                                           : true;
    if ((distance <= reach || bTouches) && bReady)
        m_eState = State::Engage;
    m_pHero->FollowOwnerPath(m_pTarget->m_vPosition);
}

// The dive takes a second jump, from the top of the first one.
void CKArenaOpponent::Jump(f32 a_fDistance)
{
    if (DistanceXZ(m_pTarget->m_vPosition, m_pHero->GetPosition()) > a_fDistance)
        return;
    if (!m_pHero->IsInAir())
    {
        m_pHero->OwnerJump();
        m_bJumpedTwice = false;
    }
    else if (m_ui8Move == k_Dive && !m_bJumpedTwice && m_pHero->GetVerticalSpeed() <= 0.0f)
    {
        m_pHero->OwnerJump();
        m_bJumpedTwice = true;
    }
}

void CKArenaOpponent::Engage(f32 a_fSeconds)
{
    if (!KeepsTarget())
        return;
    if (!m_bChosen)
        ChooseToGrab();
    const auto act = [&](HeroRequest a_eRequest, bool a_bMore = false)
    {
        m_pHero->SetActionTarget(m_pTarget);
        m_pHero->RequestAction(a_eRequest);
        m_ui8Move = a_bMore ? k_FinishSweep : k_Strike;
        if (!a_bMore)
            m_fReactionLeft -= DrawReaction();
    };
    switch (m_ui8Move)
    {
    case k_Sweep:
        act(HeroRequest::Sweep, RandPercent(GetRow().m_ui8FollowUp));
        break;
    case k_AirSlam:
        act(HeroRequest::AirSlam);
        break;
    case k_AirAttack:
        act(HeroRequest::AirAttack);
        break;
    case k_Dive:
        act(HeroRequest::Dive);
        break;
    case k_FinishSweep:
        if (m_pHero->GetAct() != HeroAct::SweepLeft && m_pHero->GetAct() != HeroAct::SweepRight)
            act(HeroRequest::SweepFinish);
        break;
    default:
        Strike(m_ui8Move == k_Grab, a_fSeconds);
        if (m_eState != State::Engage)
            return;
    }
    m_pHero->FollowOwnerPath(m_pTarget->m_vPosition);
}

// One blow at a time: with a target in view a row of them would follow.
void CKArenaOpponent::Strike(bool a_bGrabs, f32 a_fSeconds)
{
    constexpr f32 k_fFaces = 0.5f;
    m_pHero->SetActionTarget(m_pHero->GetAct() == HeroAct::Combo ? nullptr : m_pTarget);
    const CKVector3 vWay = m_pTarget->m_vPosition - m_pHero->GetPosition();
    m_bTouches = m_bTouches || LengthVector3(vWay) < GetReach(*m_pTarget);
    if (!m_bTouches || std::abs(WrapAngleSigned(GetHeadingDelta(m_pHero->GetDirection(), vWay))) >= k_fFaces)
        return;
    if (a_bGrabs && m_pTarget->CanBeGrabbed())
    {
        m_pHero->RequestAction(HeroRequest::Grab);
        m_pHero->StartOwnerPathMove(m_pHero->GetPosition(), m_pHero->GetDirection(), 0.0f, true);
        m_ui8Hold = k_Wait;
        m_eState = State::Hold;
        return;
    }
    m_ui8Move = k_Strike;
    m_fReactionLeft -= a_fSeconds;
    if (!a_bGrabs && m_fReactionLeft > 0.0f)
        return;
    m_pHero->RequestAction(HeroRequest::Combo);
    m_fReactionLeft = DrawReaction();
}

// --- With somebody in his hands

// He makes up his mind anew all the time, until he wants to lift him.
void CKArenaOpponent::HandleHeld(u32 a_ui32Sixtieths)
{
    const HeroAct eAct = m_pHero->GetAct();
    if (!m_pHero->GetHeldTarget())
    {
        if (eAct != HeroAct::Grab)
            m_eState = State::Seek;
        return;
    }
    m_pHero->UpdateOwnerPathMove();
    if (m_ui8Hold != k_Lift)
        m_ui8Hold = k_Wait;
    for (u32 i = 0; i < a_ui32Sixtieths && m_ui8Hold == k_Wait; ++i)
        m_ui8Hold = ChooseHold();
    if (m_ui8Hold == k_Beat)
        m_pHero->RequestAction(HeroRequest::Beat);
    if (m_ui8Hold != k_Lift && m_ui8Hold != k_Leap)
        return;
    if (eAct != HeroAct::Carry)
    {
        if (!m_pHero->IsAttacking())
            m_pHero->RequestAction(HeroRequest::Lift);
    }
    else if (m_ui8Hold == k_Lift)
    {
        m_ePlan = Plan::None;
        m_eState = State::Throw;
    }
    else if (!m_pHero->IsInAir() || m_pHero->GetVerticalSpeed() <= 0.0f)
        m_pHero->OwnerJump(); // and once more, to come down on somebody
}

// Whoever has no strength left can't lift him.
u8 CKArenaOpponent::ChooseHold() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const u8 ui8Hold = Draw(m_pTuning->m_aHolds);
    return ui8Hold == k_Lift && pGame && pGame->GetPlayerGauge(m_pHero->GetHeroIndex()) < 1.0f ? u8(k_Beat) : ui8Hold;
}

void CKArenaOpponent::ChoosePlan()
{
    if (m_pPillar->IsThere() && RandPercent(GetRow().m_ui8AtPillar))
    {
        m_ePlan = Plan::AtPillar;
        return;
    }
    m_pSecond = m_pHero->FindFreeFoe(k_fSight);
    if (!m_pSecond)
        return;
    if (DistanceVector3(m_pSecond->m_vPosition, m_pHero->GetPosition()) <= GetRow().m_fNear)
        m_ePlan = RandPercent(GetRow().m_ui8Charge) ? Plan::Charge : Plan::WalkUp;
    else
        m_ePlan = RandPercent(GetRow().m_ui8AtPlayer) ? Plan::AtPlayer : Plan::AtEnemy;
}

void CKArenaOpponent::Throw(u32 a_ui32Sixtieths)
{
    if (!m_pHero->GetHeldTarget())
    {
        m_eState = State::Seek;
        return;
    }
    const bool bNeedsSecond = m_ePlan != Plan::None && m_ePlan != Plan::AtPlayer && m_ePlan != Plan::AtPillar;
    if ((bNeedsSecond && !IsThere(m_pSecond)) || (m_ePlan == Plan::AtPillar && !m_pPillar->IsThere()))
        m_ePlan = Plan::None;
    for (u32 i = 0; i < a_ui32Sixtieths && m_ePlan == Plan::None; ++i)
        ChoosePlan();
    switch (m_ePlan)
    {
    case Plan::None:
        m_pHero->UpdateOwnerPathMove();
        return;
    case Plan::Charge:
        if (DistanceVector3(m_pSecond->m_vPosition, m_pHero->GetPosition()) < m_pHero->GetAttackRange())
        {
            m_pHero->RequestAction(HeroRequest::Swing);
            m_ePlan = RandPercent(GetRow().m_ui8Charge) ? Plan::Charge : Plan::WalkUp;
        }
        return m_pHero->FollowOwnerPath(m_pSecond->m_vPosition);
    case Plan::WalkUp:
        if (DistanceVector3(m_pSecond->m_vPosition, m_pHero->GetPosition()) < m_pHero->GetAttackRange())
            m_ePlan = Plan::AtEnemy;
        return m_pHero->FollowOwnerPath(m_pSecond->m_vPosition);
    case Plan::AtEnemy:
        return AimAt(m_pSecond->m_vPosition);
    case Plan::AtPlayer:
        return AimAt(m_pPlayer->GetPosition());
    case Plan::AtPillar:
        return AimAt(m_pPillar->GetTargetPoint());
    }
}

void CKArenaOpponent::AimAt(const CKVector3& a_vPoint)
{
    constexpr f32 k_fAimed = 0.9999f;
    const CKVector3 vWay = GetLevelWay(m_pHero->GetPosition(), a_vPoint);
    if (DotVector3(vWay, m_pHero->GetDirection()) >= k_fAimed)
    {
        if (m_pHero->GetAct() != HeroAct::Carry)
            return;
        m_pHero->RequestAction(HeroRequest::Throw);
        m_eState = State::Seek;
        return;
    }
    m_pHero->UpdateOwnerPathMove();
    m_pHero->StartOwnerPathMove(m_pHero->GetPosition(), vWay, 0.0f, true);
}
