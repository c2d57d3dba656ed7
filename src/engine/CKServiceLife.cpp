#include "engine/CKServiceLife.h"

#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "core/CKTimer.h"
#include "engine/CKBundle.h"
#include "engine/CKUpdateOrder.h"

static const CKClassDescriptor<CKServiceLife> s_Descriptor;

CKServiceLife::CKServiceLife()
{
    m_ui32Priority = k_ServiceLife;
    Pages().m_pServiceLife = this;
}

CKServiceLife::~CKServiceLife()
{
    Pages().m_pServiceLife = nullptr;
}

i32 CKServiceLife::Init()
{
    m_i32LifeState = k_Stopped;
    return 1;
}

void CKServiceLife::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pFirstBundle);
}

void CKServiceLife::CheckLinks()
{
    CutRing<CKUpdatableBase>(m_pFirstBundle, &CKUpdatableBase::m_pNextUpdate);
}

template <class Function>
void CKServiceLife::ForEach(Function a_Function)
{
    for (CKBundle* pBundle = m_pFirstBundle; pBundle; pBundle = static_cast<CKBundle*>(pBundle->m_pNextUpdate))
        a_Function(*pBundle);
}

void CKServiceLife::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::LevelState)
        ForEach([=](CKBundle& a_rBundle) { a_rBundle.RegisterForSave(a_eSave); });
}

void CKServiceLife::Unload()
{
    m_pFirstBundle = nullptr;
}

void CKServiceLife::SetObjectActive(CKSectorObjectBase* a_pObject, bool a_bActive, CKBundle* a_pBundle)
{
    if (a_pBundle)
        a_pBundle->MoveMember(a_pObject, a_bActive);
    if (a_pObject->IsDead() != a_bActive)
        return;
    // The flag tells in which of the bundle's lists the object stands, so it changes before anybody else acts.
    a_pObject->m_ui32Flags ^= CKSectorObjectBase::k_Dead;
    if (m_i32LifeState != k_Running)
        return;
    if (a_bActive)
        a_pObject->OnBirth();
    else
        a_pObject->OnDeath();
}

void CKServiceLife::Notify(u32 a_ui32Kind)
{
    ForEach([=](CKBundle& a_rBundle) { a_rBundle.Notify(a_ui32Kind); });
}

void CKServiceLife::OnLevelStart()
{
    ForEach([](CKBundle& a_rBundle) { a_rBundle.OnLevelStart(); });
    ForEach([](CKBundle& a_rBundle) { a_rBundle.ActivateMembers(); });
    m_i32LifeState = k_Running;
}

void CKServiceLife::OnLevelRestart()
{
    ForEach([](CKBundle& a_rBundle) { a_rBundle.OnLevelRestart(); });
    m_i32LifeState = k_Running;
}

void CKServiceLife::OnRestartBegin()
{
    ForEach([](CKBundle& a_rBundle) { a_rBundle.OnRestartBegin(); });
}

void CKServiceLife::PrepareEvent()
{
    ForEach([](CKBundle& a_rBundle) { a_rBundle.PrepareEvent(); });
    m_i32LifeState = k_Running;
}

void CKServiceLife::OnLevelStop()
{
    ForEach([](CKBundle& a_rBundle) { a_rBundle.DeactivateMembers(); });
    ForEach([](CKBundle& a_rBundle) { a_rBundle.OnLevelStop(); });
    m_i32LifeState = k_Stopped;
}

void CKServiceLife::Freeze()
{
    ForEach([](CKBundle& a_rBundle) { a_rBundle.Freeze(); });
    m_i32LifeState = k_Frozen;
}

void CKServiceLife::Unfreeze()
{
    ForEach([](CKBundle& a_rBundle) { a_rBundle.Unfreeze(); });
    m_i32LifeState = k_Running;
}

void CKServiceLife::OnSectorLoaded(u32 a_ui32Sector)
{
    ForEach([=](CKBundle& a_rBundle) { a_rBundle.OnSectorLoaded(a_ui32Sector); });
}

void CKServiceLife::OnSectorUnloaded(u32 a_ui32Sector)
{
    ForEach([=](CKBundle& a_rBundle) { a_rBundle.OnSectorUnloaded(a_ui32Sector); });
}

void CKServiceLife::Update(const CKTimer& a_rTimer)
{
    if (a_rTimer.IsRunning())
        ForEach([&](CKBundle& a_rBundle) { a_rBundle.Update(a_rTimer); });
}

void CKServiceLife::AddBundle(CKBundle* a_pBundle)
{
    CKBundle* pBefore = nullptr;
    ForEach(
        [&](CKBundle& a_rBundle)
        {
            if (a_rBundle.m_ui32Priority >= a_pBundle->m_ui32Priority)
                pBefore = &a_rBundle;
        });
    a_pBundle->m_pNextUpdate = pBefore ? pBefore->m_pNextUpdate : m_pFirstBundle;
    if (pBefore)
        pBefore->m_pNextUpdate = a_pBundle;
    else
        m_pFirstBundle = a_pBundle;
}

void CKServiceLife::RemoveBundle(CKBundle* a_pBundle)
{
    UnlinkFrom(m_pFirstBundle, &CKUpdatableBase::m_pNextUpdate, a_pBundle);
}
