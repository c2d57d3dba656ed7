// The world that a fresh checkout is played in.

#include "audio/CKSoundManager.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "core/CKGameLoop.h"
#include "core/CKLoadingManager.h"
#include "input/CKInput.h"
#include "sample/World.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

TEST(SampleWorld, IsPlayed)
{
    const TempFolder data("SampleWorldTest");
    {
        World world(data.m_Path);
        Topic::AddAll(world);
        ASSERT_TRUE(world.Write());
    }
    EngineBox engine(CKFullClassId(0));
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    ASSERT_EQ(1, Pages().m_pLoadingManager->LoadGameFile());
    CKGameManagerBase& rGame = *Pages().m_pGameManager;
    rGame.StartGame();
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

TEST(SampleWorld, OpensWithAFilmThatCanBeSkipped)
{
    const TempFolder data("SampleWorldTest");
    {
        World world(data.m_Path);
        Topic::AddAll(world);
        ASSERT_TRUE(world.Write() && world.WriteFilms());
    }
    EngineBox engine(CKFullClassId(0));
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    ASSERT_EQ(1, Pages().m_pLoadingManager->LoadGameFile());
    Pages().m_pGameManager->StartGame();
    const CVideoManager& rFilms = *Pages().m_pVideoManager;
    EXPECT_EQ(rFilms.m_apPlayList.size(), 2u);

    for (u32 i = 0; i < 10; ++i)
        engine.StepFrame(0.125);
    EXPECT_TRUE(rFilms.IsAnyVideoPlaying());
    EXPECT_FALSE(Pages().m_pClock->GetTimer().IsRunning());
    const CKColour sky = engine.GetPicture().At(160, 140);
    EXPECT_GT(sky.r, sky.b + 50); // dawn
    EXPECT_GT(std::ranges::max(Pages().m_pSoundManager->m_AudioDevice.GetRendered()), 0.01f);

    Pages().m_pInput->FeedKeyMessage(platform::Key::Escape, true);
    for (u32 i = 0; i < 7; ++i)
        engine.StepFrame();
    EXPECT_FALSE(rFilms.IsAnyVideoPlaying());
    EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
    EXPECT_FALSE(Pages().m_pInput->GetControl(GameAction::k_Pause, 0).IsDown());

    Pages().m_pInput->FeedKeyMessage(platform::Key::Escape, false);
    Pages().m_pGameManager->RequestLevel(1);
    engine.StepFrame();
    EXPECT_FALSE(rFilms.IsAnyVideoPlaying());
}
