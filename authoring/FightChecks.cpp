// What goes wrong in fights when nobody looks: enemies who appear in a wall or before the player's eyes, who never
// strike, or who are missed because too few wait.

#include "authoring/Fights.h"
#include "core/CKShapes.h"
#include "enemies/CKChoreography.h"
#include "enemies/CKFightZoneSectorGrpRoot.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cstdio>

namespace
{
class FightChecker
{
public:
    FightChecker(CKLevelDraft& a_rLevel, const CKGrpFightZone& a_rZone, std::vector<std::string>& a_rasFaults)
        : m_rPaths(*a_rLevel.GetService<CKSrvPathFinding>()), m_rZone(a_rZone), m_rasFaults(a_rasFaults)
    {
    }

    void CheckTypes();
    void CheckEntrances();
    void CheckView();
    void CheckOverlap(const CKGrpFightZone& a_rOther);

private:
    void Report(const char* a_szFault)
    {
        const CKVector3 vMiddle = MixVector3(m_rZone.m_ZoneBox.minimum, m_rZone.m_ZoneBox.maximum, 0.5f);
        char acLine[200];
        std::snprintf(acLine, sizeof(acLine), "fight at %.0f %.0f: %s", vMiddle.x, vMiddle.z, a_szFault);
        m_rasFaults.emplace_back(acLine);
    }
    u32 CountAtOnce(u32 a_ui32Type) const;
    bool IsAnyNear(u32 a_ui32Type, f32 a_fRange) const;
    bool IsWalkable(const CKVector3& a_vPoint) const;
    bool IsNearWalkable(const CKVector3& a_vPoint) const; // where he is put then

    const CKSrvPathFinding& m_rPaths;
    const CKGrpFightZone& m_rZone;
    std::vector<std::string>& m_rasFaults;
};

template <class Function>
void ForEachKey(const CKGrpSquad& a_rSquad, Function a_Function)
{
    for (const CKSquadStep& rStep : a_rSquad.m_aSteps)
        if (rStep.m_pChoreography)
            for (const CKChoreoKey* pKey : rStep.m_pChoreography->m_apKeys)
                a_Function(*pKey);
}

// Two players are the most: then each squad has as many as its second formation.
u32 FightChecker::CountAtOnce(u32 a_ui32Type) const
{
    i32 i32Most = 0, i32Shared = 0;
    for (const CKGrpSquad* pSquad : m_rZone.m_apSquads)
    {
        if (std::ranges::all_of(pSquad->m_aSteps, [](const CKSquadStep& a_rStep)
                                { return a_rStep.m_i8SpawnRuleSet == CKSquadStep::k_i8NoRules; }))
            continue; // it only takes over who is there
        i32 i32Least = 0;
        ForEachKey(*pSquad,
                   [&](const CKChoreoKey& a_rKey)
                   {
                       const i32 i32Slots = a_rKey.GetSlotCount(a_ui32Type);
                       i32Most = std::max(i32Most, i32Slots);
                       i32Least = i32Least == 0 ? i32Slots : std::min(i32Least, i32Slots);
                   });
        i32Shared += i32Least;
    }
    return static_cast<u32>(std::max(i32Most, i32Shared));
}

bool FightChecker::IsAnyNear(u32 a_ui32Type, f32 a_fRange) const
{
    bool bNear = false;
    for (const CKGrpSquad* pSquad : m_rZone.m_apSquads)
        ForEachKey(*pSquad,
                   [&](const CKChoreoKey& a_rKey)
                   {
                       for (const CKChoreoSlot& rSlot : a_rKey.m_aSlots)
                           bNear |= rSlot.m_ui8Group == a_ui32Type && LengthVector3(rSlot.m_vPosition) < a_fRange;
                   });
    return bNear;
}

void FightChecker::CheckTypes()
{
    const u32 kind = m_rZone.m_pComponent->m_ui32Kind;
    const bool bCounts = kind == CKQ4FightZoneCpnt::k_CountZone || kind == CKQ4FightZoneCpnt::k_TimedZone;
    for (u32 i = 0; i < m_rZone.m_aTypes.size(); ++i)
    {
        const CKFightZoneType& rType = m_rZone.m_aTypes[i];
        if (!rType.m_pPool || rType.m_ui8TuningIndex >= rType.m_pPool->m_apTuningComponents.size())
        {
            Report("nobody waits for it, or he has no numbers");
            continue;
        }
        u32 ui32Waiting = 0;
        for ([[maybe_unused]] const CKHkBase* pMember : rType.m_pPool->GetMemberList())
            ++ui32Waiting;
        if (ui32Waiting < std::min(CountAtOnce(i), static_cast<u32>(static_cast<u16>(rType.m_i16Max))))
            Report("more fight at once than wait in the pool");
        if (bCounts && rType.m_i16Max <= 0)
            Report("counts down, and has no end");
        f32 reach = 0.0f;
        const CKQ4EnemyCpnt& rTuning = *rType.m_pPool->m_apTuningComponents[rType.m_ui8TuningIndex];
        for (const CKEnemyAttackEntry& rAttack : rTuning.m_aAttacks)
            reach = std::max(reach, rTuning.m_afAttackRanges.at(rAttack.m_ui8Class));
        if (reach > 0.0f && !IsAnyNear(i, reach))
            Report("stands too far from the hero to strike");
    }
}

bool FightChecker::IsWalkable(const CKVector3& a_vPoint) const
{
    CKPFPosition position{a_vPoint + k_vWorldUp * 0.2f};
    return m_rPaths.LocateNode(position) && m_rPaths.IsWalkable(position, CKPFPassability());
}

bool FightChecker::IsNearWalkable(const CKVector3& a_vPoint) const
{
    constexpr f32 k_fNear = 1.5f;
    CKPFPosition position{a_vPoint + k_vWorldUp * 0.2f};
    return m_rPaths.LocateNode(position) &&
           m_rPaths.GetNode(position.m_ui16Node)->m_Area.MoveToWalkable(position.m_vPoint, CKPFPassability()) &&
           DistanceXZ(position.m_vPoint, a_vPoint) < k_fNear;
}

// Whoever walks in goes straight on until he can find his way.
void FightChecker::CheckEntrances()
{
    constexpr f32 k_fStep = 0.5f, k_fLongest = 3.0f;
    for (const CKFightSpawnPoint& rPoint : m_rZone.m_aSpawnPoints)
    {
        if (!IsPointInBox(m_rZone.m_ZoneBox, rPoint.m_vPosition))
            Report("an entrance lies outside");
        const bool bWalksIn = rPoint.GetAppearance() == EnemyAppearance::WalksIn;
        bool bReached = rPoint.GetAppearance() == EnemyAppearance::FromAbove ||
                        (bWalksIn ? IsWalkable(rPoint.m_vPosition) : IsNearWalkable(rPoint.m_vPosition));
        for (f32 way = k_fStep; bWalksIn && !bReached && way <= k_fLongest; way += k_fStep)
            bReached = IsWalkable(rPoint.m_vPosition + rPoint.m_vDirection * way);
        if (!bReached)
            Report("nobody gets on from an entrance");
    }
}

// The view stands behind the hero; wherever he turns, one entrance has to lie behind it or beside it.
void FightChecker::CheckView()
{
    constexpr f32 k_fBehind = 6.0f, k_fEdge = 0.7f;
    const CKVector3 vMiddle = FlattenXZ(MixVector3(m_rZone.m_ZoneBox.minimum, m_rZone.m_ZoneBox.maximum, 0.5f));
    for (f32 turn = 0.0f; turn < k_fTwoPi; turn += 0.25f * k_fPi)
    {
        const CKVector3 vAhead = {std::sin(turn), 0.0f, std::cos(turn)};
        const auto isSeen = [&](const CKFightSpawnPoint& a_rPoint)
        {
            CKVector3 vWay = FlattenXZ(a_rPoint.m_vPosition) - vMiddle + vAhead * k_fBehind;
            NormalizeVector3(vWay);
            return a_rPoint.GetRule() == CKFightSpawnPoint::k_OutOfView && DotVector3(vWay, vAhead) > k_fEdge;
        };
        if (!m_rZone.m_aSpawnPoints.empty() && std::ranges::all_of(m_rZone.m_aSpawnPoints, isSeen))
            return Report("they appear before the player's eyes when he looks that way from the middle");
    }
}

void FightChecker::CheckOverlap(const CKGrpFightZone& a_rOther)
{
    if (m_rZone.m_bAutoArm && a_rOther.m_bAutoArm && BoxesTouch(m_rZone.m_ActivationBox, a_rOther.m_ActivationBox))
        Report("begins together with another one");
}
} // namespace

std::vector<std::string> FindFightFaults(CKLevelDraft& a_rLevel, const CKGrpQ4Enemy& a_rEnemies)
{
    std::vector<std::string> asFaults;
    std::vector<const CKGrpFightZone*> apZones;
    for (const CKGrpBase* pRoot : a_rEnemies.GetChildGroups())
        if (IsA<CKFightZoneSectorGrpRoot>(pRoot))
            for (const CKGrpBase* pZone : pRoot->GetChildGroups())
                apZones.push_back(CastTo<CKGrpFightZone>(pZone));
    for (std::size_t i = 0; i < apZones.size(); ++i)
    {
        FightChecker checker(a_rLevel, *apZones[i], asFaults);
        checker.CheckTypes();
        checker.CheckEntrances();
        checker.CheckView();
        for (std::size_t j = 0; j < i; ++j)
            checker.CheckOverlap(*apZones[j]);
    }
    return asFaults;
}
