// What the views of the story cost, all along the road and in the square.

#include "authoring/World.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKServiceManager.h"
#include "engine/app/CKAppConfig.h"
#include "events/CKSrvTrigger.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "showcase/CKHkShowEvening.h"
#include "tests/sample/SharedWorld.h"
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
        LinkSampleWorld(m_Data.m_Path);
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
    void PutHeroes(const Place& a_rPlace)
    {
        const CKGrpHeroBase& rTeam = *CKQ4GameManager::Get()->GetHeroGroup();
        constexpr CKVector2 k_avSpots[] = {{0, 0}, {1.1f, -0.9f}, {-1.1f, -0.9f}};
        for (u32 i = 0; i < std::size(k_avSpots); ++i)
            rTeam.GetHero(i)->PlaceAt(m_Land.Drop(a_rPlace.At(k_avSpots[i].x, k_avSpots[i].y)).m_vPoint,
                                      GetBearing(a_rPlace.m_fHeading));
        Wait(3);
    }
    // With the heroes there, who look that way. They have come through the valley, so that is loaded.
    DrawCount Look(const Place& a_rPlace)
    {
        if (const Valley eValley = FindValley(a_rPlace.m_vPoint); std::exchange(m_eValley, eValley) != eValley)
            PutHeroes(GetValley(eValley));
        PutHeroes(a_rPlace);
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
    Valley m_eValley = k_ValleyCount; // where they were last
};
} // namespace

// The plan of the game allows a view 300 draws and 170,000 triangles. What gives way to the camera takes some more
// draws.
TEST_F(ViewCost, IsLowInAllDirections)
{
    constexpr u32 k_ui32MostDraws = 330, k_ui32MostTriangles = 170'000;
    constexpr u32 k_ui32MoreFromGully = 20; // draws, from its end over all that lies before it
    const auto expectCheap = [&](const Place& a_rPlace, u32 a_ui32MostDraws)
    {
        const DrawCount cost = Look(a_rPlace);
        const CKVector3& v = a_rPlace.m_vPoint;
        EXPECT_LE(cost.m_ui32Draws, a_ui32MostDraws) << v.x << ", " << v.z << " towards " << a_rPlace.m_fHeading;
        EXPECT_LE(cost.m_ui32Triangles, k_ui32MostTriangles)
            << v.x << ", " << v.z << " towards " << a_rPlace.m_fHeading;
    };
    const auto expectCheapAround = [&](const Place& a_rPlace)
    {
        for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
            expectCheap(a_rPlace.At(0, 0, turn), k_ui32MostDraws);
    };
    const Road& rRoad = GetRoad();
    for (f32 along = 0.0f; along < rRoad.GetLength(); along += 24.0f)
        expectCheapAround(rRoad.At(along));
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        expectCheapAround(GetValley(k_Village).At(1, 4).Around(turn, 5.5f));
    for (const f32 in : {14.0f, 34.0f})
        expectCheap(Gully::GetPlace().At(0, in, 180), k_ui32MostDraws + k_ui32MoreFromGully);

    const auto apEvenings =
        Pages().m_pLoadingManager->GetObjectsOfFile(CKHkShowEvening::k_FullClassId, CKLevelFile::Level);
    static_cast<CKHkShowEvening&>(*apEvenings.front()).SetEnabled(true); // with all its lamps
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        expectCheapAround(GetValley(k_Village).At(1, 4).Around(turn, 5.5f));
    for (const f32 x : {-20.0f, 5.0f, 25.0f})
        expectCheapAround(rRoad.At(rRoad.FindAlong(k_Lakeside, x)));
}
