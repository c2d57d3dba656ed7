#include "contests/CKHkHonours.h"
#include "sample/figures/ContestClips.h"
#include "sample/figures/FigureParts.h"

// When a contest is over.

namespace figure
{
ContestClips MakeHonourClips()
{
    Stance hangs = {.m_vHips = {0, -0.03f, 0},
                    .m_vPelvis = {4.0f, 0, 0},
                    .m_vChest = {20.0f, 0, 0},
                    .m_vHead = {36.0f, 0, 0},
                    .m_LeftArm = {{-12.0f, 0, 8.0f}, 6.0f},
                    .m_RightArm = {{-12.0f, 0, 8.0f}, 6.0f}};
    Stance toOneSide = hangs, toTheOther = hangs;
    toOneSide.m_vHead.y = 22.0f;
    toTheOther.m_vHead.y = -22.0f;

    return {MakeCheer(),
            Move(3.2f, {{0.0f, hangs}, {0.2f, toOneSide}, {0.4f, toTheOther}, {0.6f, hangs}, {1.0f, hangs}})};
}
} // namespace figure
