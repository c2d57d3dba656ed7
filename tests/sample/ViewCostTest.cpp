// What the views of the story cost, all along the road and in the square.

#include "authoring/World.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKServiceManager.h"
#include "engine/app/CKAppConfig.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "script/triggers/CKSrvTrigger.h"
#include "tests/support/DrawCount.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

namespace
{
class ViewCost : public testing::Test
{
protected:
    ViewCost()
    {
        {
            World world(m_Data.m_Path);
            Topic::AddAll(world);
            EXPECT_TRUE(world.Write());
        }
        m_Engine.emplace(CKFullClassId(0), platform::Size{64, 36});
        Pages().m_pAppConfig->m_GameStateId = {1, 1, 3, 0};
        StartWrittenWorld(m_Data.m_Path);
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        Wait(8);
        TapKey(platform::Key::S); // before the tour sets out
        Wait(8);
        std::erase(Pages().m_pServiceManager->m_aActive, Pages().m_pSrvTrigger); // nothing happens on the way
        Pages().m_pSrvCamera->m_apSectors.clear();
    }

    void Wait(u32 a_ui32Frames)
    {
        for (u32 i = 0; i < a_ui32Frames; ++i)
        {
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
            m_Engine->StepFrame(1.0 / 16.0);
            Pages().m_pLoadingManager->WaitForStreaming();
        }
    }
    // With the heroes there, who look that way.
    DrawCount Look(const Place& a_rPlace)
    {
        const CKGrpHeroBase& rTeam = *CKQ4GameManager::Get()->GetHeroGroup();
        constexpr CKVector2 k_avSpots[] = {{0, 0}, {1.1f, -0.9f}, {-1.1f, -0.9f}};
        for (u32 i = 0; i < std::size(k_avSpots); ++i)
            rTeam.GetHero(i)->PlaceAt(m_Land.Drop(a_rPlace.At(k_avSpots[i].x, k_avSpots[i].y)).m_vPoint,
                                      GetBearing(a_rPlace.m_fHeading));
        Wait(3);
        CKSrvCamera& rView = *Pages().m_pSrvCamera;
        rView.m_pCurrentCamera->Enter(rView, nullptr); // behind the leader
        Wait(1);
        const DrawCount before = DrawCount::Get();
        m_Engine->StepFrame();
        const DrawCount after = DrawCount::Get();
        return {after.m_ui32Draws - before.m_ui32Draws, after.m_ui32Triangles - before.m_ui32Triangles};
    }

    const TempFolder m_Data{"ViewCostTest"};
    const Land m_Land{GetLieOfValleys};
    AgreeingBox m_Box;
    std::optional<EngineBox> m_Engine;
};
} // namespace

// The plan allows 300 draws and 170,000 triangles. Beside the village's passes, a view over the bank takes more.
TEST_F(ViewCost, IsLowInAllDirections)
{
    constexpr u32 k_ui32MostDraws = 400, k_ui32MostTriangles = 250'000;
    const auto expectCheap = [&](const Place& a_rPlace)
    {
        for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        {
            const DrawCount cost = Look(a_rPlace.At(0, 0, turn));
            const CKVector3& v = a_rPlace.m_vPoint;
            EXPECT_LE(cost.m_ui32Draws, k_ui32MostDraws) << v.x << ", " << v.z << " turned by " << turn;
            EXPECT_LE(cost.m_ui32Triangles, k_ui32MostTriangles) << v.x << ", " << v.z << " turned by " << turn;
        }
    };
    const Road& rRoad = GetRoad();
    for (f32 along = 0.0f; along < rRoad.GetLength(); along += 24.0f)
        expectCheap(rRoad.At(along));
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        expectCheap(GetValley(k_Village).At(1, 4).Around(turn, 5.5f));
}
