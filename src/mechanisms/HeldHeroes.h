#pragma once

// Heroes whom a mechanism has taken over. It lets them go on every way out: its own end, k_MsgHeroRelease, a restart,
// Deactivate and OnHold.

#include "core/CKApproach.h"

class CKBaseObject;
class CKHeroAccess;
class CNode;
class CSGHotSpot;

// His model hangs from the scene again, where it is.
void ReturnModel(CKHeroAccess& a_rHero);
// The same, and he has back whatever was taken from him. Nothing happens to somebody else's.
void LetHeroGo(CKHeroAccess& a_rHero, const CKBaseObject& a_rOwner);
// Everybody whom the owner has; and with them the players' input, their right to switch, and the view.
void LetAllHeroesGo(CKBaseObject& a_rOwner);

// Somebody who holds on to something goes on when his player changes to another hero, but not for ever.
class CKLeftBehind
{
public:
    // In each frame. True: his player has left the game, or everybody is far away.
    bool Update(const CKHeroAccess& a_rHero, const CKVector3& a_vPlace);

private:
    bool m_bOneOfTwo = false; // that players steered
};

// Where a hero's model sits. It glides there from where he stands.
class CKHeroSeat
{
public:
    void Take(CKHeroAccess& a_rHero, CSGHotSpot& a_rSpot); // placed by his owner from now on
    void Update(f32 a_fSeconds);
    void Leave() { m_pModel = nullptr; } // before his model is returned
    bool IsTaken() const { return m_pModel; }

private:
    CNode* m_pModel = nullptr;
    // Relative to what he sits on.
    CKSmoothedPoint m_Place;
    CKSmoothedPoint m_Facing;
};
