// Who belongs to a squad: members come from the pools of its fight zone, take their slots, and go back there.

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKChoreography.h"
#include "enemies/CKFormationRecord.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKGrpSquad.h"
#include "enemies/CKHkMoveCpnt.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKCoreManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

#include <algorithm>

bool CKGrpSquad::AcceptMember(const CKSectorObjectBase* a_pObject) const
{
    return IsA<CKHkEnemyBase>(a_pObject) && CanAddMember(a_pObject);
}

// --- Counts

i32 CKGrpSquad::GetTypeTotal(u32 a_ui32Type) const
{
    return a_ui32Type < m_aTypeCounters.size() ? m_aTypeCounters[a_ui32Type].GetTotal() : 0;
}

i32 CKGrpSquad::GetTypePresent(u32 a_ui32Type) const
{
    return a_ui32Type < m_aTypeCounters.size() ? m_aTypeCounters[a_ui32Type].m_i32Present : 0;
}

CKSquadTypeCounter* CKGrpSquad::GetCounter(u32 a_ui32Type)
{
    return a_ui32Type < m_aTypeCounters.size() ? &m_aTypeCounters[a_ui32Type] : nullptr;
}

i32 CKGrpSquad::GetTotal() const
{
    i32 i32Total = 0;
    for (const CKSquadTypeCounter& rCounter : m_aTypeCounters)
        i32Total += rCounter.GetTotal();
    return i32Total;
}

i32 CKGrpSquad::GetSlotCount(u32 a_ui32Type) const
{
    const CKChoreoKey* pKey = GetKey();
    return pKey && a_ui32Type < m_aTypeCounters.size() ? pKey->GetSlotCount(a_ui32Type) : 0;
}

bool CKGrpSquad::HasPending() const
{
    return std::ranges::any_of(m_aTypeCounters,
                               [](const CKSquadTypeCounter& a_rCounter) { return a_rCounter.m_i32Pending > 0; });
}

void CKGrpSquad::RequestRefill(u32 a_ui32Type)
{
    if (a_ui32Type < m_aTypeCounters.size())
        m_aTypeCounters[a_ui32Type].m_i32Pending += std::max(GetShortfall(a_ui32Type), 0);
}

void CKGrpSquad::RequestOne(u32 a_ui32Type)
{
    if (a_ui32Type < m_aTypeCounters.size() && GetShortfall(a_ui32Type) > 0)
        ++m_aTypeCounters[a_ui32Type].m_i32Pending;
}

// --- Reinforcements

void CKGrpSquad::ScheduleReinforcements()
{
    const CKGrpFightZone* pZone = GetZone();
    const auto set = static_cast<std::size_t>(GetStep().m_i8SpawnRuleSet);
    if (!pZone || set >= m_aSpawnRuleSets.size())
        return;
    const CKSquadSpawnRuleSet& raRules = m_aSpawnRuleSets[set];
    for (u32 i = 0; i < std::min(raRules.size(), m_aTypeCounters.size()); ++i)
    {
        const CKSquadSpawnRule& rRule = raRules[i];
        const bool bDue = rRule.m_ui8Mode == CKSquadSpawnRule::k_Wave      ? GetTypeTotal(i) <= rRule.m_ui8Threshold
                          : rRule.m_ui8Mode == CKSquadSpawnRule::k_Trickle ? GetShortfall(i) > 0
                                                                           : false;
        if (!bDue || pZone->m_ui32Level >= rRule.m_afDelays.size() || pZone->IsTypeExhausted(i))
            continue;
        const f32 delay = rRule.m_afDelays[pZone->m_ui32Level];
        if (delay <= 0.0f || delay > CKSquadSpawnRule::k_fNever)
            RequestRefill(i);
        else if (delay < CKSquadSpawnRule::k_fNever &&
                 std::ranges::find(m_aSpawnTimers, i, &CKSquadSpawnTimer::m_ui8Type) == m_aSpawnTimers.end())
            m_aSpawnTimers.push_back({rRule.m_ui8Mode, static_cast<u8>(i), delay});
    }
}

void CKGrpSquad::UpdateSpawnTimers(const CKTimer& a_rTimer)
{
    const auto isOver = [&](CKSquadSpawnTimer& a_rTimeLeft)
    {
        a_rTimeLeft.m_fRemaining -= a_rTimer.FrameTime();
        if (a_rTimeLeft.m_fRemaining > 0.0f)
            return false;
        if (a_rTimeLeft.m_ui8Kind == CKSquadSpawnRule::k_Wave)
            RequestRefill(a_rTimeLeft.m_ui8Type);
        else
            RequestOne(a_rTimeLeft.m_ui8Type);
        return true;
    };
    std::erase_if(m_aSpawnTimers, isOver);
}

// --- In

CKHkEnemyBase* CKGrpSquad::TakeFromPool(u32 a_ui32Type)
{
    const CKGrpFightZone* pZone = GetZone();
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    CKGrpPoolSquad* pPool =
        pZone && a_ui32Type < pZone->m_aTypes.size() ? pZone->m_aTypes[a_ui32Type].m_pPool : nullptr;
    auto* pMember = pPool ? CastTo<CKHkEnemyBase>(pPool->m_pFirstMember) : nullptr;
    CKCoreManager& rCore = *Pages().m_pCoreManager;
    if (!pMember || !pMember->m_pNode || !pEnemies || pEnemies->IsFull() || !rCore.MoveToGroup(pMember, this, pPool))
        return nullptr;
    rCore.SetObjectActiveIfChanged(pMember, true, this);
    return pMember;
}

CKHkEnemyBase* CKGrpSquad::SpawnMember(u32 a_ui32Type)
{
    CKHkEnemyBase* pMember = TakeFromPool(a_ui32Type);
    if (!pMember)
        return nullptr;
    const CKFightZoneType& rType = GetZone()->m_aTypes[a_ui32Type];
    pMember->m_pTuning = GetListItem(rType.m_pPool->m_apTuningComponents, rType.m_ui8TuningIndex);
    pMember->m_pSquad = this;
    CKFormationRecord& rRecord = pMember->GetFormationRecord();
    rRecord.m_ui8Group = static_cast<u8>(a_ui32Type);
    BeginSlot(rRecord);
    rRecord.m_vPosition = m_Frame.position;
    rRecord.m_vDirection = m_Frame.at;
    pMember->m_pNode->SetHidden(false);
    pMember->Spawn();
    return pMember;
}

void CKGrpSquad::PlaceAndSpawn(CKHkEnemyBase& a_rMember)
{
    PlaceMember(a_rMember);
    const CKFormationRecord& rRecord = a_rMember.GetFormationRecord();
    a_rMember.PlaceAt(rRecord.m_vPosition, rRecord.m_vDirection);
}

void CKGrpSquad::SpawnForSlots()
{
    for (u32 i = 0; i < m_aTypeCounters.size(); ++i)
        m_aTypeCounters[i].m_i32Pending += SpawnSome(i, GetSlotCount(i), false);
}

void CKGrpSquad::SpawnPending()
{
    for (u32 i = 0; i < m_aTypeCounters.size(); ++i)
        if (m_aTypeCounters[i].m_i32Pending > 0)
            m_aTypeCounters[i].m_i32Pending = SpawnSome(i, m_aTypeCounters[i].m_i32Pending, true);
}

// Answers how many are still owed, because the pool is empty.
i32 CKGrpSquad::SpawnSome(u32 a_ui32Type, i32 a_i32Count, bool a_bAtSpawnPoints)
{
    CKGrpFightZone* pZone = GetZone();
    for (; pZone && a_i32Count > 0; --a_i32Count)
    {
        if (pZone->IsTypeExhausted(a_ui32Type))
        {
            m_aTypeCounters[a_ui32Type].m_i32Pending = 0;
            return 0;
        }
        CKHkEnemyBase* pMember = SpawnMember(a_ui32Type);
        if (!pMember)
            return a_i32Count;
        if (!a_bAtSpawnPoints || !pZone->PlaceAtSpawnPoint(*pMember))
            PlaceAndSpawn(*pMember);
        CountSpawned(a_ui32Type);
    }
    return 0;
}

void CKGrpSquad::CountSpawned(u32 a_ui32Type)
{
    GetZone()->AddSpawned(a_ui32Type, 1);
    ++m_aTypeCounters[a_ui32Type].m_i32Present;
}

// --- Slots

void CKGrpSquad::BeginSlot(CKFormationRecord& a_rRecord)
{
    a_rRecord.m_i32Slot = CKFormationRecord::k_i32NoSlot;
    a_rRecord.m_ui32Flags = (a_rRecord.m_ui32Flags & ~CKFormationRecord::k_ui32GaitBits) | CKMoveOrder::k_Jog;
}

void CKGrpSquad::LeaveSlot(CKFormationRecord& a_rRecord)
{
    CKChoreoKey* pKey = GetKey();
    if (const auto slot = static_cast<std::size_t>(a_rRecord.m_i32Slot); pKey && slot < pKey->m_aSlots.size())
        pKey->m_aSlots[slot].m_bTaken = false;
    a_rRecord.m_i32Slot = CKFormationRecord::k_i32NoSlot;
}

// He keeps his slot unless a better one is free; of equal ones the last is taken.
i32 CKGrpSquad::ChooseSlot(CKFormationRecord& a_rRecord, std::span<const CKChoreoSlot> a_aSlots)
{
    const i32 i32Old = a_rRecord.m_i32Slot;
    LeaveSlot(a_rRecord);
    if (a_rRecord.m_bTakesNoSlot)
        return CKFormationRecord::k_i32NoSlot;
    const bool bHasOne = static_cast<std::size_t>(i32Old) < a_aSlots.size();
    i32 i32Slot = bHasOne ? i32Old : CKFormationRecord::k_i32NoSlot;
    u8 best = bHasOne ? a_aSlots[static_cast<std::size_t>(i32Old)].m_ui8Priority : CKChoreoSlot::k_ui8KeptOnly;
    for (std::size_t i = a_aSlots.size(); i-- > 0;)
        if (!a_aSlots[i].m_bTaken && a_aSlots[i].m_ui8Group == a_rRecord.m_ui8Group && a_aSlots[i].m_ui8Priority < best)
        {
            i32Slot = static_cast<i32>(i);
            best = a_aSlots[i].m_ui8Priority;
        }
    return i32Slot;
}

void CKGrpSquad::PlaceMember(CKHkEnemyBase& a_rMember)
{
    CKFormationRecord& rRecord = a_rMember.GetFormationRecord();
    CKChoreoKey* pKey = GetKey();
    rRecord.m_i32Slot = pKey ? ChooseSlot(rRecord, pKey->m_aSlots) : CKFormationRecord::k_i32NoSlot;
    rRecord.m_vPosition = m_Frame.position;
    rRecord.m_vDirection = m_Frame.at;
    if (rRecord.m_i32Slot != CKFormationRecord::k_i32NoSlot)
    {
        CKChoreoSlot& rSlot = pKey->m_aSlots[static_cast<std::size_t>(rRecord.m_i32Slot)];
        rSlot.m_bTaken = true;
        rRecord.m_vPosition = TransformPoint(m_Frame, rSlot.m_vPosition);
        rRecord.m_vDirection = TransformVector(m_Frame, rSlot.m_vDirection);
    }
    const auto* pHeroes = CKGrpHeroBase::Get();
    if (GetStep().m_bFaceHero && pHeroes && !pHeroes->GetControlledHeroes().empty())
    {
        const CKVector3 vHero = pHeroes->GetControlledHeroes().front()->GetGroundPosition();
        rRecord.m_vDirection = GetLevelWay(rRecord.m_vPosition, vHero);
        if (rRecord.m_vDirection == CKVector3())
            rRecord.m_vDirection = {0.0f, 0.0f, 1.0f};
    }
    if (pKey)
        rRecord.m_ui32Flags = (rRecord.m_ui32Flags & ~CKFormationRecord::k_ui32GaitBits) |
                              (pKey->m_ui16Flags & CKFormationRecord::k_ui32GaitBits);
}

// --- Out

void CKGrpSquad::UpdateDeadMembers()
{
    ForEachMember(
        [this](CKHkEnemyBase& a_rMember)
        {
            if (!(a_rMember.m_ui32Flags & CKHkEnemyBase::k_Released))
                return;
            if (a_rMember.m_ui32Flags & CKHkEnemyBase::k_DeathHandled)
                ReleaseMember(a_rMember);
            else
                CountOut(a_rMember);
        });
}

// Who is still in play has only left: somebody else may come in his stead.
void CKGrpSquad::CountOut(CKHkEnemyBase& a_rMember)
{
    const bool bBeaten = a_rMember.m_ui32Flags & CKHkEnemyBase::k_OutOfPlay;
    const u8 type = a_rMember.GetFormationRecord().m_ui8Group;
    a_rMember.m_ui32Flags |= CKHkEnemyBase::k_DeathHandled | CKHkEnemyBase::k_OutOfPlay;
    a_rMember.m_pNode->SetHidden(true);
    if (type < m_aTypeCounters.size())
        --m_aTypeCounters[type].m_i32Present;
    CKGrpFightZone* pZone = GetZone();
    if (!pZone)
        return;
    if (!bBeaten)
    {
        pZone->AddSpawned(type, -1);
        return;
    }
    CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get();
    if (auto* pEnemy = CastTo<CKHkQ4Enemy>(&a_rMember); pEnemy && pEnemies)
        pEnemies->OnEnemyKilled(*pEnemy);
    m_MemberKilledEvents.Send(this);
    pZone->m_KillEvents.Send(this);
}

void CKGrpSquad::ReleaseAllMembers()
{
    ForEachMember(
        [this](CKHkEnemyBase& a_rMember)
        {
            const u8 type = a_rMember.GetFormationRecord().m_ui8Group;
            if (!(a_rMember.m_ui32Flags & CKHkEnemyBase::k_DeathHandled) && type < m_aTypeCounters.size())
                --m_aTypeCounters[type].m_i32Present;
            ReleaseMember(a_rMember);
        });
}

void CKGrpSquad::ReleaseMember(CKHkEnemyBase& a_rMember)
{
    const u8 type = a_rMember.GetFormationRecord().m_ui8Group;
    const CKGrpFightZone* pZone = GetZone();
    CKGrpPoolSquad* pPool = pZone && type < pZone->m_aTypes.size() ? pZone->m_aTypes[type].m_pPool : nullptr;
    CKCoreManager& rCore = *Pages().m_pCoreManager;
    LeaveSlot(a_rMember.GetFormationRecord());
    a_rMember.Despawn();
    if (pPool && rCore.MoveToGroup(&a_rMember, pPool, this))
        rCore.SetObjectActiveIfChanged(&a_rMember, false, pPool);
    a_rMember.m_pTuning = nullptr;
    a_rMember.m_pSquad = nullptr;
    a_rMember.m_ui32Flags |= CKHkEnemyBase::k_OutOfPlay;
    a_rMember.m_pNode->SetHidden(true);
}

bool CKGrpSquad::PassMemberTo(u32 a_ui32Type, CKGrpSquad& a_rSquad)
{
    for (CKHkBase* pObject : GetMemberList())
    {
        auto* pMember = CastTo<CKHkEnemyBase>(pObject);
        if (!pMember || pMember->m_pSquad != this || pMember->m_ui32Flags & CKHkEnemyBase::k_Released ||
            pMember->GetFormationRecord().m_ui8Group != a_ui32Type)
            continue;
        LeaveSlot(pMember->GetFormationRecord());
        if (!Pages().m_pCoreManager->MoveToGroup(pMember, &a_rSquad, this))
            return false;
        BeginSlot(pMember->GetFormationRecord());
        pMember->m_pSquad = &a_rSquad;
        return true;
    }
    return false;
}
