#include "core/CKAngles.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "hero/CKHkQ4Hero.h"
#include "input/CKVibrationData.h"
#include "mechanisms/CKHkMecaBase.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CKVolumeMask.h"

// What his body leaves behind: particles, ribbons along his blows, and blasts where something strikes.

namespace
{
// Of his effect objects; the first ones are his feet's.
enum BodyEffect : std::size_t
{
    k_TakesControl = 2, // the companion's: top speed
    k_Bumps = 5,
    k_TopSpeed = 6,
    k_PowerBegins = 7,
    k_PowerEnds = 8,
    k_FirstPower = 9,
    k_SecondPower = 10,
    k_TwisterBegins = 11, // two
};
constexpr u8 k_ui8TopSpeedLevel = 3;
constexpr i32 k_i32TwisterClip = 55;
constexpr std::size_t k_TrailCount = 5;

bool DrawsTrail(std::size_t a_Trail, HeroKind a_eKind, i32 a_i32Clip, bool a_bTopSpeed)
{
    if (a_eKind == HeroKind::Companion)
        return a_Trail == 0 && a_bTopSpeed;
    const bool bFirst = a_eKind == HeroKind::First;
    switch (a_Trail)
    {
    case 0:
        return a_i32Clip == 35 || a_i32Clip == 44 || (bFirst && a_i32Clip == 53);
    case 1:
        return a_i32Clip == 34 || a_i32Clip == 36 || (bFirst && (a_i32Clip == 37 || a_i32Clip == 53));
    case 2:
        return a_bTopSpeed;
    case 3:
        return a_i32Clip == 39 || a_i32Clip == 41;
    default:
        return a_i32Clip == 45 || a_i32Clip == 48;
    }
}
} // namespace

// --- Particles

// Each frame anew: they are born where these places are now.
void CKHkQ4Hero::EmitAt(std::size_t a_Effect, bool a_bOn, std::initializer_list<HeroAnchor> a_aeAnchors)
{
    CParticlesNodeFx* pNode = GetListItem(m_apEffectObjects, a_Effect);
    if (!pNode)
        return;
    if (!a_bOn)
        return pNode->SetEmitting(false);
    for (const HeroAnchor eAnchor : a_aeAnchors)
    {
        const CSGHotSpot* pAnchor = FindAnchor(eAnchor);
        CKVector3 vPoint;
        if (pAnchor && pAnchor->GetWorldPosition(vPoint))
            pNode->AddTrailParticle(vPoint);
    }
}

void CKHkQ4Hero::Burst(std::size_t a_Effect, const CKVector3& a_vPoint)
{
    if (CParticlesNodeFx* pNode = GetListItem(m_apEffectObjects, a_Effect))
        pNode->StartBurst(a_vPoint);
}

void CKHkQ4Hero::UpdateHeroEffects()
{
    using enum HeroAnchor;
    const bool bTopSpeed =
        m_ui8SpeedLevel == k_ui8TopSpeedLevel && !m_Flags.HasAny(HeroState::InAir, HeroMode::InWater);
    if (m_eHeroKind == HeroKind::Companion)
        return EmitAt(k_TakesControl, bTopSpeed, {Root});
    EmitAt(k_TopSpeed, bTopSpeed, {LeftFoot, RightFoot});

    const CKVector3 vMiddle = m_vPosition + k_vWorldUp * (0.5f * m_fHeight);
    const bool bTakesControl = m_Flags.Has(HeroMode::RoleChanged) && IsControlled() &&
                               !m_Flags.HasAny(HeroState::Restarted, HeroAction::QuietSwitch);
    if (bTakesControl || m_Flags.Has(HeroAction::LeadTaken))
        Burst(k_TakesControl, vMiddle);
    if (m_Flags.Has(HeroState::Bumped) && m_pTouchedVolume && IsA<CKHkMecaBase>(m_pTouchedVolume->m_pOwner))
        Burst(k_Bumps, m_vTouchPoint);

    if (HasPower() != m_Flags.Has(HeroFight::HadPower))
        Burst(HasPower() ? k_PowerBegins : k_PowerEnds, vMiddle);
    EmitAt(k_FirstPower, m_Flags.Has(HeroFight::Power1), {LeftHand, RightHand});
    EmitAt(k_SecondPower, m_Flags.Has(HeroFight::Power2), {LeftHand, RightHand});
    for (const std::size_t side : {0, 1})
        EmitAt(k_TwisterBegins + side, m_i16CurrentClip == k_i32TwisterClip, {side == 0 ? LeftHand : RightHand});
}

// --- Ribbons

void CKHkQ4Hero::UpdateHeroTrails()
{
    if (!m_Flags.Has(HeroState::ClipStarted))
        return;
    const bool bTopSpeed = m_ui8SpeedLevel == k_ui8TopSpeedLevel;
    for (std::size_t i = 0; i < std::min(k_TrailCount, m_apTrailHolders.size()); ++i)
        if (m_apTrailHolders[i])
            m_apTrailHolders[i]->SetRecording(0, DrawsTrail(i, m_eHeroKind, m_i16CurrentClip, bTopSpeed));
}

// --- Blasts

void CKHkQ4Hero::PlayBlast(CKFxDataBase* a_pBlast, const CKMatrix& a_rPlace, bool a_bStrikes)
{
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    auto* pBlast = pEffects ? pEffects->Take<CKExplosionNodeFx>(a_pBlast, this) : nullptr;
    if (!pBlast)
        return;
    pBlast->SetMatrix(a_rPlace, this);
    if (a_bStrikes)
    {
        pBlast->SetVolumeOwner(this, this);
        pBlast->SetVolumeKind(VolumeKind::k_Hero, this);
        pBlast->SetVolumeMask(VolumeMask::k_Strikes | VolumeMask::k_Touches | VolumeMask::k_Attacks, this);
    }
    pBlast->Start(this);
    pBlast->Release(this);
}

void CKHkQ4Hero::PlayBlast(CKFxDataBase* a_pBlast, const CKVector3& a_vPlace, bool a_bStrikes)
{
    CKMatrix place;
    SetMatrixPosition(place, a_vPlace);
    PlayBlast(a_pBlast, place, a_bStrikes);
}

void CKHkQ4Hero::SetEffectPlayer(CKFxDataBase* a_pBlast, Felt a_eFelt) const
{
    auto* pBlast = CastTo<CKExplosionFxData>(a_pBlast);
    if (!pBlast)
        return;
    if (a_eFelt == Felt::ByAll)
        pBlast->SetPad(CKVibrationData::k_ui8AllPads);
    else
        pBlast->SetPad(a_eFelt == Felt::ByHisPlayer && IsControlled() ? m_ui8PlayerSlot : CKVibrationData::k_ui8NoPad);
}

// It strikes like a blow of his. With power it is a larger kind.
void CKHkQ4Hero::SpawnExplosion(const CKVector3& a_vPoint, u8 a_ui8Kind, bool a_bPlayerColoured)
{
    constexpr u8 k_ui8OnlyKind = 5; // has no larger one
    constexpr u32 k_ui32FirstAttack = static_cast<u32>(HeroAttack::FirstExplosion) - 1;
    constexpr u32 k_ui32FirstLarge = 2;
    u32 kind = a_ui8Kind;
    if (kind != k_ui8OnlyKind)
        kind += IsPotionActive() ? 2 : HasPower() ? 1 : 0;
    auto* pBlast = CastTo<CKExplosionFxData>(GetListItem(m_apExplosionFx, kind));
    if (!pBlast)
        return;
    pBlast->SetShockWaveVolumeValue(kind + k_ui32FirstAttack);
    SetEffectPlayer(pBlast, a_bPlayerColoured          ? Felt::ByHisPlayer
                            : kind >= k_ui32FirstLarge ? Felt::ByAll
                                                       : Felt::ByNobody);
    PlayBlast(pBlast, a_vPoint, true);
}

void CKHkQ4Hero::ShowBlasts()
{
    if (m_Flags.Has(HeroState::Hit) && m_vLastHitPoint != CKVector3())
    {
        SetEffectPlayer(m_pHitSparkFx, Felt::ByHisPlayer);
        PlayBlast(m_pHitSparkFx, m_vLastHitPoint);
    }
    if (m_Flags.Has(HeroAction::DiveLanded) && !m_Flags.Has(HeroSystem::GroundSwallows))
        SpawnExplosion(m_vPosition, 1, false);
    if (m_Flags.Has(HeroFight::Rebounds))
        PlayBlast(m_pReboundFx, m_vPosition);
    if (m_eAct == HeroAct::JumpSlam && m_Flags.Has(HeroState::Landed))
    {
        SpawnExplosion(m_vPosition, 2, false);
        PlayBlast(m_pJumpSlamFx, m_vPosition);
    }
    if (m_eAct == HeroAct::CatchFall && m_Flags.Has(HeroState::ClipStarted))
        PlayBlast(m_pCatchFx, m_vPosition);
    if (m_Flags.Has(HeroFight::CounterBegan) && m_eHeroKind != HeroKind::Companion)
        ShowCounter();
}

// The enemy's blow glances off to both sides of him.
void CKHkQ4Hero::ShowCounter()
{
    const auto* pEnemy = CastTo<CKHkBase>(m_pLastHitBy);
    if (!pEnemy || !pEnemy->m_pNode)
        return;
    const CKVector3 vAway = GetLevelWay(pEnemy->m_pNode->GetWorldPosition(), m_vPosition);
    const CKVector3 vSide = CrossVector3(k_vWorldUp, vAway);
    for (const f32 side : {1.0f, -1.0f})
    {
        const f32 angle = f32(m_FightTuning.m_ui16CounterFxAngle) * k_fDegreesToRadians;
        CKMatrix place;
        MakeFrameFromAt(place, vAway * std::cos(angle) + vSide * (side * std::sin(angle)), k_vWorldUp);
        SetMatrixPosition(place, m_vPosition + vSide * (side * m_FightTuning.m_fCounterFxDistance) +
                                     k_vWorldUp * m_FightTuning.m_fCounterFxHeight);
        PlayBlast(m_pCounterFx, place);
    }
}
