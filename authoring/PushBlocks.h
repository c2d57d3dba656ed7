#pragma once

// Blocks that heroes push about, one call each:
//
//     CKGrpPushStack& rBales = AddPushGroup(rLevel, {.m_apHeroClips = AddPushClips(rLevel), .m_pGrabIcon = pIcon});
//     AddPushBlock(rStage, rBales, place, {.m_Model = MakeBale()});
//
// They go along the world's axes, in cells from whole metres, and over open path cells only. Close to walls those are
// closed, and so they are above edges, but in a field that has been made for blocks.

#include "authoring/stage/Stage.h"
#include "mechanisms/push/CKGrpPushStack.h"

class CKHkPushObstacle;
class CKHkPushStack;

// What all blocks of a size share.
struct PushGear
{
    std::vector<CAnimationDictionary*> m_apHeroClips; // by slot; CKGrpPushStack::HeroClip
    CKInputIconFxData* m_pGrabIcon = nullptr;
    CKInputIconFxData* m_pTeamIcon = nullptr;
    CParticlesNodeFx* m_pDust = nullptr;
    CKSoundList* m_pCalls = nullptr; // by slot: whoever waits for help
    CNode* m_pSign = nullptr;        // points out where a block could go up
};
CKGrpPushStack& AddPushGroup(CKLevelDraft& a_rLevel, const PushGear& a_rGear);

struct PushDraft
{
    CNode* m_pNode = nullptr;         // a figure, if the block is one
    Model m_Model = {};               // stands on its place
    f32 m_fHeight = 1.0f;             // on which one stands
    f32 m_fWidth = 0.9f;              // a cell is a metre wide
    f32 m_fHollow = 0.0f;             // of its sides: whoever runs against one slides to its middle
    u32 m_ui32Flags = 0;              // CKHkPushStack::StackFlag, beside the usual ones
    CKSoundList* m_pSounds = nullptr; // CKHkPushStack::Sound; its own
    CParticlesNodeFx* m_pTrail = nullptr;
    CParticlesNodeFx* m_pPuff = nullptr;      // where it lands or appears
    CKLocTextAccessor* m_pPrompts = nullptr;  // hold it; lift it together
    CKSekensLauncherCpnt* m_pWords = nullptr; // CKHkPushStack::m_pSekensLauncher
};
// It lies in the cell around the place.
CKHkPushStack& AddPushBlock(Stage& a_rStage, CKGrpPushStack& a_rGroup, const Place& a_rPlace, PushDraft a_Draft);
// The same for one of a kind of its own.
void AddPushBlock(Stage& a_rStage, CKGrpPushStack& a_rGroup, CKHkPushStack& a_rBlock, const Place& a_rPlace,
                  PushDraft a_Draft);
// Before whom it hides, a veil and its foot are left, and no hole in its top: one sees where it stands, and where he
// does. So much of its sides doesn't count: whoever stands beside it isn't hidden.
void LeaveVeil(const CNode& a_rBlock, f32 a_fThins = 0.5f, f32 a_fSlimmer = 0.0f);

// One that takes a whole team.
struct HeavyDraft
{
    std::vector<Model> m_aModels;     // it, with its place in the middle of its foot, and what turns with its way
    std::vector<CKVector3> m_avAxles; // of those, about x
    f32 m_fWheel = 0.5f;              // their radius
    u8 m_ui8Wide = 3;                 // cells, along its x
    u8 m_ui8Long = 2;                 // along its z
    f32 m_fHeight = 3.0f;             // on which one stands, if one ever gets there
    bool m_bBothWays = false;         // else it is only pushed along its z
    std::vector<CAnimationDictionary*> m_apHeroClips; // by slot, as other blocks have them
    CKInputIconFxData* m_pIcon = nullptr;
    CKSoundList* m_pSounds = nullptr; // CKHkPushObstacle::Sound
    CParticlesNodeFx* m_pDust = nullptr;
};
// It covers the cells around the place.
CKHkPushObstacle& AddHeavyBlock(Stage& a_rStage, const Place& a_rPlace, HeavyDraft a_Draft);

// Level ground, and what rises from it, on which blocks can be pushed up to the box's border. To be called for the
// finished stage. Friends walk there, too.
void AddPushField(Stage& a_rStage, const CKBox& a_rField);

// How far a push has taken the block, in cells. A cell takes two shoves.
constexpr f32 k_fPushSeconds = 0.8f;
f32 GetPushed(f32 a_fPhase);
