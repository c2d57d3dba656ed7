#pragma once

// Cameras and shakes, for the sample data and the tests.

#include "authoring/CKLevelDraft.h"

class CKCameraSector;
class CKQuakeCameraLauncher;

// While the target is between the corners, it is watched from this place.
CKCameraSector* AddFixedCamera(CKLevelDraft& a_rLevel, const CKVector3& a_vEye, const CKVector3& a_vLow,
                               const CKVector3& a_vHigh, f32 a_fBlendTime = 1.0f);

// A jolt that dies away: the view bobs and nods, and more slowly it rolls.
CKQuakeCameraLauncher* MakeJolt(CKLevelDraft& a_rLevel, f32 a_fSeconds, f32 a_fStrength);
