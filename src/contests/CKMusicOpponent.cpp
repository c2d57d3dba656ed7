#include "contests/CKMusicOpponent.h"

#include "core/CKBodyIo.h"
#include "core/CKShapes.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "fx/Chance.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKHkQ4SoundActivator.h"

#include <limits>
#include <utility>

void CKMusicOpponent::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8MissPenalty, m_ui8ErrorChance, m_ui8KeepErrorChance, m_fParTime, m_fAimDelay, m_ui8SweepChance,
                 m_fDecisionDelay);
}

void CKMusicOpponent::Begin(CKHeroAccess& a_rHero, const CKHkQ4SoundActivator& a_rOrgan,
                            std::span<const CKVector3> a_avSpots, const Row& a_rRow)
{
    *this = {};
    m_pHero = &a_rHero;
    m_pOrgan = &a_rOrgan;
    m_avSpots = a_avSpots;
    m_pRow = &a_rRow;
    a_rHero.SetOwnerActionsAllowed(true);
    Stand();
}

void CKMusicOpponent::Update(f32 a_fSeconds)
{
    if (!m_pHero)
        return;
    if (m_pOrgan->GetCurrentGroup() >= CKHkQ4SoundActivator::k_ui32Groups)
        return m_pTarget ? Drop() : Stand(); // it doesn't listen
    switch (m_eState)
    {
    case State::Choose:
        return Choose(a_fSeconds);
    case State::Approach:
        return Approach(a_fSeconds);
    case State::Strike:
        return Strike();
    }
}

// --- Whom he strikes

bool CKMusicOpponent::IsRight() const
{
    return m_pTarget->m_ui32LightState == m_pOrgan->GetCurrentGroup();
}

CKHkQ4Enemy* CKMusicOpponent::FindNearest(bool a_bRight) const
{
    const CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get();
    CKHkQ4Enemy* pNearest = nullptr;
    f32 nearest = std::numeric_limits<f32>::max();
    if (pEnemies)
        for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
        {
            auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
            if (!pEnemy || !pEnemy->IsTargetable() || pEnemy->m_ui32LightState >= CKHkQ4Enemy::k_ui32NoLight ||
                (pEnemy->m_ui32LightState == m_pOrgan->GetCurrentGroup()) != a_bRight)
                continue;
            const f32 distance = DistanceXZ(pEnemy->m_vPosition, m_pHero->GetPosition());
            if (distance >= nearest)
                continue;
            nearest = distance;
            pNearest = pEnemy;
        }
    return pNearest;
}

// Whoever isn't sure takes his time, and may still be wrong.
bool CKMusicOpponent::ChooseTarget(bool a_bIsSure)
{
    m_bErrs = !a_bIsSure && RandPercent(m_pRow->m_ui8ErrorChance);
    if (!a_bIsSure)
        m_fAimTimer = m_pRow->m_fAimDelay;
    m_pTarget = FindNearest(!m_bErrs);
    m_bSweeps = m_pTarget && !m_bErrs && RandPercent(m_pRow->m_ui8SweepChance);
    m_fDecisionTimer = m_pRow->m_fDecisionDelay;
    return m_pTarget;
}

void CKMusicOpponent::Drop()
{
    m_pTarget = nullptr;
    m_pSpot = nullptr;
    m_pHero->SetActionTarget(nullptr);
    m_fDecisionTimer = -1.0f;
    m_eState = State::Choose;
    Stand();
}

// --- His ways

void CKMusicOpponent::Stand()
{
    m_pHero->FollowOwnerPath(m_pHero->GetPosition());
}

void CKMusicOpponent::Wander()
{
    constexpr f32 k_fThere = 0.8f;
    if (m_avSpots.empty())
        return Stand();
    if (!m_pSpot)
        m_pSpot = &m_avSpots[std::size_t(RandInt()) * m_avSpots.size() / (k_i32RandMax + 1)];
    if (DistanceXZ(*m_pSpot, m_pHero->GetPosition()) > k_fThere)
        return m_pHero->FollowOwnerPath(*m_pSpot);
    m_pSpot = nullptr;
}

// --- What he is at

void CKMusicOpponent::Choose(f32 a_fSeconds)
{
    m_fDecisionTimer -= a_fSeconds;
    if (m_fDecisionTimer <= 0.0f && ChooseTarget(!RandPercent(m_pRow->m_ui8ErrorChance)))
    {
        m_pSpot = nullptr;
        m_eState = State::Approach;
    }
    else
        Wander();
}

void CKMusicOpponent::Approach(f32 a_fSeconds)
{
    constexpr f32 k_fArm = 1.0f, k_fSweep = 5.0f;
    m_fDecisionTimer -= a_fSeconds;
    if (!m_pTarget->IsTargetable() || (m_fDecisionTimer <= 0.0f && !IsRight()))
        return Drop();
    if (m_fAimTimer > 0.0f)
    {
        m_fAimTimer -= a_fSeconds;
        return Stand();
    }
    const f32 reach = m_bSweeps ? k_fSweep : m_pHero->GetCollisionRadius() + k_fArm;
    if (DistanceXZ(m_pTarget->m_vPosition, m_pHero->GetPosition()) > reach)
        return m_pHero->FollowOwnerPath(m_pTarget->m_vPosition);
    if (m_bErrs && !RandPercent(m_pRow->m_ui8KeepErrorChance)) // he notices in time
        return ChooseTarget(true) ? void() : Drop();
    if (m_bSweeps && m_pHero->FindTarget(reach + k_fArm, 360) != m_pTarget)
        return m_pHero->FollowOwnerPath(m_pTarget->m_vPosition);
    m_bStruck = false;
    m_eState = State::Strike;
}

// Whoever has got the blow is no target any more: he looks for the next one before his fist is back.
void CKMusicOpponent::Strike()
{
    if (!m_pTarget->IsTargetable() || (!m_bErrs && !IsRight()) || (m_bStruck && m_pHero->IsActionAnimationDone()))
        return Drop();
    if (std::exchange(m_bStruck, true))
        return;
    m_pHero->SetActionTarget(m_pTarget);
    m_pHero->RequestAction(m_bSweeps ? HeroRequest::Sweep : HeroRequest::Combo);
}
