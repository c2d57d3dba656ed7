#pragma once

// Finds the ground under things, the walls in their way and what they touch.
//
// Ground and walls belong to collision meshes; everybody asks for them when moving. What touches each other is found
// once a frame.

#include "core/CKBaseObject.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKContactSet.h"
#include "world/CKGroundHit.h"

#include <span>
#include <vector>

class CKSrvCollision : public CKClass<CKSrvCollision, CKSrvBase, 1, 2>
{
public:
    static constexpr u32 k_ui32SphereCount = 50;

    CKSrvCollision();
    ~CKSrvCollision() override;
    i32 Init() override;
    void Shutdown() override;
    void Unload() override; // the level ends, and with it all that flies
    bool FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject) override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    // The meshes that queries see. Every mesh kluster hands over its active ones, and none when its sector goes. A mesh
    // that is switched off for a moment stays in the list: queries read its flags.
    void SetMeshes(const CKBaseObject& a_rKluster, std::span<CCollisionMeshBase* const> a_apMeshes);

    // Those that have one of the first flags and none of the others.
    template <class Function>
    void ForMeshes(u32 a_ui32Include, u32 a_ui32Exclude, Function a_Function) const;

    // The highest ground under each point, or above it by no more than the larger tolerance.
    void FindGroundBelowPoints(const CKCollisionFilter& a_rFilter, CKGroundHit* a_pHits, const CKVector3* a_pPoints,
                               u32 a_ui32Count) const;
    // The nearest triangle, from either side.
    bool RayCast(const CKVector3& a_vOrigin, const CKVector3& a_vRay, CKRayHit& a_rHit, u32 a_ui32Include = 1,
                 u32 a_ui32Exclude = 0) const;

    // Moves an upright cylinder, whose bottom is where it starts, and slides along the walls in its way.
    MoveStepResult::Code MoveCircleWithSlide(MoveStepResult& a_rResult, f32 a_fRadius, f32 a_fHeight,
                                             const CKVector3& a_vFrom, const CKVector3& a_vTo,
                                             u32 a_ui32Include = CCollisionMeshBase::k_ui32StopsBodies) const;
    // The same for something flat, which passes over walls up to the limit.
    MoveStepResult::Code MoveSegmentWithSlide(MoveStepResult& a_rResult, f32 a_fRadius, const CKVector3& a_vFrom,
                                              const CKVector3& a_vTo, f32 a_fStepLimit = 0.0f) const;
    // How much of the way is free of walls, 0 to 1.
    f32 SweepCircleAgainstEdges(f32 a_fRadius, f32 a_fHeight, const CKVector3& a_vFrom, const CKVector3& a_vTo) const;
    // The first edge that the segment crosses from either side, with or without a wall on it, at most the tolerance
    // above or below it.
    bool CastSegmentAgainstEdges(const CKVector3& a_vStart, const CKVector3& a_vMotion, f32 a_fRadius,
                                 f32 a_fHeightTolerance, CKEdgeHit& a_rHit, u32 a_ui32Include = 1,
                                 u32 a_ui32Exclude = 0) const;

    // Contacts with the volume begin and end at once. Null volumes are passed over.
    void EnableVolume(CKBoundingVolumeBase* a_pVolume);
    void DisableVolume(CKBoundingVolumeBase* a_pVolume);
    // The same for volumes that projectiles can hit.
    void EnableTargetVolume(CKBoundingVolumeBase* a_pVolume);
    void DisableTargetVolume(CKBoundingVolumeBase* a_pVolume);
    std::span<CKBoundingVolumeBase* const> GetVolumes() const { return m_apVolumes; } // that are enabled
    // Null when all are lent out.
    CKDynBSphereProjectile* TakeProjectileSphere();
    void ReleaseProjectileSphere(CKDynBSphereProjectile* a_pSphere);
    // Of this frame, until the next update.
    CKContactList GetContacts(const CKBoundingVolumeBase* a_pVolume) const;

private:
    struct MeshList
    {
        const CKBaseObject* m_pKluster = nullptr;
        std::vector<CCollisionMeshBase*> m_apMeshes;
    };

    std::vector<MeshList> m_aMeshLists;

    std::vector<CKBoundingVolumeBase*> m_apVolumes; // that are enabled
    std::vector<CKDynBSphereProjectile*> m_apSpheres;
    std::vector<CKDynBSphereProjectile*> m_apFreeSpheres;
    CKContactSet m_Contacts;
};

template <class Function>
void CKSrvCollision::ForMeshes(u32 a_ui32Include, u32 a_ui32Exclude, Function a_Function) const
{
    for (const MeshList& list : m_aMeshLists)
        for (CCollisionMeshBase* pMesh : list.m_apMeshes)
            if ((pMesh->m_ui16Flags & a_ui32Include) != 0 && (pMesh->m_ui16Flags & a_ui32Exclude) == 0)
                a_Function(*pMesh);
}
