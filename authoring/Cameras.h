#pragma once

// Cameras and shakes, for the sample data and the tests.

#include "authoring/CKLevelDraft.h"

class CKCameraSector;
class CKCameraTaskWay;
class CKCameraWay;
class CKQuakeCameraLauncher;
class CKQuakeCpnt;
class CKSplineBase;

// While the target is between the corners, it is watched from this place.
CKCameraSector* AddFixedCamera(CKLevelDraft& a_rLevel, const CKVector3& a_vEye, const CKVector3& a_vLow,
                               const CKVector3& a_vHigh, f32 a_fBlendTime = 1.0f);

// The view looks along this curve while somebody runs there, up to twice so far beside it.
CKCameraWay* AddCameraWay(CKLevelDraft& a_rLevel, const CKSplineBase& a_rCurve, f32 a_fHalfWidth, bool a_bRing = false);
CKCameraTaskWay* AddCameraTaskWay(CKLevelDraft& a_rLevel, const CKSplineBase& a_rCurve, f32 a_fHalfWidth);

// A shake that dies away: something bobs and nods, and more slowly it rolls.
CKQuakeCpnt* MakeShake(CKLevelDraft& a_rLevel, f32 a_fSeconds, f32 a_fMetres, f32 a_fDegrees);
// The view is shaken.
CKQuakeCameraLauncher* MakeJolt(CKLevelDraft& a_rLevel, f32 a_fSeconds, f32 a_fStrength);
