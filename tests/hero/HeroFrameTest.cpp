#include "tests/hero/HeroBox.h"

namespace
{
TEST(HeroFrameTest, ATeamStandsWhereItBegins)
{
    HeroBox box;
    box.AddGround(GroundMap(20, 20, 1.0f, {-10.0f, 0.0f, -10.0f}));
    box.Start();
    box.Play(0.5);
    for (u32 i = 0; i < 3; ++i)
    {
        EXPECT_EQ(box.GetHero(i).GetPosition(), (CKVector3{static_cast<f32>(i) * 2.0f, 0.0f, 0.0f}));
        EXPECT_EQ(box.GetHero(i).IsControlled(), i == 0);
    }
    EXPECT_EQ(box.GetGroup().GetControlledHeroCount(), 1u);
    EXPECT_EQ(box.GetGroup().GetOtherHeroCount(), 2u);

    box.Loop().OnLevelRestart();
    box.Play(0.1);
    EXPECT_FALSE(box.GetHero().IsSuspended());
}
} // namespace
