#pragma once

// Plates that open a gate for good, once all have been pressed in time. Too late, and they come up again.

#include "authoring/Scripts.h"
#include "authoring/stage/Mechanisms.h"
#include "sample/props/Ledges.h"

class CKExplosionFxData;
class CKHkShowMover;
class CKQ4GameModule;

// For whatever else happens then.
struct PlateGate
{
    void Answer(CKExplosionFxData& a_rPress); // at each plate that is pressed

    ScriptTrigger m_Opens; // from now on, and with each start of the level
    ScriptTrigger m_TooLate;
    std::vector<CKHkPressionStone*> m_apPlates;
    std::vector<ScriptTrigger> m_aPressed; // by plate
    CKHkDoor* m_pDoor = nullptr;           // waits until somebody opens it
    std::vector<CKHkPlatform*> m_apSteps;  // or these, by plate
    CKGameModule* m_pTask = nullptr;       // done once it is open
};

// Nobody passes it along its z before it is open. Its two leaves slide apart, into the walls or behind piers.
struct Gateway
{
    Place m_Place;
    f32 m_fWidth = 2.0f;
    f32 m_fOpening = 1.0f;   // the way of each leaf
    f32 m_fRoomAside = 0.0f; // as for a DoorDraft
};
// Saved games know it by the name.
PlateGate AddPlateGate(World& a_rWorld, Stage& a_rStage, const char* a_szName, const Gateway& a_rGateway,
                       std::span<const Place> a_aPlates, f32 a_fSeconds);

// One plate alone, which stays down for good.
struct LastingPlate
{
    ScriptTrigger m_Pressed;
    CKHkPressionStone& m_rPlate;
    CKQ4GameModule& m_rTask; // done by then
};
LastingPlate AddLastingPlate(World& a_rWorld, Stage& a_rStage, const char* a_szName, const Place& a_rPlace);

// A block of stone that rises out of the ground when its plate is pressed.
struct PlateStep
{
    Place m_Plate;
    Place m_Step;
    CKVector3 m_vSize;
};

// The same with steps in place of a gate, and in one's own time: each plate stays down, and its step up. They are where
// they are put: nothing is dropped onto the land.
PlateGate AddPlateSteps(World& a_rWorld, Stage& a_rStage, const char* a_szName, std::span<const PlateStep> a_aSteps);

// Its top lies in the ground until somebody sends it to its end, with stripes on its -z side. Who stands there rides on
// it, so its ground is always there.
CKHkPlatform& AddRisingBlock(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vSize,
                             const BlockStuff& a_rStuff);
