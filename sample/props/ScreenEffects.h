#pragma once

// What happens to the picture of a level as a whole.

#include "core/CKMath.h"

class CColorizedScreenFx;
class CDistortionScreenFx;
class CKHkShowScreenFx;
class CKPBuffer;
class CLensFlareFx;
class CNode;
class CPostRenderingFx;
class CSGBranch;
class SampleLevel;

// Gives a level its effects, all switched off. Once for each level.
class ScreenEffects
{
public:
    explicit ScreenEffects(SampleLevel& a_rLevel);

    void AddSun(CKVector3 a_vToSun);
    CKHkShowScreenFx* AddShow(); // of tint, ripple, blur and glow; the caller says where
    // Of chrome, on a pillar.
    CNode* AddGazingBall(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fRadius = 0.6f);

private:
    SampleLevel& m_rLevel;
    CKPBuffer* const m_pPBuffer;
    CColorizedScreenFx* const m_pOverlay;
    CDistortionScreenFx* const m_pDistortion;
    CPostRenderingFx* const m_pPostRendering;
    CLensFlareFx* const m_pLensFlare;
};
