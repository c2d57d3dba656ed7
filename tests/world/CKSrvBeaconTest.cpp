#include "world/CKSrvBeacon.h"

#include "authoring/Beacons.h"
#include "authoring/CKLevelDraft.h"
#include "authoring/GroundMap.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "tests/support/EngineBox.h"
#include "world/CKBeaconKluster.h"

#include <gtest/gtest.h>

// Of a kept kind in the second sector: it outlives visits elsewhere, and a restart brings back what was left there
// last.
TEST(CKSrvBeaconTest, KnowsPlacesAndKeepsStates)
{
    const TempFolder data("CKSrvBeaconTest");
    CKBeaconRef mark, seed, other;
    {
        CKLevelDraft draft;
        mark = AddBeacon(draft, {-12.34f, 5.0f, 300.0f}, 270.0f);
        for (u32 i = 0; i < 2; ++i)
            GroundMap(1, 1).Build(*draft.NewGround(*draft.NewSector()));
        const BeaconPlace aPlaces[] = {{}, {{1, 0, 0}}, {{40, 0, 0}, 0.0f, 200}};
        other = AddBeacons(draft, 1, {.m_ui8Code = 7, .m_ui8Bits = 3, .m_bKept = true}, aPlaces)[1];
        seed = AddBeacons(draft, 1, {.m_ui8Code = 7, .m_ui8Bits = 3}, aPlaces)[2];
        CKWorldWriter writer(data.m_Path);
        ASSERT_TRUE(draft.Write(writer, 1));
    }
    EngineBox engine;
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    ASSERT_EQ(1, Pages().m_pLoadingManager->ImportKLevel(1));
    engine.Loop().OnLevelStart();
    engine.StepFrame();
    CKSrvBeacon& rService = *Pages().m_pSrvBeacon;
    const auto visit = [&](i32 a_i32Sector)
    {
        Pages().m_pLevel->RequestSector(a_i32Sector, true);
        Pages().m_pLevel->Update(Pages().m_pClock->GetTimer());
    };

    const auto place = rService.FindPlace(mark);
    ASSERT_TRUE(place);
    EXPECT_NEAR(DistanceVector3(place->m_vPosition, {-12.3f, 5.0f, 300.0f}), 0.0f, 0.001f);
    EXPECT_NEAR(DistanceVector3(place->m_vDirection, {-1.0f, 0.0f, 0.0f}), 0.0f, 0.001f);
    for (const CKBeaconRef& rNone : {CKBeaconRef{}, CKBeaconRef{0, 0, 0, 1}, CKBeaconRef{0, 0, 1, 0}, seed})
        EXPECT_FALSE(rService.FindPlace(rNone));

    visit(1);
    EXPECT_TRUE(rService.FindPlace(seed));
    rService.SetState(seed, 5);
    EXPECT_EQ(rService.FindPlace(seed)->m_ui8Value, 200);
    EXPECT_EQ(rService.GetState(other), 0u);
    visit(2);
    EXPECT_EQ(rService.GetState(seed), 0u); // it isn't there
    visit(1);
    EXPECT_EQ(rService.GetState(seed), 5u);
    rService.SetState(seed, 2);
    rService.OnLevelRestart();
    EXPECT_EQ(rService.GetState(seed), 5u);
    engine.Loop().OnLevelStop();
}
