#pragma once

// Works on the finished picture of the world: blurs it along the camera's motion, lets the distortion bend it, and
// makes it glow.

#include "core/CKCpntBase.h"
#include "render/CKPBuffer.h"
#include "render/CScreenFxBase.h"

class CBlurData : public CKClass<CBlurData, CKBaseObject, 13, 10>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    CKColour GetColor() const { return m_Color; }

    CDrawMode m_eDrawMode = CDrawMode::Blended;
    CKColour m_Color;
    f32 m_fOpacity = 1.0f;
    CRadialBlur m_Layers;

    u8 m_ui8FollowsMotion = 0; // 1: as strong as the camera moves, by these factors:
    f32 m_fCentreShift = 0.0f; // into a turn
    f32 m_fForwardFactor = 0.0f;
    f32 m_fTurnFactor = 0.0f;
    f32 m_fForwardDivisor = 1.0f; // speed times forward factor at which it is fully seen
};

// The glow.
class CHDRData : public CKClass<CHDRData, CKCpntBase, 13, 21>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    CKColour GetColor() const { return m_Color; }

    f32 m_fIntensity = 0.0f; // 0 to 1
    CDrawMode m_eDrawMode = CDrawMode::Additive;
    CKColour m_Color;
    u8 m_ui8BrightPass = 0; // 1: bright parts glow much more than dark ones
};

class CPostRenderingFx : public CKClass<CPostRenderingFx, CScreenFxBase, 13, 14>
{
public:
    enum EffectFlag : u32 // in m_ui32RenderFlags
    {
        k_Blur = 1 << 8,
        k_Glow = 1 << 9,
        k_Copy = 1 << 10, // has the picture copied even without an effect
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void Draw(const CKTimer& a_rTimer) override;

    CKPBuffer* m_pPBuffer = nullptr;
    CGraphicSubManagerBase* m_pLinkedEffect = nullptr; // drawn between blur and glow while it is on
    u32 m_ui32BlurLevel = 0;                           // of the copy that is blurred
    CBlurData* m_pBlurData = nullptr;
    CHDRData* m_pHDRData = nullptr;

private:
    bool IsLinkedEffectOn() const;
    void RememberCamera();
    f32 FollowCamera(CRadialBlur& a_rLayers, const CKTimer& a_rTimer) const;
    f32 MakeBlur(gfx::Raster& a_rTarget, const CKTimer& a_rTimer) const;
    gfx::Raster* MakeGlow() const;

    static constexpr u32 k_ui32NoRaster = ~0u;
    u32 m_ui32BlurRaster = k_ui32NoRaster; // work rasters of the P-buffer
    u32 m_ui32GlowRaster = k_ui32NoRaster;
    CKVector3 m_vPreviousPosition; // of the camera
    CKVector3 m_vPreviousAt = {0.0f, 0.0f, 1.0f};
};
