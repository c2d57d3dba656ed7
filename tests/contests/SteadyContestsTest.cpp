// What holds for every contest while somebody plays it.

#include "contests/CKHkVarnithGameArena.h"
#include "contests/CKHkVarnithGameFrog.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "contests/CKHkVarnithGameJump.h"
#include "contests/CKHkVarnithGameMusicalFight.h"
#include "contests/CKHkVarnithGameRace.h"
#include "contests/CKHkVarnithGameRope.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "tests/contests/ContestBox.h"
#include "tests/support/AllocationCount.h"

using platform::Key;

template <class Contest>
class SteadyContests : public testing::Test
{
};
using AllContests =
    testing::Types<CKHkVarnithGameJump, CKHkVarnithGameRace, CKHkVarnithGameRope, CKHkVarnithGameHammer,
                   CKHkVarnithGameJavelin, CKHkVarnithGameFrog, CKHkVarnithGameArena, CKHkVarnithGameMusicalFight>;
TYPED_TEST_SUITE(SteadyContests, AllContests);

TYPED_TEST(SteadyContests, AllocateNothing)
{
    if (!AllocationCount::IsAvailable())
        GTEST_SKIP();
    constexpr f64 k_fFrame = 1.0 / 30.0;
    constexpr Key k_aeKeys[] = {Key::F, Key::W, Key::D, Key::F, Key::S, Key::A};
    ContestBox<TypeParam> box;
    box.m_rDraft.m_pSounds = nullptr; // each voice that begins takes some memory
    ASSERT_NO_FATAL_FAILURE(box.Begin());
    CKTimer timer;
    timer.m_i32Mode = CKTimer::k_Running;
    timer.m_afFrameTime.fill(f32(k_fFrame));
    for (u32 i = 0; i < 400; ++i)
    {
        if (i % 40 == 20)
            PressKey(Key::Space);
        else if (i % 40 == 35)
            ReleaseKey(Key::Space);
        TapKey(k_aeKeys[i % std::size(k_aeKeys)]);
        box.Frame(k_fFrame);
        const AllocationCount count;
        box.Get().Update(timer);
        ASSERT_EQ(count.Get(), 0u) << "frame " << i;
    }
    ReleaseKey(Key::Space);
}

TEST(ContestDial, SwingsAlikeAtAnyFrameRate)
{
    constexpr f32 k_fSeconds = 10.0f, k_fEnd = 30.0f, k_fSpeed = 70.0f;
    for (const f32 rate : {15.0f, 30.0f, 144.0f})
    {
        CKContestDial dial;
        f32 angle = -k_fEnd;
        u32 turns = 0;
        for (f32 i = 0.0f; i < k_fSeconds * rate; ++i)
            turns += dial.Swing(angle, k_fSpeed / rate, -k_fEnd, k_fEnd);
        EXPECT_EQ(turns, 11u) << rate;
        EXPECT_NEAR(angle, -10.0f, 0.1f) << rate;
    }
}
