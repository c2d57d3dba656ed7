// The first level: a village between mountains.

#include "render/CBackgroundManager.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "sample/World.h"

static void AddVillage(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.AddLevel(1, "village");
    a_rWorld.AddStart(rLevel, 0, "village green");

    Scenery& rScenery = rLevel.m_Scenery;
    rLevel.m_Contents.m_apObjects.push_back(rScenery.AddTextures());
    CSGRootNode& rRoot = *rLevel.m_pSceneRoot;
    rScenery.AddGround(rRoot, {0, 0, 0}, 200, 200);
    rScenery.AddPath(rRoot, {0, 0, 0}, 4, 100);
    rScenery.AddHouse(rRoot, {8, 0, 14}, 70, 7);
    rScenery.AddHouse(rRoot, {-9, 0, 22}, -80, 6);
    rScenery.AddTree(rRoot, {-5, 0, 10}, 5);
    rScenery.AddTree(rRoot, {-2, 0, 40}, 7);
    rScenery.AddWall(rRoot, {3, 0, 7}, {10, 1, 7.5f});
    rScenery.AddPond(rRoot, {-9, 0.15f, 12}, 9, 7);

    CRenderer& rRenderer = *rLevel.m_pGraphic->m_pRenderer;
    CBackgroundManager& rBackground = *rRenderer.m_pBackgroundManager;
    rRenderer.AddUpdateManager(rBackground);
    CKBackgroundRecord& rMountains = rBackground.m_aRecords.emplace_back();
    rMountains.m_pNode = rScenery.AddMountains(rRoot);
    rMountains.m_fFarDistance = 1000.0f;
    rMountains.m_ui32Flags = CKBackgroundRecord::k_WorldFog;
}
static const Topic s_Topic(Topic::Places, AddVillage);
