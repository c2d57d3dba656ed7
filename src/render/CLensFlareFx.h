#pragma once

// Spots of light on the line from a bright thing through the middle of the picture.

#include "render/CScreenFxBase.h"

class CLensFlareData : public CKClass<CLensFlareData, CKBaseObject, 13, 150>
{
public:
    struct Element
    {
        enum Flag : u8
        {
            k_TintsRed = 1 << 0, // these channels change as the light leaves the middle
            k_TintsGreen = 1 << 1,
            k_TintsBlue = 1 << 2,
            k_SizeMask = 3 << 3,
            k_GrowsOutwards = 1 << 3,
            k_ShrinksOutwards = 2 << 3,
        };

        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fDistance = 1.0f; // 1 on the light, 0 in the middle of the picture, less on the other side
        f32 m_fSize = 1.0f;     // in 128 pixels
        CKVector2 m_vCell;      // top left corner in the texture
        CKColour m_Color;       // the alpha tells how soon it pales as the light leaves the middle
        u8 m_ui8Flags = 0;      // Flag
        u8 m_ui8Reserved = 0;   // kept for the file
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<Element> m_aElements;
    gfx::Ref<gfx::Texture> m_pTexture;
    std::array<u8, 2> m_aui8Reserved = {}; // kept for the file
    CKVector2 m_vCellSize = {1.0f, 1.0f};  // of one element's picture in the texture
    CKVector3 m_vPosition;                 // of the light, in the world
};

class CLensFlareFx : public CKClass<CLensFlareFx, CScreenFxBase, 13, 109>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetVisible(bool a_bVisible) { SetFlags(k_ui32On, a_bVisible); }
    bool IsVisible() const { return m_ui32RenderFlags & k_ui32On; }

    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void Draw(const CKTimer& a_rTimer) override;

    CLensFlareData* m_pData = nullptr;

private:
    CKVector2 m_vScreenPosition; // of the light, in pixels
};
