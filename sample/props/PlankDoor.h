#pragma once

// A door of planks in a stone frame, for what opens when something has been solved.

#include "authoring/stage/Model.h"
#include "sample/props/Palette.h"

class CKHkDoor;
class Workshop;

constexpr f32 k_fPlankDoorWidth = 2.0f, k_fPlankDoorHeight = 2.3f; // that are free
// In the frame's place, which is dropped onto the land.
CKHkDoor& AddPlankDoor(Workshop& a_rShop, const Place& a_rPlace, f32 a_fRoomAside = 0.0f); // as in DoorDraft
// What stands beside a doorway, from there outwards. Splayed, so that whoever runs against it slips in.
Model::Solid MakeJamb(f32 a_fSide, f32 a_fFrom, f32 a_fWide, f32 a_fHigh, f32 a_fSplay = 0.45f, f32 a_fDeep = 0.4f);
