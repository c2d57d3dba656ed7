#pragma once

// One or two players follow the story's whole road as people do, who look at the picture before they press a key. They
// turn aside, run back for something, and rest. Careful ones look often and wait for each other, careless ones don't.
// Or they keep to the road, one always so far behind the other.

#include "authoring/stage/Land.h"
#include "tests/support/SteeringKeys.h"

#include <array>
#include <deque>
#include <random>
#include <vector>

class CKHeroAccess;

class Wanderers
{
public:
    static constexpr i32 k_i32Valleys = 1, k_i32Hill = 10; // levels
    struct One
    {
        f32 m_fAlong = 0.0f; // metres of the way
        bool m_bMoves = false;
        f32 m_fSameKeys = 0.0f; // seconds that he has held them

        f32 m_fMood = 0.0f; // seconds until he has another one
        f32 m_fAside = 0.0f;
        f32 m_fBackTo = -1.0f; // he has missed something there; below 0: he hasn't
        bool m_bRests = false;
        f32 m_fLook = 0.0f; // seconds until he looks again
        i32 m_i32Keys = -1; // an eighth of a turn from ahead to the left each; -1: none
        CKVector3 m_vStuckAt;
        f32 m_fStuck = 0.0f; // seconds
    };

    explicit Wanderers(i32 a_i32Level, bool a_bInLine = false);

    // Every other seed has careful ones. In line they have each distance there and back, and either one goes first.
    void Begin(u32 a_ui32Seed, f32 a_fFrom);
    void Act(f32 a_fSeconds); // after every frame of play
    void LetGo();

    bool HaveJustBeenPut() const { return m_fSincePut < 1.0f; }
    f32 GetLength() const { return f32(m_avWay.size()) - 8.0f; }
    const One& Get(u32 a_ui32Player) const { return m_aFriends[a_ui32Player]; }
    f32 GetMetre() const { return m_bBack ? f32(m_avWay.size()) - m_aFriends[0].m_fAlong : m_aFriends[0].m_fAlong; }

private:
    static std::span<CKHeroAccess* const> GetHeroes();
    void LeadTo(const CKVector3& a_vPlace);
    void LeadThroughValleys(bool a_bToPieces);
    void LeadUpHill();
    CKVector3 At(f32 a_fAlong, f32 a_fAside = 0.0f) const;
    f32 FindAlong(const CKVector3& a_vPlace, f32 a_fNear) const;

    f32 Draw(f32 a_fLow = 0.0f, f32 a_fHigh = 1.0f)
    {
        return std::uniform_real_distribution(a_fLow, a_fHigh)(m_Random);
    }
    void PutAll(f32 a_fAlong);
    void ChangeMood(One& a_rFriend);
    bool Waits(u32 a_ui32Player) const;
    void Steer(u32 a_ui32Player, f32 a_fSeconds);
    bool IsStuck(u32 a_ui32Player, f32 a_fSeconds);

    const Land m_Land;
    std::vector<CKVector3> m_avWay; // a metre each
    const bool m_bInLine;
    bool m_bBack = false;    // against the road
    f32 m_fGap = 0.0f;       // metres, in line
    u32 m_ui32First = 0;     // who goes ahead there
    bool m_bByTurns = false; // each holds his keys for a while without a look at the picture, and then rests
    std::mt19937 m_Random;
    bool m_bCareful = false;
    std::array<One, 2> m_aFriends;
    std::array<SteeringKeys, 2> m_aKeys = {SteeringKeys(0), SteeringKeys(1)};
    std::deque<f32> m_afViews; // headings of the last pictures: nobody presses a key at once
    f32 m_fSinceCut = 0.0f;
    f32 m_fSincePut = 0.0f;
    f32 m_fBothBack = 0.0f; // seconds until both turn round, towards the eye
};
