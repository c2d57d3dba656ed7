#include "sample/figures/Figure.h"

#include "engine/CKLoadingManager.h"
#include "platform/gfx/Skinning.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGRootNode.h"
#include "showcase/CKHkShowGait.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

// Otherwise a hand or a hat would vanish at the edge of the picture.
TEST(Figure, StaysInsideTheSpheresOfItsClipsAndAboveTheGround)
{
    const gfx::Ref<gfx::Mesh> pBody = figure::MakeBody(FigureMaker::GetLook(0));
    gfx::Hierarchy skeleton(figure::MakeSkeleton());
    for (const gfx::Clip& rClip :
         {figure::MakeIdle(), figure::MakeWave(), figure::MakeWalk(), figure::MakeRun(), figure::MakeCheer()})
    {
        skeleton.m_Own.SetClip(&rClip);
        f32 farthest = 0.0f;
        f32 lowest = 1.0f;
        for (f32 phase = 0.0f; phase < 1.0f; phase += 0.07f)
        {
            skeleton.m_Own.SetTime(phase * rClip.m_fDuration);
            skeleton.UpdateMatrices();
            const auto aBones = gfx::GetSkinVectors(*pBody->m_pSkin, skeleton);
            for (std::size_t i = 0; i < pBody->m_aPositions.size(); ++i)
            {
                CKVector3 vPoint = pBody->m_aPositions[i];
                CKVector3 vNormal;
                gfx::PlaceSkinned(pBody->m_pSkin->m_aVertices[i], aBones, vPoint, vNormal);
                farthest = std::max(farthest, DistanceVector3(vPoint, rClip.m_vCentre));
                lowest = std::min(lowest, vPoint.y);
            }
        }
        EXPECT_LT(farthest, rClip.m_fRadius);
        EXPECT_NEAR(lowest, 0.0f, 0.03f);
    }
}

TEST(Figure, MovesAsFastAsItIsMoved)
{
    const TempFolder data("FigureTest");
    {
        World world(data.m_Path);
        SampleLevel& rLevel = world.AddLevel(1, "stage");
        world.AddStart(rLevel, 0, "stage");
        FigureMaker(rLevel)
            .Add(*rLevel.m_pSceneRoot, {}, FigureMaker::GetLook(0))
            ->SetFlags(CSGLeaf::k_AlwaysAnimated, true);
        ASSERT_TRUE(world.Write());
    }
    EngineBox engine(CKFullClassId(0));
    StartWrittenWorld(data.m_Path);
    engine.StepFrame();
    auto& rGait = static_cast<CKHkShowGait&>(*Pages().m_pLoadingManager->GetObjectByIndex(2, 360, 0));
    auto& rFigure = static_cast<CAnimatedNode&>(*rGait.m_pNode);

    struct Case
    {
        f32 m_fSpeed;
        f32 m_fSeconds;
        CKHkShowGait::Move m_eMove;
    };
    const Case aCases[] = {{0.3f, 0.3f, CKHkShowGait::k_Idle}, {1.2f, 1.5f, CKHkShowGait::k_Walk},
                           {4.0f, 1.0f, CKHkShowGait::k_Run},  {2.3f, 0.5f, CKHkShowGait::k_Run},
                           {0.3f, 0.5f, CKHkShowGait::k_Walk}, {0.0f, 0.4f, CKHkShowGait::k_Idle},
                           {0.0f, 1.0f, CKHkShowGait::k_Wave}, {0.0f, 2.0f, CKHkShowGait::k_Idle}};
    constexpr f32 k_fFrameTime = 1.0f / 32.0f;
    u32 ui32Planted = 0; // frames in which the left foot stays where it is while the figure goes on
    for (const Case& rCase : aCases)
    {
        for (f32 time = 0.0f; time < rCase.m_fSeconds; time += k_fFrameTime)
        {
            const CKVector3 vFoot = rFigure.GetBoneWorldMatrix(figure::k_LeftFoot).position;
            rFigure.SetPosition(rFigure.GetPosition() + CKVector3{0, 0, rCase.m_fSpeed * k_fFrameTime});
            engine.StepFrame(k_fFrameTime);
            const f32 slid = DistanceVector3(vFoot, rFigure.GetBoneWorldMatrix(figure::k_LeftFoot).position);
            ui32Planted += rCase.m_fSpeed > 1.0f && slid < 0.002f;
        }
        EXPECT_EQ(rFigure.GetAnimation(), rGait.m_pClips->GetEntry(rCase.m_eMove)) << &rCase - aCases;
    }
    EXPECT_GE(ui32Planted, 6u);
}
