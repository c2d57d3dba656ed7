#include "render/CLensFlareFx.h"

#include "core/CKClass.h"
#include "platform/gfx/Camera.h"
#include "render/COverlayStates.h"
#include "render/CRenderList.h"
#include "render/CViewManager.h"
#include "render/ScreenQuad.h"
#include "render/TextureIo.h"

#include <algorithm>

static const CKClassDescriptor<CLensFlareFx> s_Descriptor;
static const CKClassDescriptor<CLensFlareData> s_DataDescriptor;

namespace
{
using Element = CLensFlareData::Element;

// Where the light stands in the picture.
struct Light
{
    Light(const CKVector2& a_vPixels, const gfx::Raster& a_rPicture)
        : m_vMiddle(GetSize(a_rPicture) * 0.5f)
        , m_vPixels(a_vPixels - m_vMiddle)
        , m_vShare{m_vPixels.x / m_vMiddle.x, m_vPixels.y / m_vMiddle.y}
    {
    }

    f32 GetOutwardness() const { return std::hypot(m_vShare.x, m_vShare.y); }

    CKVector2 m_vMiddle;
    CKVector2 m_vPixels; // from the middle
    CKVector2 m_vShare;  // the same, 1 at the border
};

CKColour GetColor(const Element& a_rElement, const Light& a_rLight)
{
    constexpr f32 k_fLeastAlpha = 200.0f;
    constexpr f32 k_fPalingPerPixel = 0.01f;
    const f32 tinting = std::min(1.0f, 2.0f * a_rLight.GetOutwardness());
    const auto tint = [&](u8 a_ui8Own, Element::Flag a_eChannel, f32 a_fShare)
    {
        const f32 target = std::ceil(std::min(255.0f, 255.0f * std::abs(a_fShare)));
        return a_rElement.m_ui8Flags & a_eChannel ? u8(std::lerp(f32(a_ui8Own), target, tinting)) : a_ui8Own;
    };
    const CKColour own = a_rElement.m_Color;
    const f32 paling = f32(own.a) * std::hypot(a_rLight.m_vPixels.x, a_rLight.m_vPixels.y) * k_fPalingPerPixel;
    return {tint(own.r, Element::k_TintsRed, a_rLight.m_vShare.x),
            tint(own.g, Element::k_TintsGreen, a_rLight.m_vShare.y),
            tint(own.b, Element::k_TintsBlue, a_rLight.m_vShare.y), u8(std::max(k_fLeastAlpha, 255.0f - paling))};
}

// In pixels.
gfx::UvRect GetPlace(const Element& a_rElement, const Light& a_rLight)
{
    constexpr f32 k_fUnitSize = 128.0f;
    f32 halfSize = a_rElement.m_fSize * k_fUnitSize * 0.5f;
    if ((a_rElement.m_ui8Flags & Element::k_SizeMask) == Element::k_GrowsOutwards)
        halfSize *= a_rLight.GetOutwardness();
    else if ((a_rElement.m_ui8Flags & Element::k_SizeMask) == Element::k_ShrinksOutwards)
        halfSize *= 1.0f - a_rLight.GetOutwardness();
    const auto [x, y] = a_rLight.m_vMiddle + a_rLight.m_vPixels * a_rElement.m_fDistance;
    return {x - halfSize, y - halfSize, x + halfSize, y + halfSize};
}
} // namespace

void CLensFlareData::Element::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Reserved, m_fDistance, m_fSize, m_vCell, m_Color, m_ui8Flags);
}

void CLensFlareData::Unload()
{
    m_aElements.clear();
    m_pTexture = nullptr;
}

void CLensFlareData::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 count = u8(m_aElements.size());
    a_rIo.Fields(m_pTexture, m_aui8Reserved, m_vCellSize, count);
    m_aElements.resize(count);
    a_rIo.Reversed(m_aElements);
    a_rIo.Fields(m_vPosition);
}

void CLensFlareFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsReading() || !a_rIo.IsIn(CKLoadContext::Level))
        return;
    SetVisible(false);
    m_pData = nullptr;
}

void CLensFlareFx::QueueForRender(const CRenderView& a_rView, f32)
{
    constexpr f32 k_fLightRadius = 0.1f;
    if (!IsVisible() || !m_pData)
        return;
    Pages().m_pViewManager->ProjectToScreen(m_pData->m_vPosition, m_vScreenPosition, true);
    if (a_rView.m_Frustum.Test({m_pData->m_vPosition, k_fLightRadius}) != gfx::Overlap::Outside)
        a_rView.m_raLists[k_ui32LateList].Add(*this);
}

void CLensFlareFx::Draw(const CKTimer&)
{
    const gfx::Ref<gfx::Raster> pCells = m_pData && m_pData->m_pTexture ? m_pData->m_pTexture->GetRaster() : nullptr;
    if (!pCells)
        return;
    const gfx::Raster& rPicture = *gfx::Camera::GetTarget();
    const Light light(m_vScreenPosition, rPicture);
    const f32 shift = pCells->m_i32Width <= rPicture.m_i32Width ? 0.5f / f32(pCells->m_i32Width) : 0.0f;
    COverlayStates states(GetBlendFactors(CDrawMode::Additive));
    for (const Element& rElement : m_pData->m_aElements)
    {
        const f32 u = rElement.m_vCell.x + shift;
        const f32 v = rElement.m_vCell.y + shift;
        const gfx::UvRect cell = {u, v, u + m_pData->m_vCellSize.x, v + m_pData->m_vCellSize.y};
        gfx::DrawScreen(gfx::Primitive::Fan, MakeScreenQuad(GetPlace(rElement, light), cell, GetColor(rElement, light)),
                        {}, pCells.Get());
    }
}
