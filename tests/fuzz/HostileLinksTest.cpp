// Links that take several values, or several files, to lead nowhere. The sanitizers and the time limit judge.

#include "camera/CKCameraBeacon.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKBundle.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameState.h"
#include "engine/CKServiceLife.h"
#include "engine/CKServiceManager.h"
#include "events/CKComparedData.h"
#include "events/CKTriggerSynchro.h"
#include "fuzz/Archive.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CSGRootNode.h"
#include "tests/fuzz/HostileWorld.h"
#include "tests/support/SaveSlots.h"

namespace
{
class HostileLinks : public HostileWorld
{
protected:
    // Of the game file, with data that the first level brings and the second knows nothing of.
    template <class T>
    T* AddVisitor()
    {
        T* pObject = m_World->New<T>();
        m_World->m_apGameObjects.push_back(pObject);
        m_rFirst.m_Contents.m_apObjects.push_back(pObject);
        return pObject;
    }
    // A list of one body, as in files of texts and in saves.
    template <class Head, class Body>
    static std::vector<u8> MakeList(Head a_Head, Body a_Body)
    {
        std::vector<u8> aBytes;
        CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Level);
        io.Unused<u32>(1);
        io.Fields(a_Head);
        io.Unused<u32>(io.Tell() + sizeof(u32) + sizeof(a_Body));
        io.Raw(&a_Body, sizeof(a_Body));
        return aBytes;
    }
};
} // namespace

// Lists of events go with the trigger service's pool, but not those that were read while the level had filled the heap.
TEST_F(HostileLinks, GameForgetsTheEventsOfALevel)
{
    Add<CKComparedData>();
    std::erase(m_rSecond.m_Contents.m_apObjects, m_rSecond.m_pGameManager);
    m_rSecond.m_pLevel->m_Uid = m_rFirst.m_pLevel->m_Uid;
    Start();
    for (CKEventList* pList :
         {&Game().m_StartEvents, &Game().m_RestartEvents, &Game().GetCurrentSpawnPoint()->m_Events})
        pList->m_apEvents.push_back(Get<CKComparedData>());
    GoToSecondLevel();
    Game().RestartAtSector(CKLevel::k_i32NoSector);
    Run();
}

TEST_F(HostileLinks, LevelForgetsItsTriggers)
{
    m_rFirst.m_pLevel->m_pTriggerSynchro = m_rFirst.New<CKTriggerSynchro>();
    std::erase(m_rSecond.m_Contents.m_apObjects, m_rSecond.m_pLevel);
    Start();
    GoToSecondLevel();
}

TEST_F(HostileLinks, GameDataForgetOwnersThatALevelGaveThem)
{
    auto* pItem = AddVisitor<CKQ4GameSpawnPoint>();
    auto* pModule = AddVisitor<CKGameModule>();
    pItem->SetUid({1, 1, 1, 1});
    pModule->SetUid({2, 2, 2, 2});
    // Only after the game file has been written do they get their owner.
    CKWorldWriter writer(m_Data.m_Path);
    ASSERT_TRUE(m_World->Write());
    ASSERT_TRUE(writer.WriteGame(CKQ4GameManager::k_FullClassId, m_World->m_apGameObjects));
    pItem->m_pOwner = pModule->m_pOwner = m_rFirst.New<CKQ4GameLevel>();
    ASSERT_TRUE(m_rFirst.Write(writer, 1));
    m_World.reset();

    Start();
    GoToSecondLevel();
    for (const u32 i : {1, 2})
        EXPECT_FALSE(CastTo<CKGameDataBase>(Loader().FindUidObject({i, i, i, i}))->IsActive());
}

TEST_F(HostileLinks, ProfilesCopyNothingThatBelongsToALevel)
{
    const auto& rapPlayers = m_World->m_GameManager.m_apPlayers;
    rapPlayers[1]->m_pProfileData->m_aLists[CKGameState::k_Modules] = {{m_World->NewGameData<CKGameModule>("task")}};
    Add<CKGameModule>();
    Start();
    // As a level does that lists the state in use, and not the others.
    auto& raEntries = Game().GetCurrentPlayer()->m_pProfileData->m_aLists[CKGameState::k_Modules];
    raEntries.push_back({Get<CKGameModule>()});
    RunSaveSlot(CKSaveSlotJob::k_Save, 0);
    raEntries.clear();

    GoToSecondLevel();
    RunSaveSlot(CKSaveSlotJob::k_Save, 0);
}

TEST_F(HostileLinks, SavedGameNamesNoSpawnPointOfALevel)
{
    Add<CKQ4GameSpawnPoint>()->SetUid({1, 1, 1, 1});
    Start();
    CKGameState& rState = *Game().GetProfilePlayer(1)->m_pProfileData;
    rState.m_pSpawnPoint = Get<CKQ4GameSpawnPoint>();
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 0), CKSaveResult::Done);
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), CKSaveResult::Done);

    GoToSecondLevel();
    EXPECT_FALSE(rState.IsActive());
}

TEST_F(HostileLinks, MemberOfBothListsOfABundleIsSwitched)
{
    m_rFirst.m_pActors->m_pBundle->m_pInactiveHead = m_rFirst.AddActor<CKCameraBeacon>();
    Start();
    Pages().m_pCoreManager->SetObjectActiveIfChanged(Get<CKCameraBeacon>(), false, Get<CKGrpStorage>());
    ASSERT_EQ(Get<CKCameraBeacon>()->m_pNextUpdate, nullptr);
    GoToSecondLevel();
}

// The scene would take the bytes for those of a level's file, and nobody would unload them.
TEST_F(HostileLinks, TextsAndSavesLeaveTheSceneAlone)
{
    const struct
    {
        CKMatrix m_Place;
        CKObjectRef m_Parent = MakeObjectRef(CSGRootNode::k_FullClassId, 0);
    } node;
    Write();
    const CKFullClassId sphere = CKDynBSphereProjectile::k_FullClassId;
    WriteBytes(m_Data.m_Path / "LVL001/00LLOC01.KWN",
               MakeList(std::array{GetCategoryOf(sphere), GetClassIdOf(sphere)}, node));
    Start();
    EXPECT_NE(Loader().CheckSaveData(MakeList(node.m_Parent, node), CKLoadContext::LevelState), CKSaveFit::Good);
    GoToSecondLevel();
}

TEST_F(HostileLinks, OnlyALevelsFileLinksItsParts)
{
    Start();
    const std::array<u8, 64> aBytes = {};
    for (CKBaseObject* pObject : std::initializer_list<CKBaseObject*>{Get<CKSector>(), Get<CKBundle>(),
                                                                      Pages().m_pServiceLife, Pages().m_pCoreManager})
        for (const CKLoadContext eContext : {CKLoadContext::LevelState, CKLoadContext::LevelTexts})
        {
            CKBodyIo io = CKBodyIo::Read(aBytes, &Loader(), eContext);
            pObject->TransferBody(io);
            EXPECT_EQ(io.Tell(), 0u) << pObject->GetDebugName();
        }
}

TEST_F(HostileLinks, ServicesWithoutABodyForgetALevel)
{
    AddNode();
    std::erase(m_rFirst.m_Contents.m_apObjects, m_rFirst.m_pServiceManager);
    Start();
    Pages().m_pSrvCamera->SetCamera(Get<CNode>(), 0.0f, false);
    GoToSecondLevel();
    EXPECT_EQ(Pages().m_pSrvCamera->m_pTarget, nullptr);
}

TEST_F(HostileLinks, SceneThatHangsFromASectorTakesNone)
{
    m_rFirst.m_Contents.m_apObjects.push_back(m_rFirst.m_pSceneRoot);
    m_rFirst.NewSector()->m_pSceneRoot->AddChild(*m_rFirst.m_pSceneRoot);
    Start();
    Pages().m_pLevel->RequestSector(1, true);
    Run();
    GoToSecondLevel();
}
