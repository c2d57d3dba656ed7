// What is seen of the potion, one thing after the other.

#include "camera/CKQuakeCameraLauncher.h"
#include "camera/CKSrvCamera.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CSGHotSpot.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

// --- Bolts from his hand out of the picture

static CKVector3 GetHand(const CKHeroAccess& a_rHero)
{
    constexpr u32 k_ui32Hand = 4;
    CKVector3 vHand;
    const CSGHotSpot* pHand = a_rHero.GetAnchor(k_ui32Hand);
    return pHand && pHand->GetWorldPosition(vHand) ? vHand : a_rHero.GetPosition() + k_vWorldUp;
}

void CKGrpQ4LevelPotion::StrikeArc()
{
    constexpr f32 k_fLongest = 12.0f;
    const CKHeroAccess* pDrinker = GetDrinker();
    m_pArc = pDrinker ? Pages().m_pSrvFx->Take<CKElectricArcNodeFx>(&m_ArcData, this) : nullptr;
    if (!m_pArc)
        return;
    const CKVector3 vHand = GetHand(*pDrinker), vWay = {0.5f - RandFraction(), 1.0f, 0.5f - RandFraction()};
    const CKFrustumPlane& rTop = Pages().m_pSrvCamera->m_aPlanes[CKSrvCamera::k_TopPlane];
    const f32 slope = DotVector3(vWay, rTop.m_vNormal);
    const f32 distance = slope > 0.01f ? 1.0f - rTop.GetDistance(vHand) / slope : k_fLongest;
    m_pArc->SetEndPoints(vHand, vHand + vWay * (distance > 0.0f ? std::min(distance, k_fLongest) : k_fLongest), this);
}

void CKGrpQ4LevelPotion::UpdateArc(f32 a_fSeconds)
{
    m_fArcTimeLeft -= a_fSeconds;
    if (!m_pArc)
        return;
    if (const CKHeroAccess* pDrinker = GetDrinker(); pDrinker && !m_pArc->IsIdle())
        return m_pArc->SetStartPoint(GetHand(*pDrinker), this);
    m_pArc->Release(this);
    m_pArc = nullptr;
    if (m_fArcTimeLeft > 0.0f)
        StrikeArc();
}

// --- The cloud. What is left of it stays around him.

constexpr f32 k_fNearly = 0.02f; // there it has its size

void CKGrpQ4LevelPotion::SetCloudSize(f32 a_fSize, f32 a_fParticleSize) const
{
    if (m_pCloudParticles)
        m_pCloudParticles->SetParticleSize({a_fSize, a_fSize}, {a_fParticleSize, a_fParticleSize});
}

void CKGrpQ4LevelPotion::UpdateCloud(f32 a_fSeconds)
{
    constexpr f32 k_fSwellRate = 10.0f;
    if (m_pCloudParticles)
        m_pCloudParticles->SetEmitting(true);
    if (m_eStage == Stage::CloudCollapses)
        return CollapseCloud(a_fSeconds);
    if (m_eStage != Stage::CloudSwells)
        return;
    m_fCloudTimer += a_fSeconds;
    const f32 grown = 1.0f - std::exp(-k_fSwellRate * m_fCloudTimer);
    const f32 size = m_fCloudBaseSize + grown * m_fCloudSizeAmp;
    const bool bSwollen = size > m_fCloudSizeAmp - k_fNearly;
    SetCloudSize(bSwollen ? m_fCloudSizeAmp : size, m_fCloudBaseParticleSize + grown * m_fCloudParticleSizeAmp);
    if (!bSwollen)
        return;
    m_eStage = Stage::CloudCollapses;
    m_fCloudTimer = m_fCloudHoldTime;
    AttachHero();
    SetAura(true);
}

void CKGrpQ4LevelPotion::CollapseCloud(f32 a_fSeconds)
{
    m_fCloudTimer -= a_fSeconds;
    const f32 left = 1.0f - std::exp(-m_fCloudShrinkRate * std::max(m_fCloudTimer, 0.0f));
    SetCloudSize(left * m_fCloudSizeAmp, left * m_fCloudParticleSizeAmp);
    if (left * m_fCloudSizeAmp >= m_fCloudBaseSize + k_fNearly)
        return;
    SetCloudSize(m_fCloudBaseSize, m_fCloudBaseParticleSize);
    BeginStep(0);
    if (m_pQuake)
        m_pQuake->Launch();
    if (m_pArc)
        m_pArc->ReleaseAndStop(this);
    m_pArc = nullptr;
    m_fArcTimeLeft = 0.0f;
    m_fFlashTimer = -1.0f;
    m_fCrackleTimer = m_fCrackleMaxInterval;
}

void CKGrpQ4LevelPotion::SetAura(bool a_bOn)
{
    for (CParticlesNodeFx* pNode : m_apAura)
        if (pNode)
            pNode->SetEmitting(a_bOn);
    if (std::exchange(m_bAuraOn, a_bOn) == a_bOn || !m_pVibration)
        return;
    m_pVibration->m_pOwner = this;
    if (a_bOn)
        Pages().m_pInput->StartVibration(*m_pVibration);
}

// --- What follows it

void CKGrpQ4LevelPotion::BeginStep(u8 a_ui8Step)
{
    m_eStage = Stage::Steps;
    m_ui8Step = a_ui8Step;
    m_fStepTimer = m_afStepDelays[a_ui8Step];
    PlayEffect(m_EndFlash);
}

void CKGrpQ4LevelPotion::UpdateSteps(f32 a_fSeconds)
{
    constexpr f32 k_fChest = 0.8f;
    if (m_pStepNode)
        m_pStepNode->SetPosition(GetDrinkerPosition() + k_vWorldUp * k_fChest);
    m_fStepTimer -= a_fSeconds;
    if (m_fStepTimer > 0.0f)
        return;
    SetAura(false);
    if (m_ui8Step >= m_afStepDelays.size())
    {
        m_eStage = Stage::Storm;
        return;
    }
    if (m_ui8Step == 0)
    {
        m_eWave = Wave::Waits;
        m_fQuakeTimer = 0.0f;
    }
    if (m_pStepNode)
        m_pStepNode->StartBurst();
    ++m_ui8Step;
    m_fStepTimer = m_ui8Step < m_afStepDelays.size() ? m_afStepDelays[m_ui8Step] : 0.0f;
    PlaySound(k_StepSound, false, true);
}

// --- The wave that throws others back

void CKGrpQ4LevelPotion::PlaceSphere(f32 a_fRadius) const
{
    constexpr f32 k_fLeastRadius = 0.001f;
    m_pSphere->SetPosition(GetDrinkerPosition());
    m_pSphere->m_fRadius = std::max(a_fRadius, k_fLeastRadius);
}

void CKGrpQ4LevelPotion::UpdateWave(f32 a_fSeconds)
{
    constexpr f32 k_fFirstRadius = 0.05f;
    if (m_eWave == Wave::Waits)
    {
        m_fQuakeTimer += a_fSeconds;
        if (m_fQuakeTimer < m_fQuakeDelay)
            return;
        m_eWave = Wave::Grows;
        m_fSphereRadius = k_fFirstRadius;
        if (m_pQuake)
            m_pQuake->Launch();
        if (m_pSphere)
        {
            PlaceSphere(m_fSphereRadius);
            m_pSphere->UpdateWorldMatrix();
            Pages().m_pSrvCollision->EnableTargetVolume(m_pSphere);
        }
    }
    else if (m_eWave == Wave::Grows && m_fSphereRadius < m_fSphereMaxRadius && m_fSphereGrowth > 0.0f)
    {
        m_fSphereRadius += a_fSeconds * m_fSphereGrowth;
        if (m_pSphere)
            PlaceSphere(m_fSphereRadius);
    }
    else if (m_eWave == Wave::Grows)
    {
        EndWave();
        PlaySound(k_StormSound, true);
    }
}

void CKGrpQ4LevelPotion::EndWave()
{
    m_eWave = Wave::None;
    Pages().m_pSrvCollision->DisableTargetVolume(m_pSphere);
    if (m_pVibration)
        Pages().m_pInput->StopVibration(this, m_pVibration->m_ui8Key);
}

// --- The storm

void CKGrpQ4LevelPotion::Thunder(f32 a_fSeconds)
{
    m_fFlashTimer -= a_fSeconds;
    if (m_pFlashParticles && m_fFlashTimer < 0.0f)
    {
        const CKVector3& v = m_pFlashParticles->GetPosition();
        m_pFlashParticles->SetPosition({v.x, m_fFlashHeight, v.z});
        m_pFlashParticles->StartBurst();
        m_fFlashTimer = m_fFlashInterval;
    }
    m_fCrackleTimer -= a_fSeconds;
    if (m_fCrackleTimer > 0.0f)
        return;
    PlaySound(k_CrackleSound);
    m_fCrackleTimer = RandFraction() * m_fCrackleMaxInterval;
}
