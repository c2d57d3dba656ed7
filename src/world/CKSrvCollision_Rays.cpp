#include "world/CKSrvCollision.h"

namespace
{
// Triangles and the boxes around them reach this much further, or rays would pass between two by rounding.
constexpr f32 k_fSlack = 1e-4f; // of the triangle
constexpr CKVector3 k_vBoxSlack = {0.001f, 0.001f, 0.001f};

// Where the ray goes through the triangle, in lengths of its vector. False: it doesn't.
bool IntersectTriangle(const CKSegment3D& a_rRay, const CKVector3& a_vA, const CKVector3& a_vB, const CKVector3& a_vC,
                       f32& a_rfDistance)
{
    const CKVector3 ab = a_vB - a_vA;
    const CKVector3 ac = a_vC - a_vA;
    const CKVector3 normal = CrossVector3(ab, ac);
    const f32 speed = -DotVector3(a_rRay.delta, normal);
    if (speed == 0.0f)
        return false;
    const CKVector3 offset = a_rRay.start - a_vA;
    const CKVector3 across = CrossVector3(offset, a_rRay.delta);
    const f32 b = DotVector3(ac, across) / speed;
    const f32 c = -DotVector3(ab, across) / speed;
    a_rfDistance = DotVector3(offset, normal) / speed;
    return b >= -k_fSlack && c >= -k_fSlack && b + c <= 1.0f + k_fSlack && a_rfDistance >= 0.0f && a_rfDistance <= 1.0f;
}
} // namespace

bool CKSrvCollision::RayCast(const CKVector3& a_vOrigin, const CKVector3& a_vRay, CKRayHit& a_rHit, u32 a_ui32Include,
                             u32 a_ui32Exclude) const
{
    a_rHit.Reset();
    const CKSegment3D ray = {a_vOrigin, a_vRay};
    CKSegment3D left = ray; // up to the nearest hit
    const auto touches = [&](const CKBox& a_rBox) {
        return SegmentIntersectsBox({a_rBox.maximum + k_vBoxSlack, a_rBox.minimum - k_vBoxSlack}, left);
    };
    const auto test = [&](CCollisionMeshBase& a_rMesh, u32 a_ui32Triangle)
    {
        const auto [a, b, c] = a_rMesh.m_aTriangles[a_ui32Triangle];
        f32 distance = 0.0f;
        if (IntersectTriangle(ray, a_rMesh.GetWorldVertex(a), a_rMesh.GetWorldVertex(b), a_rMesh.GetWorldVertex(c),
                              distance) &&
            distance < a_rHit.m_fDistance)
        {
            a_rHit = {distance, &a_rMesh, i32(a_ui32Triangle), a_rMesh.m_ui8Sector};
            left.delta = a_vRay * distance;
        }
    };
    ForMeshes(a_ui32Include, a_ui32Exclude,
              [&](CCollisionMeshBase& a_rMesh)
              { a_rMesh.VisitTriangles(touches, [&](u32 a_ui32Triangle) { test(a_rMesh, a_ui32Triangle); }); });
    return a_rHit.m_pMesh != nullptr;
}
