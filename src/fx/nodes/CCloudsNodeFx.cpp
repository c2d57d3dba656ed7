#include "fx/nodes/CCloudsNodeFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/CParticleGeometry.h"
#include "render/CRenderList.h"
#include "render/CViewManager.h"
#include "render/TankIo.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CCloudsNodeFx> s_Descriptor;

namespace
{
constexpr f32 k_fAnywhere = 300000.0f;

f32 Ease(f32 a_fProgress)
{
    return (1.0f - std::cos(a_fProgress * k_fPi)) * 0.5f;
}

u32 Mix(u32 a_ui32A, u32 a_ui32B, f32 a_fShare)
{
    return u32(std::max(std::lerp(f64(a_ui32A), f64(a_ui32B), f64(a_fShare)), 0.0));
}
u8 Mix(u8 a_ui8A, u8 a_ui8B, f32 a_fShare)
{
    return u8(std::clamp(std::lerp(f32(a_ui8A), f32(a_ui8B), a_fShare), 0.0f, 255.0f));
}
CKColour Mix(CKColour a_A, CKColour a_B, f32 a_fShare)
{
    return {Mix(a_A.r, a_B.r, a_fShare), Mix(a_A.g, a_B.g, a_fShare), Mix(a_A.b, a_B.b, a_fShare),
            Mix(a_A.a, a_B.a, a_fShare)};
}
CCloudSettings Mix(const CCloudSettings& a_rA, const CCloudSettings& a_rB, f32 a_fShare)
{
    CCloudSettings mixed;
    for (f32 CCloudSettings::*pField :
         {&CCloudSettings::m_fAltitude, &CCloudSettings::m_fVerticalScatter, &CCloudSettings::m_fPuffSize,
          &CCloudSettings::m_fPuffSizeVariation, &CCloudSettings::m_fHorizontalSpread,
          &CCloudSettings::m_fVerticalSpread, &CCloudSettings::m_fDriftSpeed, &CCloudSettings::m_fDriftDirection})
        mixed.*pField = std::lerp(a_rA.*pField, a_rB.*pField, a_fShare);
    for (u32 CCloudSettings::*pField :
         {&CCloudSettings::m_ui32CloudCount, &CCloudSettings::m_ui32PuffCount, &CCloudSettings::m_ui32PuffCountSpread})
        mixed.*pField = Mix(a_rA.*pField, a_rB.*pField, a_fShare);
    mixed.m_DownwindColour = Mix(a_rA.m_DownwindColour, a_rB.m_DownwindColour, a_fShare);
    mixed.m_UpwindColour = Mix(a_rA.m_UpwindColour, a_rB.m_UpwindColour, a_fShare);
    return mixed;
}
} // namespace

void CCloudSettings::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fAltitude, m_fVerticalScatter, m_fPuffSize, m_fPuffSizeVariation, m_fHorizontalSpread,
                 m_fVerticalSpread, m_fDriftSpeed, m_fDriftDirection, m_ui32CloudCount, m_ui32PuffCount,
                 m_ui32PuffCountSpread, m_DownwindColour, m_UpwindColour);
}

void CCloudsNodeFx::Unload()
{
    m_pPuffs = nullptr;
    Super::Unload();
}

void CCloudsNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_fHalfLength, m_fFadeSpeed, m_Base);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPuffs);
    if (!a_rIo.IsReading())
        return;
    m_Current = m_Target = m_Base;
    m_fProgress = 1.0f;
    m_bEnabled = false;
}

void CCloudsNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    SetAlwaysDrawn(true);
}

gfx::ParticleTank* CCloudsNodeFx::GetTank() const
{
    using Tank = gfx::ParticleTank;
    constexpr u32 k_ui32Needed = Tank::k_Positions | Tank::k_Colours | Tank::k_Sizes | Tank::k_UvRects;
    Tank* pTank = m_pPuffs ? m_pPuffs->GetTank() : nullptr;
    return pTank && (GetParticleArrays(*pTank) & k_ui32Needed) == k_ui32Needed ? pTank : nullptr;
}

void CCloudsNodeFx::Restart(bool a_bVisible)
{
    m_Current = m_Base;
    m_fProgress = 1.0f;
    m_ui32Active = m_ui32Live = std::min(m_Current.m_ui32CloudCount, k_ui32MostClouds);
    for (u32 i = 0; i < m_ui32Live; ++i)
        ResetCloud(i, false, true);
    m_bEnabled = a_bVisible;
    SetHidden(!a_bVisible);
}

void CCloudsNodeFx::ApplySettingsNow(const CCloudSettings& a_rSettings)
{
    m_Base = m_Current = a_rSettings;
    m_fProgress = 1.0f;
}

// One that turns back halfway needs half the time. Before the first picture there is nothing to turn back from.
void CCloudsNodeFx::BlendToSettings(const CCloudSettings& a_rSettings, f32 a_fSeconds)
{
    constexpr f32 k_fShortest = 0.01f;
    m_fStartProgress = m_fProgress = m_fProgress > 0.0f ? std::max(1.0f - m_fProgress, 0.0f) : 0.0f;
    m_fBlendSpeed = 1.0f / std::max(a_fSeconds, k_fShortest);
    const f32 size = m_Target.m_fPuffSize;
    const f32 variation = m_Target.m_fPuffSizeVariation;
    m_Start = m_Current;
    m_Target = a_rSettings;
    m_Target.m_fPuffSize = size;
    m_Target.m_fPuffSizeVariation = variation;
}

void CCloudsNodeFx::ResetCloud(u32 a_ui32Cloud, bool a_bAtUpwindEdge, bool a_bVisible)
{
    Cloud& rCloud = m_aClouds[a_ui32Cloud];
    const f32 spread = f32(m_Current.m_ui32PuffCountSpread);
    const f32 puffs = std::floor(RandAround(f32(m_Current.m_ui32PuffCount), spread));
    rCloud.m_ui32Puffs = u32(std::clamp(puffs, 1.0f, f32(k_ui32MostPuffs)));
    rCloud.m_fFade = a_bVisible ? 1.0f : 0.0f;
    rCloud.m_fDistance = a_bAtUpwindEdge ? -m_fHalfLength : RandSpread() * m_fHalfLength;
    rCloud.m_fHeight = RandSpread() * m_Current.m_fVerticalScatter;
    rCloud.m_fAside = RandSpread() * m_fHalfLength;
    const auto pickHalf = [] { return RandFraction() < 0.5f ? 0.0f : 0.5f; };
    for (Puff& rPuff : rCloud.m_aPuffs)
        rPuff = {RandAround(CKVector3(), {1, 1, 1}), RandSpread(), {pickHalf(), pickHalf()}};
}

void CCloudsNodeFx::QueueForRender(const CRenderView& a_rView)
{
    gfx::ParticleTank* pTank = GetTank();
    if (IsHidden() || !m_bEnabled || !pTank || !a_rView.m_rTimer.IsRunning())
        return;
    m_fTimeStep = a_rView.m_rTimer.FrameTime();
    Blend(m_fTimeStep);
    MatchCloudCount();
    Drift(m_fTimeStep);
    WriteTank(*pTank);
    if (DrawGeometries(a_rView))
        Stamp();
}

void CCloudsNodeFx::Blend(f32 a_fSeconds)
{
    if (m_fProgress >= 1.0f)
        return;
    m_fProgress = std::min(m_fProgress + a_fSeconds * m_fBlendSpeed, 1.0f);
    const f32 start = Ease(m_fStartProgress);
    m_Current = m_fProgress < 1.0f ? Mix(m_Start, m_Target, (Ease(m_fProgress) - start) / (1.0f - start)) : m_Target;
}

void CCloudsNodeFx::MatchCloudCount()
{
    const u32 count = std::min(m_Current.m_ui32CloudCount, k_ui32MostClouds);
    for (; m_ui32Live < count; ++m_ui32Live)
        ResetCloud(m_ui32Live, false, false);
    m_ui32Active = count;
}

void CCloudsNodeFx::Drift(f32 a_fSeconds)
{
    // Without a speed they come and go at once.
    const f32 step = m_fFadeSpeed > 0.0f ? a_fSeconds * m_fFadeSpeed : 1.0f;
    const f32 fadeOutLine = m_fHalfLength - (m_fFadeSpeed > 0.0f ? m_Current.m_fDriftSpeed / m_fFadeSpeed : 0.0f);
    for (u32 i = 0; i < m_ui32Live; ++i)
    {
        Cloud& rCloud = m_aClouds[i];
        rCloud.m_fDistance += a_fSeconds * m_Current.m_fDriftSpeed;
        const bool stays = i < m_ui32Active && rCloud.m_fDistance < fadeOutLine;
        rCloud.m_fFade = std::clamp(rCloud.m_fFade + (stays ? step : -step), 0.0f, 1.0f);
        if (i >= m_ui32Active || stays || rCloud.m_fFade > 0.0f)
            continue;
        const f32 beyond = rCloud.m_fDistance - m_fHalfLength;
        ResetCloud(i, true, false);
        rCloud.m_fDistance += beyond;
    }
    while (m_ui32Live > m_ui32Active && m_aClouds[m_ui32Live - 1].m_fFade <= 0.0f)
        --m_ui32Live;
}

void CCloudsNodeFx::WriteTank(gfx::ParticleTank& a_rTank) const
{
    u32 next = 0;
    for (u32 i = 0; i < m_ui32Live; ++i)
    {
        const Cloud& rCloud = m_aClouds[i];
        const CKVector3 vCentre = GetCentre(rCloud);
        const CKColour colour = GetColour(rCloud);
        for (u32 j = 0; j < rCloud.m_ui32Puffs && next < a_rTank.GetCapacity(); ++j, ++next)
        {
            const Puff& rPuff = rCloud.m_aPuffs[j];
            const f32 size = m_Current.m_fPuffSize + m_Current.m_fPuffSizeVariation * rPuff.m_fSize;
            a_rTank.m_aPositions[next] = vCentre + CKVector3{rPuff.m_vOffset.x * m_Current.m_fHorizontalSpread,
                                                             rPuff.m_vOffset.y * m_Current.m_fVerticalSpread,
                                                             rPuff.m_vOffset.z * m_Current.m_fHorizontalSpread};
            a_rTank.m_aSizes[next] = {size, size};
            a_rTank.m_aUvRects[next] = {rPuff.m_vUv.x, rPuff.m_vUv.y, rPuff.m_vUv.x + 0.5f, rPuff.m_vUv.y + 0.5f};
            a_rTank.m_aColours[next] = colour;
        }
    }
    a_rTank.m_ui32Active = next;
    m_pPuffs->m_pAtomic->m_Sphere = m_pPuffs->m_pAtomic->m_WorldSphere = {{}, k_fAnywhere};
}

CKVector3 CCloudsNodeFx::GetCentre(const Cloud& a_rCloud) const
{
    const f32 cosine = std::cos(m_Current.m_fDriftDirection);
    const f32 sine = std::sin(m_Current.m_fDriftDirection);
    return Pages().m_pViewManager->m_pCameraNode->GetWorldPosition() +
           CKVector3{cosine * a_rCloud.m_fAside + sine * a_rCloud.m_fDistance,
                     m_Current.m_fAltitude + a_rCloud.m_fHeight,
                     cosine * a_rCloud.m_fDistance - sine * a_rCloud.m_fAside};
}

CKColour CCloudsNodeFx::GetColour(const Cloud& a_rCloud) const
{
    const f32 share = (a_rCloud.m_fDistance + m_fHalfLength) / std::max(2.0f * m_fHalfLength, 0.001f);
    CKColour colour = Mix(m_Current.m_UpwindColour, m_Current.m_DownwindColour, share);
    colour.a = u8(f32(colour.a) * a_rCloud.m_fFade);
    return colour;
}
