#pragma once

// Somebody plays every contest again and again against the computer, by the keys and as well as most people do. Or two
// who are equally good play each other; only the carts of the ride drive themselves then. Each has to end in time, with
// a winner who fits the numbers that are shown, and with everything that it is played with.

#include "tests/contests/BrawlPlayer.h"
#include "tests/contests/ContestPlayer.h"
#include "tests/contests/FrogPlayer.h"
#include "tests/contests/RidePlayer.h"

class CKHkVarnithGameChar;

class ContestPlay
{
public:
    struct Skill
    {
        f32 m_fPerSecond; // presses of a button
        f32 m_fLate;      // seconds
        f32 m_fReaction;  // until he sees what has changed
        f32 m_fErrs;      // of his choices
        RidePlayer::Way m_eRides;
    };
    static constexpr std::array<Skill, 5> k_aSkills = {{{4.5f, 0.12f, 0.7f, 0.25f, RidePlayer::Way::TriesAll},
                                                        {6.5f, 0.07f, 0.45f, 0.12f, RidePlayer::Way::TriesAll},
                                                        {9.0f, 0.035f, 0.25f, 0.05f, RidePlayer::Way::TriesAll},
                                                        {6.5f, 0.07f, 0.45f, 0.12f, RidePlayer::Way::OnlyLeaps},
                                                        {6.5f, 0.07f, 0.45f, 0.12f, RidePlayer::Way::OnlyShoves}}};

    enum class Sides : u8
    {
        PlayerAndComputer,
        Equals,
    };

    ContestPlay(u32 a_ui32Games, u8 a_ui8Difficulty, const Skill& a_rSkill, u32 a_ui32FirstEvent, u32 a_ui32LastEvent,
                Sides a_eSides = Sides::PlayerAndComputer);

    const char* Act(f32 a_fSeconds); // after every frame. What is wrong; null as long as all is well
    bool IsOver() const { return m_ui32Event > m_ui32LastEvent; }

private:
    struct Tally
    {
        u32 m_ui32Games = 0;
        u32 m_ui32Wins = 0;
        u32 m_ui32Draws = 0;
        f32 m_fSeconds = 0.0f;
        std::array<f32, 2> m_afPoints = {};
    };

    void DrawSeldom();
    void TurnPage(f32 a_fSeconds);
    const char* Count();
    const char* Play(f32 a_fSeconds);
    void LetEqualsPlay(CKHkVarnithGameBase& a_rContest, f32 a_fSeconds);
    bool PlayFight(const CKHkVarnithGameBase& a_rContest, u32 a_ui32Player, f32 a_fSeconds); // false: it is no fight
    static bool IsSomethingMissing(const CKHkVarnithGameBase& a_rContest);
    static bool IsTrackBroken(const CKHkVarnithGameChar& a_rRide);

    const u32 m_ui32Games;
    const u8 m_ui8Difficulty;
    const Skill m_Skill;
    const u32 m_ui32LastEvent;
    const Sides m_eSides;
    u32 m_ui32Event;
    Tally m_Tally;

    u32 m_ui32Frames = 0;
    f32 m_fPlayed = 0.0f;  // seconds of this game
    f32 m_fMissing = 0.0f; // for so long something has been
    bool m_bCounted = true;
    f32 m_fPage = 0.0f;
    bool m_bKeyDown = false;

    std::array<ContestPlayer, 2> m_aButtons; // by player
    std::array<FrogPlayer, 2> m_aFrogs = {FrogPlayer(0), FrogPlayer(1)};
    std::array<BrawlPlayer, 2> m_aBrawls;
    RidePlayer m_Ride;
};
