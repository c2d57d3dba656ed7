#pragma once

// A round stage of planks on the lake, for contests that are fights.

#include "authoring/Fights.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/trials/Shore.h"

constexpr f32 k_fStageRadius = 9.0f;
// From its middle: the whole stage lies below the notes and above the picture's edge, and the view is steep enough that
// nobody hides those behind him.
constexpr CKVector3 k_vStageEye = {0, 10.0f, -18.0f}, k_vStageTarget = {0, 0.3f, 2.0f};

ShoreLayout GetStageLayout();
Place AddLakeStage(Shore& a_rShore); // its middle, on the planks
// Once the level is finished. Whom others push off his path is put back onto it: the computer's hero would come to lie
// behind the ropes.
void EndPathsAtRopes(SampleLevel& a_rLevel, const Place& a_rMiddle);
// There the two begin, so far from it, face to face.
void StartOnStage(Workshop& a_rShop, const Place& a_rMiddle, f32 a_fAside);
// By the crier: whoever falls off is out.
void NameWhoFalls(Workshop& a_rShop, const Place& a_rMiddle);
ChaffFights& GetStageChaff(Workshop& a_rShop); // in coats that nobody else wears: one looks down on a crowd
// Whoever fights there drops onto it, between the two events.
CKGrpFightZone& AddStageFight(Workshop& a_rShop, const Place& a_rMiddle, std::vector<FightSide> a_aWho,
                              CKQ4FightZoneCpnt::Kind a_eKind, CKEventList& a_rBegins, CKEventList& a_rEnds);
