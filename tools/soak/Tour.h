#pragma once

// Takes the friends to all levels in turn, since at random they would hardly leave the first ones. They get there from
// the menus: to a place of the story with all that has been done by then, or to a sports event.

#include "core/CKTypes.h"

#include <algorithm>
#include <cstdio>
#include <random>
#include <vector>

class CKGameState;

class Tour
{
public:
    Tour(u32 a_ui32Seed, std::FILE* a_pDiary, f32 a_fLongestVisit)
        : m_Random(a_ui32Seed), m_pDiary(a_pDiary), m_fLongestVisit(std::min(a_fLongestVisit, 150.0f))
    {
    }

    // After every frame. They stay as long as somebody seems to be stuck, or nobody would notice.
    void Act(f32 a_fSeconds, bool a_bStuck);

private:
    u32 Draw(std::size_t a_Count) { return u32(m_Random() % a_Count); }
    void StayFor(f32 a_fMost) { m_fLeft = a_fMost * (0.2f + 0.8f * f32(Draw(1000)) * 0.001f); }
    void VisitNext();
    CKGameState* DrawPlace();
    void Begin(CKGameState& a_rPlace);
    bool BeginEvent(CKGameState& a_rPlace);

    std::minstd_rand m_Random;
    std::FILE* m_pDiary;
    const f32 m_fLongestVisit; // seconds
    f32 m_fLeft = 0.0f;
    std::vector<i32> m_ai32Levels; // still to be visited in this round
};
