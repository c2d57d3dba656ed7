#pragma once

// The parts of the level, in the order in which they are laid out.

#include "sample/levels/Workshop.h"
#include "sample/levels/valleys/ValleyLand.h"

void AddVillage(Workshop& a_rShop);
Place GetSquare();                               // the fountain in its middle
Place GetBellTower();                            // with its door ahead
CKSphere GetVillageGrounds(const Land& a_rLand); // up to the lane's gate
void AddWatchman(Workshop& a_rShop, CSGBranch& a_rPeople, const Place& a_rFountain);
void KeepVillagersOffTheRoad(Workshop& a_rShop); // when there are paths
void AddFields(Workshop& a_rShop);
void AddLakeside(Workshop& a_rShop);
void AddTrialsDesk(Workshop& a_rShop);  // of the sports events
Place GetTrialsPlate();                 // whoever steps there sees them
void AddSavePlaces(Workshop& a_rShop);  // once the heroes are there
void OpenTrialsDesk(Workshop& a_rShop); // with a place to come back to
void AddLarks(Workshop& a_rShop);       // in cages, all along the way
void AddWilds(Workshop& a_rShop);       // fills what the others have left free
Place GetRopeBridge();                  // the road below it, which it crosses
constexpr u32 k_ui32Hides = 4;
Place GetHide(u32 a_ui32Number); // behind a rock of the clearing, looking at it
void AddTour(Workshop& a_rShop);
void AddLaneGate(Workshop& a_rShop); // with the scene that opens it
void AddWays(Workshop& a_rShop);     // that the view looks along

// The way out of the village between houses, from its mouth to the gatehouse.
struct Lane
{
    static constexpr f32 k_fHalfWidth = 3.2f;
    static constexpr f32 k_fGateWidth = 4.6f;
    static constexpr f32 k_fLength = 13.5f;

    Place At(f32 a_fIntoIt, f32 a_fAside = 0.0f) const { return GetRoad().At(m_fMouth + a_fIntoIt).At(a_fAside, 0); }

    const f32 m_fMouth = GetRoad().FindAlong(k_Village, 16.0f);
};

void PutRoadFence(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fAside);
// Leads the player on along the road.
void PutPennyTrail(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fGap);
