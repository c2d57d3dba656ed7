#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkQ4Enemy.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

// A follower among enemies. He waits on a spot of his own until his leader fights, goes for somebody whom the leader
// doesn't look at, strikes a few times, and makes room again. Round a bar on which the leader hangs he needs no sign.

bool CKHkQ4Hero::ShouldFight()
{
    return m_eHeroKind != HeroKind::Companion && !IsControlled() && !m_Flags.Has(HeroMode::RoleChanged) &&
           AreEnemiesAlert() && !HasPendingOrder() && !IsHolding();
}

void CKHkQ4Hero::ControlFight(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eControl = HeroControl::Fight;
        if (m_pFightTarget &&
            !IsWithinDistanceXZ(m_pFightTarget->m_vPosition, m_vPosition, m_FightTuning.m_fFightSearchRadius))
            m_pFightTarget = nullptr; // of a fight that they have left behind
        m_eFightStep = m_pFightTarget ? HeroFightStep::Approach : HeroFightStep::FindSpot;
        m_fComboInputTime = k_fNoTime; // what his player has begun isn't followed up
        break;
    case CKStatePhase::Update:
        if (const auto* pLeader = CastTo<CKHkQ4Hero>(GetControllingHero()))
            FightBeside(*pLeader);
        break;
    case CKStatePhase::Leave: // he comes back to whom he has gone for
        CKHkQ4Enemy* pTarget = m_pFightTarget;
        LeaveSpot();
        m_pFightTarget = pTarget;
        break;
    }
}

void CKHkQ4Hero::FightBeside(const CKHkQ4Hero& a_rLeader)
{
    const auto* pBar = CastTo<CKHkBase>(GetGroup().FindBarNearLeader());
    const bool bAtBar = pBar && pBar->m_pNode;
    const CKVector3 vCentre = bAtBar ? pBar->m_pNode->GetWorldPosition() : a_rLeader.m_vPosition;
    MeetEnemy(a_rLeader);
    ForgetBeatenEnemies(a_rLeader);
    if (MustLeaveSpot(a_rLeader, vCentre, bAtBar))
        LeaveSpot();
    m_bFightsAtBar = bAtBar;

    switch (m_eFightStep)
    {
    case HeroFightStep::FindSpot:
    {
        constexpr u32 k_ui32Tries = 8; // ahead; before a wall there is room only on the other side
        const CKVector3 vAhead = bAtBar ? pBar->m_pNode->GetWorldMatrix().at : a_rLeader.m_vDirection;
        bool bFound = false;
        for (u32 i = 0; i <= k_ui32Tries && !bFound; ++i)
            bFound = ChooseFightSpot(vCentre, i < k_ui32Tries ? vAhead : -vAhead, bAtBar, true, m_vReservedSpot);
        if (bFound)
        {
            m_eFightStep = HeroFightStep::GoToSpot;
            m_fFightWaitStart = GetNow();
        }
        else
            MoveToTarget(m_vPosition, LookForFight(m_FightTuning.m_fFightLookRadius, a_rLeader), false, true);
        break;
    }
    case HeroFightStep::GoToSpot:
        if (MoveToTarget(m_vReservedSpot, LookForFight(m_FightTuning.m_fFightSearchRadius, a_rLeader), false, true) &&
            m_ui32MoveStatus & CKPathFindingCpnt::k_HasWaypoint)
        {
            m_eFightStep = HeroFightStep::Wait;
            m_fFightWaitStart = GetNow();
            m_pSpotObject = nullptr;
        }
        else if (m_ui32MoveStatus & CKPathFindingCpnt::k_NoRoute)
            LeaveSpot();
        break;
    case HeroFightStep::Wait:
        WaitForTurn(a_rLeader);
        break;
    case HeroFightStep::Approach:
        if (const CKHkQ4Enemy* pEnemy = m_pFightTarget; pEnemy && pEnemy->m_pNode)
            MoveToTarget(pEnemy->m_pNode->GetWorldPosition(), m_vDirection, false, false);
        else
            LeaveSpot();
        break;
    case HeroFightStep::Strike:
        if (m_pFightAttacker && m_ui8FollowerAttackBudget != 0)
            StandStill(GetWayTo(m_pFightAttacker->m_vPosition));
        else
            MakeRoom();
        break;
    }
}

// Whom he runs into he strikes, unless somebody else does already.
void CKHkQ4Hero::MeetEnemy(const CKHkQ4Hero& a_rLeader)
{
    auto* pEnemy = m_Flags.Has(HeroState::TouchesEnemy) ? CastTo<CKHkQ4Enemy>(m_pContactObject) : nullptr;
    if (!pEnemy || m_pFightAttacker || pEnemy == m_pSpotObject)
        return;
    if (!pEnemy->IsTargetable() || pEnemy == a_rLeader.m_pCandidateTarget)
    {
        m_pSpotObject = pEnemy;
        return;
    }
    const u32 fewest = m_FightTuning.m_ui8FightHitsMin;
    const u32 most = std::max<u32>(fewest, m_FightTuning.m_ui8FightHitsMax);
    m_ui8FollowerAttackBudget = static_cast<u8>(fewest + static_cast<u32>(RandInt()) % (most - fewest + 1));
    m_pFightTarget = m_pFightAttacker = pEnemy;
    m_pCandidateTarget = pEnemy;
    m_eFightStep = HeroFightStep::Strike;
    m_Flags.Set(HeroAux::Attacks);
}

void CKHkQ4Hero::ForgetBeatenEnemies(const CKHkQ4Hero& a_rLeader)
{
    const bool bTargetLost =
        m_pFightTarget && (!m_pFightTarget->IsTargetable() || m_pFightTarget == a_rLeader.m_pCandidateTarget ||
                           m_ui32MoveStatus & CKPathFindingCpnt::k_NoRoute);
    if (bTargetLost || (m_pFightAttacker && !m_pFightAttacker->IsTargetable()))
        EndStrikes();
}

void CKHkQ4Hero::EndStrikes()
{
    m_pFightTarget = m_pFightAttacker = nullptr;
    m_pCandidateTarget = nullptr;
    m_ui8FollowerAttackBudget = 0;
    m_Flags.Clear(HeroAux::Attacks);
}

// The next one's turn. He goes, and keeps an eye on whom he has struck.
void CKHkQ4Hero::MakeRoom()
{
    CKHkQ4Enemy* pStruck = m_pFightAttacker;
    LeaveSpot();
    m_pSpotObject = pStruck;
}

// --- His spot

bool CKHkQ4Hero::MustLeaveSpot(const CKHkQ4Hero& a_rLeader, const CKVector3& a_vCentre, bool a_bAtBar) const
{
    constexpr f32 k_fLeadersRoom = 2.0f;
    const bool bWaits = m_eFightStep == HeroFightStep::Wait;
    if (!bWaits && m_eFightStep != HeroFightStep::GoToSpot)
        return false;
    const bool bInLeadersWay = !bWaits && m_Flags.Has(HeroState::TouchesHero) && m_pContactObject == &a_rLeader &&
                               IsWithinDistanceXZ(a_rLeader.m_vPosition, m_vReservedSpot, k_fLeadersRoom);
    return a_bAtBar != m_bFightsAtBar || bInLeadersWay ||
           !IsWithinDistanceXZ(m_vReservedSpot, a_vCentre, GetGroup().m_fSpotMaxDistance) ||
           (bWaits && !a_bAtBar && !IsSeen()) ||
           GetNow() - m_fFightWaitStart > m_FightTuning.m_fFightWaitTime; // or something keeps him from it
}

void CKHkQ4Hero::LeaveSpot()
{
    EndStrikes();
    m_vReservedSpot = {};
    m_pSpotObject = nullptr;
    m_eFightStep = HeroFightStep::FindSpot;
}

void CKHkQ4Hero::WaitForTurn(const CKHkQ4Hero& a_rLeader)
{
    if (m_bFightsAtBar || a_rLeader.HasActionCandidate())
        m_pFightTarget = FindEnemy(
            {.m_fRadius = m_FightTuning.m_fFightSearchRadius, .m_bClosest = true, .m_bSkipOthersTargets = true});
    if (m_pFightTarget)
    {
        m_pCandidateTarget = m_pFightTarget;
        m_pSpotObject = nullptr;
        m_eFightStep = HeroFightStep::Approach;
    }
    else
        MoveToTarget(m_vReservedSpot, LookForFight(m_FightTuning.m_fFightLookRadius, a_rLeader), false, true);
}

// Where he looks: at whom he has met, at the nearest enemy, or at his leader.
CKVector3 CKHkQ4Hero::LookForFight(f32 a_fRadius, const CKHkQ4Hero& a_rLeader) const
{
    const CKHkQ4Enemy* pSeen = m_pSpotObject ? m_pSpotObject : FindEnemy({.m_fRadius = a_fRadius, .m_bClosest = true});
    return GetWayTo(pSeen ? pSeen->m_vPosition : a_rLeader.m_vPosition);
}

CKVector3 CKHkQ4Hero::GetWayTo(const CKVector3& a_vPoint) const
{
    const CKVector3 vWay = GetLevelWay(m_vPosition, a_vPoint);
    return vWay != CKVector3() ? vWay : m_vDirection;
}

bool CKHkQ4Hero::HasActionCandidate() const
{
    return m_eAct != HeroAct::Idle && m_eAct != HeroAct::Spin && m_pCandidateTarget;
}

bool CKHkQ4Hero::ChooseFightSpot(const CKVector3& a_vOrigin, const CKVector3& a_vDirection, bool a_bShallow,
                                 bool a_bOffset, CKVector3& a_rvSpot) const
{
    const CKGrpQ4Hero& rGroup = GetGroup();
    const f32 aside = (0.5f - RandFraction()) * rGroup.m_fSpotSpread;
    const f32 depth = (rGroup.m_fSpotMaxDepth - rGroup.m_fSpotMinDepth) * RandFraction() * (a_bShallow ? 0.5f : 1.0f) +
                      (a_bOffset ? rGroup.m_fSpotMinDepth : 0.0f);
    const CKVector3 vAhead = GetLevelWay({}, a_vDirection);

    const CKHeroAccess* pLeader = rGroup.GetLeader();
    CKPFPosition place = {a_vOrigin + vAhead * depth + CrossVector3(k_vWorldUp, vAhead) * aside};
    CKGroundHit ground;
    if (pLeader)
    {
        place.m_ui16Node = pLeader->GetPathCell().m_ui16Node;
        ground = pLeader->Self().m_GroundHit;
    }
    const auto isTaken = [&](const CKHeroAccess* a_pHero)
    {
        const auto* pHero = CastTo<CKHkQ4Hero>(a_pHero);
        return pHero && pHero->m_vReservedSpot != CKVector3() &&
               IsWithinDistanceXZ(pHero->m_vReservedSpot, place.m_vPoint, rGroup.m_fSpotSpacing);
    };
    const auto isBehindWall = [&] // or upon it
    {
        const f32 low = std::min(a_vOrigin.y, place.m_vPoint.y), high = std::max(a_vOrigin.y, place.m_vPoint.y);
        const f32 bottom = low + m_Tuning.m_fWallProbeBase;
        return Pages().m_pSrvCollision->SweepCircleAgainstEdges(m_Tuning.m_fCollisionRadius, high - low,
                                                                {a_vOrigin.x, bottom, a_vOrigin.z},
                                                                {place.m_vPoint.x, bottom, place.m_vPoint.z}) < 1.0f;
    };
    if (!SnapToGroundAt(ground, place, m_PathAgent, false) || std::ranges::any_of(rGroup.GetAllHeroes(), isTaken) ||
        isBehindWall()) // or he would run against it, as against a net
        return false;
    a_rvSpot = place.m_vPoint;
    return true;
}
