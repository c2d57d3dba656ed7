#include "sample/figures/HeroFigures.h"

#include "authoring/GroundMap.h"
#include "engine/CKSector.h"
#include "platform/gfx/Skinning.h"
#include "render/CAnimatedNode.h"
#include "render/CSGRootNode.h"
#include "sample/figures/Figure.h"
#include "sample/figures/HeroClips.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"
#include "world/CKMeshKluster.h"

#include <gtest/gtest.h>

namespace
{
// Of a bone, so far into a clip.
CKVector3 FindBone(const gfx::Clip& a_rClip, f32 a_fPhase, figure::Bone a_eBone)
{
    gfx::Hierarchy skeleton(figure::MakeSkeleton());
    skeleton.m_Own.SetClip(&a_rClip);
    skeleton.m_Own.SetTime(a_fPhase * a_rClip.m_fDuration * 0.9999f);
    skeleton.UpdateMatrices();
    return skeleton.m_aMatrices[a_eBone].position;
}
} // namespace

// Where one clip ends, the next one begins, although the hero has been moved in between.
TEST(HeroFigures, AreCarriedByTheirClipsToWhereTheHeroGoes)
{
    struct Case
    {
        u32 m_ui32Clip;
        f32 m_fPhase;
        CKVector3 m_vMove;
        f32 m_fSide; // -1: turned round
        u32 m_ui32Same;
    };
    const Case k_aCases[] = {{88, 1.0f, {0, 1.0f, 0}, 1.0f, 73},
                             {89, 0.0f, {0, -1.45f, -0.8f}, 1.0f, 74},
                             {89, 1.0f, {}, 1.0f, 5},
                             {90, 0.0f, {}, 1.0f, 5},
                             {90, 1.0f, {0, -1.45f, 0.4f}, -1.0f, 74}};
    for (const figure::Build& rBuild : {figure::k_Slim, figure::k_Broad})
    {
        const figure::HeroClips clips = figure::MakeHeroClips(rBuild);
        for (const Case& rCase : k_aCases)
        {
            CKVector3 vThere = FindBone(clips[rCase.m_ui32Same], 0.0f, figure::k_Head);
            vThere = {vThere.x * rCase.m_fSide, vThere.y, vThere.z * rCase.m_fSide};
            const CKVector3 vHere = FindBone(clips[rCase.m_ui32Clip], rCase.m_fPhase, figure::k_Head);
            EXPECT_LT(DistanceVector3(vHere, vThere + rCase.m_vMove), 0.06f) << rCase.m_ui32Clip;
        }
    }
}

TEST(HeroFigures, PlayTheTeam)
{
    const TempFolder data("HeroFiguresTest");
    {
        World world(data.m_Path);
        SampleLevel& rLevel = world.AddLevel(1, "stage");
        world.AddStart(rLevel, 0, "stage");
        FigureMaker people(rLevel);
        Sounds sounds(world, rLevel);
        HeroTeam team(rLevel);
        HeroFigures figures(rLevel, sounds);
        for (const f32 x : {1.2f, 0.0f, -1.2f})
            figures.Add(team, {x, 0, 0});
        rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
        auto* pGround = rLevel.New<CCollisionMeshBase>();
        GroundMap(8, 8, 1.0f, {-4.0f, 0, -4.0f}).Build(*pGround);
        rLevel.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pGround);
        ASSERT_TRUE(world.Write());
    }
    EngineBox engine(CKFullClassId(0));
    StartWrittenWorld(data.m_Path);
    for (u32 i = 0; i < 8; ++i)
        engine.StepFrame();
    const auto& rGroup = static_cast<const CKGrpQ4Hero&>(*Pages().m_pGameManager->m_pHeroGroup);
    ASSERT_EQ(3u, rGroup.m_apHeroes.size());
    for (const CKHkHeroBase* pHero : rGroup.m_apHeroes)
    {
        for (i32 clip = 0; clip < CKGrpQ4Hero::k_i32ClipCount; ++clip)
            EXPECT_TRUE(pHero->m_aAnimChannels.front().FindClip(clip)) << clip;
        EXPECT_GE(pHero->GetClip(), 0);
        EXPECT_TRUE(static_cast<const CAnimatedNode*>(pHero->m_pNode)->m_pController);
    }
}
