#include "ui/menu/CKMenuAnimations.h"

#include "core/CKClass.h"
#include "core/CKLastFirst.h"
#include "core/CKQuaternion.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "ui/CManager2d.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CWidget2dBase.h"

#include <algorithm>
#include <cmath>
#include <limits>

static bool IsSeen(const CFlashHotSpot* a_pHotSpot)
{
    return a_pHotSpot && !a_pHotSpot->IsOff();
}

void CKMenuNodeAnim::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pHotSpot, m_pNode, m_vAmplitude, m_vFrequency, m_vPhase, m_fRatePeak, m_Rate.speed, m_fScalePeak,
                 m_Scale.speed, m_fBaseScale);
}

void CKMenuNodeAnim::Reset()
{
    m_fTime = 0.0f;
    m_Rate.target = m_Rate.current = 1.0f;
    m_Scale.target = m_Scale.current = 1.0f;
    if (m_pNode)
        m_pNode->SetHidden(true);
}

// The flat camera looks the other way, so models are mirrored in depth.
void CKMenuNodeAnim::Animate(f32 a_fSeconds)
{
    if (!m_pNode || !IsSeen(m_pHotSpot))
        return;
    m_fTime += ApproachValue(m_Rate, a_fSeconds) * a_fSeconds;
    const auto swing = [=, this](f32 CKVector3::*a_pAxis)
    { return std::sin(m_vFrequency.*a_pAxis * m_fTime - m_vPhase.*a_pAxis) * m_vAmplitude.*a_pAxis; };
    CKQuaternion rotation;
    if (m_vAmplitude != CKVector3() && m_vFrequency != CKVector3())
        QuatFromEulerDegrees(rotation, {swing(&CKVector3::x), swing(&CKVector3::y), swing(&CKVector3::z)});
    CKMatrix matrix;
    QuatToMatrix(rotation, matrix);
    const f32 scale = ApproachValue(m_Scale, a_fSeconds) * m_fBaseScale;
    ScaleMatrixAxesXYZ(matrix, scale, scale, -scale);
    const f32 stretch = CManager2d::k_fStageAspect / Pages().m_pManager2d->m_fAspect;
    for (CKVector3* pAxis : {&matrix.right, &matrix.up, &matrix.at})
        pAxis->x *= stretch;
    SetMatrixPosition(matrix, m_pNode->m_Frame.m_Modelling.position);
    m_pNode->SetModellingMatrix(matrix);
    if (m_Rate.current == m_fRatePeak)
        m_Rate.target = 1.0f;
    if (m_Scale.current == m_fScalePeak)
        m_Scale.target = 1.0f;
}

void CKMenuWidgetAnim::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pHotSpot, m_pWidget, m_vAmplitude, m_vFrequency, m_vPhase, m_PulseScale.speed, m_PulseRate.speed,
                 m_fPulseScalePeak, m_fPulseRatePeak, m_fRate);
}

void CKMenuWidgetAnim::Reset()
{
    m_bWobbleOn = m_bPulseOn = m_bRateOn = false;
    m_fTime = 0.0f;
    m_fBase = 1.0f;
    m_PulseScale.target = m_PulseScale.current = 1.0f;
    m_PulseRate.target = m_PulseRate.current = 1.0f;
}

void CKMenuWidgetAnim::StartWobble()
{
    m_bWobbleOn = true;
    m_fTime = 0.0f;
}

void CKMenuWidgetAnim::StartPulse()
{
    if (!m_bPulseOn)
        m_PulseScale.current = m_PulseRate.current = 1.0f;
    m_bPulseOn = true;
    m_PulseScale.target = m_fPulseScalePeak;
    m_PulseRate.target = m_fPulseRatePeak;
}

void CKMenuWidgetAnim::Animate(f32 a_fSeconds)
{
    if (!m_pWidget || !IsSeen(m_pHotSpot))
        return;
    f32 rate = m_bRateOn ? m_fRate : 1.0f;
    if (m_bPulseOn)
    {
        ApproachValue(m_PulseScale, a_fSeconds);
        rate *= ApproachValue(m_PulseRate, a_fSeconds);
    }
    m_fTime += rate * a_fSeconds;
    CKVector2 vScale = {m_fBase, m_fBase};
    if ((m_bWobbleOn || m_bPulseOn) && m_vAmplitude != CKVector2() && m_vFrequency != CKVector2())
        vScale = vScale + CKVector2{std::sin(m_fTime * m_vFrequency.x - m_vPhase.x) * m_vAmplitude.x,
                                    std::sin(m_fTime * m_vFrequency.y - m_vPhase.y) * m_vAmplitude.y};
    if (m_bPulseOn)
        vScale = vScale * m_PulseScale.current;
    m_pWidget->m_vScale = {std::abs(vScale.x), std::abs(vScale.y)};
    if (m_PulseScale.current == m_PulseScale.target && m_PulseRate.current == m_PulseRate.target)
        m_bPulseOn = false;
}

void CKMenuTimedEffect::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pEffect, m_pShowKey, m_pHideKey, m_fDuration, m_pHotSpot);
}

void CKMenuTimedEffect::SetOn(bool a_bOn)
{
    constexpr f32 k_fShortest = std::numeric_limits<f32>::min(); // until the next frame
    m_fTimeLeft = a_bOn ? std::max(m_fDuration, k_fShortest) : 0.0f;
    if (!m_pEffect)
        return;
    m_pEffect->SetEmitting(a_bOn);
    if (a_bOn)
        m_pEffect->SetHidden(false);
}

void CKMenuMarkerGroup::TransferBody(CKBodyIo& a_rIo)
{
    u32 ui32Capacity = static_cast<u32>(m_aMarkers.size());
    u32 ui32Fixed = m_ui32FirstFree;
    a_rIo.Fields(m_pEffect, m_ui32FirstFree, ui32Capacity, ui32Fixed);
    if (ui32Capacity != m_aMarkers.size() || m_ui32FirstFree > m_aMarkers.size() || ui32Fixed > m_aMarkers.size())
    {
        a_rIo.MarkDamaged("has markers that its class has no room for");
        m_ui32FirstFree = ui32Fixed = 0;
    }
    for (u32 i = 0; i < ui32Fixed; ++i)
        a_rIo.Fields(m_aMarkers[i].m_pPlace);
}

void CKMenuMarkerGroup::Clear()
{
    for (std::size_t i = 0; i < m_aMarkers.size(); ++i)
    {
        m_aMarkers[i].m_vOffset = {};
        if (i >= m_ui32FirstFree)
            m_aMarkers[i].m_pPlace = nullptr;
    }
}

bool CKMenuMarkerGroup::Add(CKFlashObjectBase* a_pPlace, CKVector2 a_vOffset)
{
    for (std::size_t i = m_ui32FirstFree; i < m_aMarkers.size(); ++i)
        if (!m_aMarkers[i].m_pPlace)
        {
            m_aMarkers[i] = {a_pPlace, a_vOffset};
            return true;
        }
    return false;
}

void CKMenuMarkerGroup::Show(bool a_bPaused)
{
    if (!m_pEffect)
        return;
    m_pEffect->ClearPoints();
    bool bAny = false;
    for (const Marker& rMarker : m_aMarkers)
        if (CFlashPlacement placement; rMarker.m_pPlace && rMarker.m_pPlace->GetPlacement(placement))
        {
            const f32 right = rMarker.m_vOffset.x / Pages().m_pManager2d->m_fAspect;
            bAny |= m_pEffect->AddParticle(
                {placement.m_vPosition.x + right, placement.m_vPosition.y + rMarker.m_vOffset.y, 0.0f});
        }
    m_pEffect->SetEmitting(bAny && !a_bPaused);
    m_pEffect->SetHidden(a_bPaused);
    if (m_bClearAfterFrame)
        Clear();
}

void CKMenuAnimations::TransferBody(CKBodyIo& a_rIo)
{
    TransferLastFirst<u32>(a_rIo, m_NodeAnims);
    TransferLastFirst<u32>(a_rIo, m_WidgetAnims);
    TransferLastFirst<u32>(a_rIo, m_TimedEffects);
    for (CKMenuMarkerGroup& rGroup : m_MarkerGroups)
        a_rIo.Fields(rGroup);
}

void CKMenuAnimations::Reset()
{
    for (CKMenuNodeAnim& rAnim : m_NodeAnims)
        rAnim.Reset();
    for (CKMenuWidgetAnim& rAnim : m_WidgetAnims)
        rAnim.Reset();
    for (CKMenuTimedEffect& rEffect : m_TimedEffects)
        rEffect.SetOn(false);
}

void CKMenuAnimations::ResetMarkers()
{
    for (CKMenuMarkerGroup& rGroup : m_MarkerGroups)
    {
        rGroup.Clear();
        if (rGroup.m_pEffect)
            rGroup.m_pEffect->StopAndClear();
    }
}

void CKMenuAnimations::CoverMarkers(bool a_bCovered)
{
    for (CKMenuMarkerGroup& rGroup : m_MarkerGroups)
        if (rGroup.m_pEffect)
            rGroup.m_pEffect->SetFlags(CSGLeaf::k_Covered, a_bCovered);
}

// One message may start and stop the same effect.
void CKMenuAnimations::OnMessage(const CKBaseObject* a_pKey, bool a_bInBlockedFrame)
{
    for (CKMenuTimedEffect& rEffect : m_TimedEffects)
    {
        if (!a_bInBlockedFrame && IsSeen(rEffect.m_pHotSpot) && rEffect.m_pShowKey == a_pKey)
            rEffect.SetOn(true);
        if (rEffect.m_pHideKey == a_pKey)
            rEffect.SetOn(false);
    }
}

void CKMenuAnimations::Animate(f32 a_fSeconds, const CKFlashUI& a_rMovie)
{
    if (!a_rMovie.IsPlaying())
        return;
    for (CKMenuNodeAnim& rAnim : m_NodeAnims)
        rAnim.Animate(a_fSeconds);
    for (CKMenuWidgetAnim& rAnim : m_WidgetAnims)
        rAnim.Animate(a_fSeconds);
    const bool bPaused = a_rMovie.HasFlag(CKFlashUI::k_Paused);
    for (CKMenuTimedEffect& rEffect : m_TimedEffects)
        if (rEffect.m_fTimeLeft > 0.0f)
        {
            rEffect.m_fTimeLeft -= a_fSeconds;
            if (rEffect.m_fTimeLeft <= 0.0f || bPaused)
                rEffect.SetOn(false);
        }
    for (CKMenuMarkerGroup& rGroup : m_MarkerGroups)
        rGroup.Show(bPaused);
}

CKMenuWidgetAnim* CKMenuAnimations::FindWidgetAnim(const CKBaseObject* a_pWidget)
{
    const auto anim = std::ranges::find(m_WidgetAnims, a_pWidget, &CKMenuWidgetAnim::m_pWidget);
    return a_pWidget && anim != m_WidgetAnims.end() ? &*anim : nullptr;
}
