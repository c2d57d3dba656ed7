#pragma once

// Takes the model of a hero, whom somebody else places, to where he holds on to something.

#include "core/CKApproach.h"

class CKHeroAccess;

class CKHeroReach
{
public:
    void Start(CKHeroAccess& a_rHero); // from where he is; he belongs to his owner from now on
    bool Advance(CKHeroAccess& a_rHero, const CKMatrix& a_rGoal, f32 a_fSeconds); // true: he is there

private:
    CKSmoothedPoint m_Place;
    CKSmoothedPoint m_Facing;
};
