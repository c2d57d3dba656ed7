// From raster to raster. Whole numbers are the centres of pixels, hence the half pixels everywhere.

#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "render/CKPBuffer.h"
#include "render/COverlayStates.h"
#include "render/CViewManager.h"
#include "render/ScreenQuad.h"

#include <algorithm>

namespace
{
// As long as it lives, the 2D camera draws into the raster.
class RasterPass
{
public:
    explicit RasterPass(gfx::Raster& a_rTarget)
        : m_rCamera(*Pages().m_pViewManager->m_p2dCamera)
        , m_pColour(m_rCamera.GetColour())
        , m_pDepth(m_rCamera.GetDepth())
    {
        m_rCamera.SetRasters(&a_rTarget, nullptr);
        m_rCamera.Begin();
    }
    ~RasterPass()
    {
        m_rCamera.End();
        m_rCamera.SetRasters(m_pColour, m_pDepth);
    }
    RasterPass(const RasterPass&) = delete;
    RasterPass& operator=(const RasterPass&) = delete;

private:
    gfx::Camera& m_rCamera;
    const gfx::Ref<gfx::Raster> m_pColour;
    const gfx::Ref<gfx::Raster> m_pDepth;
};

// Covers the target with the source, moved by so many of its pixels.
void DrawShifted(gfx::Raster& a_rSource, const CKVector2& a_vShift, const CBlendFactors& a_rBlend, CKColour a_Color)
{
    const gfx::Raster* pTarget = gfx::Camera::GetTarget();
    if (!pTarget)
        return;
    const CKVector2 vTarget = GetSize(*pTarget);
    constexpr f32 k_fEdge = gfx::k_fScreenEdge;
    const f32 u = (a_vShift.x + 0.5f) / f32(a_rSource.m_i32Width) + k_fEdge / vTarget.x;
    const f32 v = (a_vShift.y + 0.5f) / f32(a_rSource.m_i32Height) + k_fEdge / vTarget.y;
    COverlayStates states(a_rBlend);
    gfx::DrawScreen(gfx::Primitive::Fan, MakeScreenQuad(CoverPixels(vTarget), {u, v, 1.0f + u, 1.0f + v}, a_Color), {},
                    &a_rSource);
}

i32 ToAlpha(f32 a_fShare)
{
    return a_fShare > 0.0f ? i32(std::lround(std::min(a_fShare, 1.0f) * 255.0f)) : 0;
}
} // namespace

void CKPBuffer::DrawRasterQuad(gfx::Raster* a_pRaster, const CBlendFactors& a_rBlend, CKColour a_Color)
{
    const gfx::Raster* pTarget = gfx::Camera::GetTarget();
    if (!a_pRaster || !pTarget)
        return DrawScreenQuad(a_rBlend, a_Color);
    const CKVector2 vRatio = {f32(a_pRaster->m_i32Width) / f32(pTarget->m_i32Width),
                              f32(a_pRaster->m_i32Height) / f32(pTarget->m_i32Height)};
    CKVector2 vShift;
    if (vRatio.x < 1.0f)
        vShift = vRatio * 0.5f;
    else if (vRatio.x > 1.0f)
        vShift = {vRatio.x - 1.0f, vRatio.y - 1.0f};
    DrawShifted(*a_pRaster, vShift, a_rBlend, a_Color);
}

void CKPBuffer::Downsample(i32 a_i32LastLevel)
{
    constexpr CKVector2 k_vFirstTap = {1.5f, 0.5f};
    constexpr CKVector2 k_avOtherTaps[] = {{-1.5f, -0.5f}, {0.5f, -1.5f}, {-0.5f, 1.5f}};
    constexpr u32 k_ui32Rounds = 3;
    constexpr CKColour k_Quarter = {255, 255, 255, 64};
    for (i32 level = 1; level <= a_i32LastLevel; ++level)
    {
        gfx::Raster& rSource = *GetCopy(level - 1);
        const RasterPass pass(*GetCopy(level));
        DrawShifted(rSource, k_vFirstTap, GetBlendFactors(CDrawMode::Opaque), {});
        for (u32 round = 0; round < k_ui32Rounds; ++round)
            for (const CKVector2& vTap : k_avOtherTaps)
                DrawShifted(rSource, vTap, GetBlendFactors(CDrawMode::Blended), k_Quarter);
    }
}

void CKPBuffer::RadialBlur(gfx::Raster& a_rSource, gfx::Raster& a_rTarget, const CRadialBlur& a_rBlur)
{
    const CKVector2 vSource = GetSize(a_rSource);
    const CKVector2 vTarget = GetSize(a_rTarget);
    const gfx::ScreenVertex centre = {.x = vTarget.x * a_rBlur.m_vCentre.x,
                                      .y = vTarget.y * a_rBlur.m_vCentre.y,
                                      .colour = {255, 255, 255, u8(ToAlpha(a_rBlur.m_fCentreAlpha))},
                                      .u = a_rBlur.m_vCentre.x + 0.5f / vSource.x,
                                      .v = a_rBlur.m_vCentre.y + 0.5f / vSource.y};
    const i32 layers = std::max(1, i32(a_rBlur.m_ui8LayerCount));
    const i32 edgeAlpha = ToAlpha(a_rBlur.m_fEdgeAlpha);
    const i32 alphaStep = i32(std::lround(f32(edgeAlpha) / f32(layers + 1)));
    const RasterPass pass(a_rTarget);
    for (i32 layer = 0; layer < layers; ++layer)
    {
        const f32 x = a_rBlur.m_fStartInset + f32(layer) * a_rBlur.m_fInsetStep;
        const f32 y = a_rBlur.m_fStartInset + f32(layer) * a_rBlur.m_fInsetStep * vTarget.y / vTarget.x;
        const gfx::UvRect part = {(x + 0.5f) / vSource.x, (y + 0.5f) / vSource.y, 1.0f + (0.5f - x) / vSource.x,
                                  1.0f + (0.5f - y) / vSource.y};
        const auto aCorners = MakeScreenQuad({0.0f, 0.0f, vTarget.x, vTarget.y}, part,
                                             {255, 255, 255, u8(std::max(0, edgeAlpha - layer * alphaStep))});
        COverlayStates states(GetBlendFactors(layer == 0 ? CDrawMode::Opaque : CDrawMode::Blended));
        gfx::DrawScreen(gfx::Primitive::Fan, MakeScreenFan(centre, aCorners), {}, &a_rSource);
    }
}

void CKPBuffer::KeepBrightParts(gfx::Raster& a_rSource, gfx::Raster& a_rTarget)
{
    const RasterPass pass(a_rTarget);
    DrawRasterQuad(&a_rSource, {gfx::Blend::SourceColour, gfx::Blend::Zero}, {});
}
