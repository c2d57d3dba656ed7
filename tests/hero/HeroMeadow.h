#pragma once

// A team on wide, level ground, that cameras see.

#include "authoring/PathMap.h"
#include "authoring/Scenery.h"
#include "tests/hero/HeroBox.h"
#include "tests/support/Hands.h"

class HeroMeadow : public HeroBox
{
public:
    explicit HeroMeadow(GroundMap::Cell a_eAround = GroundMap::Cell::Solid)
    {
        AddGround(GroundMap(40, 40, 1.0f, {-20.0f, 0.0f, -20.0f}, a_eAround));
        PathMap(m_Draft).AddArea({-20.0f, 0.0f, -20.0f}, {20.0f, 4.0f, 20.0f});
        ShapeBuilder body;
        body.AddBlock({-0.3f, 0.0f, -0.2f}, {0.3f, 1.7f, 0.2f}, 1.0f);
        for (const CKHkHeroBase* pHero : m_Team.m_rGroup.m_apHeroes)
            m_Bodies.AddGeometry(*pHero->m_pNode, body);
    }

    void Hold(std::initializer_list<platform::Key> a_Keys, f64 a_fSeconds)
    {
        for (const platform::Key key : a_Keys)
            PressKey(key);
        Play(a_fSeconds);
        for (const platform::Key key : a_Keys)
            ReleaseKey(key);
    }

private:
    Scenery m_Bodies;
};
