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
    const CKBeaconRef seed = {1, 0, 1, 2};
    CKBeaconRef mark;
    {
        CKLevelDraft draft;
        mark = AddBeacon(draft, {-12.34f, 5.0f, 300.0f}, 270.0f);
        for (u32 i = 0; i < 2; ++i)
            GroundMap(1, 1).Build(*draft.NewGround(*draft.NewSector()));
        auto& rKluster = *(draft.m_pLevel->GetSector(1)->m_pBeaconKlusters = draft.New<CKBeaconKluster>());
        rKluster.m_aKindIndex = {CKBeaconKluster::k_ui8NoSet, 0};
        CKBeaconSet& rSet = rKluster.m_aSets.emplace_back();
        rSet.m_ui32Count = 3;
        rSet.m_ui8BitsPerBeacon = 3;
        rSet.m_ui16FirstBit = 5;
        rSet.m_aBeacons.resize(3 * CKBeaconSet::k_ui32BeaconSizeInFile);
        auto& rService = *draft.GetService<CKSrvBeacon>();
        rService.m_aKinds.push_back({.m_ui8Slot = 1, .m_ui8Kind = 7, .m_bKept = true});
        CKBeaconSector& rSector = rService.m_aSectors.emplace_back();
        rSector.m_apKlusters = {&rKluster};
        rSector.m_Bits.Resize(14);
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
    EXPECT_EQ(rService.GetState({1, 0, 1, 1}), 0u);
    visit(2);
    EXPECT_EQ(rService.GetState(seed), 0u); // it isn't there
    visit(1);
    EXPECT_EQ(rService.GetState(seed), 5u);
    rService.SetState(seed, 2);
    rService.OnLevelRestart();
    EXPECT_EQ(rService.GetState(seed), 5u);
    engine.Loop().OnLevelStop();
}
