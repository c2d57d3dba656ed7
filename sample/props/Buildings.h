#pragma once

// Each stands on the origin with its front along z, and has foundations for uneven ground.

#include "sample/props/Palette.h"

struct HousePlan
{
    f32 m_fWidth = 6.0f;
    f32 m_fDepth = 6.0f;
    u32 m_ui32Storeys = 2;
    bool m_bGableInFront = true;
    bool m_bSmokes = false;
    bool m_bFlowers = true; // not where the whole house gives way to the view: they would be left over
};
// Colours, windows and braces are left to chance. A roof that gives way to the view is put apart from its house.
Model MakeHouse(const HousePlan& a_rPlan, Dice& a_rDice, Model* a_pRoof = nullptr);

Model MakeBellTower(bool a_bWithBell = true);
Model MakeBell(); // hangs from the origin
constexpr f32 k_fBellHeight = 11.6f;
constexpr f32 k_fBellYoke = k_fBellHeight + 1.3f;

Model MakeGatehouse(f32 a_fPassage, Dice& a_rDice); // the way leads through it along z
constexpr f32 k_fGateHeight = 4.7f;

Model MakeCastle();

// A storehouse with two storeys, a flat roof and no door. Nothing of it is solid.
Model MakeGranary(const CKVector2& a_vSize);

Model MakeWindmill();
Model MakeSails(); // they turn about z
constexpr CKVector3 k_vWindmillHub = {0.0f, 9.4f, 2.9f};
