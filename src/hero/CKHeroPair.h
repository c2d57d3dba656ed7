#pragma once

// Two players stay together. Who would leave the picture that both share, or get too far away from the other one, is
// held there, turns to his friend, and both read who has to wait. The switch button lets them go on alone.
//
// Its group calls it in three places: before a hero moves, once a frame, and when a player's text is asked for.

#include "hero/CKHeroMoves.h"

#include <optional>

class CKGrpHeroBase;
class CKHeroAccess;
class CKHkHeroBase;

class CKHeroPair
{
public:
    void Reset() { *this = {}; }

    void LimitMove(CKHkHeroBase& a_rHero);
    bool Update(CKGrpHeroBase& a_rGroup, bool a_bPressed);                    // true: the button has parted them
    std::optional<std::size_t> FindPrompt(const CKHeroAccess& a_rHero) const; // among the group's texts

    bool IsHeldBack(const CKHeroAccess& a_rHero) const; // in the last frame
    bool ArePlayersParted() const;

private:
    static constexpr u8 k_ui8Nobody = 255;

    void Hold(const CKHkHeroBase& a_rHero);
    void KeepInPicture(CKHkHeroBase& a_rHero);
    void KeepNear(CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend);
    bool MayGoFarther(CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend, const CKVector3& a_vWay) const;
    bool IsLeftWaiting(const CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend) const;
    bool LooksRound(CKHkHeroBase& a_rHero, const CKHkHeroBase& a_rFriend) const;
    void FaceFriend(CKHkHeroBase& a_rHero, const CKVector3& a_vWay);
    void ChooseReaders(const CKGrpHeroBase& a_rGroup);
    void OfferToPart(CKGrpHeroBase& a_rGroup) const;

    u16 m_ui16Held = 0;            // a bit for each who is held in this frame...
    u16 m_ui16HeldBack = 0;        // ...or was in the last one...
    u16 m_ui16Waiting = 0;         // ...and reads that he must wait
    u8 m_ui8Far = k_ui8Nobody;     // who has gone as far from the other one as he may
    u8 m_ui8Ahead = k_ui8Nobody;   // of both who read it; nobody: that isn't clear
    u8 m_ui8Looking = k_ui8Nobody; // round to his friend
    f32 m_fLookHeading = 0.0f;
    f32 m_fLeftWaitingTime = k_fNoTime; // when somebody waited last whom only his friend can help
    f32 m_fPartedUntil = k_fNoTime;
};
