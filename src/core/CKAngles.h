#pragma once

// Angles and directions on the level ground. Radians; headings as HeadingAngle has them.

#include "core/CKMath.h"

#include <span>

f32 WrapAnglePositive(f32 a_fAngle);                                     // 0 to two pi, which is 0
f32 WrapAngleSigned(f32 a_fAngle);                                       // -pi to pi, which is -pi
CKVector3 GetLevelWay(const CKVector3& a_vFrom, const CKVector3& a_vTo); // a unit; nothing from straight above
f32 GetHeadingDelta(const CKVector3& a_vFrom, const CKVector3& a_vTo);   // 0 to two pi, as headings grow

// The direction becomes level and a unit. Nothing happens to one without length, or without an angle.
void RotateAboutY(CKVector3& a_rvDirection, f32 a_fAngle);
// Points on a circle around the centre, the first one a step on from the given direction. Answers the last direction.
CKVector3 MakePointFan(const CKVector3& a_vCentre, CKVector3 a_vDirection, f32 a_fStep, f32 a_fRadius,
                       std::span<CKVector3> a_avPoints);
