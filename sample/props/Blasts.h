#pragma once

// What flashes, strikes and glows in fights and machines. Each function gives a level the data of an effect, for
// whoever plays it, with players enough for a lively scene.

#include "core/CKMath.h"

class CKElectricArcFxData;
class CKExplosionFxData;
class CKHedgeHopTrailFxData;
class CKLightningObjectFxData;
class CKSoundList;
class CKSparkFxData;
class CKTrailShockWaveFxData;
class CNode;
class CTrailNodeFx;
class SampleLevel;

// A jet of sparks for so many seconds, along the `at` of where it plays.
CKSparkFxData* AddSparkJet(SampleLevel& a_rLevel, f32 a_fSeconds);
// Fire, dust, sparks and a ring over the ground; it shakes the view.
CKExplosionFxData* AddExplosion(SampleLevel& a_rLevel, CKSoundList* a_pBang, f32 a_fReach = 4.0f);
// A rock breaks on the ground, or comes out of it.
CKExplosionFxData* AddCrash(SampleLevel& a_rLevel, CKSoundList* a_pBang);
CKElectricArcFxData* AddElectricArc(SampleLevel& a_rLevel);
CKLightningObjectFxData* AddLightning(SampleLevel& a_rLevel);
// A ribbon between two places on the node, which leaves it behind while it is recorded.
CTrailNodeFx* AddTrail(SampleLevel& a_rLevel, CNode& a_rNode, const CKVector3& a_vInner, const CKVector3& a_vOuter,
                       CKColour a_Colour);
// Two ribbons for what flies.
CKHedgeHopTrailFxData* AddWingTrails(SampleLevel& a_rLevel);
// Earth and turf fly up where it runs, so far over the ground.
CKTrailShockWaveFxData* AddFurrow(SampleLevel& a_rLevel, f32 a_fLength);
