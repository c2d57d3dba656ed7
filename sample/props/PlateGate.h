#pragma once

// A gate that opens for good when all its plates have been pressed in time. Too late, and they come up again.

#include "authoring/Scripts.h"
#include "authoring/stage/Stage.h"
#include "sample/props/Ledges.h"

class CKExplosionFxData;
class CKHkShowMover;

// Its top lies in the ground until somebody switches it on, with stripes on its -z side. Who stands there rides on it,
// so its ground is always there.
CKHkShowMover* AddRisingBlock(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vSize,
                              const BlockStuff& a_rStuff);

// For whatever else happens then.
struct PlateGate
{
    void MoveLeaves(ScriptTrigger& a_rTrigger) const;
    void Answer(CKExplosionFxData& a_rPress); // at each plate that is pressed

    ScriptTrigger m_Opens; // from now on, and with each start of the level
    ScriptTrigger m_TooLate;
    std::vector<CKHkShowMover*> m_apLeaves; // or its steps, by plate
    std::vector<CKHkShowMover*> m_apPlates;
    std::vector<ScriptTrigger> m_aPressed; // by plate
    CKGameModule* m_pTask = nullptr;       // done once it is open
};

// Nobody passes the gate's place along its z before it is open. Saved games know it by the name. Its leaves wait until
// somebody moves them.
PlateGate AddPlateGate(World& a_rWorld, Stage& a_rStage, const char* a_szName, const Place& a_rGate, f32 a_fWidth,
                       std::span<const Place> a_aPlates, f32 a_fSeconds);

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
