// The first half of the story, from the pieces of the hammer to the evening bell.

#include "sample/levels/valleys/Story.h"
#include "authoring/World.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "engine/app/CKAppConfig.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKGrpBonus.h"
#include "levelobjects/CKGrpQ4BonusPool.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "mechanisms/CKHkDoor.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSGSectorRoot.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/Valleys.h"
#include "script/CKSrvCinematic.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CKHkShowEvening.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowSaver.h"
#include "showcase/CKHkShowTreasure.h"
#include "tests/sample/SharedWorld.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Folders.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvBeacon.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace
{
class StoryTest : public testing::Test
{
protected:
    StoryTest()
    {
        LinkSampleWorld(m_Data.m_Path);
        m_Engine.emplace(CKFullClassId(0));
        Pages().m_pAppConfig->m_GameStateId = {1, 1, 3, 0};
        StartWrittenWorld(m_Data.m_Path);
        Begin();
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    void Wait(f32 a_fSeconds)
    {
        constexpr f32 k_fStep = 1.0f / 16.0f;
        for (f32 time = 0.0f; time < a_fSeconds; time += k_fStep)
        {
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
            m_Engine->StepFrame(k_fStep);
            Pages().m_pLoadingManager->WaitForStreaming();
        }
    }
    bool IsToldWithin(f32 a_fSeconds, std::u16string_view a_sBeginning) // others may be speaking
    {
        const auto isTold = [&]
        {
            const CKLocText* pLine = Pages().m_pSrvSekensor->GetCurrentLineText();
            return pLine && std::u16string_view(pLine->GetText()).starts_with(a_sBeginning);
        };
        for (; a_fSeconds > 0.0f && !isTold(); a_fSeconds -= 1.0f)
            Wait(1.0f);
        return isTold();
    }
    void Begin() // before the tour sets out
    {
        static AgreeingBox s_Box;
        Pages().m_pManager2d->m_pMessageBox = &s_Box;
        Wait(0.5f);
        TapKey(platform::Key::S);
        Wait(0.5f);
    }
    void SaveAndLoad()
    {
        EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 0), CKSaveResult::Done);
        for (const StoryTask eTask : {k_HammerHead, k_HammerShaft, k_HammerRibbon, k_EveningBell, k_Brawl})
            GetTask(eTask).SetDone(false);
        EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), CKSaveResult::Done);
        Game().RequestLevel(1);
        Begin();
    }
    void GoTo(const CKVector3& a_vPlace)
    {
        CKHeroAccess& rLeader = *Game().GetHeroGroup()->GetLeader();
        rLeader.PlaceAt(a_vPlace, rLeader.GetDirection());
        Wait(1.5f);
    }
    void GoToClearing() { GoTo(Land(GetLieOfValleys).Drop(GetClearing()).m_vPoint); }
    // Each has strength for one blow only.
    void BeatChaff(f32 a_fMostSeconds, const CKGameModule& a_rTask = GetTask(k_Brawl))
    {
        constexpr f32 k_fPause = 0.5f;
        for (f32 time = 0.0f; time < a_fMostSeconds && !a_rTask.IsDone(); time += k_fPause)
        {
            for (CKHkEnemyBase* pEnemy : Get<CKGrpQ4Enemy>().GetActiveEnemies())
                if (auto& rChaff = static_cast<CKHkQ4Enemy&>(*pEnemy); rChaff.IsTargetable())
                {
                    rChaff.m_ui32HitPoints = 1;
                    Strike(rChaff);
                    break;
                }
            Wait(k_fPause);
        }
    }
    void Strike(CKHkQ4Enemy& a_rChaff)
    {
        CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
        CKDynBSphereProjectile* pBlow = rCollision.TakeProjectileSphere();
        ASSERT_TRUE(pBlow);
        Pages().m_pGlobalSectorRoot->AddChild(*pBlow);
        pBlow->SetPosition(a_rChaff.m_vPosition + k_vUpwards);
        pBlow->UpdateWorldMatrix();
        pBlow->ResetMotion();
        pBlow->m_fRadius = 0.3f;
        pBlow->m_ui16VolumeMask = VolumeMask::k_Attacks;
        pBlow->m_ui32Runtime = u32(HeroAttack::Volley); // nobody guards himself against it
        pBlow->m_pOwner = Game().GetHeroGroup()->GetLeader();
        pBlow->m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
        Wait(0.1f);
        Pages().m_pGlobalSectorRoot->RemoveChild(*pBlow);
        rCollision.ReleaseProjectileSphere(pBlow);
    }
    // What lies about, until there is enough of it.
    template <class IsEnough>
    void PickUp(u32 a_ui32Kind, IsEnough a_IsEnough)
    {
        for (CKRegisteredBase* pObject :
             Pages().m_pLoadingManager->GetObjectsOfFile(CKGrpQ4BonusPool::k_FullClassId, CKLevelFile::Level))
            if (auto& rPool = static_cast<CKGrpQ4BonusPool&>(*pObject); rPool.m_ui32Kind == a_ui32Kind)
                for (const CKHkBase* pBonus : rPool.GetMemberList())
                    if (!a_IsEnough() && !pBonus->m_pNode->IsHidden())
                        GoTo(pBonus->m_pNode->GetWorldPosition());
    }
    // As the notices say it; the statistics page asks the player's own state.
    static u32 CountFreedLarks()
    {
        const CKQ4GameBirdCluster& rLarks = *Get<CKGrpQ4BirdCage>().GetZone(0)->m_pCluster;
        return rLarks.CountBirds() - rLarks.CountRemainingBirds();
    }
    static bool IsNetDown() { return (GetNet().m_pBarrier->m_ui16Flags & CCollisionMeshBase::k_Enabled) != 0; }
    static CKHkShowMover& GetNet()
    {
        const auto& raChanges = GetTask(k_Brawl).m_aChanges;
        return static_cast<CKHkShowMover&>(*raChanges.front().m_pObject);
    }
    // Of the sector where the heroes are.
    static std::vector<CKBeaconRef> GetPennies()
    {
        std::vector<CKBeaconRef> aPennies;
        Pages().m_pSrvBeacon->ForBeaconsInSector(CKQ4GameManager::k_Coin, Pages().m_pLevel->m_i32CurrentSector,
                                                 [&](const CKBeaconRef& a_rPenny) { aPennies.push_back(a_rPenny); });
        return aPennies;
    }
    static u32 CountTaken()
    {
        return u32(std::ranges::count_if(GetPennies(), [](const CKBeaconRef& a_rPenny)
                                         { return Pages().m_pSrvBeacon->GetState(a_rPenny) != 0; }));
    }
    void TakePenny(u32 a_ui32Index) { GoTo(Pages().m_pSrvBeacon->FindPlace(GetPennies()[a_ui32Index])->m_vPosition); }
    void GoToTower() { GoTo(Land(GetLieOfValleys).Drop(GetBellTower().At(0, 5.0f)).m_vPoint); }

    static const std::vector<CKGameModule*>& GetTasks(i32 a_i32Level = 1)
    {
        const auto& rapLevels = Game().m_pGameStructure->m_Levels;
        return (*std::ranges::find(rapLevels, a_i32Level, &CKGameLevel::m_i32LevelNumber))->m_Modules;
    }
    static CKGameModule& GetTask(StoryTask a_eTask) { return *GetTasks()[a_eTask]; }
    static std::set<std::string> GetDoneTasks(i32 a_i32Level)
    {
        std::set<std::string> names;
        for (const CKGameModule* pTask : GetTasks(a_i32Level))
            if (pTask->IsDone())
                names.insert(pTask->m_sName);
        return names;
    }
    template <class T>
    static T& Get(u32 a_ui32Index = 0)
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level)[a_ui32Index]);
    }

    const TempFolder m_Data{"StoryTest"};
    std::optional<EngineBox> m_Engine;
};
} // namespace

TEST_F(StoryTest, LeadsToTheEveningBell)
{
    SlotTaker player; // after each piece the game is saved
    GoToTower();
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud()); // without a hammer
    for (u32 i = 0; i < 3; ++i)
    {
        CKHkShowTreasure& rPiece = Get<CKHkShowTreasure>(i);
        EXPECT_FALSE(rPiece.m_pNode->IsHidden()) << i;
        GoTo(rPiece.m_pNode->GetWorldPosition() - k_vUpwards);
        EXPECT_TRUE(Pages().m_pSrvCinematic->HidesHud()) << i; // one sees who has it
        Wait(1.5f);
        EXPECT_TRUE(rPiece.m_pNode->IsHidden()) << i;
        SaveAndLoad();
        for (u32 j = 0; j < 3; ++j)
            EXPECT_EQ(Get<CKHkShowTreasure>(j).m_pNode->IsHidden(), j <= i) << j << " after " << i;
        EXPECT_FALSE(GetTask(k_EveningBell).IsDone());
    }

    CKHkShowEvening* pEvening = &Get<CKHkShowEvening>();
    EXPECT_TRUE(pEvening->m_pSky->IsHidden());
    Game().SetFlag(CKQ4GameManager::k_StoryGame, false); // or the end would ask where to save
    GoToTower();
    EXPECT_TRUE(Pages().m_pSrvCinematic->HidesHud());
    EXPECT_TRUE(IsToldWithin(45.0f, u"And now the nine trials!")) << "the crier stands near";
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud());
    Wait(3.0f);
    EXPECT_TRUE(GetTask(k_EveningBell).IsDone());
    EXPECT_EQ(Game().GetCurrentSpawnPoint()->m_sName, "evening");
    SaveAndLoad();
    pEvening = &Get<CKHkShowEvening>();
    EXPECT_FALSE(pEvening->m_pSky->IsHidden());
    GoToTower();
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud()); // it rings once
}

TEST_F(StoryTest, WhoeverStaysOnTheSquareInTheEveningIsToldWhereTheTrialsAre)
{
    GetTask(k_EveningBell).SetDone(true);
    EXPECT_TRUE(IsToldWithin(45.0f, u"To the lake, to Odo's book"));
}

TEST_F(StoryTest, NobodyTellsOfAFilmWhileTheOrganIsPlayed)
{
    constexpr std::u16string_view k_sNews = u"The larks sing of a new film";
    GoTo(Land(GetLieOfValleys).Drop(GetLakeStage()).At(0, 7.0f).m_vPoint);
    auto& rOrgan = Get<CKHkQ4SoundActivator>();
    SendMessage(rOrgan, k_MsgSwitchOn);
    auto& rCages = Get<CKGrpQ4BirdCage>();
    for (const u32 zone : {0, 2}) // six larks
        rCages.GetZone(zone)->FindRecord()->m_ui32BirdsCaged = 0;
    rCages.m_Events.Send(&rOrgan);
    EXPECT_FALSE(IsToldWithin(75.0f, k_sNews));
    EXPECT_TRUE(rOrgan.IsRunning());
    SendMessage(rOrgan, k_MsgSetStart);
    EXPECT_TRUE(IsToldWithin(60.0f, k_sNews));
}

TEST_F(StoryTest, FriendsGoRoundTheWagonAtTheLakeAndOntoItsStage)
{
    const Place stage = Land(GetLieOfValleys).Drop(GetLakeStage());
    CKHeroAccess &rLeader = *Game().GetHeroGroup()->GetLeader(), &rFriend = *Game().GetHeroGroup()->GetHero(1);
    const auto comes = [&](const CKVector3& a_vLeader, const CKVector3& a_vFriend)
    {
        constexpr f32 k_fSeconds = 4.5f, k_fNear = 3.5f; // who stands still for longer is fetched
        rLeader.PlaceAt(a_vLeader, rLeader.GetDirection());
        rFriend.PlaceAt(a_vFriend, rFriend.GetDirection());
        Wait(k_fSeconds);
        return DistanceVector3(rLeader.GetPosition(), rFriend.GetPosition()) < k_fNear;
    };
    GoTo(stage.At(0, 7.0f).m_vPoint);
    EXPECT_TRUE(comes(stage.At(4.4f, 2.2f).m_vPoint, stage.At(-3.6f, 2.2f).m_vPoint));
    for (CKGameModule* pTask : GetTasks())
        if (pTask->m_sName.starts_with("hammer ribbon"))
            pTask->SetDone(true);
    Game().RestartLevel();
    Wait(2.0f);
    GoTo(stage.At(0, 7.0f).m_vPoint);
    EXPECT_TRUE(comes(stage.ToWorld({0, 0.6f, 0.3f}), stage.At(1.0f, 6.0f).m_vPoint));
}

TEST_F(StoryTest, NobodyIsAskedWhetherToSaveWhileHeActs)
{
    constexpr f32 k_fLongestTalk = 26.0f;
    SlotTaker player;
    SendMessage(Get<CKHkShowSaver>(), k_MsgSwitchOn);
    PressKey(platform::Key::F);
    Wait(k_fLongestTalk);
    EXPECT_FALSE(Game().GetProfilePlayer(0)->m_bUsed);
    ReleaseKey(platform::Key::F);
    Wait(1.5f);
    EXPECT_FALSE(Game().GetProfilePlayer(0)->m_bUsed) << "he may just stand between two jumps";
    Wait(2.5f);
    EXPECT_TRUE(Game().GetProfilePlayer(0)->m_bUsed);
}

TEST_F(StoryTest, NobodyIsAskedAgainSoonWhetherToSave)
{
    struct Box : AgreeingBox
    {
        Answer ShowLocMessage(const CKLocText*, Type, Answer, Condition, f32) override
        {
            ++m_ui32Asked;
            return k_No;
        }
        u32 m_ui32Asked = 0;
    } box;
    CFlashMessageBox2d* pBefore = std::exchange(Pages().m_pManager2d->m_pMessageBox, &box);
    const auto win = [&](bool a_bGreat = false)
    {
        SendMessage(Get<CKHkShowSaver>(), k_MsgSwitchOn, a_bGreat);
        Wait(12.0f);
        return box.m_ui32Asked;
    };
    f32& rfPlayTime = Game().GetCurrentPlayer()->m_fPlayTime;
    EXPECT_EQ(win(), 1u);
    EXPECT_EQ(win(), 1u);
    rfPlayTime += 600.0f;
    Wait(12.0f);
    EXPECT_EQ(box.m_ui32Asked, 2u) << "what he has won meanwhile is lost";
    EXPECT_EQ(win(), 2u);
    Game().m_SavedGames.m_LastSave.m_i32Slot = 0; // at a lamp
    Game().GetProfilePlayer(0)->m_fPlayTime = rfPlayTime;
    rfPlayTime += 600.0f;
    Wait(12.0f);
    EXPECT_EQ(box.m_ui32Asked, 2u);
    EXPECT_EQ(win(true), 3u) << "who has rung the bell, and leaves, would lose it";

    for (const StoryTask eTask : {k_HammerHead, k_HammerShaft, k_HammerRibbon})
        GetTask(eTask).SetDone(true);
    GoToTower();
    win();
    EXPECT_TRUE(Pages().m_pSrvCinematic->HidesHud());
    EXPECT_EQ(box.m_ui32Asked, 3u) << "in the middle of the scene";
    Pages().m_pManager2d->m_pMessageBox = pBefore;
}

TEST_F(StoryTest, TheLanesGateOpensForWhoComesFromTheRoad)
{
    const CKGameModule& rTask = **std::ranges::find(GetTasks(), "lane gate", &CKGameModule::m_sName);
    const auto& rDoor = static_cast<const CKHkDoor&>(*rTask.m_aChanges.front().m_pObject);
    const auto comeUpTo = [&](f32 a_fBeforeGate)
    { GoTo(Land(GetLieOfValleys).Drop(Lane().At(Lane::k_fLength + a_fBeforeGate)).m_vPoint); };
    comeUpTo(10.0f);
    EXPECT_FALSE(IsToldWithin(4.0f, u"The gate is shut")) << "the plates lie behind it";
    comeUpTo(5.0f);
    EXPECT_TRUE(rTask.IsDone());
    EXPECT_FALSE(rDoor.IsClosed());
}

TEST_F(StoryTest, WhoeverComesToTheMillFromTheGorgeIsToldWhatIsUpThere)
{
    const Land land(GetLieOfValleys);
    for (const f32 metre : {250.0f, 225.0f, 203.0f}) // of the road
        GoTo(land.Drop(GetRoad().At(metre)).m_vPoint);
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud());
    GoTo(land.Drop(GetMillYard().At(4.5f, -6.5f)).m_vPoint);
    EXPECT_TRUE(Pages().m_pSrvCinematic->HidesHud());
    EXPECT_TRUE(IsToldWithin(1.0f, u"My mill!"));
}

TEST_F(StoryTest, TheHollowWayIsFreeOnceItsScarecrowsAreBeaten)
{
    constexpr f32 k_fScene = 20.0f;
    // Or its keeper calls them back in the middle of the fight.
    (*std::ranges::find(GetTasks(), "lane gate", &CKGameModule::m_sName))->SetDone(true);
    EXPECT_FALSE(IsNetDown()) << "nobody has met them";
    GoToClearing();
    EXPECT_TRUE(Pages().m_pSrvCinematic->HidesHud());
    Wait(k_fScene);
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud());
    EXPECT_TRUE(Get<CKGrpQ4Enemy>().IsZoneAlert());
    EXPECT_TRUE(IsNetDown());

    Game().RestartLevel(); // as after a knock-out
    Wait(1.0f);
    EXPECT_FALSE(IsNetDown());
    EXPECT_FALSE(Get<CKGrpQ4Enemy>().IsZoneAlert());
    constexpr f32 k_fNear = 25.0f;
    EXPECT_TRUE(IsWithinDistanceXZ(Game().GetHeroGroup()->GetLeader()->GetPosition(), GetClearing().m_vPoint, k_fNear));
    GoToClearing();
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud()) << "he knows them";
    EXPECT_TRUE(IsNetDown());
    GoTo(Land(GetLieOfValleys).Drop(GetRopeBridge().At(0, -1.0f)).m_vPoint); // with his back to the net
    for (u32 i = 0; i < 20; ++i)
    {
        Wait(0.5f);
        for (const CKHkEnemyBase* pEnemy : Get<CKGrpQ4Enemy>().GetActiveEnemies())
            EXPECT_LT(InverseTransformPoint(GetRopeBridge().GetMatrix(), pEnemy->m_vPosition).z, 0.0f);
    }
    Game().LoseHealth(Game().GetHealth() / 2, 0, false);
    const u8 ui8Hurt = Game().GetHealth();
    BeatChaff(60.0f);
    EXPECT_TRUE(GetTask(k_Brawl).IsDone());
    PickUp(CKQ4GameManager::k_Coin, [] { return Game().GetMoney() > 0; });
    EXPECT_GT(Game().GetMoney(), 0u);
    PickUp(CKQ4GameManager::k_HealthPoint, [=] { return Game().GetHealth() > ui8Hurt; });
    EXPECT_GT(Game().GetHealth(), ui8Hurt) << "they had apples";

    for (const char* szWhen : {"at once", "in a saved game"})
    {
        Wait(1.0f);
        EXPECT_FALSE(IsNetDown()) << szWhen;
        EXPECT_FALSE(Get<CKGrpQ4Enemy>().IsZoneAlert()) << szWhen;
        SaveAndLoad();
        GoToClearing();
    }
}

TEST_F(StoryTest, TheGorgesScarecrowsWaitForWhoeverComesAndAreBeatenForGood)
{
    constexpr f32 k_fBesideThem = 258.0f, k_fBeforeThem = 280.0f, k_fFarOff = 300.0f; // metres of the road
    const Land land(GetLieOfValleys);
    const auto goTo = [&](f32 a_fAlong) { GoTo(land.Drop(GetRoad().At(a_fAlong)).m_vPoint); };
    const auto countChaff = [] { return Get<CKGrpQ4Enemy>().GetActiveEnemies().size(); };
    CKGameModule& rTask = **std::ranges::find(GetTasks(), "hammer ribbon scarecrows", &CKGameModule::m_sName);
    for (const char* szWhen : {"the first time", "after a knock-out"})
    {
        goTo(k_fBeforeThem);
        EXPECT_EQ(countChaff(), 2u) << szWhen;
        EXPECT_FALSE(Get<CKGrpQ4Enemy>().IsZoneAlert()) << szWhen;
        goTo(k_fBesideThem);
        EXPECT_TRUE(Get<CKGrpQ4Enemy>().IsZoneAlert()) << szWhen;
        if (!rTask.IsDone())
            Game().RestartLevel();
        Wait(1.0f);
    }
    goTo(k_fBesideThem);
    goTo(k_fFarOff);
    GetTask(k_EveningBell).SetDone(true);
    goTo(k_fBesideThem);
    EXPECT_EQ(countChaff(), 0u) << "on the last evening";
    GetTask(k_EveningBell).SetDone(false);
    goTo(k_fBeforeThem);
    goTo(k_fBesideThem);
    BeatChaff(40.0f, rTask);
    EXPECT_TRUE(rTask.IsDone());
    SaveAndLoad();
    goTo(k_fBesideThem);
    EXPECT_EQ(countChaff(), 0u);
}

TEST_F(StoryTest, LarksStayFree)
{
    constexpr u32 k_ui32Larks = 20; // with those of the hill
    const Road& rRoad = GetRoad();
    const auto strike = [&](Valley a_eValley, f32 a_fX, f32 a_fAside)
    {
        const Place crook = Land(GetLieOfValleys).Drop(rRoad.Beside(rRoad.FindAlong(a_eValley, a_fX), a_fAside));
        const CKVector3 vAhead = GetBearing(crook.m_fHeading);
        Game().GetHeroGroup()->GetLeader()->PlaceAt(crook.m_vPoint + vAhead * 1.1f, -vAhead);
        Wait(1.5f);
        m_Engine->StepFrame(1.0f / 40.0f);
        TapKey(platform::Key::F);
        for (u32 frame = 0; frame < 40; ++frame) // with a picture: his fists are where it shows them
            m_Engine->StepFrame(1.0f / 40.0f);
    };
    using Birds = std::vector<u8>;
    const auto expect = [&](const Birds& a_raui8Village, const Birds& a_raui8Fields)
    {
        const auto getCaged = [](u32 a_ui32Zone)
        { return Get<CKGrpQ4BirdCage>().GetZone(a_ui32Zone)->FindRecord()->m_CurrentBirdStates; };
        EXPECT_EQ(getCaged(0), a_raui8Village);
        EXPECT_EQ(getCaged(1), a_raui8Fields);
        const auto counts = Game().GetCurrentPlayer()->GetCageBirdCounts();
        EXPECT_EQ(counts.m_ui32Freed, std::ranges::count(a_raui8Village, 0) + std::ranges::count(a_raui8Fields, 0));
        EXPECT_EQ(counts.m_ui32Total, k_ui32Larks);
        EXPECT_EQ(CountFreedLarks(), counts.m_ui32Freed);
    };
    expect({1, 1, 1, 1}, {1, 1, 1});
    strike(k_Village, -5.0f, 5.5f);
    strike(k_Village, -5.0f, 5.5f); // once is enough
    expect({1, 0, 1, 1}, {1, 1, 1});
    SaveAndLoad();
    expect({1, 0, 1, 1}, {1, 1, 1});
    strike(k_Fields, 20.5f, -2.6f);
    expect({1, 0, 1, 1}, {1, 1, 0});
    Game().RestartLevel(); // as after a knock-out
    Wait(1.0f);
    expect({1, 0, 1, 1}, {1, 1, 0});
    const CKVector3 vFreed = Land(GetLieOfValleys).Drop(rRoad.Beside(rRoad.FindAlong(k_Fields, 20.5f), -2.6f)).m_vPoint;
    GoTo(vFreed + CKVector3{2, 0, 0});
    CKVector3 vNearest;
    EXPECT_FALSE(Get<CKGrpQ4BirdCage>().FindNearestCage(vFreed, vNearest) && DistanceXZ(vFreed, vNearest) < 3.0f)
        << "nor does its cage stand there again";
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), CKSaveResult::Done); // from before that blow
    Game().RequestLevel(1);
    Begin();
    expect({1, 0, 1, 1}, {1, 1, 1});
}

TEST_F(StoryTest, PenniesAreWhereTheyWereLeft)
{
    const CKVector3 vLane = Game().GetHeroGroup()->GetLeader()->GetPosition();
    // Where no chapter begins: a restart still leads to the village.
    const CKVector3 vFields = Land(GetLieOfValleys).Drop(GetValley(k_Fields)).m_vPoint;
    const auto expectTaken = [&](const char* a_szWhen, u32 a_ui32Taken, u32 a_ui32Money)
    {
        SCOPED_TRACE(a_szWhen);
        GoTo(vLane);
        EXPECT_EQ(CountTaken(), a_ui32Taken);
        EXPECT_EQ(Game().GetMoney(), a_ui32Money);
    };
    expectTaken("in the beginning", 0, 0);
    TakePenny(0);
    const u32 ui32Some = CountTaken(); // they lie in a row, and friends pick them up as well
    ASSERT_GT(ui32Some, 0u);
    ASSERT_LT(ui32Some + 1, GetPennies().size());
    GoTo(vFields);
    expectTaken("after a walk", ui32Some, ui32Some);
    SaveAndLoad();
    expectTaken("in a saved game", ui32Some, ui32Some);
    TakePenny(u32(GetPennies().size()) - 1);
    const u32 ui32More = CountTaken();
    ASSERT_GT(ui32More, ui32Some);
    Game().RestartLevel();
    Wait(1.0f);
    expectTaken("after a restart", ui32Some, ui32More); // what has been taken since then lies there again
    Game().BeginNewGame();
    Game().RequestLevel(1);
    Begin();
    EXPECT_LT(CountTaken(), ui32More) << "in a new game one may lie at somebody's feet";
    EXPECT_EQ(Game().GetMoney(), CountTaken());
}

// Files as an earlier version of the game saved them. Players have such files too, so these are never written anew.
TEST_F(StoryTest, WhoeverBeginsAgainDuringTheFeastFindsPennies)
{
    Game().GoToGameStructure(**std::ranges::find(Game().m_pGameStructure->GetCurrentLevel()->m_SpawnPoints, "feast",
                                                 &CKGameSpawnPoint::m_sName));
    const auto hasPennies = [this]
    {
        Wait(2.0f);
        return CastTo<CKGrpBonus>(Game().m_pBonusGroup)->HasFreeBonus(CKQ4GameManager::k_Coin);
    };
    EXPECT_FALSE(hasPennies());
    Game().RestartLevel();
    EXPECT_TRUE(hasPennies());
}

TEST_F(StoryTest, KeptGamesGoOn)
{
    constexpr i32 k_i32Valleys = 1, k_i32Hill = 10;
    constexpr const char* k_szWay = "way to the hill"; // nobody has to go there yet, or any more
    struct Case
    {
        const char* m_szFile;
        i32 m_i32Level; // and what is done there
        std::set<std::string> m_DoneTasks;
        u32 m_ui32Money;
        u32 m_ui32Larks;
        bool m_bEvening;
    };
    const Case aCases[] = {
        {"opening.sav", k_i32Valleys, {k_szWay, "opening"}, 0, 0, false},
        {"half-a-hammer.sav",
         k_i32Valleys,
         {k_szWay, "opening", "lane gate", "brawl", "hammer head", "hammer shaft"},
         138,
         2,
         false},
        {"evening.sav",
         k_i32Valleys,
         {k_szWay, "opening", "lane gate", "brawl", "hammer head", "hammer shaft", "hammer ribbon", "evening bell"},
         138,
         2,
         true},
        {"hill.sav", k_i32Hill, {"castle hill cart", "castle hill gate"}, 7, 0, true},
        {"end.sav",
         k_i32Valleys,
         {k_szWay, "opening", "lane gate", "brawl", "hammer head", "hammer head mill", "hammer head granary",
          "hammer shaft", "hammer shaft steps", "hammer ribbon", "hammer ribbon: tune", "evening bell"},
         0,
         0,
         true},
    };
    for (const Case& rCase : aCases)
    {
        SCOPED_TRACE(rCase.m_szFile);
        const std::filesystem::path file = m_Engine->m_Documents.m_Path / m_Engine->m_Config.GetSaveFileName();
        std::filesystem::create_directories(file.parent_path());
        std::filesystem::copy_file(std::filesystem::path(GetTestData("saves")) / rCase.m_szFile, file,
                                   std::filesystem::copy_options::overwrite_existing);
        m_Engine->Restart(CKFullClassId(0));
        StartWrittenWorld(m_Data.m_Path);
        Begin();
        ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), CKSaveResult::Done);
        Game().GoToCurrentTarget();
        Begin();

        ASSERT_EQ(Game().GetCurrentLevelNumber(), rCase.m_i32Level);
        EXPECT_EQ(GetDoneTasks(rCase.m_i32Level), rCase.m_DoneTasks);
        EXPECT_EQ(Game().GetMoney(), rCase.m_ui32Money);
        EXPECT_EQ(Game().GetCurrentPlayer()->GetCageBirdCounts().m_ui32Freed, rCase.m_ui32Larks);
        EXPECT_EQ(CountFreedLarks(), rCase.m_ui32Larks);
        EXPECT_EQ(Get<CKHkShowEvening>().m_pSky->IsHidden(), !rCase.m_bEvening);
    }
}
