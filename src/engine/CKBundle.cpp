#include "engine/CKBundle.h"

#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "engine/CKGrpBase.h"
#include "engine/CKSavingManager.h"

#include <algorithm>
#include <utility>
#include <vector>

static const CKClassDescriptor<CKBundle> s_Descriptor;

// Going through all members for a phase. Each is reached once, however they move between the lists meanwhile.
struct CKBundle::Broadcast
{
    Broadcast* m_pOuter = nullptr;
    std::vector<CKSectorObjectBase*> m_aMembers; // null: left the bundle before its turn
    std::size_t m_Next = 0;
};

// Going through the active list for a frame.
struct CKBundle::UpdatePass
{
    UpdatePass* m_pOuter = nullptr;
    CKSectorObjectBase* m_pCurrent = nullptr; // null: switched off or removed meanwhile
    CKSectorObjectBase* m_pNext = nullptr;
};

namespace
{
CKSectorObjectBase* GetNext(const CKSectorObjectBase* a_pObject)
{
    return static_cast<CKSectorObjectBase*>(a_pObject->m_pNextUpdate);
}

void SortByPriority(CKSectorObjectBase*& a_rpHead)
{
    std::vector<CKSectorObjectBase*> aObjects;
    for (CKSectorObjectBase* pObject = a_rpHead; pObject; pObject = GetNext(pObject))
        aObjects.push_back(pObject);
    std::stable_sort(aObjects.begin(), aObjects.end(),
                     [](const auto* a_pA, const auto* a_pB) { return a_pA->m_ui32Priority > a_pB->m_ui32Priority; });
    a_rpHead = nullptr;
    for (auto it = aObjects.rbegin(); it != aObjects.rend(); ++it)
        (*it)->m_pNextUpdate = std::exchange(a_rpHead, *it);
}
} // namespace

void CKBundle::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.ReferenceAs<CKBundle>(m_pNextUpdate);
    a_rIo.Fields(m_ui32Priority, m_pOwner, m_pActiveHead, m_pInactiveHead);
    if (!a_rIo.IsReading())
        return;
    // Files list the members' own links before the bundles.
    CutRing<CKUpdatableBase>(m_pActiveHead, &CKUpdatableBase::m_pNextUpdate);
    CutRing<CKUpdatableBase>(m_pInactiveHead, &CKUpdatableBase::m_pNextUpdate);
    SortByPriority(m_pActiveHead);
}

void CKBundle::RegisterForSave(CKLoadContext a_eSave)
{
    if (!IsSaveContext(a_eSave))
        Pages().m_pSavingManager->AddObject(this);
    for (CKSectorObjectBase* pHead : {m_pActiveHead, m_pInactiveHead})
        for (CKSectorObjectBase* pObject = pHead; pObject; pObject = GetNext(pObject))
            pObject->RegisterForSave(a_eSave);
}

void CKBundle::Unload()
{
    m_pActiveHead = nullptr;
    m_pInactiveHead = nullptr;
}

void CKBundle::SetOwner(CKGrpBase* a_pGroup)
{
    a_pGroup->m_pBundle = this;
    m_pOwner = a_pGroup;
    m_ui32Priority = a_pGroup->m_ui32Priority;
}

void CKBundle::AddMember(CKSectorObjectBase* a_pObject)
{
    if (a_pObject->IsDead())
        InsertInactive(a_pObject);
    else
        InsertActive(a_pObject);
    for (Broadcast* pBroadcast = m_pBroadcast; pBroadcast; pBroadcast = pBroadcast->m_pOuter)
        if (std::find(pBroadcast->m_aMembers.begin(), pBroadcast->m_aMembers.end(), a_pObject) ==
            pBroadcast->m_aMembers.end())
            pBroadcast->m_aMembers.push_back(a_pObject);
}

void CKBundle::RemoveMember(CKSectorObjectBase* a_pObject)
{
    Unlink(a_pObject);
    for (Broadcast* pBroadcast = m_pBroadcast; pBroadcast; pBroadcast = pBroadcast->m_pOuter)
        std::replace(pBroadcast->m_aMembers.begin() + static_cast<std::ptrdiff_t>(pBroadcast->m_Next),
                     pBroadcast->m_aMembers.end(), a_pObject, static_cast<CKSectorObjectBase*>(nullptr));
}

void CKBundle::MoveMember(CKSectorObjectBase* a_pObject, bool a_bActive)
{
    if (!IsA<CKHkBase>(a_pObject) || a_pObject->IsDead() != a_bActive)
        return;
    Unlink(a_pObject);
    if (a_bActive)
        InsertActive(a_pObject);
    else
        InsertInactive(a_pObject);
}

void CKBundle::InsertActive(CKSectorObjectBase* a_pObject)
{
    CKSectorObjectBase* pBefore = nullptr;
    CKSectorObjectBase* pAfter = m_pActiveHead;
    while (pAfter && pAfter->m_ui32Priority > a_pObject->m_ui32Priority)
        pBefore = std::exchange(pAfter, GetNext(pAfter));
    a_pObject->m_pNextUpdate = pAfter;
    if (!pBefore)
    {
        m_pActiveHead = a_pObject;
        return;
    }
    pBefore->m_pNextUpdate = a_pObject;
    for (UpdatePass* pPass = m_pUpdatePass; pPass; pPass = pPass->m_pOuter)
        if (pPass->m_pCurrent == pBefore)
            pPass->m_pNext = a_pObject;
}

void CKBundle::InsertInactive(CKSectorObjectBase* a_pObject)
{
    a_pObject->m_pNextUpdate = std::exchange(m_pInactiveHead, a_pObject);
}

void CKBundle::Unlink(CKSectorObjectBase* a_pObject)
{
    // Whatever its flag says: a file may have put it into the other list, or into both.
    Unlink(m_pActiveHead, a_pObject);
    Unlink(m_pInactiveHead, a_pObject);
}

void CKBundle::Unlink(CKSectorObjectBase*& a_rpHead, CKSectorObjectBase* a_pObject)
{
    CKSectorObjectBase* pBefore = nullptr;
    CKSectorObjectBase* pFound = a_rpHead;
    while (pFound && pFound != a_pObject)
        pBefore = std::exchange(pFound, GetNext(pFound));
    if (!pFound)
        return;
    if (pBefore)
        pBefore->m_pNextUpdate = a_pObject->m_pNextUpdate;
    else
        a_rpHead = GetNext(a_pObject);
    for (UpdatePass* pPass = m_pUpdatePass; pPass; pPass = pPass->m_pOuter)
    {
        if (pPass->m_pCurrent == a_pObject)
            pPass->m_pCurrent = nullptr;
        if (pPass->m_pNext == a_pObject)
            pPass->m_pNext = GetNext(a_pObject);
    }
    a_pObject->m_pNextUpdate = nullptr;
}

template <class Function>
void CKBundle::ForEach(Function a_Function)
{
    Broadcast broadcast;
    for (CKSectorObjectBase* pHead : {m_pActiveHead, m_pInactiveHead})
        for (CKSectorObjectBase* pObject = pHead; pObject; pObject = GetNext(pObject))
            broadcast.m_aMembers.push_back(pObject);
    broadcast.m_pOuter = std::exchange(m_pBroadcast, &broadcast);
    if (m_pOwner)
        a_Function(*m_pOwner);
    while (broadcast.m_Next < broadcast.m_aMembers.size())
        if (CKSectorObjectBase* pObject = broadcast.m_aMembers[broadcast.m_Next++])
            a_Function(*pObject);
    m_pBroadcast = broadcast.m_pOuter;
}

void CKBundle::ActivateMembers()
{
    ForEach(
        [](CKSectorObjectBase& a_rObject)
        {
            if (!a_rObject.IsDead())
                a_rObject.OnBirth();
        });
}

void CKBundle::DeactivateMembers()
{
    ForEach(
        [](CKSectorObjectBase& a_rObject)
        {
            if (!a_rObject.IsDead())
                a_rObject.OnDeath();
        });
}

void CKBundle::Notify(u32 a_ui32Kind)
{
    ForEach([=](CKSectorObjectBase& a_rObject) { a_rObject.Notify(a_ui32Kind); });
}

void CKBundle::OnLevelStart()
{
    ForEach([](CKSectorObjectBase& a_rObject) { a_rObject.OnLevelStart(); });
}

void CKBundle::OnLevelRestart()
{
    ForEach([](CKSectorObjectBase& a_rObject) { a_rObject.OnLevelRestart(); });
}

void CKBundle::OnRestartBegin()
{
    ForEach([](CKSectorObjectBase& a_rObject) { a_rObject.OnRestartBegin(); });
}

void CKBundle::PrepareEvent()
{
    ForEach([](CKSectorObjectBase& a_rObject) { a_rObject.PrepareEvent(); });
}

void CKBundle::OnLevelStop()
{
    ForEach([](CKSectorObjectBase& a_rObject) { a_rObject.OnLevelStop(); });
}

void CKBundle::Freeze()
{
    ForEach([](CKSectorObjectBase& a_rObject) { a_rObject.Freeze(); });
}

void CKBundle::Unfreeze()
{
    ForEach([](CKSectorObjectBase& a_rObject) { a_rObject.Unfreeze(); });
}

void CKBundle::OnSectorLoaded(u32 a_ui32Sector)
{
    ForEach([=](CKSectorObjectBase& a_rObject) { a_rObject.OnSectorLoaded(a_ui32Sector); });
}

void CKBundle::OnSectorUnloaded(u32 a_ui32Sector)
{
    ForEach([=](CKSectorObjectBase& a_rObject) { a_rObject.OnSectorUnloaded(a_ui32Sector); });
}

void CKBundle::Update(const CKTimer& a_rTimer)
{
    if (m_pOwner && m_pOwner->IsAwake())
        m_pOwner->Update(a_rTimer);
    UpdatePass pass{m_pUpdatePass, nullptr, m_pActiveHead};
    m_pUpdatePass = &pass;
    while ((pass.m_pCurrent = pass.m_pNext))
    {
        pass.m_pNext = GetNext(pass.m_pCurrent);
        if (pass.m_pCurrent->IsAwake())
            pass.m_pCurrent->Update(a_rTimer);
    }
    m_pUpdatePass = pass.m_pOuter;
}
