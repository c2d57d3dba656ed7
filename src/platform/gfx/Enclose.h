#pragma once

#include "core/CKMath.h"

#include <algorithm>
#include <cmath>

namespace gfx
{

// By how much the matrix enlarges a sphere.
inline f32 GetLargestScale(const CKMatrix& a_rMatrix)
{
    return std::sqrt(std::max({LengthSquaredVector3(a_rMatrix.right), LengthSquaredVector3(a_rMatrix.up),
                               LengthSquaredVector3(a_rMatrix.at)}));
}

// A sphere around the middle of the points' box. a_GetPoint answers the point of an index.
template <class GetPoint>
CKSphere EnclosePoints(u32 a_ui32Count, GetPoint a_GetPoint)
{
    if (a_ui32Count == 0)
        return {};
    CKVector3 vLow = a_GetPoint(0);
    CKVector3 vHigh = vLow;
    for (u32 i = 1; i < a_ui32Count; ++i)
    {
        const CKVector3& vPoint = a_GetPoint(i);
        vLow = {std::min(vLow.x, vPoint.x), std::min(vLow.y, vPoint.y), std::min(vLow.z, vPoint.z)};
        vHigh = {std::max(vHigh.x, vPoint.x), std::max(vHigh.y, vPoint.y), std::max(vHigh.z, vPoint.z)};
    }
    CKVector3 vCentre = (vLow + vHigh) * 0.5f;
    f32 squared = 0.0f;
    for (u32 i = 0; i < a_ui32Count; ++i)
        squared = std::max(squared, LengthSquaredVector3(a_GetPoint(i) - vCentre));
    return {vCentre, std::sqrt(squared)};
}

} // namespace gfx
