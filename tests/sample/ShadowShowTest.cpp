// Dunstan's show on the stage of the proving grounds, without its films.

#include "core/CKClock.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "hero/CKGrpQ4Hero.h"
#include "render/CAnimatedNode.h"
#include "sample/levels/grounds/Grounds.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKCinematicScene.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

TEST(ShadowShow, BeginsOnThePlateAndLeavesEverythingAsItWas)
{
    const TempFolder data{"ShadowShow"};
    {
        World world(data.m_Path);
        SampleLevel& rLevel = world.AddLevel(1, "stage");
        world.AddStart(rLevel, 0, "stage");
        Workshop shop(world, rLevel, MakeGreen(0.0f));
        shop.AddHeroes({{0, 0, -0.3f}, 180.0f});
        AddStage(shop, {});
        shop.Finish();
        ASSERT_TRUE(world.Write());
    }
    EngineBox engine(0);
    StartWrittenWorld(data.m_Path);
    const auto run = [&](f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += 1.0f / 32.0f)
            engine.StepFrame(1.0 / 32.0);
    };
    const auto& rCarry = *CastTo<CKAttachObjectsCinematicBloc>(
        Pages().m_pCoreManager->FindFileObject(CKAttachObjectsCinematicBloc::k_FullClassId));
    CKCinematicScene& rScene = *rCarry.m_pScene;
    const CKMatrix table = rCarry.m_pNode->m_Frame.m_Modelling;
    run(1.0f);
    for (const bool bCutShort : {false, true})
    {
        ASSERT_TRUE(rScene.IsPlaying());
        for (u32 i = 0; i < 100 && !rCarry.IsActive(); ++i)
            run(0.1f);
        EXPECT_TRUE(IsA<CAnimatedNode>(rCarry.m_pNode->m_pParent)) << "the lantern is in his hand";
        if (bCutShort)
            Pages().m_pGameLoop->OnLevelRestart();
        else
            for (u32 i = 0; i < 300 && rScene.IsPlaying(); ++i)
                run(0.1f);
        EXPECT_FALSE(rCarry.IsActive());
        EXPECT_EQ(rCarry.m_pNode->m_Frame.m_Modelling.position, table.position);
        EXPECT_TRUE(Pages().m_pClock->GetTimer().IsRunning());
        rScene.Start();
    }
}
