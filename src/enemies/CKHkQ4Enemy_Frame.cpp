#include "enemies/CKHkQ4Enemy.h"

#include "camera/CKCameraBeacon.h"
#include "core/CKAngles.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CNode.h"
#include "render/NodeLinks.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>

// What happens to him in a frame, and what touches him.

void CKHkQ4Enemy::Update(const CKTimer& a_rTimer)
{
    if (m_ui32Flags & k_Released)
        return;
    Super::Update(a_rTimer);
    ProcessContacts();
    if (!DecideForcedState())
        DecideState(a_rTimer.FrameTime());
    m_States.Update(a_rTimer);
    if (m_pBeacon && m_pBeacon->m_pNode && m_pBeacon->m_ui8BeaconFlags & CKCameraBeacon::k_Active)
        m_pBeacon->m_pNode->SetPosition(GetHotSpotPosition(k_ChestSpot));
    UpdatePresentation(a_rTimer);
    UpdateAnimation(a_rTimer.FrameTime());
    CheckBackOnGraph();
    m_Attackers.Update(a_rTimer.FrameTime());
}

void CKHkQ4Enemy::SyncNode()
{
    PlaceNode(GetFacing());
}

// Whoever has come from where nobody can walk obeys the cells from here on.
void CKHkQ4Enemy::CheckBackOnGraph()
{
    if (!(m_ui32Flags & k_OffGraph))
        return;
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition here = {m_vPosition, m_PathFinding.m_Position.m_ui16Node};
    if (!rGraph.LocateNode(here) || !rGraph.IsWalkable(here, m_PathFinding.m_Passability))
        return;
    m_PathFinding.SetPosition(m_vPosition);
    m_ui32Flags &= ~k_OffGraph;
}

void CKHkQ4Enemy::TickCooldowns(f32 a_fFrameTime)
{
    m_Run.m_fSharedCooldown = std::max(0.0f, m_Run.m_fSharedCooldown - a_fFrameTime);
    for (f32& rfCooldown : m_Run.m_afAttackCooldowns)
        rfCooldown = std::max(0.0f, rfCooldown - a_fFrameTime);
}

// --- Contacts

// One of those that rain on him.
static bool IsVolleyShot(const CKBoundingVolumeBase& a_rVolume)
{
    return a_rVolume.IsPooledVolume() && a_rVolume.m_ui32Runtime == u32(HeroAttack::Volley);
}

void CKHkQ4Enemy::ProcessContacts()
{
    m_Run.m_bHitPending = false;
    const auto forContacts = [this](std::size_t a_Group, auto a_Function)
    {
        for (const CKEnemyVolume& rVolume : GetVolumeGroup(a_Group))
            if (rVolume.m_pVolume)
                for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(rVolume.m_pVolume))
                    if (pContact->IsActive())
                        (this->*a_Function)(*pContact, *rVolume.m_pVolume);
    };
    forContacts(k_BodyVolumes, &CKHkQ4Enemy::YieldTo);
    forContacts(k_StruckVolumes, &CKHkQ4Enemy::TakeContact);
    HitThrowTarget();
}

// Heroes push him out of their way.
void CKHkQ4Enemy::YieldTo(const CKContactAccessorBase& a_rContact, const CKBoundingVolumeBase& a_rOwn)
{
    const CKBoundingVolumeBase& rOther = *a_rContact.GetOther(&a_rOwn);
    if (IsVolleyShot(rOther)) // it ends here, before it gets to where blows are taken
        return TakeContact(a_rContact, a_rOwn);
    const u8 ui8State = GetState();
    if (rOther.m_ui8VolumeKind != VolumeKind::k_Hero || !(rOther.m_ui16VolumeMask & VolumeMask::k_PushesEnemies) ||
        (ui8State >= k_InFlight && ui8State <= k_Removed) || ui8State == k_Fall || m_pHolder)
        return;
    const auto* pHero = CastTo<CKHeroAccess>(rOther.m_pOwner);
    if (pHero && IsOrHangsFrom(pHero->m_pNode, m_pNode)) // who clings to his back would push him for ever
        return;
    f32 share = 1.0f;
    if (!(rOther.m_ui16VolumeMask & VolumeMask::k_Firm))
    {
        if (a_rOwn.m_ui16VolumeMask & VolumeMask::k_Firm)
            return;
        if (pHero && pHero->IsControlled())
            share = !IsMoving() ? 0.0f : pHero->GetSpeed() != 0.0f ? 0.5f : 1.0f;
        else
            share = IsMoving() ? 1.0f : 0.5f;
    }
    const CKVector3 vPush = FlattenXZ(a_rContact.GetPushFor(&a_rOwn)) * share;
    if (vPush == CKVector3())
        return;
    m_vPosition += vPush;
    CommitPosition();
}

void CKHkQ4Enemy::TakeContact(const CKContactAccessorBase& a_rContact, const CKBoundingVolumeBase& a_rOwn)
{
    const CKBoundingVolumeBase& rOther = *a_rContact.GetOther(&a_rOwn);
    const u8 ui8State = GetState();
    if (m_Run.m_Move.IsInAir() || m_ui32Flags & k_Lifted || rOther.m_pOwner == this || ui8State == k_InFlight ||
        ui8State == k_Dying || ui8State == k_Removed)
        return;
    if (rOther.m_ui16VolumeMask & VolumeMask::k_Shoves)
    {
        SetKnockback(a_rContact.GetPoint(), rOther.m_pOwner);
        m_Run.m_vContactPoint = a_rContact.GetPoint();
        m_Run.m_bShoved = true;
        return;
    }
    // A shot bursts as it ends: both are one blow, also when the burst needs a moment to reach him.
    constexpr f32 k_fBurstSpreads = 0.1f;
    // One blow a frame: somebody else's is felt with the next.
    if (!(rOther.m_ui16VolumeMask & VolumeMask::k_Attacks) ||
        (m_Run.m_bHitPending && !m_Attackers.Knows(rOther.m_pOwner)) ||
        !m_Attackers.Add(&rOther, rOther.m_pOwner,
                         IsVolleyShot(rOther) ? k_fBurstSpreads : CKTimedContacts::k_fNoTimer))
        return;
    m_Run.m_Hit = {.m_pVictim = this};
    if (!DescribeBlow(rOther))
        return;
    m_Run.m_bHitPending = true;
    m_Run.m_vContactPoint = a_rContact.GetPoint();
    m_pLastAttacker = rOther.m_pOwner;
    SetKnockback(rOther.GetWorldPosition(), rOther.m_pOwner);
    m_Run.m_eReaction = ChooseReaction();
}

// A blast has a number of its own; whoever owns it may long be doing something else. A thrown enemy strikes for the
// hero who has thrown him.
bool CKHkQ4Enemy::DescribeBlow(const CKBoundingVolumeBase& a_rVolume)
{
    CKHitRecord& rHit = m_Run.m_Hit;
    const auto eAttack = static_cast<HeroAttack>(a_rVolume.m_ui32Runtime);
    auto* pHero = eAttack != HeroAttack::None ? CastTo<CKHeroAccess>(a_rVolume.m_pOwner) : nullptr;
    const auto* pThrown = CastTo<CKHkQ4Enemy>(a_rVolume.m_pOwner);
    if (pHero)
    {
        pHero->DescribeAttack(rHit, eAttack);
        m_Run.m_vQuakeOrigin = a_rVolume.GetWorldPosition();
    }
    else if (pThrown && pThrown->GetState() == k_InFlight)
    {
        if (!pThrown->m_pThrower)
            return false;
        pThrown->m_pThrower->SpawnExplosion(m_vPosition, 1, false);
        pThrown->m_pThrower->DescribeAttack(rHit, eAttack);
    }
    else if (!a_rVolume.m_pOwner || SendRecord(*a_rVolume.m_pOwner, k_MsgDescribeHit, rHit) != k_Handled)
        return false;
    if (rHit.m_eAttack == HeroAttack::Throw && m_pHolder && a_rVolume.m_pOwner == m_pHolder)
        return false; // who is thrown away would be beaten in the hands, and not count for the volley
    return rHit.m_eAttack != HeroAttack::None && (rHit.m_ui16Damage != 0 || rHit.m_fStun != 0.0f);
}

void CKHkQ4Enemy::SetKnockback(const CKVector3& a_vFrom, const CKBaseObject* a_pOwner)
{
    constexpr f32 k_fClear = 0.9f;
    const auto* pOwner = CastTo<CKHkBase>(a_pOwner);
    const CNode* pNode = pOwner ? pOwner->m_pNode : nullptr;
    m_vKnockbackDir = FlattenXZ(m_vPosition - (pNode ? pNode->GetWorldPosition() : a_vFrom));
    if (NormalizeVector3(m_vKnockbackDir) >= k_fClear)
        return;
    // From so near, the way that the other one faces tells more.
    m_vKnockbackDir = FlattenXZ(pNode ? pNode->GetWorldMatrix().at : -m_pNode->GetWorldMatrix().at);
    NormalizeVector3(m_vKnockbackDir);
}

EnemyReaction CKHkQ4Enemy::ChooseReaction() const
{
    constexpr f32 k_fStraight = 0.7071f;
    enum Direction : u32
    {
        k_FromOneSide = 1,
        k_FromOtherSide = 2,
        k_Up = 3,
        k_Down = 4,
    };
    if (m_Run.m_Hit.m_eAttack == HeroAttack::Companion)
        return EnemyReaction::Flattened;
    CKVector3 vWay = m_vKnockbackDir;
    switch (m_Run.m_Hit.m_ui32Direction)
    {
    case k_Up:
        return EnemyReaction::Upwards;
    case k_Down:
        return EnemyReaction::Down;
    case k_FromOneSide:
        RotateAboutY(vWay, k_fPi / 2.0f);
        break;
    case k_FromOtherSide:
        RotateAboutY(vWay, -k_fPi / 2.0f);
        break;
    default:
        break;
    }
    const CKVector3 vAhead = GetFacing();
    const f32 ahead = DotVector3(vWay, vAhead);
    if (ahead >= k_fStraight)
        return EnemyReaction::FromBehind;
    if (ahead <= -k_fStraight)
        return EnemyReaction::InFront;
    const bool bRight = DotVector3(vWay, CrossVector3(k_vWorldUp, vAhead)) >= 0.0f;
    return bRight ? EnemyReaction::AtOtherSide : EnemyReaction::AtOneSide;
}

// Thrown at something that waits for that.
void CKHkQ4Enemy::HitThrowTarget()
{
    if (GetState() != k_InFlight || m_aAttackSpheres.empty() || !IsA<CKHkEnemyTarget>(m_pThrowTarget))
        return;
    const CKDynBSphereProjectile* pSphere = m_aAttackSpheres[k_ThrownSphere].m_pSphere;
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(pSphere))
        if (pContact->IsActive() && pContact->GetOther(pSphere)->m_pOwner == m_pThrowTarget)
        {
            ReleaseAttackSphere(k_ThrownSphere);
            static_cast<CKHkEnemyTarget*>(m_pThrowTarget)->Hit(*this);
            if (CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get())
                pGroup->OnEnemyThrownOnTarget(m_pThrower);
            LosePlace("was thrown on a target");
            return;
        }
}
