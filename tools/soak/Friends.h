#pragma once

// Two players who play at random, but not aimlessly: they wander through the pages, run to the things of a level and
// try them, pause, join and leave, and their pads come and go. Each has the keys, and a pad now and then.

#include "core/CKMath.h"
#include "input/CKInputBinding.h"
#include "tests/support/Hands.h"

#include <array>
#include <cstdio>
#include <memory>
#include <random>
#include <vector>

class CKHeroAccess;
class CKInputControl;

class Friends
{
public:
    // They write down what they do.
    Friends(u32 a_ui32Seed, std::FILE* a_pDiary) : m_Random(a_ui32Seed), m_pDiary(a_pDiary) {}

    void Act(f32 a_fSeconds); // after every picture
    void Rest();              // lets go of everything

private:
    struct Player
    {
        f32 m_fPause = 0.0f; // until he does something again
        f32 m_fErrand = 0.0f;
        CKVector3 m_vGoal;
        u8 m_ui8Path = 255;
        u8 m_ui8Button = 0; // of a page, that he looks for
        u32 m_ui32Steps = 0;
    };
    struct Held
    {
        u32 m_ui32Player;
        CKInputBinding m_Binding;
        f32 m_fLeft;
    };

    u32 Draw(std::size_t a_Count) { return u32(m_Random() % a_Count); }
    f32 DrawTime(f32 a_fLeast, f32 a_fMost) { return a_fLeast + (a_fMost - a_fLeast) * f32(Draw(1000)) * 0.001f; }

    [[gnu::format(printf, 2, 3)]] void Note(const char* a_szFormat, ...) const;
    void Hold(u32 a_ui32Player, const CKInputControl& a_rControl, f32 a_fSeconds, f32 a_fAmount = 1.0f);
    void Feed(const Held& a_rHeld, f32 a_fAmount);
    void ReleaseDue(f32 a_fSeconds);
    void ChangePads();

    void Browse(u32 a_ui32Player);
    void PointSomewhere();
    void Play(u32 a_ui32Player);
    void ChooseErrand(Player& a_rPlayer, CKHeroAccess& a_rHero);
    void Run(u32 a_ui32Player, CKHeroAccess& a_rHero);

    std::mt19937 m_Random;
    std::FILE* m_pDiary;
    f32 m_fTime = 0.0f;
    std::array<Player, 2> m_aPlayers;
    std::vector<Held> m_aHeld;
    std::vector<std::unique_ptr<VirtualPad>> m_apPads; // in the order in which they came
};
