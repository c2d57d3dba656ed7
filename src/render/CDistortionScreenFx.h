#pragma once

// Pulls the picture towards a point for a few seconds. It needs a copy of the picture, so CPostRenderingFx draws it.

#include "platform/gfx/Immediate.h"
#include "render/CScreenFxBase.h"
#include "render/curves/CKKeyArray.h"

class CSGMovable;

class CDistortionScreenData : public CKClass<CDistortionScreenData, CKBaseObject, 13, 50>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    // As it looks at this time, around the target or the middle of the picture. False: it is over.
    bool Draw(f32 a_fTime, const CSGMovable* a_pTarget);
    f32 GetStrength(f32 a_fTime) const; // 0 outside the curve

    u8 m_ui8GridSize = 10; // points along each side of the picture
    f32 m_fDuration = 2.0f;
    f32 m_fFalloff = 0.002f;    // of the pull, with the distance from the centre
    f32 m_fRadiusScale = 0.02f; // what is pulled this far hides the picture; what is pulled less lets it through
    CKColour m_Color;
    CKKeyArray m_Curve = {{{0.0f, 0.0f}, {1.0f, 0.0f}}}; // the pull over time, in widths of the picture
    CKVector3 m_vOffset;                                 // from the target

private:
    void BuildGrid();
    CKVector2 GetCentre(const CSGMovable* a_pTarget) const;
    void PullGrid(const CKVector2& a_vCentre, f32 a_fStrength, const gfx::Raster& a_rPicture);

    std::vector<gfx::ScreenVertex> m_aVertices; // row by row
    std::vector<u16> m_aui16Indices;            // one strip
};

class CDistortionScreenFx : public CKClass<CDistortionScreenFx, CScreenFxBase, 13, 49>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetData(CDistortionScreenData* a_pData); // starts it anew; null switches it off
    void Stop();

    void Draw(const CKTimer& a_rTimer) override;

    f32 m_fTime = 0.0f;
    CSGMovable* m_pTarget = nullptr;
    CDistortionScreenData* m_pData = nullptr;
};
