#include "contests/CKHkVarnithGameRace.h"
#include "sample/figures/ContestClips.h"

// On the running track.

namespace figure
{
ContestClips MakeDashClips()
{
    // Ready to leap forward.
    Stance crouches = {.m_vHips = {0, -0.24f, 0.02f},
                       .m_vPelvis = {30.0f, 0, 0},
                       .m_vChest = {14.0f, 0, 0},
                       .m_vHead = {-34.0f, 0, 0},
                       .m_LeftArm = {{-46.0f, 0, 14.0f}, 60.0f},
                       .m_RightArm = {{48.0f, 0, 14.0f}, 50.0f},
                       .m_LeftLeg = {{0.03f, 0, -0.18f}, 34.0f},
                       .m_RightLeg = {{0.03f, 0, 0.2f}}};
    Stance rocks = crouches;
    rocks.m_vHips = {0, -0.27f, -0.03f};
    // With his shoulder and his elbow to the left, and out of it again.
    Stance leans = {.m_vHips = {0, -0.06f, 0},
                    .m_vPelvis = {10.0f, 0, 8.0f},
                    .m_vChest = {10.0f, 0, -10.0f},
                    .m_LeftArm = {{-30.0f, 0, 20.0f}, 100.0f},
                    .m_RightArm = {{34.0f, 0, 16.0f}, 80.0f},
                    .m_LeftLeg = {{0.02f, 0.16f, -0.2f}, 40.0f},
                    .m_RightLeg = {{0.02f, 0, 0.12f}}};
    Stance shoves = leans;
    shoves.m_vHips = {0.16f, -0.08f, 0.02f};
    shoves.m_vPelvis = {8.0f, -24.0f, -16.0f};
    shoves.m_vChest = {8.0f, -18.0f, -10.0f};
    shoves.m_vHead = {0, 30.0f, 6.0f};
    shoves.m_LeftArm = {{-20.0f, 0, 76.0f}, 96.0f};
    shoves.m_LeftLeg = {{0.14f, 0, 0.14f}};
    shoves.m_RightLeg = {{0.02f, 0.18f, -0.22f}, 40.0f};
    // Away from who is on his left, on one leg, and with both arms back into balance.
    Stance reels = {.m_vMove = {-0.3f, 0, 0},
                    .m_vHips = {-0.18f, -0.1f, -0.04f},
                    .m_vPelvis = {-4.0f, 0, 34.0f},
                    .m_vChest = {-12.0f, 14.0f, 22.0f},
                    .m_vHead = {0, 10.0f, -20.0f},
                    .m_LeftArm = {{-90.0f, 0, 100.0f}, 10.0f},
                    .m_RightArm = {{-30.0f, 0, 120.0f}, 10.0f},
                    .m_LeftLeg = {{0.3f, 0.3f, 0.1f}, 10.0f},
                    .m_RightLeg = {{0.2f, 0, -0.04f}}};
    Stance totters = {.m_vMove = {-0.2f, 0, 0},
                      .m_vHips = {0, -0.16f, 0.1f},
                      .m_vPelvis = {30.0f, 0, -12.0f},
                      .m_vChest = {14.0f, -10.0f, -14.0f},
                      .m_vHead = {-20.0f, 0, 8.0f},
                      .m_LeftArm = {{-40.0f, 0, 100.0f}, 20.0f},
                      .m_RightArm = {{-100.0f, 0, 80.0f}, 20.0f},
                      .m_LeftLeg = {{0.1f, 0, 0.22f}},
                      .m_RightLeg = {{0.1f, 0.2f, -0.24f}, 20.0f}};
    // Flat through the air, chest first.
    Stance dives = {.m_vMove = {0, 0.16f, 0.2f},
                    .m_vWhole = {58.0f, 0, 0},
                    .m_vChest = {-20.0f, 0, 0},
                    .m_vHead = {-34.0f, 0, 0},
                    .m_LeftArm = {{70.0f, 0, 40.0f}, 10.0f},
                    .m_RightArm = {{70.0f, 0, 40.0f}, 10.0f},
                    .m_LeftLeg = {{0, 0.02f, -0.1f}, 50.0f},
                    .m_RightLeg = {{0, 0.1f, -0.2f}, 50.0f}};
    Stance jumps = {.m_vMove = {0, 0.2f, 0},
                    .m_vChest = {-10.0f, 0, 0},
                    .m_LeftArm = {{-172.0f, 0, 20.0f}, 12.0f},
                    .m_RightArm = {{-172.0f, 0, 20.0f}, 12.0f},
                    .m_LeftLeg = {{0.06f, 0.2f, -0.12f}, 40.0f},
                    .m_RightLeg = {{0.06f, 0.24f, 0.04f}, 30.0f}};
    Stance lands = jumps;
    lands.m_vMove = {};
    lands.m_vHips = {0, -0.12f, 0};
    lands.m_LeftLeg = lands.m_RightLeg = {{0.06f, 0, 0}};
    // Hands on his knees.
    Stance pants = {.m_vHips = {0, -0.14f, -0.1f},
                    .m_vPelvis = {38.0f, 0, 0},
                    .m_vChest = {16.0f, 0, 0},
                    .m_vHead = {10.0f, 0, 0},
                    .m_LeftArm = {{-44.0f, 0, 10.0f}, 16.0f},
                    .m_RightArm = {{-44.0f, 0, 10.0f}, 16.0f}};
    Stance breathes = pants;
    breathes.m_vPelvis.x = 32.0f;
    breathes.m_vHead.x = 2.0f;
    // Over his run, of which only chest and head lean over.
    const Stance upright = {.m_vPelvis = {8.0f, 0, 0}, .m_vChest = {8.0f, 0, 0}};
    Stance jostles = upright;
    jostles.m_vChest = {16.0f, -16.0f, -34.0f};
    jostles.m_vHead = {0, 28.0f, 12.0f};
    const std::vector<Key> aShove = {{0.0f, leans}, {0.4f, shoves}, {0.6f, shoves}, {1.0f, leans}};
    const std::vector<Key> aReel = {{0.0f, leans}, {0.2f, reels}, {0.42f, reels}, {0.7f, totters}, {1.0f, leans}};
    ContestClips clips = {
        Move(1.6f, {{0.0f, crouches}, {0.5f, rocks}, {1.0f, crouches}}),
        MakeRun(4.0f),
        MakeRun(5.0f),
        MakeRun(9.0f),
        Move(0.6f, aShove), // the second one runs on the first one's left
        Move(0.6f, Mirror(aShove)),
        Move(0.9f, aReel),
        Move(0.9f, Mirror(aReel)),
        Move(0.7f, {{0.0f, leans}, {0.3f, dives}, {0.75f, dives}, {1.0f, leans}}),
        {},
        Move(3.0f, {{0.0f, lands},
                    {0.15f, jumps},
                    {0.3f, lands},
                    {0.45f, jumps},
                    {0.6f, lands},
                    {0.8f, jumps},
                    {1.0f, lands}}),
        Move(3.0f,
             {{0.0f, k_Stands}, {0.15f, pants}, {0.4f, breathes}, {0.6f, pants}, {0.8f, breathes}, {1.0f, pants}})};
    clips.resize(2 * clips.size()); // of the second column, only one is there
    clips[CKHkVarnithGameRace::k_ClipCount + CKHkVarnithGameRace::k_Jostle] =
        Move(0.8f, {{0.0f, Mirror(jostles)}, {0.5f, upright}, {1.0f, jostles}});
    return clips;
}
} // namespace figure
