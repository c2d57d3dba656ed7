#pragma once

// The way from the valleys to the castle hill and back: a signpost at either end, with a plate before it.

#include "authoring/stage/Place.h"

class CKDetectorEvent;
class CKIntegerCounter;
class CKQ4GameModule;
class CKTimeCounter;
class CKTriggerDomain;
class SampleLevel;
class Scripts;
class Workshop;
class World;

constexpr i32 k_i32TrialsToHill = 3;   // must be won
constexpr u32 k_ui32IsEventWon = 1201; // asked of the game manager, by the event's number
constexpr u32 k_ui32LastTrial = 8;     // the night ride

// Whoever steps on a plate goes to the other end. They lie at height 0, and face whoever comes to them.
Place GetPlateToHill();
Place GetPlateHome();
Place GetPlateToRide(); // in the castle's court

CKQ4GameModule& GetWayToHill(SampleLevel& a_rValleys); // to do while the story leads there

// Anew as often as somebody comes to the valleys.
CKIntegerCounter& CountWonTrials(SampleLevel& a_rValleys, Scripts& a_rScripts, CKTriggerDomain& a_rDomain);

// Ends for whoever halts in the zone, not for who runs across. Ask whether he is still there: a restart brings him
// elsewhere.
CKTimeCounter& AddHalt(Scripts& a_rScripts, CKTriggerDomain& a_rDomain, CKDetectorEvent& a_rZone, f32 a_fSeconds);

void AddSignpostToHill(Workshop& a_rValleys); // at the lakeside
void AddSignpostHome(Workshop& a_rHill);
void AddSignpostToRide(Workshop& a_rHill); // to the last trial, once the beacon burns
void JoinSignposts(World& a_rWorld);       // when both levels are there
