#pragma once

// A station of the way round the castle hill, without the rest of the hill.

#include "sample/levels/hill/Hill.h"
#include "tests/sample/BalePusher.h"
#include "tests/sample/LonePlace.h"

constexpr CKVector3 k_vStay = {};

class HillStation : public BalePusher
{
protected:
    void Build(void (*a_pAdd)(Workshop& a_rShop))
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfHill)},
                       [=](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes(GetHillWay(2.0f));
                           a_pAdd(a_rShop);
                           a_rShop.Finish();
                       });
        Start();
        m_fGround = 0.0f; // the world's own heights
        m_bDraws = true;
    }
};
