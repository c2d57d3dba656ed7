#include "authoring/CKWorldWriter.h"
#include "core/CKFileManager.h"
#include "core/CKYellowPages.h"
#include "engine/CKLoadingManager.h"
#include "platform/gfx/Device.h"
#include "render/CBackgroundManager.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"
#include "tests/support/ToyScenery.h"

#include <gtest/gtest.h>

// A village goes into the file of a level and comes back as a picture.
TEST(Scenery, ThroughAFileIntoThePicture)
{
    EngineBox box;
    const TempFolder data("SceneryTest");
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    CRenderer& rRenderer = *Pages().m_pGraphic->m_pRenderer;
    {
        ToyScenery scenery;
        CTextureDictionary* pTextures = scenery.AddTextures();
        CSGRootNode root;
        scenery.AddGround(root, {0, 0, 0}, 200, 200);
        scenery.AddPath(root, {0, 0, 0}, 4, 100);
        scenery.AddHouse(root, {8, 0, 14}, 70, 7);
        scenery.AddHouse(root, {-9, 0, 22}, -80, 6);
        scenery.AddTree(root, {-5, 0, 10}, 5);
        scenery.AddTree(root, {-2, 0, 40}, 7);
        scenery.AddWall(root, {3, 0, 7}, {10, 1, 7.5f});
        scenery.AddPond(root, {-9, 0.15f, 12}, 9, 7);
        CBackgroundManager& rBackground = *rRenderer.m_pBackgroundManager;
        rRenderer.m_pSceneRoot = &root;
        rRenderer.AddUpdateManager(rBackground);
        rBackground.m_aRecords.resize(1);
        rBackground.m_aRecords[0].m_pNode = scenery.AddMountains(root);
        rBackground.m_aRecords[0].m_fFarDistance = 1000.0f;
        rBackground.m_aRecords[0].m_ui32Flags = CKBackgroundRecord::k_WorldFog;
        CKWorldWriter writer(data.m_Path);
        ASSERT_TRUE(writer.WriteLevel(1, {{Pages().m_pGraphic, &rBackground, pTextures}}));
        rRenderer.Unload();
        rBackground.Unload();
    }
    ASSERT_EQ(Pages().m_pLoadingManager->ImportKLevel(1), 1);
    Pages().m_pViewManager->SetClipPlanes(1000.0f, false, 0.1f);
    CSGMovable& rCamera = *Pages().m_pViewManager->m_pCameraNode;
    rCamera.SetPosition({0.0f, 3.0f, -4.0f});
    box.StepFrame();
    box.StepFrame();
    const gfx::Image picture = *gfx::GetShownPicture();
    const CKColour sky = picture.At(250, 80);
    EXPECT_GT(sky.b, sky.r);
    const CKColour roof = picture.At(50, 110);
    EXPECT_GT(roof.r, roof.g + 30);
    const CKColour grass = picture.At(60, 220);
    EXPECT_GT(grass.g, grass.b + 30);
    const CKColour water = picture.At(290, 160); // the grass shows through
    EXPECT_GT(water.b, grass.b + 20);
    EXPECT_GT(water.g, water.r);
    EXPECT_GT(picture.At(140, 129).b, grass.b + 60) << "fog before the horizon";
}
