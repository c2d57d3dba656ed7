#pragma once

// Two players try all mechanisms of the practice green's court at random, while their sector comes and goes. Now and
// then they rest, and then everybody has to be free, and all as it was at first.

#include "tools/soak/Friends.h"

#include <filesystem>

class CourtPlay
{
public:
    static void WriteCourt(const std::filesystem::path& a_rFolder); // a world of nothing else

    CourtPlay(u32 a_ui32Seed, std::FILE* a_pDiary) : m_Friends(a_ui32Seed, a_pDiary), m_Random(a_ui32Seed) {}

    const char* Act(f32 a_fSeconds); // after every frame. What is wrong; null as long as all is well
    u32 GetRests() const { return m_ui32Rests; }

private:
    enum class Step : u8
    {
        Begin,
        Play,
        Leave,
        Restart,
        Return,
    };

    void Visit(f32 a_fSeconds);
    void GoOn(Step a_eStep, f32 a_fSeconds);
    const char* CheckHeroes() const;
    const char* CheckPaths();

    Friends m_Friends;
    std::minstd_rand m_Random;
    Step m_eStep = Step::Begin;
    f32 m_fLeft = 1.0f;  // of this step
    f32 m_fVisit = 0.0f; // until the sector comes or goes
    u32 m_ui32Rests = 0;
    std::vector<bool> m_abBlocked; // cells, at first
};
