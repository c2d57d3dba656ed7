#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

namespace
{
constexpr f32 k_fSlack = 0.001f;        // borders reach this much further: nothing falls through a seam
constexpr f32 k_fLevel = 0.0001f;       // ground that is no higher above the point than this lies below it
constexpr f32 k_fOverhead = 3.0f;       // ground this far above the point counts only when there is no other
constexpr f32 k_fLeastUpright = 0.001f; // of a unit normal: what is steeper is no ground

// Looks for the ground of one point. The heights that are still of interest shrink with every find.
class GroundSearch
{
public:
    GroundSearch(const CKVector3& a_vPoint, f32 a_fTolerance)
        : m_vPoint(a_vPoint)
        , m_vLow(a_vPoint - CKVector3{k_fSlack, 0.0f, k_fSlack})
        , m_vHigh(a_vPoint + CKVector3{k_fSlack, 0.0f, k_fSlack})
        , m_fHighest(a_vPoint.y + std::max(a_fTolerance, k_fLevel))
    {
    }

    bool Touches(const CKBox& a_rBox) const
    {
        return m_vHigh.x >= a_rBox.minimum.x && m_vLow.x <= a_rBox.maximum.x && m_vHigh.z >= a_rBox.minimum.z &&
               m_vLow.z <= a_rBox.maximum.z && a_rBox.maximum.y > m_fLowest && a_rBox.minimum.y <= m_fHighest;
    }

    void Search(CCollisionMeshBase& a_rMesh)
    {
        if (!Touches(a_rMesh.m_WorldBox))
            return;
        a_rMesh.VisitTriangles([this](const CKBox& a_rBox) { return Touches(a_rBox); },
                               [&](u32 a_ui32Triangle) { TestTriangle(a_rMesh, a_ui32Triangle); });
    }

    void GetHit(const CKCollisionFilter& a_rFilter, CKGroundHit& a_rHit) const;

private:
    void TestTriangle(CCollisionMeshBase& a_rMesh, u32 a_ui32Triangle);

    const CKVector3 m_vPoint, m_vLow, m_vHigh;
    f32 m_fLowest = -std::numeric_limits<f32>::infinity();
    f32 m_fHighest;
    CCollisionMeshBase* m_pMesh = nullptr;
    u32 m_ui32Triangle = 0;
    f32 m_fHeight = 0.0f;
    CKVector3 m_vNormal;
};

// Twice the area that the three points span in the horizontal plane; its sign tells the way round.
f32 GetArea(const CKVector3& a_vA, const CKVector3& a_vB, const CKVector3& a_vC)
{
    return (a_vB.z - a_vA.z) * (a_vC.x - a_vA.x) - (a_vB.x - a_vA.x) * (a_vC.z - a_vA.z);
}

void GroundSearch::TestTriangle(CCollisionMeshBase& a_rMesh, u32 a_ui32Triangle)
{
    const auto [i, j, k] = a_rMesh.m_aTriangles[a_ui32Triangle];
    const CKVector3 corners[] = {a_rMesh.GetWorldVertex(i), a_rMesh.GetWorldVertex(j), a_rMesh.GetWorldVertex(k)};
    const f32 side = GetArea(corners[0], corners[1], corners[2]) < 0.0f ? -1.0f : 1.0f;
    f32 sum = 0.0f;
    f32 height = 0.0f;
    for (u32 corner = 0; corner < 3; ++corner)
    {
        const CKVector3& a = corners[(corner + 1) % 3];
        const CKVector3& b = corners[(corner + 2) % 3];
        f32 weight = side * GetArea(a, b, m_vPoint);
        if (weight < 0.0f)
        {
            const f32 lengthSquared = (b.x - a.x) * (b.x - a.x) + (b.z - a.z) * (b.z - a.z);
            if (weight * weight > k_fSlack * k_fSlack * lengthSquared)
                return;
            weight = 0.0f;
        }
        sum += weight;
        height += weight * corners[corner].y;
    }
    height /= sum;
    if (!(height > m_fLowest && height <= m_fHighest))
        return;
    CKVector3 vNormal = CrossVector3(corners[1] - corners[0], corners[2] - corners[0]);
    NormalizeVector3(vNormal);
    if (std::abs(vNormal.y) < k_fLeastUpright)
        return;

    m_pMesh = &a_rMesh;
    m_ui32Triangle = a_ui32Triangle;
    m_fHeight = height;
    m_vNormal = vNormal.y < 0.0f ? -vNormal : vNormal;
    const f32 overhead = m_vPoint.y + k_fOverhead;
    if (height <= overhead)
        m_fLowest = height;
    m_fHighest = std::min(m_fHighest, std::max(height, overhead));
}

void GroundSearch::GetHit(const CKCollisionFilter& a_rFilter, CKGroundHit& a_rHit) const
{
    a_rHit.Reset();
    if (!m_pMesh)
        return;
    const f32 above = m_fHeight - m_vPoint.y;
    a_rHit.m_pMesh = m_pMesh;
    a_rHit.m_i32Triangle = i32(m_ui32Triangle);
    a_rHit.m_vPoint = {m_vPoint.x, m_fHeight, m_vPoint.z};
    a_rHit.m_vNormal = m_vNormal;
    a_rHit.m_fDistance = std::abs(above);
    a_rHit.m_ui32Status = above <= k_fLevel                  ? CKGroundHit::k_Below
                          : above <= a_rFilter.m_fTolerance1 ? CKGroundHit::k_AboveWithin1
                                                             : CKGroundHit::k_AboveWithin2;
    a_rHit.m_ui8Sector = m_pMesh->m_ui8Sector;
    if (IsA<CDynamicGround>(m_pMesh))
    {
        a_rHit.m_vPoint = TransformPoint(m_pMesh->m_ReferenceMatrix, a_rHit.m_vPoint);
        a_rHit.m_vNormal = TransformVector(m_pMesh->m_ReferenceMatrix, a_rHit.m_vNormal);
        NormalizeVector3(a_rHit.m_vNormal);
    }
}
} // namespace

void CKSrvCollision::FindGroundBelowPoints(const CKCollisionFilter& a_rFilter, CKGroundHit* a_pHits,
                                           const CKVector3* a_pPoints, u32 a_ui32Count) const
{
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        GroundSearch search(a_pPoints[i], std::max(a_rFilter.m_fTolerance1, a_rFilter.m_fTolerance2));
        ForMeshes(a_rFilter.m_ui32Include, a_rFilter.m_ui32Exclude,
                  [&](CCollisionMeshBase& a_rMesh) { search.Search(a_rMesh); });
        search.GetHit(a_rFilter, a_pHits[i]);
    }
}
