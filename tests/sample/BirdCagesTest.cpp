// In every level of the game, what the beacons, the zones, their records, the clusters and the saved games say of caged
// birds has to agree.

#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GameLevel.h"
#include "game/progress/CKQ4GameState.h"
#include "game/progress/CKQ4GameStructure.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "tests/sample/SharedWorld.h"
#include "tests/support/EngineBox.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WrittenWorld.h"
#include "world/CKBeaconKluster.h"
#include "world/CKSrvBeacon.h"

#include <map>
#include <numeric>

TEST(BirdCages, AreKnownAlikeEverywhere)
{
    const TempFolder data{"BirdCages"};
    LinkSampleWorld(data.m_Path);
    EngineBox engine{CKFullClassId(0)};
    StartWrittenWorld(data.m_Path);
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const auto& rStructure = static_cast<const CKQ4GameStructure&>(*rGame.m_pGameStructure);
    u32 ui32Birds = 0;
    for (const CKGameLevel* pLevel : rStructure.m_Levels)
    {
        const auto& rEntry = static_cast<const CKQ4GameLevel&>(*pLevel);
        SCOPED_TRACE(rEntry.m_sName);
        rGame.RequestLevel(rEntry.m_i32LevelNumber);
        for (u32 frame = 0; frame < 3; ++frame)
            engine.StepFrame();
        ASSERT_EQ(rStructure.GetCurrentLevel(), pLevel);
        const auto apGroups =
            Pages().m_pLoadingManager->GetObjectsOfFile(CKGrpQ4BirdCage::k_FullClassId, CKLevelFile::Level);
        if (apGroups.empty())
        {
            EXPECT_TRUE(rEntry.m_BirdZones.empty());
            continue;
        }
        const auto& rCages = static_cast<const CKGrpQ4BirdCage&>(*apGroups[0]);

        std::map<u32, std::vector<u8>> birds; // of each zone's cages, by the beacons
        std::map<u32, std::vector<CKBeaconRef>> cages;
        CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
        const u8 ui8Slot =
            std::ranges::find(rBeacons.m_aKinds, CKGrpQ4BirdCage::k_ui8BeaconKind, &CKBeaconKind::m_ui8Kind)->m_ui8Slot;
        for (u32 sector = 0; sector < rBeacons.m_aSectors.size(); ++sector)
        {
            Pages().m_pLevel->RequestSector(i32(sector), true);
            const CKBeaconSector& rSector = rBeacons.m_aSectors[sector];
            for (CKBeaconKluster* pKluster : rSector.m_apKlusters)
                for (u32 i = 0; pKluster->FindSet(ui8Slot) && i < pKluster->FindSet(ui8Slot)->m_ui32Count; ++i)
                {
                    const CKBeaconSet& rSet = *pKluster->FindSet(ui8Slot);
                    const u8 ui8Value = u8(rSet.GetOwnerBytes(i)[1]);
                    const u32 zone = CKGrpQ4BirdCage::GetZoneOf(ui8Value);
                    birds[zone].push_back(u8(CKGrpQ4BirdCage::GetBirdsOf(ui8Value)));
                    cages[zone].push_back(rSet.GetRef(i));
                    constexpr u32 k_ui32Bits = CKGrpQ4BirdCage::k_ui32BitsPerBeacon;
                    EXPECT_EQ(rSector.m_Bits.Get(rSet.m_ui16FirstBit + i * k_ui32Bits, k_ui32Bits), birds[zone].back());
                }
        }
        EXPECT_EQ(birds.size(), rCages.m_apZones.size());
        std::size_t records = 0;
        for (const auto& [zone, aui8Birds] : birds)
        {
            const CKHkQ4BirdZone* pZone = rCages.GetZone(zone);
            ASSERT_TRUE(pZone) << zone;
            CKQ4GameBirdZone* pRecord = pZone->FindRecord();
            EXPECT_EQ(pRecord == nullptr, pZone->Refills());
            if (!pRecord)
                continue;
            ++records;
            SCOPED_TRACE(pRecord->m_sName);
            EXPECT_EQ(rStructure.FindClusterOfCage(*pRecord), pZone->m_pCluster);
            ASSERT_EQ(pRecord->m_BirdBeacons.size(), aui8Birds.size());
            for (std::size_t i = 0; i < aui8Birds.size(); ++i)
            {
                const u8* pui8Birds = pRecord->FindBirdsAt(cages[zone][i]);
                ASSERT_TRUE(pui8Birds) << i;
                EXPECT_EQ(*pui8Birds, aui8Birds[i]) << i;
            }
            EXPECT_EQ(pRecord->m_ui32BirdTotal, std::accumulate(aui8Birds.begin(), aui8Birds.end(), 0u));
            ui32Birds += pRecord->m_ui32BirdTotal;
            for (const CKGameState* pState : rStructure.m_GameStates)
                EXPECT_EQ(std::ranges::count(static_cast<const CKQ4GameState*>(pState)->m_CageStates, pRecord,
                                             &CKQ4GameState::CageState::m_pObject),
                          1);
        }
        EXPECT_EQ(records, rEntry.m_BirdZones.size());
    }
    u32 ui32Counted = 0;
    for (const CKQ4GameBirdCluster* pCluster : rStructure.m_BirdClusters)
        ui32Counted += pCluster->CountBirds();
    EXPECT_EQ(ui32Counted, ui32Birds);
}
