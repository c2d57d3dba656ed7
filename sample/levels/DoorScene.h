#pragma once

// The view turns to what opens somewhere aside.

#include "authoring/stage/Place.h"

#include <optional>

class CKBaseObject;
class CKCinematicScene;
class CKHkDoor;
class Workshop;

// Heights are above the places.
struct Glance
{
    Place m_Eye;
    f32 m_fEyeHeight = 2.6f;
    Place m_Target;
    f32 m_fTargetHeight = 1.2f;
    f32 m_fSeconds = 2.2f;
    bool m_bCuts = false;             // there and back, or it would go through walls
    std::optional<Place> m_Team = {}; // afterwards the heroes stand there
};

CKCinematicScene& AddGlance(Workshop& a_rShop, const Glance& a_rGlance); // nothing opens, and the view stays that way
// However the scene ends, the message has been sent.
CKCinematicScene& AddOpeningScene(Workshop& a_rShop, CKBaseObject& a_rWhat, u16 a_ui16MessageToOpen,
                                  const Glance& a_rGlance);
// The same with a door, which is seen from so far beside and before it.
CKCinematicScene& AddDoorScene(Workshop& a_rShop, CKHkDoor& a_rDoor, const Place& a_rDoorway, const CKVector2& a_vEye,
                               bool a_bCuts = false);
