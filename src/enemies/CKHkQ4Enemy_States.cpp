#include "enemies/CKHkQ4Enemy.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKGrpSquad.h"
#include "hero/CKHeroAccess.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

// How he comes, walks, and reels from blows.

std::span<const CKHkQ4Enemy::States::Handler> CKHkQ4Enemy::GetStates()
{
    static constexpr States::Handler k_aStates[k_StateCount] = {
        &CKHkQ4Enemy::StateAppear,
        &CKHkQ4Enemy::StateMove,
        &CKHkQ4Enemy::StateHitReact,
        &CKHkQ4Enemy::StateRecover,
        &CKHkQ4Enemy::StateStunned,
        &CKHkQ4Enemy::StateGuard,
        &CKHkQ4Enemy::StateHeld,
        &CKHkQ4Enemy::StateThrown,
        &CKHkQ4Enemy::StateDroppedOn,
        &CKHkQ4Enemy::StateReleased,
        &CKHkQ4Enemy::StateDying,
        &CKHkQ4Enemy::StateRemoved,
        &CKHkQ4Enemy::StateApproach,
        &CKHkQ4Enemy::StateAttack,
        &CKHkQ4Enemy::StateAttackRecover,
        &CKHkQ4Enemy::StateAlerted,
        &CKHkQ4Enemy::StateFall,
        &CKHkQ4Enemy::StateSlideAfterDrop,
        &CKHkQ4Enemy::StateSlideAfterThrow,
        &CKHkQ4Enemy::StateDodge,
    };
    return k_aStates;
}

static constexpr f32 k_fQuickFade = 0.02f;
static constexpr f32 k_fFade = 0.2f;
static constexpr f32 k_fLongestWayOff = 5.0f; // seconds, where he can't walk

// --- He comes

u8 CKHkQ4Enemy::StateAppear(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    if (a_ePhase == Phase::Enter && m_eAppearance == EnemyAppearance::WalksIn)
        PlayAnimation(m_Run.m_ui8MainClips + k_WalkClip, k_fQuickFade);
    if (a_ePhase != Phase::Update)
        return k_Appear;
    switch (m_eAppearance)
    {
    case EnemyAppearance::FromAbove:
        return k_Fall;
    case EnemyAppearance::WalksIn:
        return WalkIn(a_pTimer->FrameTime());
    default:
        return k_Move;
    }
}

// Straight on, until he gets to where one can walk.
u8 CKHkQ4Enemy::WalkIn(f32 a_fFrameTime)
{
    m_vPosition += GetFacing() * (GetTuning().m_Move.m_fJogSpeed * a_fFrameTime);
    if (FindGround(m_vPosition))
        m_GroundHit.GetWorldPoint(m_vPosition);
    SyncNode();
    if (!(m_ui32Flags & k_OffGraph))
        return k_Move;
    m_Run.m_fStuckTime += a_fFrameTime;
    if (m_Run.m_fStuckTime <= k_fLongestWayOff)
        return k_Appear;
    LosePlace("walked in, and never came to where one can walk");
    return k_Removed;
}

u8 CKHkQ4Enemy::StateFall(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    switch (a_ePhase)
    {
    case Phase::Enter:
        PlayAnimation(m_Run.m_ui8JumpClips + k_FallClip, 0.1f);
        HideEquipment(true);
        m_Run.m_fLandingHeight = m_vPosition.y;
        if (CKVector3 vGround; FindGround(m_vPosition))
        {
            m_GroundHit.GetWorldPoint(vGround);
            m_Run.m_fLandingHeight = vGround.y;
        }
        m_ui32Flags |= k_OffGraph;
        break;
    case Phase::Update:
        m_vPosition.y -= a_pTimer->FrameTime() * std::max(GetTuning().m_fFallSpeed, 1.0f);
        if (m_vPosition.y > m_Run.m_fLandingHeight)
        {
            SyncNode();
            break;
        }
        m_vPosition.y = m_Run.m_fLandingHeight;
        SyncNode();
        if (CanReachFormationSlot())
            return k_Move;
        LosePlace("has fallen to where there is no way");
        return k_Removed;
    case Phase::Leave:
        HideEquipment(false);
        break;
    }
    return k_Fall;
}

// --- He walks

u8 CKHkQ4Enemy::StateMove(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other)
{
    switch (a_ePhase)
    {
    case Phase::Enter:
    {
        m_Run.m_bSlotKeyElapsed = true;
        const i32 clip = GetStandingClip();
        PlayAnimation(clip, k_fFade, false, RandFraction() * GetClipLength(clip));
        const CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get();
        m_Run.m_fAlertTimer = pGroup && pGroup->GetZone() ? pGroup->GetZone()->m_fFidgetInterval : 0.0f;
        break;
    }
    case Phase::Update:
        return Walk(a_pTimer->FrameTime());
    case Phase::Leave:
        if (std::exchange(m_Run.m_Move.m_ui8JumpPhase, u8(CKMoveState::k_OnGround)) != CKMoveState::k_OnGround)
        {
            EnableVolumeGroup(k_BodyVolumes);
            EnableVolumeGroup(k_StruckVolumes);
        }
        m_ui32Flags &= ~(k_Fidgets | k_PlaysFidget | k_Startled | k_Jumps);
        m_PathFinding.Stop();
        if (a_ui8Other == k_Approach) // where he slows down
            break;
        m_vVelocity = {};
        m_Run.m_Move.m_fSpeed = 0.0f;
        break;
    }
    return k_Move;
}

u8 CKHkQ4Enemy::Walk(f32 a_fFrameTime)
{
    if (m_ui32Flags & k_ChoseAttack)
        return k_Approach;
    if (m_ui32Flags & k_Engages && m_pTargetHero)
        MoveToOrder({.m_vGoal = m_Run.m_vAttackGoal,
                     .m_vFacing = GetLevelWay(m_vPosition, m_pTargetHero->GetPosition()),
                     .m_ui32Gait = m_Run.m_ui32SlotGait},
                    a_fFrameTime);
    else
        MoveToOrder({.m_vGoal = m_Run.m_vSlotPosition,
                     .m_vFacing = m_Run.m_vSlotDirection,
                     .m_ui32Gait = m_Run.m_ui32SlotGait,
                     .m_bSearchesAnew = std::exchange(m_Run.m_bSlotKeyElapsed, false)},
                    a_fFrameTime);
    UpdateJump();
    const u8 ui8Next = m_ui32Flags & k_Jumps ? u8(k_Move) : StandOnWay(a_fFrameTime);
    Fidget(a_fFrameTime);
    SyncNode();
    TickCooldowns(a_fFrameTime);
    return ui8Next;
}

// In the air he touches nobody.
void CKHkQ4Enemy::UpdateJump()
{
    constexpr std::size_t k_JumpSound = 0, k_LandingSound = 1;
    const bool bJumps =
        m_Run.m_Move.m_ui8JumpPhase != CKMoveState::k_OnGround && m_Run.m_Move.m_ui8JumpPhase != CKMoveState::k_Landing;
    if (bJumps == ((m_ui32Flags & k_Jumps) != 0))
        return;
    m_ui32Flags ^= k_Jumps;
    PlaySound(bJumps ? k_JumpSound : k_LandingSound, m_Run.m_fVoicePitch);
    for (const std::size_t group : {k_BodyVolumes, k_StruckVolumes})
        if (bJumps)
            DisableVolumeGroup(group);
        else
            EnableVolumeGroup(group);
}

u8 CKHkQ4Enemy::StandOnWay(f32 a_fFrameTime)
{
    m_Run.m_fStuckTime += a_fFrameTime;
    CommitPosition(); // which ends that time
    if (m_Run.m_fStuckTime > k_fLongestWayOff)
    {
        LosePlace("found no way back to where one can walk");
        return k_Removed;
    }
    if (m_GroundHit.m_ui32Status == CKGroundHit::k_None && !FindGround(m_vPosition))
    {
        LosePlace("has no ground below him");
        return k_Removed;
    }
    const bool bDeadly = m_GroundHit.m_pMesh && m_GroundHit.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Deadly;
    return bDeadly ? k_Dying : k_Move;
}

// Those who wait for somebody to come play with their hats; those who know that he is there are frightened.
void CKHkQ4Enemy::Fidget(f32 a_fFrameTime)
{
    const CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get();
    if (m_ui8Type == k_Thrower && pGroup && pGroup->IsZoneOfKind(CKQ4FightZoneCpnt::k_TimedZone))
    {
        if (pGroup->IsZoneTimerRunning())
            m_ui32Flags |= k_Startled;
        else if (!(m_ui32Flags & k_PlaysFidget) && (m_Run.m_fAlertTimer -= a_fFrameTime) <= 0.0f)
            m_ui32Flags |= k_Fidgets;
    }
    if (m_Run.m_Move.m_ui8Code == CKMoveState::k_Stands && m_ui32Flags & k_PlaysFidget)
    {
        if (!m_Animation.IsEnding(a_fFrameTime))
            return;
        m_ui32Flags &= ~(k_PlaysFidget | k_Fidgets);
        m_Run.m_fAlertTimer = pGroup && pGroup->GetZone() ? pGroup->GetZone()->m_fFidgetInterval : 0.0f;
    }
    SelectIdleAnimation();
}

u8 CKHkQ4Enemy::StateAlerted(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    constexpr i32 k_i32StartledClip = 36;
    if (a_ePhase == Phase::Enter)
    {
        PlayAnimation(k_i32StartledClip + (RandFraction() < 0.5f ? 0 : 1), 0.1f);
        if (GetTuning().m_pSpeech)
            GetTuning().m_pSpeech->PlaySekens(0);
    }
    return a_ePhase == Phase::Update && AnimationEnds(*a_pTimer) ? k_Move : k_Alerted;
}

// --- He is struck

u8 CKHkQ4Enemy::StateHitReact(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    static constexpr i32 k_aClips[] = {9, 10, 12, 11, 13, 14}; // by reaction
    const f32 threshold = GetTuning().m_fStunThreshold;
    if (a_ePhase == Phase::Enter)
    {
        const i32 flattened = m_ui8Type == k_Thrower ? 38 : IsBarrel() ? 87 : 117;
        const bool bFlat = m_Run.m_eReaction == EnemyReaction::Flattened;
        PlayAnimation(bFlat ? flattened : m_Run.m_ui8MainClips + k_aClips[u8(m_Run.m_eReaction)], k_fQuickFade, true);
    }
    if (a_ePhase != Phase::Update)
        return k_HitReact;
    if (m_Run.m_eReaction != EnemyReaction::Flattened)
        SlideBack(a_pTimer->FrameTime());
    SyncNode();
    if (!AnimationEnds(*a_pTimer))
        return k_HitReact;
    if (m_Run.m_fStunAccum < threshold)
        return k_Recover;
    m_Run.m_fStunAccum = threshold;
    return k_Stunned;
}

u8 CKHkQ4Enemy::StateRecover(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    switch (a_ePhase)
    {
    case Phase::Enter:
        PlayAnimation(m_Run.m_ui8MainClips + k_RecoverClip, k_fFade);
        HideEquipment(false);
        break;
    case Phase::Update:
        m_Run.m_fStunAccum = std::max(0.0f, m_Run.m_fStunAccum - a_pTimer->FrameTime());
        SyncNode();
        if (!AnimationEnds(*a_pTimer))
            break;
        m_Run.m_fStunAccum = 0.0f;
        return k_Move;
    case Phase::Leave:
        m_Run.m_fSharedCooldown = 0.0f;
        m_Run.m_afAttackCooldowns = {};
        break;
    }
    return k_Recover;
}

// Now he can be grabbed.
u8 CKHkQ4Enemy::StateStunned(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    constexpr std::size_t k_DizzySound = 8;
    constexpr f32 k_fComesRound = 0.25f; // of the time
    switch (a_ePhase)
    {
    case Phase::Enter:
        PlayAnimation(m_Run.m_ui8MainClips + k_DizzyClip, k_fFade);
        PlaySound(k_DizzySound, m_Run.m_fVoicePitch, Voices::OneLooped);
        break;
    case Phase::Update:
        m_Run.m_fStunTimer -= a_pTimer->FrameTime();
        if (m_Run.m_fStunTimer < k_fComesRound * GetTuning().m_fStunDuration)
            HideEquipment(false);
        SyncNode();
        return m_Run.m_fStunTimer <= 0.0f ? k_Recover : k_Stunned;
    case Phase::Leave:
        if (m_Run.m_fStunTimer > 0.0f)
            HideEquipment(true);
        StopSound(k_DizzySound);
        break;
    }
    return k_Stunned;
}

// --- He blocks a blow

u8 CKHkQ4Enemy::BlockBlow(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8State, i32 a_i32Clip)
{
    constexpr std::size_t k_GuardBurst = 0, k_GuardSound = 6;
    if (a_ePhase == Phase::Enter)
    {
        PlayAnimation(a_i32Clip, 0.04f, true);
        if (m_vKnockbackDir != CKVector3())
            m_fHeading = HeadingAngleFromZ(-m_vKnockbackDir);
        TriggerEffect(k_GuardBurst, m_Run.m_vContactPoint);
        PlaySound(k_GuardSound);
    }
    if (a_ePhase != Phase::Update)
        return a_ui8State;
    SlideBack(a_pTimer->FrameTime());
    SyncNode();
    return AnimationEnds(*a_pTimer) ? u8(k_Move) : a_ui8State;
}

u8 CKHkQ4Enemy::StateGuard(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    return BlockBlow(a_pTimer, a_ePhase, k_Guard, m_Run.m_ui8MainClips + k_GuardClip);
}

// Without anything to block it with.
u8 CKHkQ4Enemy::StateDodge(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    return BlockBlow(a_pTimer, a_ePhase, k_Dodge, IsBarrel() ? 86 : 116);
}
