#pragma once

// The picture of a widget: a coloured rectangle with a texture, which a file can replace.

#include "platform/gfx/Canvas.h"
#include "render/CDrawMode.h"
#include "ui/widgets/CWidget2dBase.h"

#include <string>

class CBillboardPart2d
{
public:
    virtual ~CBillboardPart2d() = default;

    void Release(); // empty again
    void TransferBody(CKBodyIo& a_rIo);

    virtual void SetColor(CKColour a_Color);
    void SetSize(const CKVector2& a_vSize) { m_vSize = a_vSize; }
    void ScaleSize(const CKVector2& a_vFactor);
    void SetUV(const std::array<CKVector2, 4>& a_aUvs) { m_Brush.m_aUvs = a_aUvs; }
    void SetTexture(gfx::Ref<gfx::Texture> a_pTexture) { m_Brush.m_pTexture = std::move(a_pTexture); }
    gfx::Texture* GetTexture() const { return m_Brush.m_pTexture.Get(); }

    // Shows the PNG file of that name below the data root, read on a worker; every brush with the same texture shows it
    // too. False: another one is being read, or there is no texture to take it.
    bool LoadPicture(const std::string& a_sName, bool a_bWait);
    static bool IsPictureLoaderIdle();

    CRect2d GetRect(const CWidget2dBase& a_rPlace) const;
    void Draw(const CWidget2dBase& a_rPlace) const;

    gfx::Brush m_Brush;
    CKColour m_Color = {255, 255, 255, 255};
    CKColour m_OutlineColor = {255, 255, 255, 255};
    CKVector2 m_vSize;
    bool m_bWidthOfScreen = false; // the width is a part of the picture's; else of its height, so that squares stay so
    bool m_bOutline = false;
    CDrawMode m_eDrawMode = CDrawMode::Blended;
};
