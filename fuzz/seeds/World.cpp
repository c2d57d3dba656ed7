// Ground with a path graph and walkers; volumes, and rigid bodies.

#include "authoring/GroundMap.h"
#include "authoring/PathMap.h"
#include "engine/CKSector.h"
#include "fuzz/SeedLevel.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "render/CKAABB.h"
#include "render/CKAACylinder.h"
#include "render/CKBoundingSphere.h"
#include "render/CKDynamicAABB.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CKOBB.h"
#include "render/CKSpline4.h"
#include "showcase/CKHkShowWalker.h"
#include "world/CDynamicGround.h"
#include "world/CKMeshKluster.h"
#include "world/CKPxBody.h"
#include "world/CKPxJoint.h"

namespace
{
class WorldSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddGround();
    void AddBodies();
};
const SeedScene s_aScenes[] = {
    {"ground", &WorldSeeds::AddGround},
    {"bodies", &WorldSeeds::AddBodies},
};

void WorldSeeds::AddGround()
{
    auto* pLift = Add<CDynamicGround>();
    pLift->m_pOwnerNode = pLift->m_pReferenceNode = AddNode();
    auto* pGround = Add<CCollisionMeshBase>();
    GroundMap(2, 1, 4.0f, {-4, 0, 4}).Build(*pGround);
    GroundMap(1, 1, 1.0f, {}).Build(*pLift);
    m_rSector.m_pMeshKlusters->m_apMeshes = {pGround, pLift};

    PathMap paths(m_rLevel);
    const u16 ui16Near = paths.AddArea({-2, 0, 4}, {1, 3, 8});
    paths.Join(ui16Near, paths.AddArea({1, 0, 4}, {4, 3, 8}));
    paths.AddPost({2.5f, 0, 6.5f}, 0.1f);
    paths.Join(ui16Near, paths.AddArea({-5, 0, 4}, {-2, 3, 8}), CKPFPassability::k_Jump);
    for (const f32 x : {3.5f, -3.5f})
    {
        auto* pWalker = m_rLevel.AddActor<CKHkShowWalker>();
        pWalker->m_pNode = AddNode();
        pWalker->m_avGoals = {{x, 0, 7.5f}, {0, 0, 5}};
        pWalker->m_fSpeed = 15.0f;
        pWalker->m_fRestTime = 0.0f;
    }
}

void WorldSeeds::AddBodies()
{
    GroundMap(1, 1, 8.0f, {-4, 0, 2}).Build(*m_rLevel.NewGround(m_rSector));
    auto* pSpinner = m_rLevel.AddActor<CKHkDynamicObject>();
    pSpinner->m_pNode = AddNode();
    pSpinner->m_ui32Mode = CKHkDynamicObject::k_Spins;
    pSpinner->m_fSpinSpeed = 90.0f;
    for (CKBoundingVolumeBase* pVolume : std::initializer_list<CKBoundingVolumeBase*>{
             AddNode<CKBoundingSphere>(), AddNode<CKOBB>(), AddNode<CKAABB>(), AddNode<CKAACylinder>(),
             AddNode<CKDynamicBoundingSphere>(), AddNode<CKDynamicAABB>()})
    {
        pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled | CKBoundingVolumeBase::k_Target;
        pVolume->m_ui16VolumeMask = 0xFFFF;
        pVolume->m_fRadius = 1.0f;
        pVolume->m_pOwner = IsA<CKBoundingSphere>(pVolume) ? pSpinner : nullptr; // one owner's don't touch each other
    }

    auto* pJoint = Add<CKPxJoint>();
    (pJoint->m_pBodyA = Add<CKPxBody>())->m_pNode = AddNode();
    (pJoint->m_pBodyB = Add<CKPxBody>())->m_pNode = AddNode();
    pJoint->m_pBodyB->m_eShape = CKPxBody::Shape::Box;
}
} // namespace
