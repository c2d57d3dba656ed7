#pragma once

// Small copies of the picture of the world, for whatever mirrors, bends or blurs it. All P-buffers share them, on the
// main thread; a picture is only copied when somebody queues one.

#include "render/CGraphicSubManagerBase.h"

// Layers of a picture, each a little larger than the one before.
struct CRadialBlur
{
    u8 m_ui8LayerCount = 1;
    CKVector2 m_vCentre = {0.5f, 0.5f}; // stays in place; from the top left, 0 to 1
    f32 m_fStartInset = 0.0f;           // pixels of the source that the first layer leaves out at each side
    f32 m_fInsetStep = 0.0f;            // and so many more for each further one
    f32 m_fEdgeAlpha = 1.0f;
    f32 m_fCentreAlpha = 1.0f;
};

class CKPBuffer : public CKClass<CKPBuffer, CGraphicSubManagerBase, 13, 13>
{
public:
    static constexpr i32 k_i32LevelCount = 4; // each half as wide and high as the one before
    static constexpr i32 k_i32TinyLevel = -1; // of work rasters: 8 by 8

    ~CKPBuffer() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    // The rasters go with the last P-buffer that releases them. Reading one acquires them, unloading it releases them.
    void Acquire();
    void Release();

    bool IsActive() override { return false; }
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void ComputeSortKey() override { m_fSortKey = k_fFirstInList; }
    void Draw(const CKTimer& a_rTimer) override; // copies the picture into level 0

    // A work raster as large as a level. Answers its index.
    static u32 RequestRaster(i32 a_i32Level);
    static void UpdateRasters(); // makes what is missing, and all of them anew for a picture of another size
    // Null before the first copy.
    static gfx::Raster* GetCopy(i32 a_i32Level);
    static gfx::Raster* GetWorkRaster(u32 a_ui32Index);
    // Something solid was drawn after the copy. It would vanish under effects that put the copy over the picture.
    static void MarkCopyOutdated();

    // Covers the picture of the camera that is drawing; without a raster, in the plain colour.
    static void DrawRasterQuad(gfx::Raster* a_pRaster, const CBlendFactors& a_rBlend, CKColour a_Color);

    // These work while no camera draws.
    static void Grab(gfx::Raster& a_rTarget);
    static void RefreshCopy();                  // if it is outdated
    static void Downsample(i32 a_i32LastLevel); // every level up to this one from the one before
    static void RadialBlur(gfx::Raster& a_rSource, gfx::Raster& a_rTarget, const CRadialBlur& a_rBlur);
    static void KeepBrightParts(gfx::Raster& a_rSource, gfx::Raster& a_rTarget); // squares every channel

    gfx::Ref<gfx::Texture> m_pTexture; // shows level 0 to materials

private:
    bool m_bAcquired = false;
};
