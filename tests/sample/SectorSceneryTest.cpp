// Scenery of every kind in sectors that come and go, made the way authoring/World.h tells.

#include "authoring/GroundMap.h"
#include "authoring/Lights.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "render/CAnimatedClone.h"
#include "render/CSGRootNode.h"
#include "render/CSpawnNode.h"
#include "render/CViewManager.h"
#include "sample/props/Festival.h"
#include "tests/support/EngineBox.h"
#include "tests/support/ToyScenery.h"
#include "tests/support/WrittenWorld.h"
#include "world/CKSrvCollision.h"

#include <gtest/gtest.h>

namespace
{
constexpr CKVector3 k_avFarms[] = {{0, 0, 0}, {200, 0, 0}};
constexpr const char* k_aszOwnTextures[] = {"red", "blue"};
constexpr CKColour k_aOwnColours[] = {{255, 0, 0, 255}, {0, 0, 255, 255}};

void AddBarn(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, const char* a_szTexture)
{
    ShapeBuilder barn(FindTextureByName(a_szTexture));
    barn.AddBlock({-2, 0, -1}, {2, 6, 1}, 1.0f);
    a_rLevel.m_Scenery.AddGeometry(*a_rLevel.m_Scenery.AddNode(a_rParent, a_vPlace), barn);
}

std::vector<Place> MakeRows(const CKVector3& a_vCorner, u32 a_ui32Columns, u32 a_ui32Rows)
{
    std::vector<Place> aPlaces;
    for (u32 i = 0; i < a_ui32Columns * a_ui32Rows; ++i)
        aPlaces.push_back(Place{a_vCorner}.At(0.6f * f32(i % a_ui32Columns), 0.6f * f32(i / a_ui32Columns)));
    return aPlaces;
}

void AddFarm(SampleLevel& a_rLevel, ToyScenery& a_rToys, u32 a_ui32Farm, CNode* a_pNodeOfLevel)
{
    const CKVector3& vCentre = k_avFarms[a_ui32Farm];
    CKSector& rFarm = *a_rLevel.NewSector();
    CSGBranch& rRoot = *rFarm.m_pSceneRoot;
    a_rLevel.AddAirlock(rFarm, {vCentre + CKVector3{50, 50, 50}, vCentre - CKVector3{50, 50, 50}});
    a_rLevel.AddTexture(k_aszOwnTextures[a_ui32Farm], PaintGrain(k_aOwnColours[a_ui32Farm], 0.0f, 32));
    AddBarn(a_rLevel, rRoot, vCentre + CKVector3{0, 0, 14}, k_aszOwnTextures[a_ui32Farm]);
    AddBarn(a_rLevel, rRoot, vCentre + CKVector3{5, 0, 14}, "shared");
    a_rToys.AddPond(rRoot, vCentre + CKVector3{0, 0.1f, 3}, 2, 2);
    AddCrowd(a_rLevel, rRoot, MakeRows(vCentre + CKVector3{2, 0, 6}, 3, 2));
    AddCorn(a_rLevel, rRoot, MakeRows(vCentre + CKVector3{-3, 0, 4}, 4, 4));
    AddLamp(a_rLevel, rRoot, vCentre + CKVector3{-4, 0, 9}, 2.0f, std::array{k_aOwnColours[a_ui32Farm]});
    CCollisionMeshBase* pGround = a_rLevel.NewGround(rFarm);
    GroundMap(2, 2, 10.0f, vCentre - CKVector3{10, 0, 10}).Build(*pGround);
    pGround->m_pOwnerNode = a_pNodeOfLevel; // which must not draw the level's scene into the sector
}

void WriteFarms(const std::filesystem::path& a_rFolder)
{
    World world(a_rFolder);
    SampleLevel& rLevel = world.AddLevel(1, "farms");
    world.AddStart(rLevel, 0, "start");
    std::erase(rLevel.m_pServiceManager->m_aActive, rLevel.GetService<CKSrvCamera>()); // the test moves the view
    ToyScenery toys;
    toys.AddTextures();
    rLevel.AddTexture("shared", PaintGrain({255, 255, 0, 255}, 0.0f, 32));
    CNode* pMeadow = toys.AddGround(*rLevel.m_pSceneRoot, {}, 800, 800);
    for (u32 i = 0; i < std::size(k_avFarms); ++i)
        AddFarm(rLevel, toys, i, pMeadow);
    AddDaylight(rLevel, *rLevel.m_pSceneRoot, ShapeBuilder::k_vToSun);
    ASSERT_TRUE(world.Write());
}

// Frames go on while the sector is read.
void GoTo(EngineBox& a_rEngine, u32 a_ui32Farm)
{
    Pages().m_pViewManager->m_pCameraNode->SetPosition(k_avFarms[a_ui32Farm] + CKVector3{0, 2, -4});
    for (u32 i = 0; i < 2 || Pages().m_pLoadingManager->IsStreaming(); ++i)
        a_rEngine.StepFrame();
    a_rEngine.StepFrame();
    EXPECT_TRUE(Pages().m_pLevel->IsSectorLoaded(i32(a_ui32Farm) + 1));
}

// Of the nodes below the root, by class.
std::map<CKFullClassId, u32> CountDrawn(const CSGBranch& a_rRoot)
{
    std::map<CKFullClassId, u32> counts;
    for (const CSGLeaf* pNode = a_rRoot.m_pFirstChild; pNode; pNode = pNode->m_pNextSibling)
        counts[pNode->GetFullClassId()] += pNode->IsInPicture();
    return counts;
}
} // namespace

TEST(SectorScenery, IsThereOnEveryVisit)
{
    const TempFolder data("SectorSceneryTest");
    WriteFarms(data.m_Path);
    EngineBox engine(CKFullClassId(0));
    StartWrittenWorld(data.m_Path);
    EXPECT_TRUE(FindTextureByName("shared"));

    for (const u32 ui32Farm : {0, 1, 0, 1})
    {
        GoTo(engine, ui32Farm);
        EXPECT_TRUE(FindTextureByName(k_aszOwnTextures[ui32Farm]));
        EXPECT_FALSE(FindTextureByName(k_aszOwnTextures[1 - ui32Farm]));

        const gfx::Image picture = engine.GetPicture();
        const CKColour barn = picture.At(picture.m_i32Width / 2, picture.m_i32Height / 2 - 10);
        EXPECT_GT(ui32Farm == 0 ? barn.r : barn.b, barn.g + 60);
        auto drawn = CountDrawn(*Pages().m_pLevel->GetSector(i32(ui32Farm) + 1)->m_pSceneRoot);
        EXPECT_EQ(drawn[CAnimatedClone::k_FullClassId], 6u);
        EXPECT_EQ(drawn[CSpawnNode::k_FullClassId], 16u);

        for (u32 i = 0; i < std::size(k_avFarms); ++i)
        {
            CKGroundHit hit;
            const CKVector3 vAbove = k_avFarms[i] + CKVector3{1, 5, 2};
            Pages().m_pSrvCollision->FindGroundBelowPoints({}, &hit, &vAbove, 1);
            EXPECT_EQ(hit.m_pMesh != nullptr, i == ui32Farm);
        }
    }
}
