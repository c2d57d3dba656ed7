#pragma once

// What the twelve do in a sports event, by the numbers of its contest.

#include "sample/figures/HeroMotion.h"

#include <array>

class CAnimationDictionary;
class SampleLevel;

using ContestClips = std::vector<gfx::Clip>;

// A dictionary for each of them; those who are built alike share one.
std::array<CAnimationDictionary*, 12> AddContestClips(SampleLevel& a_rLevel, const ContestClips& a_rClips,
                                                      u32 a_ui32Columns = 1);

namespace figure
{
ContestClips MakeTugClips();                 // CKHkVarnithGameRope::Clip
ContestClips MakeDashClips();                // CKHkVarnithGameRace::Clip
ContestClips MakeLeapClips();                // CKHkVarnithGameJump::Clip
ContestClips MakePoleClips();                // CKHkVarnithGameJavelin::Clip
std::vector<gfx::Clip> MakeJudgeClips();     // CKHkVarnithGameJavelin::JudgeClip
ContestClips MakeDriverClips();              // CKHkChar::Clip
ContestClips MakeThrowClips();               // CKHkVarnithGameHammer::Clip
ContestClips MakeHonourClips();              // CKHkHonours::Clip
std::vector<gfx::Clip> MakeGongJudgeClips(); // CKHkVarnithGameHammer::FigureClip
} // namespace figure
