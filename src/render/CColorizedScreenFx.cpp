#include "render/CColorizedScreenFx.h"

#include "core/CKBits.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"

static const CKClassDescriptor<CColorizedScreenFx> s_Descriptor;
static const CKClassDescriptor<CColorizedScreenData> s_DataDescriptor;

namespace
{
constexpr u32 k_ui32FadeShift = 10;
constexpr u32 k_ui32LayerShift = 12;
constexpr u32 k_ui32ListOverInterface = 21;
constexpr u32 k_aui32LayerLists[] = {k_ui32LateList, k_ui32LateList, k_ui32ListBehindVideo, k_ui32ListOverInterface};

using Channels = std::array<f32, 4>;

Channels GetChannels(CKColour a_Color)
{
    return {f32(a_Color.r), f32(a_Color.g), f32(a_Color.b), f32(a_Color.a)};
}

f32 GetDistance(const Channels& a_rafA, const Channels& a_rafB)
{
    f32 sum = 0.0f;
    for (std::size_t i = 0; i < a_rafA.size(); ++i)
        sum += (a_rafB[i] - a_rafA[i]) * (a_rafB[i] - a_rafA[i]);
    return std::sqrt(sum);
}

f32 GetSpeed(f32 a_fDistance, f32 a_fTime)
{
    constexpr f32 k_fAtOnce = 0.000001f; // seconds
    return a_fDistance / (a_fTime > k_fAtOnce ? a_fTime : k_fAtOnce);
}
} // namespace

void CColorizedScreenFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsReading() || !a_rIo.IsIn(CKLoadContext::Level))
        return;
    SetOn(false);
    m_pData = nullptr;
}

void CColorizedScreenFx::Start(CKColour a_ColorA, CDrawMode a_eMode, Layer a_eLayer, Fade a_eFade, CKColour a_ColorB,
                               f32 a_fTimeThere, f32 a_fTimeBack)
{
    m_pData = nullptr;
    SetBits(m_ui32RenderFlags, u32(a_eFade), k_ui32FadeShift, 2);
    SetBits(m_ui32RenderFlags, u32(a_eLayer), k_ui32LayerShift, 2);
    SetFlags(k_StaysOn, false);
    m_eDrawMode = a_eMode;
    m_ColorA = m_CurrentColor = a_ColorA;
    m_ColorB = a_ColorB;
    m_TargetColor = a_eFade == Fade::None ? a_ColorA : a_ColorB;
    m_afCurrent = GetChannels(a_ColorA);
    const f32 distance = GetDistance(m_afCurrent, GetChannels(a_ColorB));
    m_fSpeed = GetSpeed(distance, a_fTimeThere);
    m_fSpeedBack = GetSpeed(distance, a_fTimeBack);
}

void CColorizedScreenFx::StartFromData(CColorizedScreenData& a_rData)
{
    using Data = CColorizedScreenData;
    const bool upper = a_rData.m_ui8Flags & Data::k_UpperLayer;
    const Layer eLayer = a_rData.m_ui8Flags & Data::k_InWorld ? (upper ? Layer::OverEffects : Layer::UnderEffects)
                                                              : (upper ? Layer::OverVideo : Layer::BehindVideo);
    Start(a_rData.m_ColorA, a_rData.m_eDrawMode, eLayer, a_rData.m_eFade, a_rData.m_ColorB, a_rData.m_fTimeThere,
          a_rData.m_fTimeBack);
    SetFlags(k_IgnoresPause, a_rData.m_ui8Flags & Data::k_IgnoresPause);
    SetFlags(k_StaysOn, a_rData.m_ui8Flags & Data::k_StaysOn);
    m_pData = &a_rData;
}

CColorizedScreenFx::Fade CColorizedScreenFx::GetFade() const
{
    return Fade(m_ui32RenderFlags >> k_ui32FadeShift & 3);
}

CColorizedScreenFx::Layer CColorizedScreenFx::GetLayer() const
{
    return Layer(m_ui32RenderFlags >> k_ui32LayerShift & 3);
}

bool CColorizedScreenFx::IsActive()
{
    return GetLayer() < Layer::BehindVideo || CRenderer::IsOverlayDrawn();
}

void CColorizedScreenFx::QueueForRender(const CRenderView& a_rView, f32)
{
    if (!IsOn())
        return;
    const CKTimer& rTimer = a_rView.m_rTimer;
    if (GetFade() == Fade::There || GetFade() == Fade::ThereAndBack)
        AdvanceFade(rTimer.IsRunning() || m_ui32RenderFlags & k_IgnoresPause ? rTimer.FrameTime() : 0.0f);
    a_rView.m_raLists[k_aui32LayerLists[u8(GetLayer())]].Add(*this);
}

void CColorizedScreenFx::AdvanceFade(f32 a_fFrameTime)
{
    if (m_CurrentColor == m_TargetColor)
    {
        if (GetFade() == Fade::ThereAndBack && m_TargetColor == m_ColorB)
        {
            m_TargetColor = m_ColorA;
            m_fSpeed = m_fSpeedBack;
        }
        else if (!(m_ui32RenderFlags & k_StaysOn))
            SetOn(false);
    }
    if (m_CurrentColor != m_TargetColor)
        ApproachTarget(a_fFrameTime * m_fSpeed);
}

void CColorizedScreenFx::ApproachTarget(f32 a_fStep)
{
    const Channels afTarget = GetChannels(m_TargetColor);
    const f32 distance = GetDistance(m_afCurrent, afTarget);
    const f32 share = a_fStep < distance ? a_fStep / distance : 1.0f;
    for (std::size_t i = 0; i < afTarget.size(); ++i)
        m_afCurrent[i] = std::lerp(m_afCurrent[i], afTarget[i], share);
    m_CurrentColor = {u8(m_afCurrent[0]), u8(m_afCurrent[1]), u8(m_afCurrent[2]), u8(m_afCurrent[3])};
}

void CColorizedScreenFx::ComputeSortKey()
{
    m_fSortKey = GetLayer() == Layer::UnderEffects || GetLayer() == Layer::BehindVideo ? k_fFirstInList : 0.0f;
}

void CColorizedScreenFx::Draw(const CKTimer&)
{
    if (IsOn())
        DrawScreenQuad(GetBlendFactors(m_eDrawMode), m_CurrentColor);
}

void CColorizedScreenData::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ColorA, m_ColorB, m_fTimeThere, m_fTimeBack, m_eDrawMode, m_eFade, m_ui8Flags);
}
