#pragma once

// Two players who push whatever is near, and what may happen to them meanwhile. The same seed does the same.

#include "tests/mechanisms/PushBox.h"

#include <array>
#include <random>

class Mischief
{
public:
    using Key = platform::Key;
    static constexpr u32 k_ui32Hit = 4;
    static constexpr std::array<std::array<Key, 5>, 2> k_aaeKeys = {
        {{Key::W, Key::A, Key::S, Key::D, Key::F}, {Key::Up, Key::Left, Key::Down, Key::Right, Key::RightShift}}};

    Mischief(PushBox& a_rBox, u32 a_ui32Seed) : m_rBox(a_rBox), m_Random(a_ui32Seed) {}

    u32 Draw(u32 a_ui32Count) { return u32(m_Random() % a_ui32Count); }

    void HoldOn()
    {
        for (const auto& raeKeys : k_aaeKeys)
            PressKey(raeKeys[k_ui32Hit]);
    }
    void LetGo()
    {
        for (const auto& raeKeys : k_aaeKeys)
            ReleaseKey(raeKeys[k_ui32Hit]);
    }
    void LetSticksGo()
    {
        for (const auto& raeKeys : k_aaeKeys)
            for (u32 i = 0; i < k_ui32Hit; ++i)
                ReleaseKey(raeKeys[i]);
    }

    // As likely as one in so many each; the numbers from 4 on are the test's own.
    u32 Disturb(u32 a_ui32Odds, CKHkMecaBase& a_rBlock)
    {
        const u32 what = Draw(a_ui32Odds);
        switch (what)
        {
        case 0:
            m_rBox.GetHero(Draw(2)).ApplyKnockBack({4, 3, 1}, {}, CKHitQuery::Facing::AsHeStands, false);
            break;
        case 1:
            m_rBox.Leave();
            m_rBox.Return();
            break;
        case 2:
            m_rBox.Loop().OnLevelRestart();
            break;
        case 3:
            a_rBlock.OnHold(); // for a scene
            break;
        }
        return what;
    }

private:
    PushBox& m_rBox;
    std::minstd_rand m_Random;
};
