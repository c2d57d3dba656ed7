#pragma once

// What happens to the picture of a level as a whole.

#include "core/CKMath.h"
#include "events/CKScriptValue.h"

class CKBlurFxData;
class CKDistortionFxData;
class CKFilterFxData;
class CKFlashFxData;
class CKFxDataBase;
class CKHDRFxData;
class CKLensFlareFxData;
class CKPBuffer;
class CKTimeScalingFxData;
class CKTriggerDomain;
class CNode;
class CSGBranch;
class SampleLevel;

// Gives a level its effects, with players for all of them. Once for each level.
class ScreenEffects
{
public:
    explicit ScreenEffects(SampleLevel& a_rLevel);

    void AddSun(CKVector3 a_vToSun); // it dazzles from the level's start on
    // Of chrome, on a pillar.
    CNode* AddGazingBall(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fRadius = 0.6f);

    CKFilterFxData* AddFilter(CKColour a_Color, f32 a_fSeconds); // rises to it
    CKFlashFxData* AddFlash(CKColour a_Color);
    CKHDRFxData* AddGlow(CKColour a_Color, f32 a_fIntensity);
    CKDistortionFxData* AddRipple(f32 a_fSeconds = 1.1f, f32 a_fStrength = 0.03f);
    CKBlurFxData* AddDizziness(f32 a_fSeconds = 1.0f, f32 a_fOpacity = 0.4f);
    CKLensFlareFxData* AddFlare(CKColour a_Light);
    CKTimeScalingFxData* AddSlowMotion(f32 a_fSeconds, f32 a_fSpeed);

    // Sends the data a message when somebody comes into the place, or leaves it.
    void SendOnEntering(const CKSphere& a_rPlace, CKFxDataBase& a_rFxData, u16 a_ui16Message,
                        const CKScriptValue& a_rParameter = {});
    void SendOnLeaving(const CKSphere& a_rPlace, CKFxDataBase& a_rFxData, u16 a_ui16Message,
                       const CKScriptValue& a_rParameter = {});

    CKLensFlareFxData* m_pSun = nullptr;

private:
    SampleLevel& m_rLevel;
    CKPBuffer* const m_pPBuffer;
    CKTriggerDomain& m_rDomain;
};
