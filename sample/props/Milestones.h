#pragma once

// Pell goes ahead from milestone to milestone. At each he calls, points and says his line, until his player has come;
// and he goes back for who stays behind.

#include "authoring/Words.h"
#include "authoring/stage/Place.h"

#include <vector>

class CKHkLinkedBeacon;
class Workshop;

struct Milestone
{
    Place m_Place = {};  // on the ground, with the back to the way on
    Words m_aWords = {}; // or none
};
// The tour begins when he comes by any of them. Beyond the last one he follows again, and leads nobody a second time
// unless somebody arms its beacons.
std::vector<CKHkLinkedBeacon*> PutMilestones(Workshop& a_rShop, const std::vector<Milestone>& a_raStones,
                                             f32 a_fFar = 12.0f);
