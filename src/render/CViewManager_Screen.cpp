// What covers the whole picture: gamma, and a coloured or textured rectangle.

#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Immediate.h"
#include "render/COverlayStates.h"
#include "render/CViewManager.h"

#include <algorithm>
#include <array>
#include <cmath>

bool CViewManager::SetGamma(f32 a_fGamma)
{
    if (!m_bDeviceGamma)
        return false;
    m_fGamma = std::clamp(a_fGamma, 0.0f, 2.0f);
    const f32 fBase = m_fGamma >= 1.0f ? m_fGamma * 5.0f - 4.0f : m_fGamma * 0.99f + 0.01f;
    gfx::GammaRamp ramp;
    for (u32 i = 0; i < ramp[0].size(); ++i)
        ramp[0][i] = static_cast<u16>(std::pow(static_cast<f32>(i) / 255.0f, 1.0f / fBase) * 65535.0f);
    ramp[1] = ramp[2] = ramp[0];
    gfx::SetGammaRamp(ramp);
    return true;
}

void DrawScreenQuad(const CBlendFactors& a_rBlend, CKColour a_Color, gfx::Raster* a_pTexture,
                    const CScreenQuadCentre* a_pCentre)
{
    const gfx::Camera* pCamera = gfx::Camera::GetCurrent();
    if (!pCamera)
        return;
    const f32 fWidth = static_cast<f32>(gfx::Camera::GetTarget()->m_i32Width);
    const f32 fHeight = static_cast<f32>(gfx::Camera::GetTarget()->m_i32Height);
    const auto place = [&](f32 a_fX, f32 a_fY, f32 a_fInvDepth, CKColour a_VertexColor) -> gfx::ScreenVertex
    {
        // Whole numbers are pixel centres: a texture as large as the picture covers it pixel by pixel.
        return {a_fX, a_fY, 0.0f, a_fInvDepth, a_VertexColor, (a_fX + 0.5f) / fWidth, (a_fY + 0.5f) / fHeight};
    };
    std::array<gfx::ScreenVertex, 6> aFan;
    u32 ui32Count = 0;
    if (a_pCentre)
        aFan[ui32Count++] =
            place(a_pCentre->m_vPosition.x, a_pCentre->m_vPosition.y, 1.0f / pCamera->m_fNear, a_pCentre->m_Color);
    const CKVector2 avCorners[] = {{0.0f, 0.0f}, {0.0f, fHeight}, {fWidth, fHeight}, {fWidth, 0.0f}, {0.0f, 0.0f}};
    for (const CKVector2& vCorner : avCorners)
        aFan[ui32Count++] = place(vCorner.x, vCorner.y, 1.0f, a_Color);

    COverlayStates states(a_rBlend);
    gfx::DrawScreen(gfx::Primitive::Fan, std::span(aFan).first(ui32Count), {}, a_pTexture);
}
