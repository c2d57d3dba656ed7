#pragma once

// What a camera shows at one moment.

#include "core/CKMath.h"

class CKBodyIo;

// A fresh one is the haze of an ordinary level.
struct CKCameraFog
{
    void TransferBody(CKBodyIo& a_rIo);

    CKColour m_Color = {228, 233, 238, 255};
    f32 m_fDensity = 0.002f;
    f32 m_fDistance = 60.0f; // per cent of the far plane
    CKColour m_BackgroundColor = {228, 233, 238, 255};
    f32 m_fBackgroundDensity = 0.0005f;
    f32 m_fBackgroundDistance = 60.0f;
    f32 m_fBackgroundDepth = 100.0f; // per cent of the background's distance that are half its depth
};

struct CKCameraLens
{
    f32 m_fFieldOfView = 60.0f; // degrees
    f32 m_fFarPlane = 500.0f;
    CKCameraFog m_Fog;
};

struct CKCameraPose
{
    CKVector3 m_vEye;
    CKVector3 m_vTargetPoint;
    f32 m_fRoll = 0.0f; // degrees
    CKCameraLens m_Lens;

    // Of a camera that watches the service's target, or at least keeps it in the picture:
    bool m_bWatching = false;
    bool m_bKeepsSubject = false;
    bool m_bClearsView = false; // nobody who gives way hides the next two, kept in the picture or not
    CKVector3 m_vSubject;       // the point of the target that must stay in sight
    CKVector3 m_vSecond;        // that of the second player's hero, or the same one
    f32 m_fCarried = 0.0f;      // how much of the target's way the eye goes along, 0 to 1
};

CKCameraPose MixPoses(const CKCameraPose& a_rA, const CKCameraPose& a_rB, f32 a_fShare);

// The level unit vector of a heading, which counts in radians from z towards x.
inline CKVector3 GetHeadingVector(f32 a_fHeading)
{
    return {std::sin(a_fHeading), 0.0f, std::cos(a_fHeading)};
}

// How much of its way something has gone that closes in on a goal at this rate per second.
inline f32 GetClosedShare(f32 a_fRate, f32 a_fSeconds)
{
    return -std::expm1(-a_fRate * a_fSeconds);
}
