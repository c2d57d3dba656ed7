#pragma once

#include "authoring/stage/Place.h"

class CKHkHonours;
class CKHkVarnithGameBase;
class Workshop;

// Where the heroes stand when the contest is over, side by side, and look at the camera. After a series they are
// celebrated there, and the level is left.
struct HonoursPlace
{
    Place m_Middle;
    f32 m_fToEye = 4.7f;
    f32 m_fEyeHeight = 1.6f;
};

// Where there is nothing else to see: a stand full of people, with lamps and flags. They look along z.
HonoursPlace AddFeastGround(Workshop& a_rShop, const Place& a_rMiddle);

CKHkHonours& AddHonours(Workshop& a_rShop, CKHkVarnithGameBase& a_rContest, const HonoursPlace& a_rPlace);
