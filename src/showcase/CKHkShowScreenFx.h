#pragma once

// Shows the screen effects one after the other, with calm in between: a tint, a ripple, a blur, a glow.

#include "core/CKHkBase.h"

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
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnBirth() override;
    void OnDeath() override;
    void Update(const CKTimer& a_rTimer) override;

    f32 m_fCalmTime = 20.0f; // seconds before each effect
    f32 m_fShowTime = 6.0f;  // of blur and glow; tint and ripple take as long as their records say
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
    f32 GetSwell() const;
    // Called in every frame of their turn, until they answer false.
    bool ShowTint(bool a_bFirst);
    bool ShowRipple(bool a_bFirst);
    bool ShowBlur(bool a_bFirst);
    bool ShowGlow(bool a_bFirst);

    u32 m_ui32Turn = 0;
    f32 m_fTime = 0.0f; // since the effect began; below 0 in the calm before it
};
