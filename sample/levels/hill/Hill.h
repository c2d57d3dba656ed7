#pragma once

// The parts of the castle hill, in the order in which they are laid out.

#include "authoring/Scripts.h"
#include "sample/levels/Workshop.h"
#include "sample/levels/hill/HillLand.h"

class CKCameraSector;
class CKEventList;
class CKGameModule;
class CKHkDoor;
class CKHkQ4BirdZone;
class CKHkRollingBarrel;
class CKHkTrackerManager;
class CKQ4GameModule;
class CKTriggerDomain;
class HayBales;

void AddWagonCut(Workshop& a_rShop, HayBales& a_rBales); // closes the way until the wagon is out
void AddTerraces(Workshop& a_rShop);                     // fences, lamps and what people have left there
void AddCulvert(Workshop& a_rShop);
std::vector<CKVector3> GetCleanStones(const Land& a_rLand); // that lead through its moss
void AddTollGate(Workshop& a_rShop);
void AddFallingLedges(Workshop& a_rShop); // to things that nobody needs
constexpr f32 k_fHillLedge = 3.4f;        // so high above the land
void AddGap(Workshop& a_rShop);
void AddGapCar(Workshop& a_rShop);                      // once the heroes are there
void AddWalledUpVault(Workshop& a_rShop);               // in the gap
void AddHayYard(Workshop& a_rShop, HayBales& a_rBales); // closes the way until somebody has got over it
// What a friend says to whoever comes there, while these triggers are asked.
ScriptTrigger AddHillHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes,
                          const SpokenLine& a_rWords, f32 a_fCoolDown = 60.0f);
constexpr u32 k_ui32ToItsEnd = 0; // for words that somebody needs: the next ones wait
// Says how the yard's door opens, and again when nobody gets on: this answers what counts the time until then.
// With a zone, only while it is occupied, or isn't.
CKTimeCounter& AddYardHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes, CKHkDoor& a_rDoor,
                           const Words& a_raWords, CKDetectorEvent* a_pZone = nullptr, bool a_bOccupied = true);
// It looks one way as long as whoever is in the box stays in the picture, so "ahead" leads straight on.
CKCameraSector& AddStraightView(Workshop& a_rShop, const CKVector3& a_vEye, const CKVector3& a_vMiddle,
                                const CKBox& a_rBox, f32 a_fFieldOfView = 66.0f);
// Of a yard between two walls, with heights above its ground.
CKCameraSector& AddHillYardView(Workshop& a_rShop, f32 a_fFrom, f32 a_fTo, CKVector3 a_vEye, CKVector3 a_vMiddle);
void ShowOnlyTo(Workshop& a_rShop, CKCameraSector& a_rView, i32 a_i32Players); // one or two
ScriptTrigger ShowUntilDone(Workshop& a_rShop, CKCameraSector& a_rView, CKGameModule& a_rTask);
ScriptTrigger AddSheepPen(Workshop& a_rShop, HayBales& a_rBales); // around the hutch; answers who tells how it opens
constexpr Place k_HayHutch = {{40.5f, 0, -20.85f}, 180.0f};       // a metre before the ledge
constexpr f32 k_fHutchWidth = 1.9f, k_fHutchDepth = 1.5f;
void AddHillBallYard(World& a_rWorld, Workshop& a_rShop, HayBales& a_rBales); // closes the way until it is won
void AddSawGate(Workshop& a_rShop);                                           // hurts who doesn't wait
void AddChapelLight(World& a_rWorld, Workshop& a_rShop, HayBales& a_rBales);  // closes the way until it is won
void AddCastle(Workshop& a_rShop);
void AddHillLift(World& a_rWorld, Workshop& a_rShop); // closes the last ramp until it is won
void AddHillLamps(Workshop& a_rShop); // where the game is saved, once the heroes are there, with views down from them
struct BarrelRamp
{
    CKHkTrackerManager& m_rWaiting; // keeps friends out of their way
    CKDetectorEvent& m_rZone;
    std::vector<CKHkRollingBarrel*> m_apTracks;
};
BarrelRamp AddBarrelRamp(Workshop& a_rShop, CKTriggerDomain& a_rWhile); // they roll while its triggers are asked
std::vector<CKVector3> GetBarrelBays(const Land& a_rLand);              // where one steps aside
void AddKeepBeacon(Workshop& a_rShop, CKQ4GameModule& a_rTask); // once there are fights; lighting it is the task
void AddHillRestarts(Workshop& a_rShop);                        // the same
constexpr const char* k_szBehindCastle = "hill gap";            // some of these starts are chapters
constexpr const char* k_szBeforeCourt = "hill court";
inline const Words k_aBehindCastle = {u"Behind the castle", u"Derrière le château"}; // their titles
inline const Words k_aCastleCourt = {u"The castle's court", u"La cour du château"};
void AddHillChapters(Workshop& a_rShop);                // begin there; once there are fights
void AddHillGuides(Workshop& a_rShop);                  // the same
void AddHillBonuses(Workshop& a_rShop);                 // once the heroes are there
void AddHillFinds(Workshop& a_rShop);                   // the same
void AddHillFights(World& a_rWorld, Workshop& a_rShop); // the same
CKHkQ4BirdZone& AddHillLarks(Workshop& a_rShop);        // with the compass; answers those in the hutch
void AddLowlands(Workshop& a_rShop);                    // the mill, the village and the lake, seen from above
void AddHillPlants(Workshop& a_rShop);                  // fill what the others have left free
