#include "tests/hero/HeroBox.h"

namespace
{
// The first hero has clips, and runs along x.
class HeroStage : public HeroBox
{
public:
    HeroStage()
    {
        GiveClips(0);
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
