#pragma once

// Rotations as quaternions, and their conversions.

#include "core/CKMath.h"

// One that is nearly without length becomes the identity.
void NormalizeQuat(CKQuaternion& a_rQuat);
// The rotation b, then a. The result may be one of the operands.
void MultiplyQuat(CKQuaternion& a_rOut, const CKQuaternion& a_rA, const CKQuaternion& a_rB);
// Turns before the rotation that is there. An axis of any length; one without length turns nothing.
void RotateQuat(CKQuaternion& a_rQuat, CKVector3 a_vAxis, f32 a_fDegrees);
// The shorter way from a (t = 0) to b (t = 1).
void SlerpQuat(CKQuaternion& a_rOut, const CKQuaternion& a_rA, const CKQuaternion& a_rB, f32 a_fT);

// Angles about x, then y, then z.
void QuatFromEulerDegrees(CKQuaternion& a_rOut, const CKVector3& a_vDegrees);
// From a unit quaternion. Near y = 90 and y = -90, where x and z turn alike, z is 0.
void QuatToEulerDegrees(const CKQuaternion& a_rQuat, CKVector3& a_rvOut);

void QuatFromMatrix(CKQuaternion& a_rOut, const CKMatrix& a_rMatrix);
void QuatFromMatrixNormalized(CKQuaternion& a_rOut, const CKMatrix& a_rMatrix);
// The matrix becomes the rotation, without a position. The first takes a quaternion of any length.
void QuatToMatrix(const CKQuaternion& a_rQuat, CKMatrix& a_rOut);
void UnitQuatToMatrix(const CKQuaternion& a_rQuat, CKMatrix& a_rOut);
// A unit axis and 0 to 360 degrees. Without a turn, the axis is x.
void QuatToAxisAngle(const CKQuaternion& a_rQuat, CKVector3& a_rvAxis, f32& a_rfDegrees);
