#pragma once

// What points something out to the players, and small fires. Each function gives a level the data of an effect, for
// whoever plays it, with players enough for two heroes.

#include "authoring/Words.h"
#include "core/CKMath.h"
#include "input/CKInputActions.h"

#include <span>

class CGlowNodeFx;
class CKCounterFxData;
class CKFireBallFxData;
class CKInputIconFxData;
class CKTargetCursorFxData;
class CNode;
class CSGBranch;
class SampleLevel;

// To whoever can push or pull something: a key that is down already does nothing.
inline const Words k_aHoldAndRun = {u"#$3# Press, hold and run", u"#$3# Presser, tenir, courir"};

CKInputIconFxData* AddInputIcon(SampleLevel& a_rLevel, GameAction::Id a_eAction); // over a thing
CKTargetCursorFxData* AddTargetCursor(SampleLevel& a_rLevel);
CKCounterFxData* AddCounter(SampleLevel& a_rLevel, f32 a_fMaximum);
CKFireBallFxData* AddFireBall(SampleLevel& a_rLevel);
// Halos of lamps, at places in the world.
CGlowNodeFx* AddLampGlow(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const CKVector3> a_avLamps,
                         CKColour a_Colour, f32 a_fSize);
// The same, on the node: they move with it, and shine through the night.
CGlowNodeFx& AddNightGlow(SampleLevel& a_rLevel, CSGBranch& a_rParent, std::span<const CKVector3> a_avPoints,
                          CKColour a_Colour, f32 a_fSize);
void ShineThroughNight(CNode& a_rNode); // its own shapes
