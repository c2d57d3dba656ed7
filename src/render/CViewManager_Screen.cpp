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
    const CKVector2 vSize = GetSize(*pTarget);
    const auto aCorners = MakeScreenQuad(CoverPixels(vSize), {}, a_Color);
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
                                      .u = (a_pCentre->m_vPosition.x - gfx::k_fScreenEdge) / vSize.x,
                                      .v = (a_pCentre->m_vPosition.y - gfx::k_fScreenEdge) / vSize.y};
    gfx::DrawScreen(gfx::Primitive::Fan, MakeScreenFan(centre, aCorners), {}, a_pTexture);
}
