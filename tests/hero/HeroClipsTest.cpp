#include "authoring/Copies.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "tests/hero/HeroBox.h"

namespace
{
// The first hero has clips, and runs along x.
class HeroStage : public HeroBox
{
public:
    HeroStage()
    {
        auto& rClips = *m_Draft.New<CAnimationDictionary>();
        rClips.m_ui32Rows = CKGrpQ4Hero::k_i32ClipCount;
        for (u32 i = 0; i < rClips.m_ui32Rows; ++i)
        {
            gfx::Clip clip;
            clip.m_fDuration = i == 89 ? 0.7f : 0.3f;
            clip.m_aTracks = {{{}}};
            rClips.m_aui32References.push_back(AddLoneClip(m_Draft, std::move(clip)));
        }
        auto& rFigure = *m_Draft.New<CAnimatedNode>();
        rFigure.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(1));
        CKHkHeroBase& rHero = *m_Team.m_rGroup.m_apHeroes.front();
        rHero.m_Options.m_bIdleVariants = false;
        rHero.m_pNode->AddChild(rFigure);
        m_Team.GiveClips(static_cast<CKHkQ4Hero&>(rHero), rFigure, rClips);

        GroundMap ground(20, 8, 1.0f, {-4.0f, 0.0f, -4.0f});
        AddGround(ground);
        Start();
        GetHero().PlaceOnGround({2.0f, 0.0f, 0.0f}, {1.0f, 0.0f, 0.0f});
        Go(0.0f, 0.5f);
    }

    // Answers the clips that he has played, one after the other.
    std::vector<i32> Go(f32 a_fSpeed, f32 a_fSeconds, bool a_bJumps = false)
    {
        std::vector<i32> ai32Clips;
        CKHkQ4Hero& rHero = GetHero();
        for (const f32 end = CKHkHeroBase::GetNow() + a_fSeconds; CKHkHeroBase::GetNow() < end;)
        {
            rHero.m_vWantedDirection = {1.0f, 0.0f, 0.0f};
            rHero.m_Flags.Set(HeroSystem::InputRead); // as if his player wanted it
            rHero.m_Move.m_fWantedSpeed = a_fSpeed;
            if (std::exchange(a_bJumps, false))
                rHero.StartJump(true);
            StepFrame();
            if (ai32Clips.empty() || ai32Clips.back() != rHero.GetClip())
                ai32Clips.push_back(rHero.GetClip());
        }
        return ai32Clips;
    }
};
} // namespace

TEST(HeroClipsTest, FollowWhatHeDoes)
{
    using Clips = std::vector<i32>;
    HeroStage stage;
    EXPECT_EQ((Clips{5}), stage.Go(0.0f, 0.5f));
    EXPECT_EQ((Clips{17, 18, 19, 20, 5}), stage.Go(0.0f, 1.5f, true)) << "a jump on the spot";
    EXPECT_EQ((Clips{7, 10}), stage.Go(5.5f, 0.4f));
    EXPECT_EQ((Clips{17, 18, 19, 21, 10}), stage.Go(5.5f, 1.2f, true)) << "a jump at a run";
    EXPECT_EQ((Clips{16, 5}), stage.Go(0.0f, 0.8f));
}
