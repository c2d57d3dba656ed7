// The world that a fresh checkout is played in.

#include "audio/CKSoundManager.h"
#include "authoring/World.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameState.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKGrpStorage.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKPlayerBase.h"
#include "engine/app/CKAppConfig.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "script/CKSrvCinematic.h"
#include "showcase/CKHkShowTour.h"
#include "tests/sample/SharedWorld.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"
#include "ui/CManager2d.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <set>

namespace
{
// Of the actors that belong to a sector. Nodes outside the scene are the streaming thread's.
void ExpectActorsOnlyInTheScene()
{
    const auto* pActors = CastTo<CKGrpStorage>(
        Pages().m_pLoadingManager->GetObjectsOfFile(CKGrpStorage::k_FullClassId, CKLevelFile::Level)[0]);
    u32 ui32Actors = 0;
    for (const CKHkBase* pActor : pActors->GetMemberList())
        if (pActor->m_ui32Sector != 0 && pActor->m_pNode)
        {
            const CSGLeaf* pTop = pActor->m_pNode;
            while (pTop->m_pParent)
                pTop = pTop->m_pParent;
            ASSERT_TRUE(!pActor->IsAwake() || pTop == Pages().m_pSceneRoot);
            ++ui32Actors;
        }
    ASSERT_GT(ui32Actors, 0u);
}

class SampleWorld : public testing::Test
{
protected:
    // In the valleys, as with the option `-GameState`.
    void Start()
    {
        constexpr CKUniqueId k_Village = {1, 1, 3, 0};
        Start(k_Village);
    }
    void Start(const CKUniqueId& a_rGameState, bool a_bFilms = false)
    {
        ASSERT_NO_FATAL_FAILURE(LinkSampleWorld(m_Data.m_Path, a_bFilms));
        m_Engine.emplace(CKFullClassId(0));
        Pages().m_pAppConfig->m_GameStateId = a_rGameState;
        StartWrittenWorld(m_Data.m_Path);
        AgreeToAll();
    }

    // Nobody is there to answer the level's questions.
    static void AgreeToAll()
    {
        static AgreeingBox s_Box;
        Pages().m_pManager2d->m_pMessageBox = &s_Box;
    }

    // Without pictures, and on a disk so fast that the machine's load doesn't matter. The function looks at every
    // frame.
    template <class Function>
    void Play(f32 a_fSeconds, Function a_Look)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += k_fStep)
        {
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
            m_Engine->StepFrame(k_fStep);
            Pages().m_pLoadingManager->WaitForStreaming();
            a_Look(*Pages().m_pSrvCamera);
        }
    }

    static f32 LeaderSpeed()
    {
        return static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup).GetLeader()->GetSpeed();
    }

    static constexpr f32 k_fStep = 1.0f / 16.0f;
    const TempFolder m_Data{"SampleWorldTest"};
    std::optional<EngineBox> m_Engine;
};
} // namespace

TEST_F(SampleWorld, ALapLeadsThroughEverySector)
{
    constexpr f32 k_fDelay = 2.0f; // by the scene at the gate
    ASSERT_NO_FATAL_FAILURE(Start());
    Play(3.0f, [](const CKSrvCamera&) {}); // the heroes set out
    std::vector<i32> ai32Sectors = {Pages().m_pLevel->m_i32CurrentSector};
    std::set<const CKCameraTrackBase*> cameras;
    f32 fSceneTime = 0.0f;
    Play(Road().GetLength() / CKHkShowTour().m_fSpeed + k_fDelay,
         [&](const CKSrvCamera& a_rView)
         {
             if (Pages().m_pSrvCinematic->HidesHud()) // at the gate, with cameras of its own
             {
                 fSceneTime += k_fStep;
                 return;
             }
             if (const i32 sector = Pages().m_pLevel->m_i32CurrentSector; sector != 0 && sector != ai32Sectors.back())
                 ai32Sectors.push_back(sector);
             cameras.insert(a_rView.m_pCurrentCamera);
             EXPECT_FALSE(a_rView.m_bCut);
             ExpectActorsOnlyInTheScene();
         });
    EXPECT_EQ(ai32Sectors, (std::vector{1, 2, 3, 1}));
    EXPECT_EQ(cameras.size(), 1u);
    EXPECT_GT(fSceneTime, 5.0f);
    EXPECT_LT(fSceneTime, 12.0f);
    for (const char* szSector : {"STR01_01.KWN", "STR01_02.KWN", "STR01_03.KWN"}) // the land hides enough of them
        EXPECT_GT(std::filesystem::file_size(m_Data.m_Path / "LVL001" / szSector), 200'000u) << szSector;
}

// Once touched, he is the player's for good.
TEST_F(SampleWorld, APlayerStaysInItAndIsNotCarriedOff)
{
    ASSERT_NO_FATAL_FAILURE(Start());
    const Land land(GetLieOfValleys);
    Play(4.0f, [](const CKSrvCamera&) {});
    EXPECT_GT(LeaderSpeed(), 4.0f);
    using platform::Key;
    for (Key eKey : {Key::D, Key::W, Key::A, Key::S, Key::D, Key::W})
    {
        PressKey(eKey);
        Play(6.0f,
             [&](const CKSrvCamera& a_rView)
             {
                 const CKVector3 vHero = a_rView.GetTargetPosition();
                 EXPECT_GT(land.GetLeeway(vHero), 0.0f);
                 EXPECT_NEAR(vHero.y, land.GetHeight(vHero), 0.3f);
             });
        ReleaseKey(eKey);
    }
    Play(1.0f, [](const CKSrvCamera&) {});
    const CKVector3 vLeft = Pages().m_pSrvCamera->GetTargetPosition();
    Play(12.0f, [](const CKSrvCamera&) {});
    EXPECT_EQ(vLeft, Pages().m_pSrvCamera->GetTargetPosition());
}

// Over sectors that come and go, up whatever can be climbed, and from hero to hero.
TEST_F(SampleWorld, HeroesSurviveWhateverIsPressed)
{
    constexpr f32 k_fLongestFall = 2.5f;
    constexpr f32 k_fPatience = 15.0f; // seconds, in which whoever is driven gets somewhere
    ASSERT_NO_FATAL_FAILURE(Start());
    SlotTaker player; // at each lamp the game is saved
    const Land land(GetLieOfValleys);
    const auto& rTeam = static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup);
    std::minstd_rand random(7);
    std::array<f32, 3> afInAir = {};
    std::set<i32> sectors;
    CKVector3 vBefore;
    f32 fSinceMove = 0.0f;
    bool bPlays = true;
    const auto look = [&](const CKSrvCamera&)
    {
        sectors.insert(Pages().m_pLevel->m_i32CurrentSector);
        const bool bWatches = CKQ4GameManager::Get()->IsHeroesInputLocked(); // a scene, which has its own ways
        for (u32 i = 0; i < 3; ++i)
        {
            const CKHeroAccess& rHero = *rTeam.GetHero(i);
            const CKVector3 vPlace = rHero.GetPosition();
            afInAir[i] = rHero.IsInAir() && !rHero.IsClimbing() && !bWatches ? afInAir[i] + k_fStep : 0.0f;
            ASSERT_LT(afInAir[i], k_fLongestFall) << i << " at " << vPlace.x << ", " << vPlace.y << ", " << vPlace.z;
            ASSERT_GT(land.GetLeeway(vPlace), -0.1f) << i;
            ASSERT_GT(vPlace.y, land.GetHeight(vPlace) - 0.4f) << i;
        }
        const CKVector3 vLeader = rTeam.GetLeader()->GetPosition();
        fSinceMove += k_fStep;
        if (DistanceXZ(vBefore, vLeader) > 2.0f)
        {
            vBefore = vLeader;
            fSinceMove = 0.0f;
        }
        if (bWatches)
            fSinceMove = 0.0f;
        ASSERT_LT(bPlays ? fSinceMove : 0.0f, k_fPatience) << vLeader.x << ", " << vLeader.y << ", " << vLeader.z;
    };
    using platform::Key;
    constexpr Key k_aeWays[] = {Key::W, Key::W, Key::W, Key::A, Key::D, Key::S};
    constexpr Key k_aeTaps[] = {Key::Space, Key::Space, Key::Space, Key::E, Key::Tab};
    constexpr u32 k_ui32Places = 12; // all along the road
    for (u32 place = 0; place < k_ui32Places && !HasFatalFailure(); ++place)
    {
        vBefore = land.Drop(GetRoad().At(GetRoad().GetLength() * f32(place) / k_ui32Places)).m_vPoint;
        rTeam.GetLeader()->PlaceAt(vBefore, rTeam.GetLeader()->GetDirection());
        for (f32 time = 0.0f; time < 20.0f && !HasFatalFailure();)
        {
            const Key eWay = k_aeWays[random() % std::size(k_aeWays)];
            PressKey(eWay);
            for (u32 i = random() % 6; i-- > 0 && !HasFatalFailure(); time += 0.5f)
            {
                if (random() % 2 == 0)
                    TapKey(k_aeTaps[random() % std::size(k_aeTaps)]);
                Play(0.5f, look);
            }
            ReleaseKey(eWay);
            if (CKQ4GameManager::Get()->IsInMenu()) // the page of the trials: he has run over their plate
            {
                TapKey(Key::Escape);
                Play(1.0f, look);
            }
        }
    }
    EXPECT_GE(sectors.size(), 3u);

    // The others come, from half the way round at the most.
    bPlays = false;
    Play(35.0f, look);
    for (const CKHeroAccess* pHero : rTeam.GetOtherHeroes())
    {
        const CKVector3 vPlace = pHero->GetPosition();
        EXPECT_LT(DistanceXZ(vPlace, rTeam.GetLeader()->GetPosition()), 6.0f)
            << vPlace.x << ", " << vPlace.y << ", " << vPlace.z;
    }
}

// Below it are cells that nobody gets out of, and a player's hero who is led back has to jump down as well.
TEST_F(SampleWorld, WhoeverIsLeftOnALarksBoxComesBack)
{
    ASSERT_NO_FATAL_FAILURE(Start());
    const Road& rRoad = GetRoad();
    const Place box = rRoad.Beside(rRoad.FindAlong(k_Village, -25.0f), 4.6f);
    const CKVector3 vLeader = Land(GetLieOfValleys).Drop(rRoad.At(50.0f)).m_vPoint;
    const auto& rTeam = static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup);
    TapKey(platform::Key::S); // or they are led round
    for (const bool bTwoPlayers : {false, true})
        for (const f32 turn : {30.0f, 210.0f})
        {
            CKQ4GameManager::Get()->SetPlayerCount(bTwoPlayers ? 2 : 1);
            Play(0.1f, [](const CKSrvCamera&) {});
            rTeam.GetHero(0)->PlaceAt(vLeader, {0, 0, 1});
            rTeam.GetHero(1)->PlaceAt(box.Around(turn, 0.9f).m_vPoint + k_vUpwards * 4.1f, {0, 0, 1});
            Play(7.0f, [](const CKSrvCamera&) {});
            EXPECT_LT(DistanceXZ(rTeam.GetHero(1)->GetPosition(), vLeader), 12.0f) << bTwoPlayers << ", " << turn;
        }
}

TEST_F(SampleWorld, IsPlayed)
{
    ASSERT_NO_FATAL_FAILURE(Start());
    EngineBox& engine = *m_Engine;
    CKGameManagerBase& rGame = *Pages().m_pGameManager;
    EXPECT_EQ(1, rGame.GetCurrentLevelNumber());
    EXPECT_TRUE(engine.StepFrame());

    rGame.RequestLevel(1);
    EXPECT_TRUE(engine.StepFrame());
    EXPECT_EQ(1, rGame.GetCurrentLevelNumber());
    rGame.RestartAtSector(CKLevel::k_i32NoSector);
    EXPECT_TRUE(engine.StepFrame());
    rGame.FreezeWorld();
    EXPECT_TRUE(engine.StepFrame());
    rGame.UnfreezeWorld();
    EXPECT_TRUE(engine.StepFrame());
    rGame.RequestQuit();
    EXPECT_FALSE(engine.StepFrame());
}

TEST_F(SampleWorld, APauseSurvivesLanguagesAndEndsWithItsLevel)
{
    ASSERT_NO_FATAL_FAILURE(Start());
    auto& rGame = static_cast<CKCommonGameManager&>(*Pages().m_pGameManager);
    const auto run = [&](u32 a_ui32Frames)
    {
        for (u32 i = 0; i < a_ui32Frames; ++i)
            m_Engine->StepFrame(k_fStep);
    };
    const auto pause = [&]
    {
        TapKey(platform::Key::Escape);
        run(16);
        return rGame.IsInMenu() && !Pages().m_pClock->GetTimer().IsRunning();
    };
    run(4);
    ASSERT_TRUE(pause());
    const gfx::Image english = m_Engine->GetPicture();
    Pages().m_pCoreManager->SetLanguage(1, 0);
    run(1);
    EXPECT_NE(m_Engine->GetPicture().m_aPixels, english.m_aPixels);
    Pages().m_pCoreManager->SetLanguage(0, 0);
    run(1);
    EXPECT_EQ(m_Engine->GetPicture().m_aPixels, english.m_aPixels); // nothing else moves
    TapKey(platform::Key::Escape);
    run(16);
    EXPECT_FALSE(rGame.IsInMenu());
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());

    ASSERT_TRUE(pause());
    for (const platform::Key eKey : {platform::Key::Up, platform::Key::Up, platform::Key::Return}) // starts again
    {
        TapKey(eKey);
        run(8);
    }
    EXPECT_FALSE(rGame.IsInMenu());
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
    ASSERT_TRUE(pause());
    rGame.RequestLevel(1);
    run(4);
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
    EXPECT_FALSE(rGame.IsInMenu());
}

// Without saving: whoever does waits for the player within a frame.
TEST_F(SampleWorld, LeadsFromItsFirstQuestionIntoPlay)
{
    class RefusingBox : public AgreeingBox
    {
    public:
        Answer ShowLocMessage(const CKLocText*, Type, Answer, Condition, f32) override
        {
            ++m_ui32Questions;
            return k_No;
        }

        u32 m_ui32Questions = 0;
    };
    using enum CKCommonGameManager::Phase;
    ASSERT_NO_FATAL_FAILURE(Start({}, true));
    RefusingBox box;
    Pages().m_pManager2d->m_pMessageBox = &box;
    auto& rGame = static_cast<CKCommonGameManager&>(*Pages().m_pGameManager);
    const CVideoManager& rFilms = *Pages().m_pVideoManager;
    const auto comesTo = [&](auto a_HasCome)
    {
        constexpr u32 k_ui32MostFrames = 160;
        for (u32 i = 0; i < k_ui32MostFrames && !a_HasCome(); ++i)
            m_Engine->StepFrame(k_fStep);
        return a_HasCome();
    };
    const auto comesToPage = [&](u8 a_ui8Screen)
    {
        const bool bCame = comesTo([&] { return rGame.GetScreen() == a_ui8Screen; });
        for (u32 i = 0; i < 16; ++i) // until it hears keys
            m_Engine->StepFrame(k_fStep);
        return bCame;
    };
    const auto tap = [&](platform::Key a_eKey)
    {
        PressKey(a_eKey);
        m_Engine->StepFrame(k_fStep);
        m_Engine->StepFrame(k_fStep);
        ReleaseKey(a_eKey);
    };

    ASSERT_TRUE(comesToPage(Screen::k_Language));
    tap(platform::Key::Return);
    ASSERT_TRUE(comesTo([&] { return rFilms.IsAnyVideoPlaying(); }));
    for (u32 i = 0; i < 20; ++i)
        m_Engine->StepFrame(k_fStep);
    const CKColour sky = m_Engine->GetPicture().At(160, 140);
    EXPECT_GT(sky.r, sky.b + 50); // dawn
    EXPECT_GT(std::ranges::max(Pages().m_pSoundManager->m_AudioDevice.GetRendered()), 0.01f);
    tap(platform::Key::Escape);
    EXPECT_FALSE(rFilms.IsAnyVideoPlaying());

    for (const u8 ui8Page : {Screen::k_PressStart, Screen::k_Main_PC, Screen::k_Story})
    {
        ASSERT_TRUE(comesToPage(ui8Page)) << u32(ui8Page) << ", not " << u32(rGame.GetScreen());
        tap(platform::Key::Return);
    }
    EXPECT_TRUE(comesTo([&] { return rGame.GetPhase() == k_Play; }));
    EXPECT_EQ(box.m_ui32Questions, 1); // whether to save
    EXPECT_EQ(rGame.GetCurrentLevelNumber(), 1);
    EXPECT_TRUE(comesTo([] { return Pages().m_pSrvCinematic->HidesHud(); })); // the story begins
}

TEST_F(SampleWorld, IsSavedAndLoadedInEveryLevel)
{
    ASSERT_NO_FATAL_FAILURE(Start());
    CKGameManagerBase& rGame = *Pages().m_pGameManager;
    f32& rfPlayTime = rGame.GetCurrentPlayer()->m_fPlayTime;
    f32 fSaved = 0.0f;
    for (const CKGameLevel* pLevel : std::vector(rGame.m_pGameStructure->m_Levels))
    {
        rGame.RequestLevel(pLevel->m_i32LevelNumber);
        m_Engine->StepFrame();
        AgreeToAll();
        rfPlayTime = ++fSaved;
        EXPECT_TRUE(rGame.m_LevelStates.Store());
        EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Save, 0), CKSaveResult::Done);
        rfPlayTime = 0.0f;
        EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), CKSaveResult::Done);
        EXPECT_EQ(std::floor(rfPlayTime), fSaved) << pLevel->m_i32LevelNumber;
    }
}
