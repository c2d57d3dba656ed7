// The first level: a village between mountains.

#include "render/CBackgroundManager.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "sample/Lights.h"
#include "sample/World.h"

#include <cmath>

static void AddVillage(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.AddLevel(1, "village");
    a_rWorld.AddStart(rLevel, 0, "village green");

    Scenery& rScenery = rLevel.m_Scenery;
    rLevel.m_Contents.m_apObjects.push_back(rScenery.AddTextures());
    CSGRootNode& rRoot = *rLevel.m_pSceneRoot;
    rScenery.AddGround(rRoot, {0, 0, 0}, 800, 800);
    rScenery.AddPath(rRoot, {0, 0, 0}, 4, 100);
    rScenery.AddPath(rRoot, {0, 0, 30}, 60, 3);
    // Both sides of the road; the doors look at it.
    for (const CKVector3& vPlace : {CKVector3{8, 0, 14}, {9, 0, 38}, {8.5f, 0, 50}, {24, 0, 36}})
        rScenery.AddHouse(rRoot, vPlace, 80.0f - vPlace.x, 7.0f);
    for (const CKVector3& vPlace : {CKVector3{-9, 0, 22}, {-8, 0, 41}, {-22, 0, 24}, {-9, 0, -14}})
        rScenery.AddHouse(rRoot, vPlace, -80.0f - vPlace.x, 6.0f);
    for (const CKVector3& vPlace : {CKVector3{-5, 0, 10}, {-3.5f, 0, 62}, {18, 0, 20}, {15, 0, -6}, {-19, 0, 4}})
        rScenery.AddTree(rRoot, vPlace, 5.0f + std::abs(vPlace.x) * 0.1f);
    for (u32 i = 0; i < 40; ++i) // the edge of the wood
    {
        const f32 angle = k_fTwoPi * f32(i) / 40.0f;
        const f32 distance = 72.0f + 14.0f * std::sin(f32(i) * 2.4f);
        rScenery.AddTree(rRoot, {std::sin(angle) * distance, 0, std::cos(angle) * distance}, 8.0f + f32(i % 4));
    }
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

static void LightVillage(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.GetLevel(1);
    ShineOnAll(rLevel, *rLevel.m_pSceneRoot);
    AddDaylight(rLevel, *rLevel.m_pSceneRoot, ShapeBuilder::k_vToSun);
}
static const Topic s_Light(Topic::Light, LightVillage);
