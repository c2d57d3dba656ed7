#pragma once

// Plays the ball game by the keys: he runs to the next ball, turns to the net, and throws.

#include "contests/CKHkVarnithGameFrog.h"
#include "core/CKShapes.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "tests/support/SteeringKeys.h"

class FrogPlayer
{
public:
    explicit FrogPlayer(u32 a_ui32Player = 0) : m_ui32Player(a_ui32Player), m_Keys(a_ui32Player) {}

    // In every frame; he rests after each throw. The first player's pool is the one up the x axis.
    void Act(const CKHkVarnithGameFrog& a_rGame, const CKHeroAccess& a_rHero, f32 a_fSeconds, f32 a_fRest)
    {
        constexpr f32 k_fHold = 0.65f;
        m_fNow += a_fSeconds;
        const f32 net = 0.5f * (a_rGame.m_aPools[0].m_vMiddle.x + a_rGame.m_aPools[1].m_vMiddle.x);
        const f32 side = m_ui32Player == 0 ? 1.0f : -1.0f;
        const auto [pCarried, pNearest] = FindBalls(a_rHero, net, side);
        const f32 away = side * (a_rHero.GetPosition().x - net);
        const bool bFacesNet = side * a_rHero.GetDirection().x < -0.95f;
        const bool bThrows = pCarried && bFacesNet && m_fNow >= m_fThrow && away < m_fFarthest;
        if (pCarried && !bThrows && m_fHeldSince < 0.0f)
            m_Keys.Steer(CKVector3{away > m_fNearest || m_fNow < m_fThrow ? -side : side, 0, 0});
        else if (pCarried || !pNearest)
            m_Keys.Steer({});
        else
        {
            CKVector3 vWay = FlattenXZ(pNearest->GetPosition() - a_rHero.GetPosition());
            NormalizeVector3(vWay);
            m_Keys.Steer(vWay);
        }
        if (bThrows && m_fHeldSince < 0.0f)
            m_fHeldSince = m_fNow;
        if (!pCarried || (m_fHeldSince >= 0.0f && m_fNow - m_fHeldSince > k_fHold))
        {
            if (m_fHeldSince >= 0.0f)
                m_fThrow = m_fNow + a_fRest;
            m_fHeldSince = -1.0f;
        }
        m_Keys.Hold(m_ui32Player == 0 ? platform::Key::F : platform::Key::RightShift, m_fHeldSince >= 0.0f);
    }
    void LetGo() { m_Keys.LetGo(); }

    f32 m_fNearest = 3.0f; // to the net, when he throws
    f32 m_fFarthest = 100.0f;

private:
    static std::pair<CKHkHeroBall*, CKHkHeroBall*> FindBalls(const CKHeroAccess& a_rHero, f32 a_fNet, f32 a_fSide)
    {
        CKHkHeroBall *pCarried = nullptr, *pNearest = nullptr;
        for (CKHkMecaBase* pMeca : CKGrpMecaBase::Get()->m_apActiveMecas)
        {
            auto* pBall = CastTo<CKHkHeroBall>(pMeca);
            if (!pBall)
                continue;
            if (pBall->GetHolder() == &a_rHero)
                pCarried = pBall;
            if (pBall->IsInPlay() && !pBall->IsFlying() && a_fSide * (pBall->GetPosition().x - a_fNet) > 0.3f &&
                (!pNearest || DistanceXZ(pBall->GetPosition(), a_rHero.GetPosition()) <
                                  DistanceXZ(pNearest->GetPosition(), a_rHero.GetPosition())))
                pNearest = pBall;
        }
        return {pCarried, pNearest};
    }

    const u32 m_ui32Player;
    SteeringKeys m_Keys;
    f32 m_fNow = 0.0f;
    f32 m_fThrow = 0.0f; // not before
    f32 m_fHeldSince = -1.0f;
};
