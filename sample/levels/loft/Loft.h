#pragma once

// The room behind the tower clock, where the menus are. All is seen from one place, against the sun in the dial.

#include "sample/props/Palette.h"

class CNode;
class SampleLevel;

namespace loft
{

constexpr CKVector3 k_vEye = {0.0f, 1.75f, 3.2f}; // looks against z; x is to the right
constexpr CKVector3 k_vDial = {1.3f, 2.3f, -2.55f};
constexpr f32 k_fDialRadius = 1.5f;
constexpr CKVector3 k_vSunbeam = {-0.1f, -0.62f, 0.78f}; // how it goes on inside
constexpr CKVector3 k_vPlinth = {0.98f, 0.0f, 0.75f};
constexpr f32 k_fPlinthHeight = 1.12f;

// What falls on a surface: the dial's glow, the sunbeam, and the dusk of the room.
Tint GetLight(const CKVector3& a_vPoint, const CKVector3& a_vNormal);
void Illuminate(Model& a_rModel, const CKMatrix& a_rToWorld = {});

Model MakeRoom(Dice& a_rDice);
void AddDial(SampleLevel& a_rLevel); // with the light that comes through it
void AddWheels(SampleLevel& a_rLevel);

CNode* Put(SampleLevel& a_rLevel, Model a_Model, const CKVector3& a_vPlace = {}); // lit as it stands

// A flat piece that looks towards the point, whichever way its corners run.
void AddFacing(Model& a_rModel, const Finish& a_rFinish, const std::array<CKVector3, 4>& a_avCorners,
               const CKVector3& a_vTowards);

} // namespace loft
