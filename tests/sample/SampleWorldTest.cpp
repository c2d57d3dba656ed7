// The world that a fresh checkout is played in.

#include "core/CKFileManager.h"
#include "core/CKGameLoop.h"
#include "core/CKLoadingManager.h"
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
