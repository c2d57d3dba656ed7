#include "hero/CKHkQ4Hero.h"

#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkQ4Enemy.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "hero/CKGrpQ4Hero.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/CKHkPressionStoneGroup.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "render/CKAACylinder.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

// The volumes with which he strikes and is struck, and what either comes to.

// --- What his blows do

static HeroAttack GetAttackOf(HeroAct a_eAct, HeroKind a_eKind)
{
    switch (a_eAct)
    {
    case HeroAct::Combo:
    case HeroAct::PoweredCombo:
        return HeroAttack::Combo;
    case HeroAct::Dive:
        return HeroAttack::Dive;
    case HeroAct::Beat:
        return HeroAttack::Beat;
    case HeroAct::Throw:
        return HeroAttack::Throw;
    case HeroAct::Carry:
        return HeroAttack::Carry;
    case HeroAct::Swing:
        return HeroAttack::Swing;
    case HeroAct::AirSlamRebound:
        return HeroAttack::AirSlamRebound;
    case HeroAct::AirAttack:
        return HeroAttack::AirAttack;
    case HeroAct::SweepLeft:
    case HeroAct::SweepRight:
        return HeroAttack::Sweep;
    case HeroAct::SweepLeftFinish:
    case HeroAct::SweepRightFinish:
        return HeroAttack::SweepFinish;
    case HeroAct::JumpSlam:
        return HeroAttack::JumpSlam;
    case HeroAct::Catch:
        return HeroAttack::Catch;
    default:
        return a_eKind == HeroKind::Companion ? HeroAttack::Companion : HeroAttack::None;
    }
}

u32 CKHkQ4Hero::GetReelDirection(HeroAttack a_eAttack) const
{
    switch (a_eAttack)
    {
    case HeroAttack::Combo:
        return m_eAct == HeroAct::Combo && m_i8ComboStep >= 0 && m_i8ComboStep < 4 ? u32(m_i8ComboStep + 1) : 0;
    case HeroAttack::SweepFinish:
        return m_eHeroKind == HeroKind::Second ? 4 : 0;
    case HeroAttack::AirAttack:
        return 2;
    case HeroAttack::Dive:
    case HeroAttack::Volley:
    case HeroAttack::JumpSlam:
        return 4;
    default:
        return 0;
    }
}

void CKHkQ4Hero::DescribeAttack(CKHitRecord& a_rRecord, HeroAttack a_eAttack)
{
    struct Entry
    {
        HeroAttack m_eAttack;
        u8 m_ui8Index; // in his table
    };
    static constexpr Entry k_aEntries[] = {
        {HeroAttack::Combo, 0},          {HeroAttack::Sweep, 1},     {HeroAttack::SweepFinish, 2},
        {HeroAttack::AirSlamRebound, 3}, {HeroAttack::AirAttack, 4}, {HeroAttack::Dive, 5},
        {HeroAttack::Catch, 8},          {HeroAttack::Throw, 9},     {HeroAttack::Beat, 10},
        {HeroAttack::Swing, 11},         {HeroAttack::Carry, 12},    {HeroAttack::Volley, 14},
        {HeroAttack::JumpSlam, 18},      {HeroAttack::Companion, 19}};
    constexpr std::size_t k_FirstExplosion = 20;

    const HeroAttack attack = a_eAttack != HeroAttack::None ? a_eAttack : GetAttackOf(m_eAct, m_eHeroKind);
    const CKHeroAttack* pEffect = nullptr;
    if (const auto* pEntry = std::ranges::find(k_aEntries, attack, &Entry::m_eAttack); pEntry != std::end(k_aEntries))
        pEffect = &m_aAttackTable[pEntry->m_ui8Index];
    else if (attack >= HeroAttack::FirstExplosion && attack <= HeroAttack::LastExplosion)
        pEffect = &m_aAttackTable[k_FirstExplosion + std::size_t(attack) - std::size_t(HeroAttack::FirstExplosion)];

    a_rRecord = {.m_pVictim = a_rRecord.m_pVictim, .m_pAttacker = this};
    if (pEffect)
    {
        const PowerScale scale = GetPowerScale();
        const bool bHolds = attack == HeroAttack::Beat && !m_Flags.Has(HeroFight::Beats); // without a blow
        a_rRecord.m_fStun = bHolds ? 0.0f : pEffect->m_fStun * scale.m_fForce;
        a_rRecord.m_fStrength = pEffect->m_fStrength;
        a_rRecord.m_fKnockBackSpeed = pEffect->m_fKnockBackSpeed;
        a_rRecord.m_eAttack = attack;
        a_rRecord.m_ui32Direction = GetReelDirection(attack);
        a_rRecord.m_ui16Damage =
            bHolds ? u16{0} : static_cast<u16>(std::clamp(pEffect->m_ui16Damage * scale.m_fDamage, 0.0f, 65535.0f));
        a_rRecord.m_bPowered = HasPower();
    }
    m_eLastAttack = attack;
    m_pStruckObject = a_rRecord.m_pVictim;
    m_Flags.Set(HeroAction::Struck);
}

CKHkQ4Hero::PowerScale CKHkQ4Hero::GetPowerScale() const
{
    const CKHeroFightTuning& rTuning = m_FightTuning;
    if (IsPotionActive())
        return {rTuning.m_fPotionDamageScale, rTuning.m_fPotionForceScale};
    if (m_Flags.Has(HeroFight::Power2))
        return {rTuning.m_fPower2DamageScale, rTuning.m_fPower2ForceScale};
    if (m_Flags.Has(HeroFight::Power1))
        return {rTuning.m_fPower1DamageScale, rTuning.m_fPower1ForceScale};
    return {};
}

// --- His volumes. The last ones strike, the others are there to be hit.

void CKHkQ4Hero::ConfigureVolumes()
{
    constexpr f32 k_fLeast = 0.001f;
    constexpr std::size_t k_ArmVolume = 5;
    constexpr i8 k_i8Arm = 5;
    for (std::size_t i = 0; i < m_apCollisionVolumes.size(); ++i)
    {
        CKBoundingVolumeBase* pVolume = m_apCollisionVolumes[i];
        if (!pVolume)
            continue;
        const f32 radius = m_afVolumeRadii[i] > 0.0f ? m_afVolumeRadii[i] : k_fLeast;
        pVolume->m_fRadius = radius;
        if (auto* pCylinder = CastTo<CKAACylinder>(pVolume))
        {
            pCylinder->m_fCylinderRadius = radius;
            pCylinder->m_fHalfHeight = m_Tuning.m_fStandingHeight * 0.5f;
            pCylinder->m_fRadius = std::hypot(radius, pCylinder->m_fHalfHeight);
            pCylinder->SetPosition({0.0f, pCylinder->m_fHalfHeight, 0.0f});
        }
        else if (auto* pSphere = CastTo<CKDynamicBoundingSphere>(pVolume))
        {
            pSphere->m_vMotion = {};
            pSphere->m_vPreviousPosition = pSphere->m_vCurrentPosition = m_vPosition;
        }
    }
    const std::size_t bodies = std::min<std::size_t>(m_eHeroKind == HeroKind::Companion ? 2 : 6, GetVolumeCount());
    for (std::size_t i = 0; i < bodies; ++i)
        SetTargetVolumeEnabled(m_apCollisionVolumes[i], true);
    SetAttackVolume(false);
    if (m_eHeroKind != HeroKind::Companion && k_ArmVolume < bodies && m_apCollisionVolumes[k_ArmVolume])
        AttachVolumeToAnchor(*m_apCollisionVolumes[k_ArmVolume], k_i8Arm, 0.0f);
}

void CKHkQ4Hero::SetAttackVolume(bool a_bOn, i8 a_i8Anchor, f32 a_fRadius)
{
    Pages().m_pSrvCollision->DisableVolume(m_pAttackVolume);
    m_Flags.Set(HeroFight::VolumeArmed, a_bOn && m_pAttackVolume);
    if (a_bOn)
        ArmVolume(m_pAttackVolume, a_i8Anchor, a_fRadius);
}

// It strikes from there on, and nothing on the way from where it was.
void CKHkQ4Hero::ArmVolume(CKBoundingVolumeBase* a_pVolume, i8 a_i8Anchor, f32 a_fRadius)
{
    if (!a_pVolume)
        return;
    AttachVolumeToAnchor(*a_pVolume, a_i8Anchor, a_fRadius);
    if (auto* pSphere = CastTo<CKDynamicBoundingSphere>(a_pVolume))
        pSphere->ResetMotion();
    Pages().m_pSrvCollision->EnableVolume(a_pVolume);
}

// Nobody but things pushes who is busy with his feet.
bool CKHkQ4Hero::StandsFirm() const
{
    const bool bFightsOn = m_pHeroGroup->m_ui32HeroFlags & CKGrpHeroBase::k_EnemiesAlert;
    if (IsFollowerHolding() || m_Flags.HasAny(HeroMode::OwnerPlaces, HeroAction::VolumesYield, HeroBehaviour::Hanging))
        return true;
    if (m_eAct == HeroAct::Spin)
        return bFightsOn;
    return IgnoresSteering();
}

void CKHkQ4Hero::UpdateAttackVolumes()
{
    const std::size_t lastBody = std::min<std::size_t>(m_eHeroKind == HeroKind::Companion ? 1 : 3, GetVolumeCount());
    const bool bFirm = StandsFirm();
    for (std::size_t i = 1; i <= lastBody && i < GetVolumeCount(); ++i)
        if (CKBoundingVolumeBase* pVolume = m_apCollisionVolumes[i])
            pVolume->m_ui16VolumeMask = static_cast<u16>(bFirm ? pVolume->m_ui16VolumeMask | VolumeMask::k_Firm
                                                               : pVolume->m_ui16VolumeMask & ~VolumeMask::k_Firm);

    const bool bUnfelt = m_Flags.Has(HeroFight::VolumeArmed);
    m_Flags.Clear(HeroFight::VolumeArmed);
    if (m_Flags.Has(HeroFight::AttackLanded) && !bUnfelt)
        SetAttackVolume(false);
    if (m_eHeroKind == HeroKind::Companion)
    {
        if (m_eAct == HeroAct::AssistCling || m_eAct == HeroAct::AssistOver)
            Pages().m_pSrvCollision->EnableVolume(m_pAttackVolume);
        else
            Pages().m_pSrvCollision->DisableVolume(m_pAttackVolume);
        return;
    }
    if (m_Flags.Has(HeroState::ClipStarted))
        PlaceAttackVolume();
    WidenAttackVolume();
    UpdateBeatStrike(bUnfelt);
    if (m_eHeroKind == HeroKind::First && m_i16CurrentClip == 53)
        UpdatePoweredStrike();
}

// On the limb that strikes in the clip that has just begun.
void CKHkQ4Hero::PlaceAttackVolume()
{
    struct Strike
    {
        i16 m_i16Clip;
        i8 m_i8First; // the anchor of the first hero
        i8 m_i8Others;
    };
    static constexpr Strike k_aStrikes[] = {{34, 3, 3},  {35, 2, 2}, {36, 3, 3},  {37, 3, -1}, {39, 0, 0},
                                            {41, 6, 18}, {44, 2, 2}, {45, 18, 2}, {47, 2, 3},  {48, 19, 3},
                                            {50, 3, 2},  {51, 7, 5}, {59, 3, 2}};
    if (m_i16CurrentClip == 42 || m_i16CurrentClip == 43) // the foot of the air slam strikes until it is over
        return;
    if (m_eHeroKind == HeroKind::First && m_apCollisionVolumes.size() > k_SecondAttackVolume)
        Pages().m_pSrvCollision->DisableVolume(m_apCollisionVolumes[k_SecondAttackVolume]);

    const auto* pStrike = std::ranges::find(k_aStrikes, m_i16CurrentClip, &Strike::m_i16Clip);
    const bool bStrikes = pStrike != std::end(k_aStrikes);
    const i8 anchor = !bStrikes ? i8{-1} : m_eHeroKind == HeroKind::First ? pStrike->m_i8First : pStrike->m_i8Others;
    const f32 radius = m_i16CurrentClip == 51 ? m_FightTuning.m_fCatchStrikeRadius : GetAttackRadius();
    SetAttackVolume(anchor >= 0, anchor, radius);
}

// He throws himself at somebody: his body reaches as far as he comes in a frame, and must not meet him first.
void CKHkQ4Hero::WidenAttackVolume()
{
    const bool bSlams = m_eAct == HeroAct::AirSlam || m_eAct == HeroAct::AirSlamSlide;
    if (m_pAttackVolume && (bSlams || m_eAct == HeroAct::Dive))
        m_pAttackVolume->m_fRadius =
            (bSlams ? m_FightTuning.m_fAirSlamStrikeRadius : GetAttackRadius()) + LengthVector3(m_vDisplacement);
}

f32 CKHkQ4Hero::GetAttackRadius() const
{
    constexpr std::size_t k_AttackVolume = 6;
    return k_AttackVolume < m_afVolumeRadii.size() ? m_afVolumeRadii[k_AttackVolume] : 0.0f;
}

// Beating a held enemy, he strikes twice, however long a frame is.
void CKHkQ4Hero::UpdateBeatStrike(bool a_bUnfelt)
{
    constexpr f32 k_fWindow = 0.1f;
    if (m_i16CurrentClip != 60 || m_aAnimChannels.empty())
        return m_Flags.Clear(HeroFight::BeatStrikes);
    const f32 time = m_aAnimChannels.front().GetTime();
    const auto isIn = [=, this](f32 a_fStart)
    { return time >= a_fStart && time - m_fClipStep <= a_fStart + k_fWindow; };
    const bool bStrikes = isIn(m_FightTuning.m_fBeatStrikeTime1) || isIn(m_FightTuning.m_fBeatStrikeTime2);
    if (!bStrikes && a_bUnfelt)
        return;
    if (!bStrikes)
        SetAttackVolume(false);
    else if (!m_Flags.Has(HeroFight::BeatStrikes))
        SetAttackVolume(true, m_eHeroKind == HeroKind::First ? 3 : 2, GetAttackRadius());
    m_Flags.Set(HeroFight::BeatStrikes, bStrikes);
}

// One hand after the other.
void CKHkQ4Hero::UpdatePoweredStrike()
{
    constexpr i8 k_i8LeftHand = 2;
    constexpr i8 k_i8RightHand = 3;
    CKBoundingVolumeBase* pSecond =
        k_SecondAttackVolume < GetVolumeCount() ? m_apCollisionVolumes[k_SecondAttackVolume] : nullptr;
    if (m_Flags.Has(HeroFightState::ComboPulse))
    {
        SetAttackVolume(true, k_i8LeftHand, GetAttackRadius());
        return Pages().m_pSrvCollision->DisableVolume(pSecond);
    }
    if (pSecond && !pSecond->HasVolumeFlags(CKBoundingVolumeBase::k_Enabled))
        ArmVolume(pSecond, k_i8RightHand, GetAttackRadius());
}

// --- Struck

bool CKHkQ4Hero::CanBeHitBy(const CKBoundingVolumeBase& a_rVolume)
{
    CKBaseObject* pAttacker = a_rVolume.m_pOwner;
    auto* pEnemy = CastTo<CKHkQ4Enemy>(pAttacker);
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (IsControlled())
    {
        const auto* pDisplay = pGame ? pGame->GetHud<CKQ4InGameInterfaceCenter>(0) : nullptr;
        if ((!IsLeader() && !IsSeen()) || (pEnemy && pDisplay && pDisplay->IsHeroHidden(GetControllingPlayer())))
            return false;
    }
    else if (IsA<CKHkMecaBase>(pAttacker))
        return false;
    if (!pEnemy)
        return true;

    if (m_Flags.HasAny(HeroAux::HandsFull, HeroState::Twisting) || IsInvulnerable() || pEnemy->m_ui32HitPoints == 0 ||
        !pEnemy->m_pNode)
        return false;
    CKVector3 vFromEnemy = FlattenXZ(m_vPosition - pEnemy->m_pNode->GetWorldPosition());
    NormalizeVector3(vFromEnemy);
    if (DotVector3(vFromEnemy, pEnemy->m_pNode->GetWorldMatrix().at) < 0.0f)
        return false;

    if (!IsControlled() && !IsBusyWithOwner())
    {
        m_Flags.Set(HeroFight::Counters);
        m_pCandidateTarget = pEnemy;
    }
    if (m_eAct != HeroAct::Spin && !m_Flags.Has(HeroFight::Counters))
        return true;
    Counter(*pEnemy, vFromEnemy);
    return false;
}

// A follower who pulls or pushes something doesn't look round.
bool CKHkQ4Hero::IsBusyWithOwner() const
{
    static constexpr CKFullClassId k_aOwners[] = {CKHkBar::k_FullClassId, CKHkPressionStoneGroup::k_FullClassId,
                                                  CKHkPressionStone::k_FullClassId, CKHkPushObstacle::k_FullClassId};
    return m_pHeroOwner && std::ranges::find(k_aOwners, m_pHeroOwner->GetFullClassId()) != std::end(k_aOwners);
}

// The blow glances off him, and he strikes back.
void CKHkQ4Hero::Counter(CKHkQ4Enemy& a_rEnemy, const CKVector3& a_vFromEnemy)
{
    constexpr CKHeroMotion k_Recoil = {.m_fSpeed = 5.0f, .m_fBrake = 15.0f};
    Push(k_Recoil);
    m_ForcedSlide.m_vDirection = a_vFromEnemy;
    m_ForcedSlide.m_vWantedDirection = -a_vFromEnemy;
    m_pLastHitBy = &a_rEnemy;
    m_Flags.Set(HeroFight::CounterBegan);
    m_Flags.Set(HeroFight::SpinUsed);
}

// Until he has got up again, or something stops him before he lies.
bool CKHkQ4Hero::KeepKnockedBack() const
{
    const bool bGetsUp = m_i16CurrentClip == 32;
    const bool bStopped = !bGetsUp && m_vDisplacement == m_vCarry;
    const bool bSlides = m_Flags.Has(HeroState::OnSteepSlope) && !m_Flags.Has(HeroState::InAir);
    return m_Flags.Has(HeroState::KnockedBack) && !(bGetsUp && IsAnimationEnding(GetFrameTime())) && !bStopped &&
           !bSlides && !m_Flags.Has(HeroBehaviour::Swimming);
}
