#pragma once

// Shows a screen effect whenever the camera's target arrives at its spot, unless another one is on.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

#include <array>

class CBlurData;
class CColorizedScreenData;
class CColorizedScreenFx;
class CDistortionScreenData;
class CDistortionScreenFx;
class CHDRData;
class CPostRenderingFx;

class CKHkShowScreenFx : public CKClass<CKHkShowScreenFx, CKHkBase, 2, 340>
{
public:
    enum Effect : u8
    {
        k_Tint,
        k_Ripple,
        k_Blur,
        k_Glow,
        k_EffectCount,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void OnBirth() override;
    void OnDeath() override;
    void Update(const CKTimer& a_rTimer) override;

    std::array<CKSphere, k_EffectCount> m_aSpots;
    f32 m_fBlurOpacity = 1.0f;
    f32 m_fGlowIntensity = 0.5f;
    CColorizedScreenFx* m_pOverlay = nullptr;
    CDistortionScreenFx* m_pDistortion = nullptr;
    CPostRenderingFx* m_pPostRendering = nullptr;
    CColorizedScreenData* m_pTint = nullptr;
    CDistortionScreenData* m_pRipple = nullptr;
    CBlurData* m_pBlur = nullptr;
    CHDRData* m_pGlow = nullptr;

private:
    bool IsComplete() const;
    f32 GetSwell(f32 a_fDuration) const;
    Effect FindSpot() const; // the count: none
    // Called in every frame of their turn, until they answer false.
    bool ShowTint(bool a_bFirst);
    bool ShowRipple(bool a_bFirst);
    bool ShowBlur(bool a_bFirst);
    bool ShowGlow(bool a_bFirst);

    Effect m_eSpot = k_EffectCount;
    Effect m_eShown = k_EffectCount;
    f32 m_fTime = 0.0f; // since it began
};
