#include "engine/CKCoreManager.h"

#include "core/CKYellowPages.h"
#include "engine/CKGrpBase.h"
#include "engine/CKServiceLife.h"

#include <algorithm>

// Without a question. Where all stand still, so does he.
static void Join(CKHkBase* a_pObject, CKGrpBase* a_pGroup)
{
    a_pGroup->AddMember(a_pObject);
    a_pGroup->OnMemberAdded(a_pObject);
    if (a_pGroup->IsHeld() && a_pGroup->HoldsMembers())
        Pages().m_pCoreManager->SetObjectHeld(*a_pGroup, a_pObject, true);
}

bool CKCoreManager::AddToGroup(CKHkBase* a_pObject, CKGrpBase* a_pGroup)
{
    if (a_pGroup->m_ui32Flags & CKGrpBase::k_Closed || !a_pGroup->AcceptsInHierarchy(a_pObject))
        return false;
    Join(a_pObject, a_pGroup);
    return true;
}

bool CKCoreManager::RemoveFromGroupIfAllowed(CKHkBase* a_pObject, CKGrpBase* a_pGroup)
{
    if (a_pGroup->m_ui32Flags & CKGrpBase::k_MembersLocked)
        return false;
    RemoveFromGroup(a_pObject, a_pGroup);
    return true;
}

void CKCoreManager::RemoveFromGroup(CKHkBase* a_pObject, CKGrpBase* a_pGroup)
{
    a_pGroup->RemoveMember(a_pObject);
    a_pGroup->OnMemberRemoved(a_pObject);
    if (IsObjectHeldBy(*a_pGroup, *a_pObject))
        SetObjectHeld(*a_pGroup, a_pObject, false);
}

bool CKCoreManager::MoveToGroup(CKHkBase* a_pObject, CKGrpBase* a_pNewGroup, CKGrpBase* a_pOldGroup)
{
    if (!a_pOldGroup || !RemoveFromGroupIfAllowed(a_pObject, a_pOldGroup))
        return false;
    if (AddToGroup(a_pObject, a_pNewGroup))
        return true;
    Join(a_pObject, a_pOldGroup); // which may be closed by now
    return false;
}

void CKCoreManager::SetObjectActive(CKGrpBase* a_pGroup, bool a_bActive)
{
    SetObjectActiveIfChanged(a_pGroup, a_bActive, a_pGroup);
}

void CKCoreManager::SetObjectActiveIfChanged(CKSectorObjectBase* a_pObject, bool a_bActive, CKGrpBase* a_pGroup)
{
    if (a_pObject && a_pGroup && a_pObject->IsDead() == a_bActive)
        Pages().m_pServiceLife->SetObjectActive(a_pObject, a_bActive, a_pGroup->m_pBundle);
}

// --- Holding

void CKCoreManager::SetObjectHeld(CKBaseObject& a_rWho, CKSectorObjectBase* a_pObject, bool a_bHeld)
{
    if (!a_pObject->IsHeld()) // it may have been while its sector was there before
        std::erase_if(m_aHolds,
                      [=](const Hold& a_rHold) { return a_rHold.m_pObject == a_pObject && !a_rHold.m_bBegins; });
    const auto find = [&] { return std::ranges::find(m_aHolds, a_pObject, &Hold::m_pObject); };
    if (const auto hold = find(); hold != m_aHolds.end())
    {
        hold->m_Holders.Set(a_rWho, a_bHeld);
        return FreeUnheldObjects();
    }
    if (!a_bHeld && !a_pObject->IsHeld())
        return;
    m_aHolds.push_back({a_pObject, {}});
    m_aHolds.back().m_Holders.Set(a_rWho, true);
    if (a_bHeld || !a_pObject->IsDormant()) // who has stood still since he was read frees those whom he would hold
        a_pObject->OnHold();
    if (const auto hold = find(); hold != m_aHolds.end())
    {
        hold->m_bBegins = false;
        a_pObject->m_ui32Flags |= CKSectorObjectBase::k_Held;
    }
    if (!a_bHeld)
        SetObjectHeld(a_rWho, a_pObject, false);
}

bool CKCoreManager::IsObjectHeldBy(const CKBaseObject& a_rWho, const CKSectorObjectBase& a_rObject) const
{
    const auto hold = std::ranges::find(m_aHolds, &a_rObject, &Hold::m_pObject);
    return hold != m_aHolds.end() && hold->m_Holders.Contains(a_rWho);
}

void CKCoreManager::ReleaseObjectsOf(CKBaseObject& a_rWho)
{
    for (Hold& rHold : m_aHolds)
        rHold.m_Holders.Set(a_rWho, false);
    FreeUnheldObjects();
}

void CKCoreManager::ReleaseObjectsOfSector(u32 a_ui32Sector)
{
    for (Hold& rHold : m_aHolds)
        rHold.m_Holders.ForgetSector(a_ui32Sector);
    FreeUnheldObjects();
}

void CKCoreManager::ReleaseAllObjects()
{
    for (Hold& rHold : m_aHolds)
        rHold.m_Holders.Clear();
    FreeUnheldObjects();
}

// Whoever hears that he is free may hold others, or let them go.
void CKCoreManager::FreeUnheldObjects()
{
    const auto isFree = [](const Hold& a_rHold) { return a_rHold.m_Holders.IsEmpty(); };
    for (auto hold = std::ranges::find_if(m_aHolds, isFree); hold != m_aHolds.end();
         hold = std::ranges::find_if(m_aHolds, isFree))
    {
        CKSectorObjectBase& rObject = *hold->m_pObject;
        m_aHolds.erase(hold);
        if (!rObject.IsDormant()) // else nobody is there who could go on
            rObject.OnRelease();
        if (std::ranges::count(m_aHolds, &rObject, &Hold::m_pObject) == 0)
            rObject.m_ui32Flags &= ~CKSectorObjectBase::k_Held;
    }
}
