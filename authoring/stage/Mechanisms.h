#pragma once

// What heroes press, pass and ride on. One call gives a mechanism its place in the scenery, its ground, its ways for
// followers and its sounds; what it does is in its fields, and in the scripts that it is sent by.

#include "authoring/stage/Stage.h"

class CKHkDoor;
class CKHkPlatform;
class CKHkPressionStone;

// Its leaves slide apart along the place's x. Their models begin at the middle of the doorway. A single one goes up.
struct DoorDraft
{
    Model m_Right;
    Model m_Left = {};
    f32 m_fWidth = 2.0f;   // that is free once it is open
    f32 m_fHeight = 3.0f;  // nobody gets over it
    f32 m_fOpening = 1.0f; // the way of each leaf
    // Nobody finds his way out of a small room around the doorway while it is shut. This moves the room along the
    // place's z, from where people walk about before the gate.
    f32 m_fRoomAside = 0.0f;
    CKSoundList* m_pSounds = nullptr;
};
CKHkDoor& AddDoor(Stage& a_rStage, const Place& a_rPlace, DoorDraft a_Draft);

// It stands a little above the ground, and stays down once it is pressed. The square of ground on it is wider than
// what one sees, by a foot on each side: from the view, whoever stands there seems to be on it.
CKHkPressionStone& AddPlate(Stage& a_rStage, const Place& a_rPlace, Model a_Button, f32 a_fTop, f32 a_fSize,
                            f32 a_fFoot = 0.55f);

// It rests at the place, with all that the model says can be stood on, until somebody sends it along.
CKHkPlatform& AddPlatform(Stage& a_rStage, const Place& a_rPlace, Model a_Model, const CKVector3& a_vTravel);

// Once the stage has its paths: whoever follows passes the doors while they are open.
void AddDoorways(Stage& a_rStage);
