#pragma once

// A wicker basket on a cable, which Orla pulls by a rope, or which drives itself.

#include "authoring/CableCars.h"

class Workshop;

// It faces uphill, and stands on the ground where Joss gets in; the end is the cable's, and he lands on the ground.
struct BasketRoute
{
    static constexpr f32 k_fCable = 3.9f; // above the station

    Place m_Station;
    CKVector3 m_vEnd;
    CKVector3 m_vLanding;
    f32 m_fViewSide = 1.0f; // from which one sees him get in: 1 or -1
    f32 m_fToMast = 0.9f;   // from the cable's end to the mast that holds it
};

// Once the heroes are there.
CKHkTelepher& AddBasket(Workshop& a_rShop, const BasketRoute& a_rRoute);
// Orla begins at the grip. If she leaves the zone, Joss comes back.
CKHkTelepherTowed& AddTowedBasket(Workshop& a_rShop, const BasketRoute& a_rRoute, const CKVector3& a_vGrip,
                                  const CKBox& a_rTravelZone);
