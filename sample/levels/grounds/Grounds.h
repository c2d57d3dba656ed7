#pragma once

// The practice green behind the mill, where each thing that the game can do has a corner of its own. A corner is one
// function in a file of its own. It builds on level grass, and a test can have it alone:
//
//     Workshop shop(world, level, MakeGreen(0.0f));
//     AddClimbingYard(shop, {});
//     shop.Finish();

#include "sample/levels/Workshop.h"

// Level grass as far as the corners reach, with land around it. One corner is a slope, so high at its far end.
Setting MakeGreen(f32 a_fSlope = 8.0f);

constexpr Place k_MillOfGreen = {{-16, 0, 66}, 160};       // beyond the hedge
constexpr CKVector3 k_vHollowOfGreen = {-12.8f, 0, 27.8f}; // in the effects garden

void AddFightingRing(Workshop& a_rShop, const Place& a_rMiddle);
void AddClimbingYard(Workshop& a_rShop, const Place& a_rMiddle);
void AddRange(Workshop& a_rShop, const Place& a_rMiddle);
void AddSlope(Workshop& a_rShop, const Place& a_rMiddle);           // once the heroes are there
void AddOrchard(Workshop& a_rShop, const Place& a_rMiddle);         // once the level has its bonuses
void AddCompanionsGreen(Workshop& a_rShop, const Place& a_rMiddle); // the same
void AddBallField(Workshop& a_rShop, const Place& a_rMiddle);
void AddBaleField(Workshop& a_rShop, const Place& a_rMiddle); // before it
void AddOrchardLarks(Workshop& a_rShop, const Place& a_rMiddle);
void AddStage(Workshop& a_rShop, const Place& a_rMiddle);
void AddDisplayPlates(Workshop& a_rShop, const Place& a_rMiddle);                   // around the stage
void AddTownWatch(Workshop& a_rShop, const Place& a_rStage, const Place& a_rPlate); // marches over it
void AddShadowShow(Workshop& a_rShop, const Place& a_rMiddle, CAnimatedNode& a_rTeller, const Place& a_rPost);

// The corners' names are those of the plan in Grounds.cpp.
struct Corner
{
    char m_cName;
    Place m_Middle;                                                      // faces the way in
    CKVector2 m_vSize;                                                   // across and along
    void (*m_pAdd)(Workshop& a_rShop, const Place& a_rMiddle) = nullptr; // still a lawn without one
};
