#pragma once

// What becomes of the view while wanderers walk about: whether each sees his hero, whether it whips round or turns a
// hero whose keys are held, and how much of the picture walls and leaves take away. Counted by stretches of the way.

#include "core/CKMath.h"

#include <array>
#include <deque>
#include <map>
#include <vector>

class CSGLeaf;
class CKHeroAccess;
class Wanderers;

class ViewGauge
{
public:
    // After every frame of play.
    void Look(const Wanderers& a_rFriends, f32 a_fSeconds);
    void Rest() { m_fQuiet = 0.0f; } // nobody plays just now
    void Print() const;
    u32 GetFaults() const { return m_ui32Faults; } // that are worth a picture

private:
    struct Tally
    {
        Tally& operator+=(const Tally& a_r);

        f32 m_fPlayed = 0.0f; // seconds, like the next ones
        f32 m_fUnseen = 0.0f; // somebody is hidden or outside
        f32 m_fOut = 0.0f;    // of all players together
        f32 m_fHidden = 0.0f;
        f32 m_fLow = 0.0f;    // where subtitles stand
        u32 m_ui32Spells = 0; // of more than 0.7 s
        u32 m_ui32Cuts = 0;
        u32 m_ui32Turns = 0;    // of the view, by more than 60 degrees in half a second
        u32 m_ui32Carried = 0;  // so far a hero was turned whose keys were held
        u32 m_ui32Held = 0;     // "Stay together!"...
        u32 m_ui32HeldNear = 0; // ...to some who were less than 8 m apart
        u32 m_ui32Looks = 0;
        u32 m_ui32Walls = 0;  // over half of the picture
        u32 m_ui32Leaves = 0; // over a third
        CKVector3 m_vPlace;
    };
    struct One
    {
        f32 m_fUnseen = 0.0f;
        std::deque<f32> m_afCourse; // headings, half a second of them
    };
    struct Triangle
    {
        CKVector3 a, b, c;
        bool m_bGivesWay;
    };

    void LookFor(One& a_rOne, const CKHeroAccess& a_rHero, Tally& a_rTally, f32 a_fSeconds);
    void WatchTurns(Tally& a_rTally, f32 a_fSeconds);
    void WatchCourse(One& a_rOne, CKHeroAccess& a_rHero, bool a_bSameKeys, Tally& a_rTally, f32 a_fSeconds);
    void WatchTeam(Tally& a_rTally);
    void LookAtPicture(Tally& a_rTally);
    void Collect(const CSGLeaf* a_pFirst, f32 a_fReach);

    std::map<u32, Tally> m_Stretches; // of ten metres
    std::array<One, 2> m_aPlayers;
    std::deque<f32> m_afViews; // headings, half a second of them
    std::vector<Triangle> m_aTriangles;
    f32 m_fQuiet = 0.0f;     // seconds since play has begun
    f32 m_fSinceTurn = 0.0f; // of the view
    bool m_bHeld = false;
    f32 m_fToLook = 0.0f; // seconds until the next look at the picture
    u32 m_ui32Faults = 0;
};
