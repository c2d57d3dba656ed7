#include "authoring/CKWorldWriter.h"
#include "authoring/GroundMap.h"
#include "core/CKFileManager.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKLoadingManager.h"
#include "render/CKBoundingSphere.h"
#include "render/CSGSectorRoot.h"
#include "tests/support/EngineBox.h"
#include "world/CKPxBody.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPhysics.h"

#include <gtest/gtest.h>

// Volumes that a file switches on take part while their sector is there, and so do bodies.
TEST(Sector, BringsItsVolumesAndBodies)
{
    EngineBox engine;
    const TempFolder data("SectorTest");
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    {
        CSGSectorRoot roots[2];
        CKBoundingSphere spheres[2];
        for (u32 i = 0; i < 2; ++i)
        {
            spheres[i].m_fRadius = 1.0f;
            spheres[i].m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled;
            spheres[i].m_ui16VolumeMask = 1;
            roots[i].AddChild(spheres[i]);
        }
        CKPxBody body;
        body.m_pNode = &roots[0];
        CCollisionMeshBase mesh;
        GroundMap(2, 2).Build(mesh);
        ASSERT_TRUE(CKWorldWriter(data.m_Path).WriteLevel(1, {{&roots[0], &body}, {{4, {&roots[1], &mesh}}}}));
    }
    CKLoadingManager& rLoader = *Pages().m_pLoadingManager;
    CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
    CKSrvPhysics& rPhysics = *Pages().m_pSrvPhysics;
    CKTimer timer;
    timer.m_i32Mode = CKTimer::k_Running;
    timer.m_afFrameTime[CKTimer::k_GameTime] = 0.1f;
    ASSERT_EQ(rLoader.ImportKLevel(1), 1);
    rCollision.OnSectorLoaded(0);
    rPhysics.OnSectorLoaded(0);

    const auto* pSphere = static_cast<CKBoundingSphere*>(rLoader.GetObjectByIndex(11, 14, 0));
    const auto* pBody = static_cast<CKPxBody*>(rLoader.GetObjectByIndex(12, 602, 0));
    auto* pMesh = static_cast<CCollisionMeshBase*>(rLoader.GetObjectByIndex(12, 14, 0));
    ASSERT_TRUE(pSphere && pBody && pMesh);
    const auto countContacts = [&]
    {
        rCollision.Update(timer);
        return rCollision.GetContacts(pSphere).size();
    };
    EXPECT_EQ(countContacts(), 0u);
    for (u32 visit = 0; visit < 2; ++visit)
    {
        ASSERT_TRUE(rLoader.StreamSector(4, true, {}));
        rCollision.OnSectorLoaded(1);
        EXPECT_EQ(countContacts(), 1u);
        EXPECT_EQ(pMesh->m_aTriangles.size(), 8u);
        rCollision.OnSectorUnloaded(1);
        rLoader.UnloadSector(4);
        EXPECT_EQ(countContacts(), 0u);
        EXPECT_TRUE(pMesh->m_aTriangles.empty());
    }

    rPhysics.Update(timer);
    EXPECT_LT(pBody->m_vVelocity.y, 0.0f);
    rPhysics.OnSectorUnloaded(0);
    rCollision.OnSectorUnloaded(0);
    rLoader.UnloadAll();
    rCollision.Update(timer); // looks at nothing that has gone
    rPhysics.Update(timer);
}
