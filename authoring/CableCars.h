#pragma once

// Cable cars, and the balance lift.

#include "authoring/stage/Stage.h"

class CAnimationDictionary;
class CKHkQ4StepPlatformAirlock;
class CKHkTelepher;
class CKHkTelepherTowed;
class CKSekensLauncherCpnt;
class CKSoundList;
class CSGHotSpot;

// Where a car runs. One gets in at the station, looking along the cable, and jumps off forwards at its end.
struct CableRoute
{
    static constexpr f32 k_fToCar = 1.3f; // from where one gets in to the middle of the car
    static constexpr f32 k_fFloor = 2.1f; // the car's, below the cable

    Place m_Station = {};
    std::vector<CKVector3> m_avCable = {}; // its points; the first one over the waiting car
    CKVector3 m_vLanding = {};
    f32 m_fZone = 0.8f, m_fNear = 2.2f; // whoever comes so near a point so far ahead gets in: on both sides of the gate
};
// The car hangs from the node that it has already.
void LayCable(CKLevelDraft& a_rLevel, CKHkTelepher& a_rCar, const CableRoute& a_rRoute);

struct CableCarDraft
{
    // The first two hang from the cable, at their origin; gate and door from their hinge, and reach along x.
    Model m_Body = {};
    Model m_Door = {};
    CKVector3 m_vDoorHinge = {}; // on the body
    Model m_Gate = {};
    CKVector3 m_vGateHinge = {};                  // from where one gets in
    Model m_Pulley = {};                          // lies flat; at the cable's first point
    CAnimationDictionary* m_pRideClips = nullptr; // CKHkTelepher::HeroClip
    CKSoundList* m_pSounds = nullptr;             // CKHkTelepher::Sound
};
// A car that drives itself.
CKHkTelepher& AddCableCar(Stage& a_rStage, const CableRoute& a_rRoute, const CableCarDraft& a_rDraft);

// What it takes to pull one.
struct TowRopeDraft
{
    Model m_Rope = {}; // a metre of it, along y
    Model m_Handle = {};
    CKVector3 m_vGrip = {};        // on the ground, where the one who pulls begins
    CSGHotSpot* m_pHand = nullptr; // of the one who pulls
    CAnimationDictionary* m_pTowClips = nullptr;
    CKSoundList* m_pSounds = nullptr; // the stretched rope
    CKBox m_TravelZone = {};          // if he leaves it, the car goes back
};
CKHkTelepherTowed& AddTowedCar(Stage& a_rStage, const CableRoute& a_rRoute, const CableCarDraft& a_rDraft,
                               const TowRopeDraft& a_rRope);

struct BalanceDraft
{
    Model m_Pan = {};   // its top, which one stands on, is its first solid
    Model m_Light = {}; // lies on it
    f32 m_fDepth = 2.4f;
    CKSoundList* m_pSounds = nullptr; // CKHkQ4StepPlatformAirlock::Sound
};
// Both places are on the ground. The first pan is up.
CKHkQ4StepPlatformAirlock& AddBalance(Stage& a_rStage, const Place& a_rUpper, const Place& a_rLower,
                                      const BalanceDraft& a_rDraft);
// Friends jump onto them. Once the level has its paths.
void JoinPans(CKLevelDraft& a_rLevel, const CKHkQ4StepPlatformAirlock& a_rBalance);
