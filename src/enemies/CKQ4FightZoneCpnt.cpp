#include "enemies/CKQ4FightZoneCpnt.h"

#include "contests/CKHkVarnithGameArena.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "enemies/CKGrpSquad.h"
#include "enemies/CKHkQ4Enemy.h"
#include "events/CKIntegerCounter.h"
#include "fx/signs/CKCounterFx.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4FightZoneCpnt> s_Descriptor;

void CKQ4FightZoneCpnt::SquadShares::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pSquad, m_aui8StateShares);
}

void CKQ4FightZoneCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Kind, m_fAlertDuration, m_bSecondAlert, m_pMessageTarget, m_pSquadGroup);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_pLinked, m_pAfterLoadTarget, m_aui32Reserved[0], m_fLeaderInterval, m_aui32Reserved[1],
                 m_aui32Reserved[2], m_pCounter, m_pTimedSquad, m_pGauge, m_fSpotRange, m_fSpotHalfAngle,
                 m_fFidgetInterval, m_fDuration, m_bLightStates, m_bSharesPerSquad, m_aui8StateShares);
    a_rIo.Counted<u32>(m_aSquadShares);
    a_rIo.Fields(m_pArena, m_fAttackInterval, m_ui32MaxAttackers, m_aui32MaxAttackersByKind);
}

// Only a component hears of it, and none that would pass it on itself: a damaged file may name anybody.
void CKQ4FightZoneCpnt::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (IsA<CKCpntBase>(m_pAfterLoadTarget) && !IsA<CKQ4FightZoneCpnt>(m_pAfterLoadTarget))
        m_pAfterLoadTarget->AfterLoad(a_eContext);
}

void CKQ4FightZoneCpnt::AddSquadShares(CKGrpSquad& a_rSquad)
{
    m_aSquadShares.push_back({&a_rSquad});
}

void CKQ4FightZoneCpnt::RemoveSquadShares(CKGrpSquad& a_rSquad)
{
    const auto found = std::ranges::find(m_aSquadShares, &a_rSquad, &SquadShares::m_pSquad);
    if (found == m_aSquadShares.end())
        return;
    *found = m_aSquadShares.back();
    m_aSquadShares.pop_back();
}

CKQ4FightZoneCpnt::StateShares CKQ4FightZoneCpnt::GetStateShares(const CKGrpSquad* a_pSquad) const
{
    if (!m_bSharesPerSquad)
        return m_aui8StateShares;
    const auto found = std::ranges::find(m_aSquadShares, a_pSquad, &SquadShares::m_pSquad);
    return found == m_aSquadShares.end() ? StateShares{} : found->m_aui8StateShares;
}

bool CKQ4FightZoneCpnt::DecreaseCounter(u32 a_ui32Amount)
{
    if (!m_pCounter)
        return false;
    m_pCounter->Subtract(static_cast<i32>(a_ui32Amount));
    return m_pCounter->IsLow();
}

bool CKQ4FightZoneCpnt::OnEnemyKilled(const CKHkQ4Enemy& a_rEnemy, bool a_bAlarmed)
{
    if (const CKHeroAccess* pHero = a_rEnemy.GetStriker(); pHero && GetArena())
        GetArena()->ScoreHit(*pHero, a_rEnemy.m_ui8Type);
    if (m_ui32Kind != k_CountZone && m_ui32Kind != k_TimedZone)
        return false;
    const bool bUsedUp = DecreaseCounter(1);
    if (m_ui32Kind == k_CountZone || !m_pTimedSquad || a_rEnemy.m_pSquad != m_pTimedSquad)
        return bUsedUp;
    if (m_pGauge)
        m_pGauge->ReleaseNode();
    return !a_bAlarmed;
}

void CKQ4FightZoneCpnt::OnEnemyHit(const CKHkQ4Enemy& a_rEnemy) const
{
    if (const CKHeroAccess* pHero = a_rEnemy.GetStriker(); pHero && GetArena())
        GetArena()->ScoreAttack(*pHero, a_rEnemy.GetLastAttack(), pHero->HasPower());
}

void CKQ4FightZoneCpnt::OnEnemyThrownOnTarget(const CKHeroAccess& a_rThrower) const
{
    if (GetArena())
        GetArena()->AddCombo(a_rThrower);
}
