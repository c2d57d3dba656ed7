#include "enemies/CKHkQ4Enemy.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"

#include <utility>

// He winds up, strikes, and comes round. From the wind-up to the end of the blow he has a place among those who attack.

static constexpr f32 k_fAhead = 0.85f;

// --- The wind-up, which warns

u8 CKHkQ4Enemy::StateApproach(const CKTimer* a_pTimer, Phase a_ePhase, u8 a_ui8Other)
{
    switch (a_ePhase)
    {
    case Phase::Enter:
        BeginApproach();
        break;
    case Phase::Update:
        return WindUp(*a_pTimer);
    case Phase::Leave:
        m_Run.m_fWarningTime = 0.0f;
        m_PathFinding.Stop();
        if (a_ui8Other != k_Attack)
            GiveBackAttackPlace();
        SetBeaconActive(false);
        if (a_ui8Other == k_Move) // he walks on
            break;
        m_vVelocity = {};
        m_Run.m_Move.m_fSpeed = 0.0f;
        break;
    }
    return k_Approach;
}

void CKHkQ4Enemy::BeginApproach()
{
    m_ui32Flags &= ~(k_ChoseAttack | k_TargetTooFar);
    const CKEnemyAttackEntry* pAttack = GetAttack();
    if (!pAttack || !m_pTargetHero)
        return;
    const i32 clip = i32(pAttack->m_ui32Clip) + CKEnemyAttackEntry::k_WindUpStanding;
    PlayAnimation(clip, 0.1f, true);
    ComputeAttackGoal();
    m_Run.m_fWarningLength = m_Run.m_fWarningTime = GetClipLength(clip);
    m_Run.m_fWarningInterval = GetTuning().m_fWarningInterval;
    if (CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get(); pGroup && !m_Run.m_bHasAttackPlace)
    {
        m_Run.m_bHasAttackPlace = true;
        m_Run.m_ui8AttackPlace = m_Run.m_ui8Level;
        pGroup->StartAttack(m_Run.m_ui8AttackPlace);
    }
    PlaySound(ChooseVoiceSound(false), m_Run.m_fVoicePitch);
    SetBeaconActive(true);
}

void CKHkQ4Enemy::GiveBackAttackPlace()
{
    if (CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get(); std::exchange(m_Run.m_bHasAttackPlace, false) && pGroup)
        pGroup->EndAttack(m_Run.m_ui8AttackPlace);
}

u8 CKHkQ4Enemy::WindUp(const CKTimer& a_rTimer)
{
    constexpr f32 k_fOnTheSpot = 0.1f;
    const CKEnemyAttackEntry* pAttack = GetAttack();
    if (!pAttack || !m_pTargetHero || m_ui32Flags & k_TargetTooFar)
        return k_Move;
    const CKVector3 vHero = m_pTargetHero->GetPosition();
    const CKVector3 vWay =
        DistanceXZ(vHero, m_vPosition) < k_fOnTheSpot ? GetFacing() : GetLevelWay(m_vPosition, vHero);
    MoveToOrder({.m_vGoal = m_Run.m_vAttackGoal, .m_vFacing = vWay, .m_bMayJump = false}, a_rTimer.FrameTime());
    CommitPosition();
    // Both clips are the same wind-up: he goes on in the other one.
    const bool bWalks = m_Run.m_Move.m_ui8Code != CKMoveState::k_Stands;
    const i32 clip = i32(pAttack->m_ui32Clip) +
                     (bWalks ? CKEnemyAttackEntry::k_WindUpWalking : CKEnemyAttackEntry::k_WindUpStanding);
    const bool bEnds = AnimationEnds(a_rTimer);
    if (!bEnds)
        PlayAnimation(clip, 0.1f, false, m_Animation.GetTime());
    SyncNode();
    if (!bEnds)
        return k_Approach;
    return DotVector3(GetFacing(), vWay) > k_fAhead ? k_Attack : k_Move;
}

// --- The blow

u8 CKHkQ4Enemy::StateAttack(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    const CKQ4EnemyCpnt& rTuning = GetTuning();
    const bool bThrowsHands = (m_ui8Type == k_Rake || m_ui8Type == k_Giant) && rTuning.m_ui32Variant == 2;
    switch (a_ePhase)
    {
    case Phase::Enter:
        BeginAttack();
        break;
    case Phase::Update:
        if (const CKEnemyAttackEntry* pAttack = GetAttack();
            pAttack && pAttack->m_ui8Class == CKEnemyAttackEntry::k_ui8Lunges)
            Lunge(a_pTimer->FrameTime());
        CommitPosition();
        SyncNode();
        return AnimationEnds(*a_pTimer) ? k_AttackRecover : k_Attack;
    case Phase::Leave:
        m_vVelocity = {};
        DisableVolumeGroup(k_StrikeVolumes);
        GiveBackAttackPlace();
        SetBeaconActive(false);
        if (bThrowsHands)
            HideEquipment(false);
        if (m_ui8Type == k_Thrower && GetMissiles())
            HideMissile(true);
        break;
    }
    return k_Attack;
}

void CKHkQ4Enemy::BeginAttack()
{
    constexpr u32 k_ui32HandsThrown = 60, k_ui32MissileShown = 8; // clips in which they are
    const CKQ4EnemyCpnt& rTuning = GetTuning();
    const CKEnemyAttackEntry* pAttack = GetAttack();
    if (!pAttack)
        return;
    PlayAnimation(i32(pAttack->m_ui32Clip), 0.02f, true);
    EnableAttackVolumes();
    m_Run.m_afAttackCooldowns[static_cast<std::size_t>(m_Run.m_i32AttackSlot)] = pAttack->m_fCooldown;
    m_Run.m_fSharedCooldown = rTuning.m_fSharedCooldown;
    m_Run.m_fLungeTime = 0.0f;
    if (m_ui8Type != k_Thrower)
        LaunchProjectile();
    PlaySound(ChooseVoiceSound(true), m_Run.m_fVoicePitch);
    SetBeaconActive(true);
    const bool bRake = m_ui8Type == k_Rake || m_ui8Type == k_Giant;
    if (bRake && rTuning.m_ui32Variant == 2 && pAttack->m_ui32Clip == k_ui32HandsThrown)
        HideEquipment(true);
    if (m_ui8Type == k_Thrower && pAttack->m_ui32Clip == k_ui32MissileShown)
        HideMissile(false);
}

CKProjectileTypeBase* CKHkQ4Enemy::GetMissiles() const
{
    const CKEnemyAttackEntry* pAttack = GetAttack();
    const bool bThrows = pAttack && pAttack->m_ui8Class == CKEnemyAttackEntry::k_ui8Throws && pAttack->m_pLauncher;
    return bThrows ? pAttack->m_pLauncher->m_pType : nullptr;
}

void CKHkQ4Enemy::LaunchProjectile()
{
    CKProjectileTypeBase* pMissiles = GetMissiles();
    if (!pMissiles)
        return;
    constexpr f32 k_fShoulder = 1.5f;
    const CKEnemyAttackEntry& rAttack = *GetAttack();
    CKVector3 vHand = m_vPosition + k_vWorldUp * k_fShoulder; // where nobody sees him, his bones lie still
    if (IsInPicture())
        vHand = GetHotSpotPosition(k_MissileSpot);
    pMissiles->Launch({.m_vStart = vHand,
                       .m_vDirection = GetFacing(),
                       .m_fSpeed = rAttack.m_fLaunchSpeed,
                       .m_pOwner = this,
                       .m_ui32Attack = u32(rAttack.m_i32HitDefinition + 1)});
}

// Which of his volumes strike, by what he holds.
void CKHkQ4Enemy::EnableAttackVolumes()
{
    struct Strike
    {
        bool m_bBarrel;
        u32 m_ui32Variant;
        std::size_t m_aVolumes[2];
    };
    static constexpr Strike k_aStrikes[] = {
        {false, 0, {4, 5}}, {false, 1, {6, 6}}, {false, 2, {7, 8}}, {true, 0, {4, 6}}, {true, 1, {5, 5}},
    };
    if (m_ui8Type == k_Thrower)
        return EnableVolume(4);
    for (const Strike& rStrike : k_aStrikes)
        if (rStrike.m_bBarrel == IsBarrel() && rStrike.m_ui32Variant == GetTuning().m_ui32Variant)
            for (const std::size_t volume : rStrike.m_aVolumes)
                EnableVolume(volume);
}

u8 CKHkQ4Enemy::StateAttackRecover(const CKTimer* a_pTimer, Phase a_ePhase, u8)
{
    constexpr i32 k_i32MissileGone = 11;
    if (a_ePhase == Phase::Enter)
        if (const CKEnemyAttackEntry* pAttack = GetAttack())
        {
            const i32 clip = i32(pAttack->m_ui32Clip) + CKEnemyAttackEntry::k_Recovery;
            PlayAnimation(clip, 0.02f, true);
            if (m_ui8Type == k_Thrower)
                LaunchProjectile();
            if (m_ui8Type == k_Thrower && clip == k_i32MissileGone)
                HideMissile(true);
        }
    if (a_ePhase != Phase::Update)
        return k_AttackRecover;
    SyncNode();
    return AnimationEnds(*a_pTimer) ? k_Move : k_AttackRecover;
}
