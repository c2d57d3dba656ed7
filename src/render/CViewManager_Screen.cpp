// What covers the whole picture: gamma, and a coloured or textured rectangle.

#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "render/COverlayStates.h"
#include "render/CViewManager.h"
#include "render/ScreenQuad.h"

#include <algorithm>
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
    const gfx::Raster* pTarget = gfx::Camera::GetTarget();
    if (!pTarget)
        return;
    constexpr f32 k_fEdge = gfx::k_fScreenEdge;
    const f32 fWidth = static_cast<f32>(pTarget->m_i32Width);
    const f32 fHeight = static_cast<f32>(pTarget->m_i32Height);
    const auto aCorners = MakeScreenQuad({k_fEdge, k_fEdge, k_fEdge + fWidth, k_fEdge + fHeight}, {}, a_Color);
    const COverlayStates states(a_rBlend);
    if (!a_pCentre)
    {
        gfx::DrawScreen(gfx::Primitive::Fan, aCorners, {}, a_pTexture);
        return;
    }
    const gfx::ScreenVertex centre = {.x = a_pCentre->m_vPosition.x,
                                      .y = a_pCentre->m_vPosition.y,
                                      .rhw = 1.0f / Pages().m_pViewManager->m_pMainCamera->m_fNear,
                                      .colour = a_pCentre->m_Color,
                                      .u = (a_pCentre->m_vPosition.x - k_fEdge) / fWidth,
                                      .v = (a_pCentre->m_vPosition.y - k_fEdge) / fHeight};
    const gfx::ScreenVertex aFan[] = {centre, aCorners[0], aCorners[1], aCorners[2], aCorners[3], aCorners[0]};
    gfx::DrawScreen(gfx::Primitive::Fan, aFan, {}, a_pTexture);
}
