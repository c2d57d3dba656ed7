#include "engine/CKGrpBase.h"

#include "core/CKBodyIo.h"
#include "core/CKLinks.h"
#include "core/CKYellowPages.h"
#include "engine/CKBundle.h"
#include "engine/CKCoreManager.h"

#include <utility>

void CKGrpBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.ReferenceAs<CKGrpBase>(m_pNextSibling);
    a_rIo.Fields(m_pParentGroup, m_pReservedLink, m_pBundle, m_pFirstChildGroup, m_pFirstMember);
}

void CKGrpBase::CheckLinks()
{
    CutRing<CKSectorObjectBase>(m_pFirstMember, &CKSectorObjectBase::m_pNextSibling);
    CutRing<CKSectorObjectBase>(m_pFirstChildGroup, &CKSectorObjectBase::m_pNextSibling);
    if (IsTooDeep(this, &CKGrpBase::m_pParentGroup))
        m_pParentGroup = nullptr;
}

void CKGrpBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    DropForeignChildren();
}

// A damaged file may name a group as the child of one below it; the way down the tree would have no end.
void CKGrpBase::DropForeignChildren()
{
    CKGrpBase* pLast = nullptr;
    for (CKGrpBase* pChild : GetChildGroups())
    {
        if (pChild->m_pParentGroup != this)
            break;
        pLast = pChild;
    }
    if (pLast)
        pLast->m_pNextSibling = nullptr;
    else
        m_pFirstChildGroup = nullptr;
}

void CKGrpBase::RegisterForSave(CKLoadContext a_eSave)
{
    for (CKGrpBase* pGroup : GetChildGroups())
        pGroup->RegisterForSave(a_eSave);
    for (CKHkBase* pMember : GetMemberList())
        pMember->RegisterForSave(a_eSave);
}

void CKGrpBase::Unload()
{
    m_pFirstChildGroup = nullptr;
    m_pFirstMember = nullptr;
}

void CKGrpBase::OnHold()
{
    if (HoldsMembers())
        for (CKHkBase* pMember : GetMemberList())
            Pages().m_pCoreManager->SetObjectHeld(*this, pMember, true);
}

void CKGrpBase::OnRelease()
{
    Pages().m_pCoreManager->ReleaseObjectsOf(*this);
}

bool CKGrpBase::AcceptMember(const CKSectorObjectBase* a_pObject) const
{
    return IsA<CKHkBase>(a_pObject) && CanAddMember(a_pObject);
}

bool CKGrpBase::AcceptsInHierarchy(const CKSectorObjectBase* a_pObject) const
{
    const CKGrpBase* pGroup = this;
    do
    {
        if (!pGroup->AcceptMember(a_pObject))
            return false;
        if (pGroup->IsTopGroup())
            return true;
        pGroup = pGroup->m_pParentGroup;
    } while (pGroup && !pGroup->IsTopGroup());
    return true;
}

void CKGrpBase::AddMember(CKHkBase* a_pMember)
{
    LinkMember(a_pMember);
    if (m_pBundle)
        m_pBundle->AddMember(a_pMember);
}

void CKGrpBase::RemoveMember(CKHkBase* a_pMember)
{
    UnlinkMember(a_pMember);
    if (m_pBundle)
        m_pBundle->RemoveMember(a_pMember);
}

void CKGrpBase::AddChildGroup(CKGrpBase* a_pGroup)
{
    a_pGroup->m_pParentGroup = this;
    if (!m_pFirstChildGroup)
    {
        m_pFirstChildGroup = a_pGroup;
        return;
    }
    CKSectorObjectBase* pLast = m_pFirstChildGroup;
    while (pLast->m_pNextSibling)
        pLast = pLast->m_pNextSibling;
    pLast->m_pNextSibling = a_pGroup;
}

void CKGrpBase::LinkMember(CKHkBase* a_pMember)
{
    a_pMember->m_pNextSibling = std::exchange(m_pFirstMember, a_pMember);
}

void CKGrpBase::UnlinkMember(CKHkBase* a_pMember)
{
    UnlinkFrom(m_pFirstMember, &CKSectorObjectBase::m_pNextSibling, a_pMember);
}

void CKGrpBase::LinkChildGroup(CKGrpBase* a_pGroup)
{
    if (a_pGroup->m_pParentGroup == this) // or the tree might get a ring
        a_pGroup->m_pNextSibling = std::exchange(m_pFirstChildGroup, a_pGroup);
}

void CKGrpBase::UnlinkChildGroup(CKGrpBase* a_pGroup)
{
    UnlinkFrom(m_pFirstChildGroup, &CKSectorObjectBase::m_pNextSibling, a_pGroup);
}
