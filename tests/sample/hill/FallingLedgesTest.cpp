// The shelves that fall below whoever hangs there.

#include "tests/sample/hill/HillStation.h"

// He looks for the next hold above it, and doesn't climb into the wall behind.
TEST_F(HillStation, NobodyStandsOnAShelfThatFalls)
{
    constexpr f32 k_fWall = 10.8f;
    Build(AddFallingLedges);
    Begin({-31.3f, Hill::k_fChapel, k_fWall + 0.7f}, {0, 0, -1});
    for (const f32 seconds : {0.5f, 2.0f})
    {
        PressKey(Key::Space);
        Go(k_vStay, 0.15f);
        ReleaseKey(Key::Space);
        Go(k_vStay, seconds);
    }
    EXPECT_GT(GetPlace().z, k_fWall);
}

TEST_F(HillStation, WhoHangsFromTheFallingShelfHopsOnWithTwoPresses)
{
    Build(AddFallingLedges);
    for (const f32 pause : {0.1f, 0.2f, 0.4f})
    {
        Begin({-31.3f, Hill::k_fChapel, 11.5f}, {0, 0, -1});
        PressKey(Key::Space);
        Go(k_vStay, 0.15f);
        ReleaseKey(Key::Space);
        Go(k_vStay, 0.6f);
        for (u32 i = 0; i < 2; ++i)
        {
            TapKey(Key::Space);
            Go(k_vStay, pause);
        }
        Go(k_vStay, 1.0f);
        TapKey(Key::Space); // up from the edge
        Go(k_vStay, 1.5f);
        EXPECT_NEAR(GetPlace().y, Hill::k_fChapel + k_fHillLedge, 0.1f) << pause;
    }
}
