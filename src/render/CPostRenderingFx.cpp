#include "render/CPostRenderingFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKSavingManager.h"
#include "platform/gfx/Camera.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGMovable.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CPostRenderingFx> s_Descriptor;
static const CKClassDescriptor<CBlurData> s_BlurDescriptor;
static const CKClassDescriptor<CHDRData> s_GlowDescriptor;

namespace
{
constexpr i32 k_i32GlowLevel = 3;

// These records spend four bytes on it.
void TransferDrawMode(CKBodyIo& a_rIo, CDrawMode& a_reMode)
{
    u32 mode = u32(a_reMode);
    a_rIo.Fields(mode);
    a_reMode = CDrawMode(mode & 3);
}

CKColour WithOpacity(CKColour a_Color, f32 a_fOpacity)
{
    a_Color.a = a_fOpacity > 0.0f ? u8(std::min(a_fOpacity, 1.0f) * 255.0f) : 0;
    return a_Color;
}

const CKMatrix& GetCameraPlace()
{
    return Pages().m_pViewManager->m_pCameraNode->GetWorldMatrix();
}
} // namespace

void CBlurData::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    TransferDrawMode(a_rIo, m_eDrawMode);
    a_rIo.Fields(m_ui8FollowsMotion, m_fCentreShift, m_fForwardFactor, m_fTurnFactor, m_fForwardDivisor, m_fOpacity);
    a_rIo.Fields(m_Layers.m_fStartInset, m_Layers.m_fInsetStep, m_Layers.m_fEdgeAlpha, m_Layers.m_fCentreAlpha,
                 m_Layers.m_ui8LayerCount, m_Color);
}

void CHDRData::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fIntensity);
    TransferDrawMode(a_rIo, m_eDrawMode);
    a_rIo.Fields(m_Color, m_ui8BrightPass);
}

void CPostRenderingFx::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsReading())
    {
        m_pBlurData = nullptr;
        m_pHDRData = nullptr;
    }
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pPBuffer, m_pLinkedEffect, m_ui32BlurLevel);
    a_rIo.Unused<i32>(k_i32GlowLevel);
    if (!a_rIo.IsReading())
        return;
    if (m_ui32BlurLevel >= CKPBuffer::k_i32LevelCount || IsA<CPostRenderingFx>(m_pLinkedEffect))
    {
        a_rIo.MarkDamaged("asks for a copy that doesn't exist, or draws itself");
        m_ui32BlurLevel = 0;
        m_pLinkedEffect = nullptr;
    }
    if (m_pPBuffer)
        Pages().m_pGraphic->m_pRenderer->AddUpdateManager(*m_pPBuffer);
}

void CPostRenderingFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level || !m_pPBuffer)
        return;
    m_ui32BlurRaster = CKPBuffer::RequestRaster(i32(m_ui32BlurLevel));
    m_ui32GlowRaster = CKPBuffer::RequestRaster(k_i32GlowLevel);
    m_vPreviousPosition = {};
    m_vPreviousAt = {0.0f, 0.0f, 1.0f};
}

void CPostRenderingFx::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave != CKLoadContext::Level)
        return;
    Pages().m_pSavingManager->AddObject(this);
    if (m_pPBuffer)
        m_pPBuffer->RegisterForSave(a_eSave);
}

bool CPostRenderingFx::IsLinkedEffectOn() const
{
    return m_pLinkedEffect && m_pLinkedEffect->m_ui32RenderFlags & k_ui32On;
}

void CPostRenderingFx::RememberCamera()
{
    m_vPreviousPosition = GetCameraPlace().position;
    m_vPreviousAt = GetCameraPlace().at;
}

void CPostRenderingFx::QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq)
{
    if (!m_pPBuffer || !(m_ui32RenderFlags & (k_Blur | k_Glow | k_Copy) || IsLinkedEffectOn()))
        return RememberCamera();
    m_pPBuffer->QueueForRender(a_rView, a_fMaxDistanceSq);
    a_rView.m_raLists[k_ui32LateList].Add(*this);
}

void CPostRenderingFx::Draw(const CKTimer& a_rTimer)
{
    gfx::Raster* pBlur = CKPBuffer::GetWorkRaster(m_ui32BlurRaster);
    if (!pBlur) // the picture can't be copied
        return;
    const bool blur = m_pBlurData && m_ui32RenderFlags & k_Blur;
    const bool glow = m_pHDRData && m_ui32RenderFlags & k_Glow;

    gfx::Camera& rCamera = *gfx::Camera::GetCurrent();
    rCamera.End();
    CKPBuffer::RefreshCopy();
    CKPBuffer::Downsample(glow ? k_i32GlowLevel : blur ? i32(m_ui32BlurLevel) : 0);
    const f32 blurOpacity = blur ? MakeBlur(*pBlur, a_rTimer) : 0.0f;
    gfx::Raster* pGlow = glow ? MakeGlow() : nullptr;
    RememberCamera();
    rCamera.Begin();

    if (blur)
        CKPBuffer::DrawRasterQuad(pBlur, GetBlendFactors(m_pBlurData->m_eDrawMode),
                                  WithOpacity(m_pBlurData->GetColor(), blurOpacity));
    if (IsLinkedEffectOn())
        m_pLinkedEffect->Draw(a_rTimer);
    if (glow)
        CKPBuffer::DrawRasterQuad(pGlow, GetBlendFactors(m_pHDRData->m_eDrawMode),
                                  WithOpacity(m_pHDRData->GetColor(), m_pHDRData->m_fIntensity));
}

// Answers how much of it is to be seen.
f32 CPostRenderingFx::MakeBlur(gfx::Raster& a_rTarget, const CKTimer& a_rTimer) const
{
    CRadialBlur layers = m_pBlurData->m_Layers;
    const f32 strength = m_pBlurData->m_ui8FollowsMotion == 1 ? FollowCamera(layers, a_rTimer) : 1.0f;
    CKPBuffer::RadialBlur(*CKPBuffer::GetCopy(i32(m_ui32BlurLevel)), a_rTarget, layers);
    return m_pBlurData->m_fOpacity * strength;
}

// Spreads the layers as far as the camera has moved since the last picture. Answers the strength, 0 to 1.
f32 CPostRenderingFx::FollowCamera(CRadialBlur& a_rLayers, const CKTimer& a_rTimer) const
{
    constexpr f32 k_fShortestFrame = 0.01f;
    const CBlurData& rData = *m_pBlurData;
    const CKMatrix& rPlace = GetCameraPlace();
    const f32 perSecond = 1.0f / std::max(a_rTimer.FrameTime(), k_fShortestFrame);
    const CKVector3 vTurn = InverseRotateVector(rPlace, rPlace.at - m_vPreviousAt) * perSecond;
    const f32 speed = DotVector3(rPlace.position - m_vPreviousPosition, rPlace.at) * perSecond;
    const f32 turning = std::abs(rData.m_fTurnFactor) * std::max(std::abs(vTurn.x), std::abs(vTurn.y));
    const f32 advancing = std::abs(rData.m_fForwardFactor * speed);
    a_rLayers.m_vCentre = {0.5f - rData.m_fCentreShift * vTurn.x, 0.5f - rData.m_fCentreShift * vTurn.y};
    a_rLayers.m_fInsetStep *= std::max(turning, advancing);
    return std::min(1.0f, std::max(turning, advancing / rData.m_fForwardDivisor));
}

gfx::Raster* CPostRenderingFx::MakeGlow() const
{
    gfx::Raster* pSmallest = CKPBuffer::GetCopy(k_i32GlowLevel);
    if (m_pHDRData->m_ui8BrightPass != 1)
        return pSmallest;
    gfx::Raster* pBright = CKPBuffer::GetWorkRaster(m_ui32GlowRaster);
    CKPBuffer::KeepBrightParts(*pSmallest, *pBright);
    return pBright;
}
