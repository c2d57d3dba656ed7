#pragma once

// Clouds that drift over the land. The layer goes with the camera: clouds appear on one side of it, out of nothing, and
// have vanished before they reach the other.
//
// It is hidden until somebody calls Restart. What it looks like then changes at once or little by little.

#include "core/CKBodyIo.h"
#include "fx/nodes/CNodeFxBase.h"

#include <array>

class CParticleGeometry;
namespace gfx
{
class ParticleTank;
}

struct CCloudSettings
{
    void TransferBody(CKBodyIo& a_rIo);

    f32 m_fAltitude = 70.0f; // above the camera
    f32 m_fVerticalScatter = 6.0f;
    f32 m_fPuffSize = 45.0f;
    f32 m_fPuffSizeVariation = 12.0f;
    f32 m_fHorizontalSpread = 30.0f; // of a cloud's puffs
    f32 m_fVerticalSpread = 6.0f;
    f32 m_fDriftSpeed = 4.0f;
    f32 m_fDriftDirection = 0.0f; // radians about the vertical
    u32 m_ui32CloudCount = 40;
    u32 m_ui32PuffCount = 7; // of each cloud
    u32 m_ui32PuffCountSpread = 2;
    CKColour m_DownwindColour; // where they vanish
    CKColour m_UpwindColour;
};

class CCloudsNodeFx : public CKClass<CCloudsNodeFx, CNodeFxBase, 11, 33>
{
public:
    static constexpr u32 k_ui32MostClouds = 100;
    static constexpr u32 k_ui32MostPuffs = 10; // of a cloud

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;

    void Restart(bool a_bVisible); // as loaded, or as last applied
    void ApplySettingsNow(const CCloudSettings& a_rSettings);
    void BlendToSettings(const CCloudSettings& a_rSettings, f32 a_fSeconds); // all but the size of puffs
    const CCloudSettings& GetSettings() const { return m_Current; }
    u32 GetLiveCount() const { return m_ui32Live; } // with those that are vanishing

    CParticleGeometry* m_pPuffs = nullptr; // one of the node's geometries
    f32 m_fHalfLength = 300.0f;            // of the square that they cross
    f32 m_fFadeSpeed = 0.1f;               // shares per second
    CCloudSettings m_Base;

private:
    struct Puff
    {
        CKVector3 m_vOffset; // -1 to 1, like the size
        f32 m_fSize = 0.0f;
        CKVector2 m_vUv; // its quarter of the texture
    };
    struct Cloud
    {
        f32 m_fDistance = 0.0f; // down the wind, from the middle
        f32 m_fHeight = 0.0f;
        f32 m_fAside = 0.0f;
        f32 m_fFade = 0.0f;
        u32 m_ui32Puffs = 0;
        std::array<Puff, k_ui32MostPuffs> m_aPuffs;
    };

    gfx::ParticleTank* GetTank() const;
    void ResetCloud(u32 a_ui32Cloud, bool a_bAtUpwindEdge, bool a_bVisible);
    void Blend(f32 a_fSeconds);
    void MatchCloudCount();
    void Drift(f32 a_fSeconds);
    void WriteTank(gfx::ParticleTank& a_rTank) const;
    CKVector3 GetCentre(const Cloud& a_rCloud) const;
    CKColour GetColour(const Cloud& a_rCloud) const;

    std::array<Cloud, k_ui32MostClouds> m_aClouds;
    CCloudSettings m_Current;
    CCloudSettings m_Start; // of the blend
    CCloudSettings m_Target;
    f32 m_fStartProgress = 0.0f;
    f32 m_fProgress = 1.0f; // 1: no blend
    f32 m_fBlendSpeed = 0.0f;
    u32 m_ui32Active = 0; // those that come again
    u32 m_ui32Live = 0;   // and, behind them, those that vanish for good
    bool m_bEnabled = false;
};
