#include "enemies/CKHkQ4Enemy.h"

#include "camera/CKCameraBeacon.h"
#include "core/CKAngles.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKEnemyResourceSet.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "hero/CKHeroAccess.h"
#include "input/CKVibrationData.h"
#include "render/CAnimatedNode.h"
#include "render/curves/CKQuakeCpntUpdater.h"

#include <algorithm>
#include <cmath>

// What is seen and heard of him, besides his clips.

void CKHkQ4Enemy::UpdatePresentation(const CKTimer& a_rTimer)
{
    ShowGrabMarker(a_rTimer.m_afTime[CKTimer::k_GameTime]);
    WarnOfBlow(a_rTimer.FrameTime());
    ShakeModel(a_rTimer.FrameTime());
    if (m_ui32Flags & k_Jumps)
        RemoveShadowCaster();
    else
        UpdateShadow();
}

// A star over his head wobbles and spins while somebody could grab him.
void CKHkQ4Enemy::ShowGrabMarker(f32 a_fTime)
{
    constexpr f32 k_fWobble = 7.5f, k_fSpin = 5.25f, k_fTilt = 0.3f;
    const CKEnemyResourceSet* pResources = GetResources();
    CNode* pMarker = pResources ? GetListItem(pResources->m_apNodes, 0) : nullptr;
    if (!pMarker)
        return;
    const bool bShown = CanBeGrabbed();
    pMarker->SetHidden(!bShown);
    if (!bShown)
        return;
    CKVector3 vUp = {-k_fTilt * std::sin(k_fWobble * a_fTime), 1.0f, -k_fTilt * std::cos(k_fWobble * a_fTime)};
    NormalizeVector3(vUp);
    pMarker->AlignUpAxisWithRight(vUp, {std::sin(k_fSpin * a_fTime), 0.0f, std::cos(k_fSpin * a_fTime)});
    pMarker->SetPosition({0.0f, m_ui8Type == k_Giant ? 0.3f : 0.6f, 0.0f});
}

void CKHkQ4Enemy::WarnOfBlow(f32 a_fFrameTime)
{
    constexpr std::size_t k_WarningBurst = 1, k_LastWarningBurst = 2;
    if (m_Run.m_fWarningTime <= 0.0f)
        return;
    m_Run.m_fWarningInterval -= a_fFrameTime;
    m_Run.m_fWarningTime -= a_fFrameTime;
    if (m_Run.m_fWarningInterval > 0.0f)
        return;
    m_Run.m_fWarningInterval = std::max(0.0f, m_Run.m_fWarningInterval + GetTuning().m_fWarningInterval);
    const bool bLast = m_Run.m_fWarningTime <= m_Run.m_fWarningLength * GetTuning().m_fWarningFraction;
    TriggerEffect(bLast ? k_LastWarningBurst : k_WarningBurst, m_vPosition + k_vWorldUp * 0.1f);
}

// As if the blast shook him from where it was.
void CKHkQ4Enemy::ShakeModel(f32 a_fFrameTime)
{
    CNode* pModel = GetModel();
    if (!m_pQuake || !m_pQuake->m_bActive || !pModel)
        return;
    CKQuakeChannels afChannels;
    m_pQuake->Evaluate(afChannels, a_fFrameTime, 1.0f);
    CKMatrix basis;
    if (const CKVector3 vWay = GetLevelWay(m_vPosition, m_Run.m_vQuakeOrigin); vWay != CKVector3())
        MakeFrameFromAt(basis, vWay, k_vWorldUp);
    CKMatrix toNode;
    InvertMatrix(toNode, m_pNode->m_Frame.m_Modelling);
    ConcatMatrixAfter(basis, toNode);
    CKQuakeCpntUpdater::ApplyToNode(afChannels, *pModel, &basis);
    ScaleModel();
}

// --- Sounds

// By what he has in his hands: four for the wind-up, then the blow's.
std::size_t CKHkQ4Enemy::ChooseVoiceSound(bool a_bStrikes) const
{
    static constexpr std::size_t k_aRakes[] = {21, 16, 26};
    const u32 ui32Variant = std::min(GetTuning().m_ui32Variant, 2u);
    const std::size_t first = m_ui8Type == k_Thrower ? 16
                              : IsBarrel()           ? (ui32Variant == 1 ? 21 : 16)
                                                     : k_aRakes[ui32Variant];
    return first + (a_bStrikes ? 4 : GetOneOfFour());
}

std::size_t CKHkQ4Enemy::GetOneOfFour()
{
    return static_cast<std::size_t>(RandInt()) >> 13;
}

// Where the music counts, those who are struck belong to it. While somebody plays on them, they sound by his notes.
void CKHkQ4Enemy::PlayHitVoice()
{
    const CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get();
    if (pGroup && pGroup->IsZoneOfKind(CKQ4FightZoneCpnt::k_MusicZone) && !pGroup->IsAnybodyPlaying())
        PlaySound(2 + GetOneOfFour(), m_Run.m_fVoicePitch);
}

void CKHkQ4Enemy::PlayThrownSound()
{
    PlaySound(9 + GetOneOfFour());
}

// --- Bursts and ribbons

// What a hero has done to him, that hero's player feels.
void CKHkQ4Enemy::PlayEffect(CKExplosionFxData* a_pEffect, const CKVector3& a_vPoint)
{
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    auto* pBurst = pEffects ? pEffects->Take<CKExplosionNodeFx>(a_pEffect, this) : nullptr;
    if (!pBurst)
        return;
    const auto* pHero = CastTo<CKHeroAccess>(m_pLastAttacker);
    a_pEffect->SetPad(pHero && pHero->IsControlled() ? pHero->GetControllingPlayer() : CKVibrationData::k_ui8NoPad);
    pBurst->SetPosition(a_vPoint, this);
    pBurst->Start(this);
    pBurst->Release(this);
}

std::array<CKVector3, 2> CKHkQ4Enemy::GetTrailPoints(std::size_t a_Trail) const
{
    static constexpr std::size_t k_aRakes[][2] = {{8, 7}, {14, 15}, {16, 17}};
    static constexpr std::size_t k_aOthers[][2] = {{8, 7}, {11, 12}, {13, 14}};
    const auto& rSpots = m_ui8Type == k_Rake || m_ui8Type == k_Giant ? k_aRakes[a_Trail] : k_aOthers[a_Trail];
    return {GetHotSpotPosition(rSpots[0]), GetHotSpotPosition(rSpots[1])};
}

void CKHkQ4Enemy::SetTrail(Trail a_eTrail, bool a_bOn)
{
    if (!a_bOn)
    {
        StopTrail(a_eTrail);
        if (a_eTrail == k_BodyTrail)
            m_ui32Flags &= ~k_FliesOff;
        return;
    }
    const auto [vA, vB] = GetTrailPoints(a_eTrail);
    StartTrail(a_eTrail, vA, vB);
}

void CKHkQ4Enemy::FollowTrail(Trail a_eTrail)
{
    const auto [vA, vB] = GetTrailPoints(a_eTrail);
    UpdateTrail(a_eTrail, vA, vB);
}

// He is out of it, and everybody shall see that.
void CKHkQ4Enemy::FlyOff()
{
    SetTrail(k_BodyTrail, true);
    m_ui32Flags |= k_FliesOff;
    PlayEffect(GetTuning().m_pTrailEffect, m_vPosition);
    PlayThrownSound();
    SetBeaconActive(false);
}
