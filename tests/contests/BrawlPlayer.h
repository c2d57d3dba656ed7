#pragma once

// Fights on a stage by the keys: he goes to the next one who fits and strikes, and keeps away from the edge.

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "hero/CKHeroAccess.h"
#include "tests/support/SteeringKeys.h"

#include <random>

class BrawlPlayer
{
public:
    // Seconds until he sees what has changed; of his choices, so many are wrong.
    BrawlPlayer(u32 a_ui32Player, f32 a_fPerSecond, f32 a_fReaction, f32 a_fErrs)
        : m_Keys(a_ui32Player)
        , m_eBlow(a_ui32Player == 0 ? platform::Key::F : platform::Key::RightShift)
        , m_fPerSecond(a_fPerSecond)
        , m_fReaction(a_fReaction)
        , m_fErrs(a_fErrs)
        , m_Random(54 + a_ui32Player)
    {
    }

    // In every frame; those who fit are lit so, or anyhow.
    void Act(const CKHeroAccess& a_rHero, const CKVector3& a_vMiddle, u32 a_ui32Light, f32 a_fSeconds)
    {
        constexpr f32 k_fReach = 1.5f, k_fSafe = 7.6f, k_fTap = 0.06f;
        if ((m_fLook -= a_fSeconds) <= 0.0f)
        {
            m_fLook = m_fReaction;
            const bool bErrs = std::uniform_real_distribution(0.0f, 1.0f)(m_Random) < m_fErrs;
            m_pFoe = FindFoe(a_rHero, bErrs ? CKHkQ4Enemy::k_ui32NoLight : a_ui32Light);
        }
        const CKVector3 vHero = a_rHero.GetPosition();
        const bool bAtEdge = DistanceXZ(vHero, a_vMiddle) > k_fSafe;
        const CKVector3 vWay = bAtEdge  ? GetLevelWay(vHero, a_vMiddle)
                               : m_pFoe ? GetLevelWay(vHero, m_pFoe->m_vPosition)
                                        : CKVector3();
        const bool bNear = !bAtEdge && m_pFoe && DistanceXZ(vHero, m_pFoe->m_vPosition) < k_fReach;
        const bool bFaces = DotVector3(vWay, a_rHero.GetDirection()) > 0.8f;
        m_Keys.Steer(bNear && bFaces ? CKVector3() : vWay);
        if ((m_fBlow -= a_fSeconds) <= -k_fTap || !bNear)
            m_fBlow = bNear ? 2.0f / m_fPerSecond : 0.0f;
        m_Keys.Hold(m_eBlow, bNear && bFaces && m_fBlow <= 0.0f);
    }
    void LetGo() { m_Keys.LetGo(); }

    static CKHkQ4Enemy* FindFoe(const CKHeroAccess& a_rHero, u32 a_ui32Light)
    {
        CKHkQ4Enemy* pNearest = nullptr;
        for (CKHkEnemyBase* pActive : CKGrpQ4Enemy::Get()->GetActiveEnemies())
            if (auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
                pEnemy && pEnemy->IsTargetable() &&
                (a_ui32Light >= CKHkQ4Enemy::k_ui32NoLight || pEnemy->m_ui32LightState == a_ui32Light) &&
                (!pNearest || DistanceXZ(pEnemy->m_vPosition, a_rHero.GetPosition()) <
                                  DistanceXZ(pNearest->m_vPosition, a_rHero.GetPosition())))
                pNearest = pEnemy;
        return pNearest;
    }

private:
    SteeringKeys m_Keys;
    const platform::Key m_eBlow;
    const f32 m_fPerSecond; // presses
    const f32 m_fReaction;
    const f32 m_fErrs;
    std::minstd_rand m_Random;
    CKHkQ4Enemy* m_pFoe = nullptr;
    f32 m_fLook = 0.0f; // until he chooses anew
    f32 m_fBlow = 0.0f;
};
