// What profiles remember: freed birds, upgrades that were found, and everything else that has been earned.

#include "authoring/Beacons.h"
#include "authoring/World.h"
#include "camera/CKCameraBeacon.h"
#include "core/CKFileManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "events/CKComparedData.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKGameMessages.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GameModule.h"
#include "game/progress/CKQ4GamePickup.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/CKGrpQ4BonusPool.h"
#include "render/CSGRootNode.h"
#include "tests/support/EngineBox.h"
#include "tests/support/SaveSlots.h"
#include "world/CKBeaconKluster.h"
#include "world/CKSrvBeacon.h"

#include <gtest/gtest.h>

namespace
{
using Bytes = std::vector<u8>;

class ProgressTest : public testing::Test
{
protected:
    ProgressTest()
    {
        Write({"mill", "barn"});
        Restart();
    }

    // A farm with a special item and with five birds in each of these places.
    void Write(std::initializer_list<const char*> a_aszZones)
    {
        World world(m_Data.m_Path);
        SampleLevel& rLevel = world.AddLevel(1, "farm");
        world.AddStart(rLevel, 0, "gate");
        CKQ4GameLevel& rEntry = *rLevel.m_pEntry;
        auto* pCluster = world.NewGameData<CKQ4GameBirdCluster>("birds");
        static_cast<CKQ4GameStructure&>(*world.m_GameManager.m_pGameStructure).m_BirdClusters = {pCluster};
        rLevel.m_Contents.m_apObjects.push_back(pCluster);
        for (CKEventList* pList : {&pCluster->m_AllFreedEvents, &pCluster->m_EndEvents})
        {
            pList->m_apEvents.push_back(rLevel.New<CKComparedData>());
            pList->m_apEvents[0]->m_bStaysFired = true;
        }
        for (const char* szZone : a_aszZones)
        {
            auto* pZone = world.NewGameData<CKQ4GameBirdZone>(szZone);
            pZone->m_pOwner = &rEntry;
            pZone->m_ui32BirdTotal = 5;
            pZone->m_InitialBirdStates = {3, 2};
            rEntry.m_BirdZones.push_back(pZone);
            pCluster->m_Cages.push_back(pZone);
        }
        auto* pItem = world.NewGameData<CKQ4GameTalc>("talc");
        pItem->m_pOwner = &rEntry;
        rEntry.m_SpecialItemPickups = {pItem};
        rLevel.m_Contents.m_apObjects.push_back(pItem);
        auto* pPool = rLevel.NewGroup<CKGrpQ4BonusPool>();
        pPool->m_ui32Kind = pPool->m_ui32BeaconKind = CKQ4GameManager::k_SpecialItem;
        BeaconKind kind = GetBonusBeacons(CKQ4GameManager::k_SpecialItem);
        kind.m_pOwner = pPool;
        pItem->m_Beacon = AddBeacons(rLevel, 0, kind, {{BeaconPlace()}}).front();
        auto* pTask = world.NewGameData<CKQ4GameModule>("free them");
        pTask->m_pOwner = &rEntry;
        pTask->m_bCounted = true;
        pTask->m_pBirdCluster = pCluster;
        rEntry.m_Modules = {pTask};
        rLevel.AddActor<CKCameraBeacon>();
        auto* pSparks = rLevel.New<CParticlesNodeFx>();
        rLevel.m_pSceneRoot->AddChild(*pSparks);
        rLevel.m_pGameManager->m_HudRules.m_pKnockOutParticles = pSparks;
        ASSERT_TRUE(world.Write());
    }
    void Restart()
    {
        m_Engine.Restart(0);
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        ASSERT_EQ(Pages().m_pLoadingManager->LoadGameFile(), 1);
        Game().StartGame();
        m_Engine.StepFrame();
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static CKQ4Player& Player() { return *Game().GetCurrentPlayer(); }
    static CKQ4GameLevel& Level() { return static_cast<CKQ4GameLevel&>(*Game().m_pGameStructure->GetCurrentLevel()); }
    static CKQ4GameBirdZone& Zone(std::string_view a_sName)
    {
        return **std::ranges::find(Level().m_BirdZones, a_sName, &CKQ4GameBirdZone::m_sName);
    }
    static void Open(std::string_view a_sZone, const Bytes& a_raui8Cages, CKCameraBeacon* a_pBeacon = nullptr)
    {
        Zone(a_sZone).m_CurrentBirdStates = a_raui8Cages;
        Game().OnBirdCageOpened(*Zone(a_sZone).GetUid(), a_raui8Cages[0] + a_raui8Cages[1], a_pBeacon);
    }
    void Expect(u32 a_ui32Freed, const Bytes& a_raui8Mill, bool a_bItem, u32 a_ui32Money)
    {
        const CKQ4Player::BirdCounts birds = Player().GetCageBirdCounts();
        EXPECT_EQ(birds.m_ui32Freed, a_ui32Freed);
        EXPECT_EQ(birds.m_ui32Total, Level().m_BirdZones.size() * 5);
        EXPECT_EQ(Zone("mill").m_CurrentBirdStates, a_raui8Mill);
        EXPECT_EQ(Zone("mill").m_ui32BirdsCaged, a_raui8Mill[0] + a_raui8Mill[1]);
        const CKQ4GamePickup& rItem = *Level().m_SpecialItemPickups[0];
        EXPECT_EQ(rItem.IsDone(), a_bItem);
        m_Engine.Loop().OnLevelRestart();
        EXPECT_EQ(Pages().m_pSrvBeacon->GetState(rItem.m_Beacon), a_bItem ? 1u : 0u) << "it lies there no more";
        EXPECT_EQ(Player().m_ui32Money, a_ui32Money);
        EXPECT_EQ(Player().m_ReachedStarts, Bytes{1});
    }

    const TempFolder m_Data{"ProgressTest"};
    EngineBox m_Engine{0};
};
} // namespace

TEST_F(ProgressTest, ProfilesDontMixAndOutliveChangesOfTheGame)
{
    Open("mill", {1, 2});
    Level().m_SpecialItemPickups[0]->MarkCollected();
    Player().m_ui32Money = 70;
    Player().m_ui8HealthMax = 16;
    ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 0), CKSaveResult::Done);

    Game().BeginNewGame();
    Expect(0, {3, 2}, false, 0);
    EXPECT_EQ(Player().m_ui8HealthMax, CKQ4Player::k_ui8LeastHealth);
    Player().m_ui32Money = 5;
    RunSaveSlot(CKSaveSlotJob::k_Load, CKSavedGames::k_i32NoSlot); // every save reads what the other slots hold
    ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 1), CKSaveResult::Done);

    for (const bool bChanged : {false, true})
    {
        if (bChanged)
        {
            Write({"shed", "barn", "mill"});
            Restart();
        }
        ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), CKSaveResult::Done);
        Expect(2, {1, 2}, true, 70);
        EXPECT_EQ(Player().m_ui8HealthMax, 16);
        ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 1), CKSaveResult::Done);
        Expect(0, {3, 2}, false, 5);
    }
}

TEST_F(ProgressTest, RecordsAndUnlocksBelongToAllProfiles)
{
    EXPECT_EQ(Player().m_Records.GetValue(4, 0, 7), 50.0f);
    EXPECT_EQ(Player().m_Records.m_aRanks[4][8].m_sName, u"EEE");
    EXPECT_EQ(Player().m_ui16EventsUnlocked, 0x49);
    Player().m_Records.SetValue(4, 0, 7, 99.0f);
    SendMessage(Game(), k_MsgUnlockEvent, u32(1));
    SendMessage(Game(), k_MsgUnlockCharacter, u32(7));
    ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 0), CKSaveResult::Done);
    for (const bool bRestart : {false, true})
    {
        bRestart ? Restart() : Game().BeginNewGame();
        EXPECT_EQ(Player().m_Records.GetValue(4, 0, 7), 99.0f);
        EXPECT_EQ(Player().m_ui16EventsUnlocked, 0x4B);
        EXPECT_EQ(Player().m_ui16CharactersUnlocked, 0x91);
    }
}

TEST_F(ProgressTest, TheLastBirdIsCelebrated)
{
    const auto& rCluster = *static_cast<CKQ4GameStructure&>(*Game().m_pGameStructure).m_BirdClusters[0];
    const CKGameModule& rTask = *Level().m_Modules[0];
    CKCameraBeacon& rBeacon = *Pages().m_pLoadingManager->GetObjectsOfClass<CKCameraBeacon>().front();
    const auto expect = [&](bool a_bFreed, bool a_bShown, bool a_bOver)
    {
        EXPECT_EQ(rTask.IsDone(), a_bFreed);
        EXPECT_EQ(rCluster.m_AllFreedEvents.m_apEvents[0]->m_bFired, a_bFreed);
        EXPECT_EQ((rBeacon.m_ui8BeaconFlags & CKCameraBeacon::k_Active) != 0, a_bShown);
        EXPECT_EQ(rCluster.m_EndEvents.m_apEvents[0]->m_bFired, a_bOver);
    };
    const auto wait = [&](f64 a_fSeconds)
    {
        for (f64 time = 0.0; time < a_fSeconds; time += EngineBox::k_fFrameTime)
            m_Engine.StepFrame();
    };
    rBeacon.SetActive(false);
    Open("mill", {0, 0}, &rBeacon);
    Open("barn", {0, 1}, &rBeacon);
    wait(0.5);
    expect(false, false, false);
    Open("barn", {0, 0}, &rBeacon);
    wait(2.5);
    expect(true, true, false);
    m_Engine.Loop().OnLevelRestart();
    wait(1.0);
    expect(true, false, true);

    Game().ShowBirdProgress(0, 3, &rBeacon); // those that belong to no cluster
    wait(2.5);
    expect(true, true, true);
    wait(1.0);
    expect(true, false, true);
}

TEST_F(ProgressTest, NothingOfALevelIsTouchedWhileTheNextOneIsMissing)
{
    ASSERT_TRUE(Game().m_HudRules.m_pKnockOutParticles);
    Game().RequestLevel(2);
    for (u32 i = 0; i < 2; ++i)
        EXPECT_TRUE(m_Engine.StepFrame());
    EXPECT_EQ(Game().m_i32NumCurrentLevel, CKGameManagerBase::k_i32NoLevel);
}
