#pragma once

// One shadow on the ground, and who casts it.

#include "core/CKApproach.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "render/curves/CKColorBlend.h"

class CNode;

struct CKShadowCaster
{
    f32 GetCameraDistance() const;
    bool IsNear() const;
    bool IsDrawn() const; // it was in the last picture, and near enough, or its shadow is always there

    CKShadowCpnt* m_pShadow = nullptr;
    CNode* m_pNode = nullptr;
    CKShadowCasterInfo* m_pInfo = nullptr;
};

class CKShadowInstance
{
public:
    explicit CKShadowInstance(const CKShadowCaster& a_rCaster); // it fades in

    // Where it lies in this frame: a quad along right and up. False: nowhere.
    bool Update(f32 a_fFrameTime, f32 a_fLift, CKMatrix& a_rPlace, CKColour& a_rColour);

    CKShadowCaster m_Caster;

private:
    bool FindGround();
    void Place(CKMatrix& a_rPlace, f32 a_fFrameTime);
    void Fade(f32 a_fFrameTime, f32 a_fScale, CKColour& a_rColour);

    CKColorBlend m_Colour;
    CKSmoothedPoint m_Normal = {k_vWorldUp, k_vWorldUp};
};
