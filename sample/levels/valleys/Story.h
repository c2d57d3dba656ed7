#pragma once

// What the story's first half asks for. Its tasks stay done in saved games; each has a file of its own beside this one,
// with the place where it is done. Further tasks there begin with its name: a chapter that leaves it to do leaves them.

#include "sample/levels/Workshop.h"

class CKGrpFightZone;
class CKHkShowMover;
class CKHkShowTitle;
class CKHkShowTreasure;
class CKSekens;
class CNode;
class ScriptTrigger;

enum StoryTask : u8 // in the order of the road
{
    k_HammerHead,
    k_HammerShaft,
    k_HammerRibbon,
    k_EveningBell,
    k_StoryTaskCount,
    k_Opening = k_StoryTaskCount, // the scene with which it begins
    k_Brawl,                      // in the hollow way
};

void AddStoryTasks(World& a_rWorld, SampleLevel& a_rLevel); // before everything else
CKQ4GameModule& GetStoryTask(SampleLevel& a_rLevel, StoryTask a_eTask);

// The pieces of the hammer, in their places. Nothing has grown there yet.
void AddHammerHead(Workshop& a_rShop);
void AddHammerShaft(Workshop& a_rShop);
void AddStepsToShaft(Workshop& a_rShop); // once the heroes are there
void JoinGullyPaths(Workshop& a_rShop);  // when there are paths
void AddHammerRibbon(Workshop& a_rShop);
void AddShine(SampleLevel& a_rLevel, CNode& a_rThing);                   // a beam and sparks, which go with it
CKHkShowMover& AddBeam(SampleLevel& a_rLevel, const CKVector3& a_vFoot); // the same over a place, once it is on
// It shines from afar. Whoever touches it has done the task, and lifts it, facing as the place does.
CKHkShowTreasure& AddPiece(Workshop& a_rShop, StoryTask a_eTask, Model a_Model, const Words& a_raName,
                           const Place& a_rPlace);

// Once the heroes are there.
void AddOpening(Workshop& a_rShop);
void AddBrawl(Workshop& a_rShop);
CKGrpFightZone& GetBrawlZone(SampleLevel& a_rLevel); // once it is there
constexpr u8 k_ui8SoonDizzy = 0, k_ui8Plain = 1;     // numbers of its first pool: who is soon dizzy, and who never is
void AddGorgeFight(Workshop& a_rShop);               // after it
void AddEveningBell(Workshop& a_rShop);              // when all lamps hang
CKHkShowTitle& AddLastTitle(Workshop& a_rShop, const Words& a_raTitle, const Words& a_raOutlook); // over a scene's end
void AddFeast(Workshop& a_rShop);                               // for whoever comes from the last trial, and has won it
void AddHints(Workshop& a_rShop);                               // for whoever doesn't know where to go
void KeepOutOfScenes(Workshop& a_rShop, ScriptTrigger a_Words); // nobody talks into one, nor into a tune
