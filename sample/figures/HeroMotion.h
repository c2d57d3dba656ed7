#pragma once

// What the clips of heroes are recorded from: a few stances, between which the figure moves as if it had weight.
//
//     rClips[32] = Move(0.6f, {{0.0f, k_Lies}, {0.4f, k_Kneels}, {1.0f, k_Stands}});

#include "sample/figures/FigurePose.h"
#include "sample/figures/HeroClips.h"

namespace figure
{

// x counts outwards on either side, also of what the arm is turned by.
struct ArmStance
{
    CKVector3 m_vTurn = {3.0f, 0, 17.0f};
    f32 m_fElbow = 18.0f;
    CKVector3 m_vGrip = {}; // where the clip's figure stands, not where it has moved to
    f32 m_fHold = 0.0f;     // 1: the hand is there
};

struct LegStance
{
    CKVector3 m_vFoot = {0.02f, 0, 0}; // from where it rests
    f32 m_fRoll = 0.0f;                // over its toes
};

struct Stance
{
    CKVector3 m_vMove = {};  // of all of it
    CKVector3 m_vWhole = {}; // turned about its hips
    CKVector3 m_vHips = {0, -0.01f, 0};
    CKVector3 m_vPelvis = {};
    CKVector3 m_vChest = {};
    CKVector3 m_vHead = {};
    ArmStance m_LeftArm = {};
    ArmStance m_RightArm = {};
    LegStance m_LeftLeg = {{0.02f, 0, 0.03f}};
    LegStance m_RightLeg = {{0.02f, 0, -0.03f}};
};

struct Key
{
    f32 m_fAt; // 0 to 1
    Stance m_Stance;
};

constexpr Stance k_Stands = {};

Pose TakeStance(const Stance& a_rStance);
// Right for left.
Stance Mirror(const Stance& a_rStance);
std::vector<Key> Mirror(std::vector<Key> a_aKeys);
// Speeds up and slows down from key to key. Arms and head follow a little late.
gfx::Clip Move(f32 a_fSeconds, const std::vector<Key>& a_aKeys);
// The same for what is easier to compute.
gfx::Clip Move(f32 a_fSeconds, const std::function<Stance(f32)>& a_rGetStance);

gfx::Clip MakeRun(f32 a_fSpeed); // two steps at so many metres a second
// After something that goes on by itself. The hand is where the clip's figure stands.
gfx::Clip RunHoldingOn(f32 a_fSpeed, const CKVector3& a_vLeftHand, const Build& a_rBuild);

// The families.
void AddFeetClips(HeroClips& a_rClips, const Build& a_rBuild);
void AddAirClips(HeroClips& a_rClips);
void AddLedgeClips(HeroClips& a_rClips, const Build& a_rBuild);
void AddFightClips(HeroClips& a_rClips);
RopeClips MoveOnRope(const Build& a_rBuild);
CrankClips TurnCrank();
PushClips MovePushing(const Build& a_rBuild);
RideClips RideCableCar();
TowClips HaulRope(const Build& a_rBuild);
gfx::Clip SitAndLight();
gfx::Clip SitAndWatch();

} // namespace figure
