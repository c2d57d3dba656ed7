#include "engine/CKSectorMembers.h"

#include "core/CKYellowPages.h"
#include "engine/CKBundle.h"
#include "engine/CKGrpBase.h"
#include "engine/CKLoadTables.h"
#include "engine/CKServiceLife.h"

#include <utility>

namespace
{
// With the object's record and its index there.
template <class Function>
void ForEachUpdatable(const CKLoadTables& a_rLevel, Function a_Function)
{
    for (const CKLoadCategoryTable& rTable : a_rLevel.m_aCategoryTables)
        for (const CKLoadClassRecord& rRecord : rTable)
            for (u32 i = 0; rRecord.m_bCreated && IsA<CKUpdatableBase>(rRecord.m_Objects.GetObject(i)); ++i)
                a_Function(*static_cast<CKUpdatableBase*>(rRecord.m_Objects.GetObject(i)), rRecord, i);
}

bool HasLevelStarted()
{
    return Pages().m_pServiceLife && Pages().m_pServiceLife->m_i32LifeState != CKServiceLife::k_Stopped;
}

// The objects are a copy: one of them may ask for another sector.
void TellLiving(std::vector<CKUpdatableBase*> a_apObjects, void (CKSectorObjectBase::*a_pPhase)())
{
    for (CKUpdatableBase* pObject : a_apObjects)
        if (auto* pLiving = CastTo<CKSectorObjectBase>(pObject); pLiving && !pLiving->IsDead())
            (pLiving->*a_pPhase)();
}

void TellAll(std::vector<CKUpdatableBase*> a_apObjects, void (CKUpdatableBase::*a_pPhase)())
{
    for (CKUpdatableBase* pObject : a_apObjects)
        if (IsA<CKSectorObjectBase>(pObject)) // bundles would tell their members once more
            (pObject->*a_pPhase)();
}
} // namespace

CKSectorMembers::Objects CKSectorMembers::List::GetObjects() const
{
    Objects apObjects;
    const auto addFrom = [&](CKUpdatableBase* a_pObject)
    {
        for (; a_pObject; a_pObject = GetNext(*a_pObject))
            apObjects.push_back(a_pObject);
    };
    switch (m_eKind)
    {
    case k_Bundles:
        addFrom(static_cast<CKServiceLife*>(m_pOwner)->m_pFirstBundle);
        break;
    case k_Updated:
        addFrom(static_cast<CKBundle*>(m_pOwner)->m_pActiveHead);
        addFrom(static_cast<CKBundle*>(m_pOwner)->m_pInactiveHead);
        break;
    case k_Members:
        addFrom(static_cast<CKGrpBase*>(m_pOwner)->m_pFirstMember);
        break;
    case k_ChildGroups:
        addFrom(static_cast<CKGrpBase*>(m_pOwner)->m_pFirstChildGroup);
        break;
    }
    return apObjects;
}

CKUpdatableBase* CKSectorMembers::List::GetNext(const CKUpdatableBase& a_rObject) const
{
    if (m_eKind == k_Bundles || m_eKind == k_Updated)
        return a_rObject.m_pNextUpdate;
    return static_cast<const CKSectorObjectBase&>(a_rObject).m_pNextSibling;
}

void CKSectorMembers::List::Add(CKUpdatableBase& a_rObject) const
{
    switch (m_eKind)
    {
    case k_Bundles:
        return static_cast<CKServiceLife*>(m_pOwner)->AddBundle(static_cast<CKBundle*>(&a_rObject));
    case k_Updated:
        return static_cast<CKBundle*>(m_pOwner)->AddMember(static_cast<CKSectorObjectBase*>(&a_rObject));
    case k_Members:
        return static_cast<CKGrpBase*>(m_pOwner)->LinkMember(static_cast<CKHkBase*>(&a_rObject));
    case k_ChildGroups:
        return static_cast<CKGrpBase*>(m_pOwner)->LinkChildGroup(static_cast<CKGrpBase*>(&a_rObject));
    }
}

void CKSectorMembers::List::Remove(CKUpdatableBase& a_rObject) const
{
    switch (m_eKind)
    {
    case k_Bundles:
        return static_cast<CKServiceLife*>(m_pOwner)->RemoveBundle(static_cast<CKBundle*>(&a_rObject));
    case k_Updated:
        return static_cast<CKBundle*>(m_pOwner)->RemoveMember(static_cast<CKSectorObjectBase*>(&a_rObject));
    case k_Members:
        return static_cast<CKGrpBase*>(m_pOwner)->UnlinkMember(static_cast<CKHkBase*>(&a_rObject));
    case k_ChildGroups:
        return static_cast<CKGrpBase*>(m_pOwner)->UnlinkChildGroup(static_cast<CKGrpBase*>(&a_rObject));
    }
}

void CKSectorMembers::Find(const CKLoadTables& a_rLevel)
{
    *this = {};
    if (CKServiceLife* pLife = Pages().m_pServiceLife)
        m_Updates.m_aLists.push_back({List::k_Bundles, pLife});
    ForEachUpdatable(a_rLevel,
                     [this](CKUpdatableBase& a_rObject, const CKLoadClassRecord& a_rRecord, u32 a_ui32Index)
                     {
                         if (!a_rRecord.m_Level.Holds(a_ui32Index))
                             m_Absent.insert(&a_rObject);
                         if (IsA<CKBundle>(&a_rObject))
                             m_Updates.m_aLists.push_back({List::k_Updated, &a_rObject});
                         if (IsA<CKGrpBase>(&a_rObject))
                             for (const List::Kind eKind : {List::k_Members, List::k_ChildGroups})
                                 m_Siblings.m_aLists.push_back({eKind, &a_rObject});
                     });
    UnlinkAbsent();
}

void CKSectorMembers::UnlinkAbsent()
{
    if (m_Absent.empty())
        return;
    UnlinkAbsent(m_Updates);
    UnlinkAbsent(m_Siblings);
}

void CKSectorMembers::UnlinkAbsent(Family& a_rFamily) const
{
    std::vector<Place> aPlaces;
    ObjectSet placed;
    for (const List& rList : a_rFamily.m_aLists)
        for (CKUpdatableBase* pObject : rList.GetObjects())
            if (IsAbsent(pObject))
            {
                rList.Remove(*pObject);
                if (placed.insert(pObject).second)
                    aPlaces.push_back({rList, pObject});
            }
    std::erase_if(a_rFamily.m_aPlaces, [&](const Place& a_rOld) { return placed.contains(a_rOld.m_pObject); });
    a_rFamily.m_aPlaces.insert(a_rFamily.m_aPlaces.end(), aPlaces.begin(), aPlaces.end());
}

void CKSectorMembers::Join(const CKLoadTables& a_rLevel)
{
    if (m_Absent.empty())
        return;
    ForEachUpdatable(a_rLevel,
                     [this](CKUpdatableBase& a_rObject, const CKLoadClassRecord& a_rRecord, u32 a_ui32Index)
                     {
                         if (a_rRecord.m_Sector.Holds(a_ui32Index) && m_Absent.erase(&a_rObject) != 0)
                             m_apLoaded.push_back(&a_rObject);
                     });
    if (m_apLoaded.empty())
        return;
    UnlinkAbsent(); // from the sector's own lists
    LinkLoaded(m_Updates);
    LinkLoaded(m_Siblings);
    if (!HasLevelStarted())
        return;
    TellAll(m_apLoaded, &CKUpdatableBase::OnLevelStart);
    TellLiving(m_apLoaded, &CKSectorObjectBase::OnBirth);
}

// Of a list, the level's file tells only as much as leads up to the first object of a sector. The links that a sector
// brings say who follows; but they go into the list one by one, and only once, so they close no ring.
void CKSectorMembers::LinkLoaded(Family& a_rFamily) const
{
    ObjectSet known;
    for (const List& rList : a_rFamily.m_aLists)
        for (const CKUpdatableBase* pObject : rList.GetObjects())
            known.insert(pObject);
    std::vector<Place> aPlaces = std::exchange(a_rFamily.m_aPlaces, {});
    std::erase_if(aPlaces, [&](const Place& a_rPlace) { return !known.insert(a_rPlace.m_pObject).second; });

    std::vector<Place> aJoining;
    for (Place place : aPlaces)
        do
        {
            (IsAbsent(place.m_pObject) ? a_rFamily.m_aPlaces : aJoining).push_back(place);
            place.m_pObject = IsAbsent(place.m_pObject) ? nullptr : place.m_List.GetNext(*place.m_pObject);
        } while (place.m_pObject && known.insert(place.m_pObject).second);
    for (; !aJoining.empty(); aJoining.pop_back()) // each goes in front of its equals
        aJoining.back().m_List.Add(*aJoining.back().m_pObject);
}

void CKSectorMembers::Leave()
{
    const Objects apLeaving = std::exchange(m_apLoaded, {});
    if (HasLevelStarted())
    {
        TellLiving(apLeaving, &CKSectorObjectBase::OnDeath);
        TellAll(apLeaving, &CKUpdatableBase::OnLevelStop);
    }
    m_Absent.insert(apLeaving.begin(), apLeaving.end());
    UnlinkAbsent();
}
