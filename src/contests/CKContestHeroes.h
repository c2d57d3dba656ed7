#pragma once

// The two who take part in a contest. While it has them, it places and animates them itself; given back they are free,
// whatever was left set.

#include "platform/gfx/Clip.h"

#include <array>
#include <span>

class CAnimationDictionary;
class CKBaseObject;
class CKHeroAccess;

class CKContestHeroes
{
public:
    explicit CKContestHeroes(CKBaseObject& a_rContest) : m_rContest(a_rContest) {}

    void Call();     // of the level's twelve, only those who take part are there
    bool Take();     // false: somebody else still has one of them. Ask again with the next frame
    void GiveBack(); // at any time
    void CutClips(); // whoever has them next begins with his own clips at once
    // For contests that are played with the heroes' own moves. Whoever has a player goes where he wants, and the
    // computer's hero where the contest sends him; held again, they stand.
    void SetFree(bool a_bFree);
    bool IsOneHeld() const; // by a scene, which needn't ask for whoever is free
    // One alone, whom the owner moves, places and animates from now on, or no longer.
    static bool Attach(CKBaseObject& a_rOwner, CKHeroAccess& a_rHero);
    static void Detach(const CKBaseObject& a_rOwner, CKHeroAccess& a_rHero);

    // By player. The second one is the computer's, unless two people play.
    CKHeroAccess* Get(u32 a_ui32Player) const;
    u8 GetFamily(u32 a_ui32Player) const { return m_aui8Slots[a_ui32Player] / 4; } // 0 to 2
    bool AreForTwo() const { return m_bForTwo; }

    void ReturnToStart(); // where the level has put them
    void Place(u32 a_ui32Player, const CKVector3& a_vPoint, const CKVector3& a_vFacing);
    void Place(u32 a_ui32Player, const CKMatrix& a_rPlace);
    void MoveBy(u32 a_ui32Player, const CKVector3& a_vWay);
    CKVector3 GetPoint(u32 a_ui32Player) const;                    // where his feet are now
    CKVector3 GetAnchor(u32 a_ui32Player, u32 a_ui32Anchor) const; // in the last picture, unless he is posed anew
    void Pose(u32 a_ui32Player, u32 a_ui32Clip);                   // as that clip, which he plays, has him now
    void ShowOnly(u32 a_ui32Player);                               // whose turn it is
    void Stop(u32 a_ui32Player);                                   // whatever his player does
    void TakeOut(u32 a_ui32Player);                                // nobody sees or fights him, until he is placed anew

    // Clips by number, from the dictionary of his slot. One that is missing counts as over, and stops nobody.
    void Play(u32 a_ui32Player, u32 a_ui32Clip, f32 a_fFade = 0.2f);
    // True: half of it is over, or all; a foot comes down in clips of two steps.
    bool Advance(u32 a_ui32Player, f32 a_fSeconds, bool a_bStaysAtEnd = false);
    f32 GetClipTime(u32 a_ui32Player) const { return m_afClipTimes[a_ui32Player]; } // since it began
    f32 GetClipLength(u32 a_ui32Player) const { return m_afClipLengths[a_ui32Player]; }
    f32 GetClipShare(u32 a_ui32Player) const; // 0 to 1
    f32 CountClips(u32 a_ui32Player) const;   // that are over: one goes on, over and over
    bool IsClipOver(u32 a_ui32Player) const;
    // Between the gaits that were made for speeds around his own, slowest first. True: a foot comes down.
    struct Gait
    {
        u32 m_ui32Clip;
        f32 m_fSpeed;
    };
    bool Run(u32 a_ui32Player, std::span<const Gait> a_aGaits, f32 a_fSpeed, f32 a_fSeconds);

    std::array<CAnimationDictionary*, 12> m_apClips = {}; // from the level's file
    std::array<CKBaseObject*, 2> m_apOwners = {};         // who holds them in the contest's stead: what they ride on
    bool m_bOwnMoves = false;                             // no clips: they stand and walk as ever

private:
    CKBaseObject& GetOwner(u32 a_ui32Player) const
    {
        return m_apOwners[a_ui32Player] ? *m_apOwners[a_ui32Player] : m_rContest;
    }
    void Hold(u32 a_ui32Player);

    CKBaseObject& m_rContest;
    bool m_bTaken = false;
    bool m_bForTwo = false;
    std::array<u8, 2> m_aui8Slots = {0, 1};
    std::array<CKVector3, 2> m_avStarts = {};
    std::array<CKVector3, 2> m_avFacings = {};
    std::array<f32, 2> m_afClipTimes = {};
    std::array<f32, 2> m_afClipLengths = {};
    std::array<f32, 2> m_afStrides = {}; // 0 to 1
    gfx::Interpolator m_Pose;
};
