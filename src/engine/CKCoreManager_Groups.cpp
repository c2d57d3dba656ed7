#include "engine/CKCoreManager.h"

#include "core/CKYellowPages.h"
#include "engine/CKGrpBase.h"
#include "engine/CKServiceLife.h"

bool CKCoreManager::AddToGroup(CKHkBase* a_pObject, CKGrpBase* a_pGroup)
{
    if (a_pGroup->m_ui32Flags & CKGrpBase::k_Closed || !a_pGroup->AcceptsInHierarchy(a_pObject))
        return false;
    a_pGroup->AddMember(a_pObject);
    a_pGroup->OnMemberAdded(a_pObject);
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
}

bool CKCoreManager::MoveToGroup(CKHkBase* a_pObject, CKGrpBase* a_pNewGroup, CKGrpBase* a_pOldGroup)
{
    if (!a_pOldGroup || !RemoveFromGroupIfAllowed(a_pObject, a_pOldGroup))
        return false;
    if (AddToGroup(a_pObject, a_pNewGroup))
        return true;
    // Back without a question: the old group may be closed by now.
    a_pOldGroup->AddMember(a_pObject);
    a_pOldGroup->OnMemberAdded(a_pObject);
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

void CKCoreManager::SetObjectHeld(CKSectorObjectBase* a_pObject, bool a_bHeld)
{
    if (a_bHeld)
    {
        a_pObject->OnHold();
        a_pObject->m_ui32Flags |= CKSectorObjectBase::k_Held;
    }
    else
    {
        a_pObject->OnRelease();
        a_pObject->m_ui32Flags &= ~CKSectorObjectBase::k_Held;
    }
}
