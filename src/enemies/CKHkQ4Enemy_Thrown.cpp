#include "enemies/CKHkQ4Enemy.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

// Thrown, dropped, and out of the fight.

// --- Thrown: whoever is in his way is struck

u8 CKHkQ4Enemy::StateThrown(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    switch (a_ePhase)
    {
    case Phase::Enter:
        BeginFlight();
        break;
    case Phase::Update:
        if (!StepFlight(a_pTimer->FrameTime()))
        {
            FollowTrail(k_FlightTrail);
            break;
        }
        return m_ui32Flags & k_FlightLanded ? LandAfterFlight() : u8(k_Removed);
    case Phase::Leave:
        m_fHeading = HeadingAngleFromZ(m_Run.m_vFlightDirection);
        SetTrail(k_FlightTrail, false);
        ReleaseAttackSphere(k_ThrownSphere);
        m_ui32Flags &= ~(k_Thrown | k_BurstFired);
        for (const std::size_t group : {k_SolidVolumes, k_BodyVolumes, k_StruckVolumes})
            EnableVolumeGroup(group);
        break;
    }
    return k_InFlight;
}

void CKHkQ4Enemy::BeginFlight()
{
    for (const std::size_t group : {k_SolidVolumes, k_BodyVolumes, k_StruckVolumes})
        DisableVolumeGroup(group);
    CreateAttackSphere(k_ThrownSphere, u32(HeroAttack::Throw));
    PlayAnimation(m_Run.m_ui8HeldClips + k_ThrownClip, 0.04f, true);
    PlayThrownSound();
    SetBeaconActive(false);
    SetTrail(k_FlightTrail, true);
    m_Run.m_bBounces = m_pThrower && m_pThrower->IsInAir();
    m_Run.m_vFlightStart = m_Run.m_vBounceStart = m_vPosition;
    m_Run.m_fBounceProgress = 0.0f;
    m_ui32Flags &= ~k_FlightLanded;
    m_Run.m_vFlightDirection = m_pThrowTarget ? GetLevelWay(m_vPosition, GetThrowAim()) : CKVector3();
    if (m_Run.m_vFlightDirection == CKVector3() && m_Run.m_pHolderSeen)
        m_Run.m_vFlightDirection = FlattenXZ(m_Run.m_pHolderSeen->GetDirection());
    if (NormalizeVector3(m_Run.m_vFlightDirection) == 0.0f)
        m_Run.m_vFlightDirection = GetFacing();
}

u8 CKHkQ4Enemy::LandAfterFlight()
{
    if (!FindGround(m_vPosition))
        return k_Removed;
    PlayEffect(GetTuning().m_pLandingEffect, m_vPosition);
    PlaySound(IsBarrel() ? 26 : 31);
    return m_vPosition.y - GetGroundHeight() >= GetTuning().m_fFallThreshold ? k_Fall : k_SlideAfterThrow;
}

f32 CKHkQ4Enemy::GetGroundHeight() const
{
    CKVector3 vGround = m_vPosition;
    if (m_GroundHit.m_pMesh)
        m_GroundHit.GetWorldPoint(vGround);
    return vGround.y;
}

// --- Dropped: a ring on the ground shows the other hero where he comes down

u8 CKHkQ4Enemy::StateDroppedOn(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other)
{
    switch (a_ePhase)
    {
    case Phase::Enter:
        EnableVolumeGroup(k_StruckVolumes);
        SetTrail(k_FlightTrail, true);
        PlayAnimation(m_Run.m_ui8HeldClips + k_DroppedClip, 0.04f, true);
        m_Run.m_vFlightStart = m_Run.m_vFlightEnd = m_vPosition;
        m_Run.m_fFlightProgress = 0.0f;
        m_Run.m_bFlightEndFixed = false;
        m_Run.m_fFlightRate = GetDropRate();
        if (m_pThrower)
            m_pThrower->SetLandingMarkVisible(true);
        break;
    case Phase::Update:
        if (StepDropFlight(a_pTimer->FrameTime()))
            return CanReachFormationSlot() && !(m_ui32Flags & k_OutOfPlay) ? k_SlideAfterDrop : k_Removed;
        FollowTrail(k_FlightTrail);
        if (m_pThrower)
            m_pThrower->SetLandingMarkPosition(m_Run.m_vFlightEnd);
        break;
    case Phase::Leave:
        SetTrail(k_FlightTrail, false);
        for (const std::size_t group : {k_SolidVolumes, k_BodyVolumes, k_StruckVolumes})
            EnableVolumeGroup(group);
        if (a_ui8Other != k_Held)
            TakePlaceOfNode(m_vPosition);
        if (m_pThrower)
            m_pThrower->SetLandingMarkVisible(false);
        m_ui32Flags &= ~k_Dropped;
        break;
    }
    return k_DroppedOn;
}

// Whoever stands near gets more time.
f32 CKHkQ4Enemy::GetDropRate() const
{
    const CKQ4EnemyCpnt& rTuning = GetTuning();
    const auto* pTarget = CastTo<CKHkBase>(m_pThrowTarget);
    if (!pTarget || !pTarget->m_pNode)
        return 1.0f;
    const f32 distance = DistanceXZ(pTarget->m_pNode->GetWorldPosition(), m_vPosition);
    const f32 range = std::max(rTuning.m_fDropFar - rTuning.m_fDropNear, k_fLeastTime);
    const f32 share = std::clamp((distance - rTuning.m_fDropNear) / range, 0.0f, 1.0f);
    return std::max(rTuning.m_fDropNearFactor + (1.0f - rTuning.m_fDropNearFactor) * share, 0.1f);
}

// --- He slides to a stop, and gets up

u8 CKHkQ4Enemy::Slide(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8State, i32 a_i32Clip, f32 a_fSide,
                      const CKSpeedProfile& a_rProfile)
{
    if (a_ePhase == Phase::Enter)
    {
        PlayAnimation(a_i32Clip, 0.0f, true);
        m_Run.m_fSlideTime = 0.0f;
        m_Run.m_fStunAccum = GetTuning().m_fStunThreshold;
        m_ui32Flags |= k_OffGraph;
        SyncNode();
    }
    if (a_ePhase != Phase::Update)
        return a_ui8State;
    if (m_Animation.GetClip() != a_i32Clip || AnimationEnds(*a_pTimer))
        return k_Recover;
    if (IsUnderWater())
        LosePlace("has slid into the water");
    else if (f32 speed = 0.0f; a_rProfile.Evaluate(m_Run.m_fSlideTime, speed))
    {
        m_Run.m_fSlideTime += a_pTimer->FrameTime();
        m_vPosition += GetFacing() * (a_fSide * speed * a_pTimer->FrameTime());
    }
    CommitPosition();
    SyncNode();
    if (m_ui32Flags & k_OutOfPlay)
        m_ui32Flags |= k_HasToGo;
    return a_ui8State;
}

bool CKHkQ4Enemy::IsUnderWater() const
{
    return m_GroundHit.m_pMesh && m_GroundHit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_Water &&
           m_GroundHit.m_ui32Status != CKGroundHit::k_None && m_GroundHit.m_pMesh->m_fSurfaceHeight > m_vPosition.y;
}

u8 CKHkQ4Enemy::StateSlideAfterDrop(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    return Slide(a_pTimer, a_ePhase, k_SlideAfterDrop, m_Run.m_ui8HeldClips + 3, 1.0f, GetTuning().m_SlideAfterDrop);
}

// He has come against something, and slides back from it.
u8 CKHkQ4Enemy::StateSlideAfterThrow(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    return Slide(a_pTimer, a_ePhase, k_SlideAfterThrow, m_Run.m_ui8HeldClips + 4, -1.0f, GetTuning().m_SlideAfterThrow);
}

// --- Beaten

u8 CKHkQ4Enemy::StateDying(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other)
{
    constexpr f32 k_fSpeed = 32.0f; // out of the picture at once
    switch (a_ePhase)
    {
    case Phase::Enter:
        LeaveFight();
        m_vVelocity = m_vKnockbackDir + k_vWorldUp * 2.0f;
        NormalizeVector3(m_vVelocity);
        m_vVelocity *= k_fSpeed;
        PlayAnimation(m_Run.m_ui8JumpClips + k_KnockedOutClip, 0.04f, true);
        FlyOff();
        if (m_pDeathLauncher && m_pDeathLauncher->m_pType && (a_ui8Other == k_HitReact || a_ui8Other == k_Stunned))
            m_pDeathLauncher->m_pType->Launch(
                {.m_vStart = m_vPosition, .m_vDirection = m_vKnockbackDir, .m_pOwner = this});
        CountDefeat();
        PlayEffect(GetTuning().m_pHitEffect, m_Run.m_vContactPoint);
        break;
    case Phase::Update:
        if (StepDeathFlight(a_pTimer->FrameTime()))
        {
            m_ui32Flags |= k_Released;
            return k_ui8NoState;
        }
        FollowTrail(k_BodyTrail);
        break;
    case Phase::Leave:
        SetTrail(k_BodyTrail, false);
        break;
    }
    return k_Dying;
}

u8 CKHkQ4Enemy::StateRemoved(const CKTimer*, Phase a_ePhase, u8)
{
    if (a_ePhase == Phase::Enter)
    {
        LeaveFight();
        PlayEffect(GetTuning().m_pVanishEffect, m_pNode->GetWorldPosition());
    }
    if (a_ePhase != Phase::Update)
        return k_Removed;
    m_ui32Flags |= k_Released;
    return k_ui8NoState;
}

// Nobody strikes him any more, nor is struck.
void CKHkQ4Enemy::LeaveFight()
{
    ReleaseFromHolder();
    m_ui32Flags |= k_OutOfPlay;
    m_Formation.m_bTakesNoSlot = true;
    for (std::size_t group = 0; group < m_aVolumeGroups.size(); ++group)
        DisableVolumeGroup(group);
}

void CKHkQ4Enemy::CountDefeat()
{
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->AddEnemyTally(1);
    if (GetTuning().m_pBonus && Pages().m_pSrvBonusBase)
        Pages().m_pSrvBonusBase->SpawnBonusesAt(*GetTuning().m_pBonus, m_vPosition, {});
}
