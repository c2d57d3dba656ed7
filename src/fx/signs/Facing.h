#pragma once

// Signs hang in the world, face the viewer and may change their size with the distance.

#include "core/CKMath.h"

// As the picture lies: x to its right, y upwards, `at` towards the viewer.
CKMatrix MakeFacingFrame(const CKVector3& a_vPlace);

// 0 up to the near distance, 1 from the far one on.
f32 GetDistanceShare(f32 a_fDistance, f32 a_fNear, f32 a_fFar);
