#include "engine/CKServiceManager.h"

#include "core/CKClass.h"

#include <algorithm>
#include <functional>
#include <utility>

static const CKClassDescriptor<CKServiceManager> s_Descriptor;

namespace
{
template <class Phase, class... T>
void SendTo(const std::vector<CKSrvBase*>& a_aServices, Phase a_Phase, const T&... a_Arguments)
{
    for (CKSrvBase* pService : a_aServices)
        std::invoke(a_Phase, pService, a_Arguments...);
}
} // namespace

i32 CKServiceManager::Init(CKAppConfig&)
{
    constexpr u32 k_ui32Category = GetCategoryOf(CKSrvBase::k_FullClassId);
    const u32 ui32LastServiceId = Pages().m_pClassRegistry->GetLastClassId(k_ui32Category);
    for (u32 i = 1; i <= ui32LastServiceId; ++i)
        if (auto* pService = static_cast<CKSrvBase*>(CreateObject(k_ui32Category, i)))
        {
            pService->Init();
            m_aServices.push_back(pService);
        }
    return 1;
}

void CKServiceManager::Shutdown()
{
    for (CKSrvBase* pService : m_aServices)
    {
        pService->Shutdown();
        DestroyObject(pService);
    }
    m_aServices.clear();
    m_aActive.clear();
}

CKSrvBase* CKServiceManager::FindService(u32 a_ui32ClassId) const
{
    for (CKSrvBase* pService : m_aServices)
        if (pService->GetClassId() == a_ui32ClassId)
            return pService;
    return nullptr;
}

void CKServiceManager::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_aActive);
    if (!a_rIo.IsReading())
        return;
    for (CKSrvBase* pService : std::exchange(m_aActive, {})) // one that is listed twice would run twice a frame
        if (pService && std::ranges::count(m_aActive, pService) == 0)
            m_aActive.push_back(pService);
}

void CKServiceManager::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::LevelState)
        SendTo(m_aActive, &CKSrvBase::RegisterForSave, a_eSave);
}

void CKServiceManager::Notify(u32 a_ui32Kind)
{
    SendTo(m_aActive, &CKSrvBase::Notify, a_ui32Kind);
}
void CKServiceManager::OnLevelStart()
{
    SendTo(m_aActive, &CKSrvBase::OnLevelStart);
}
void CKServiceManager::OnLevelRestart()
{
    SendTo(m_aActive, &CKSrvBase::OnLevelRestart);
}
void CKServiceManager::OnRestartBegin()
{
    SendTo(m_aActive, &CKSrvBase::OnRestartBegin);
}
void CKServiceManager::PrepareEvent()
{
    SendTo(m_aActive, &CKSrvBase::PrepareEvent);
}
void CKServiceManager::OnStopBegin()
{
    SendTo(m_aActive, &CKSrvBase::OnStopBegin);
}
void CKServiceManager::OnLevelStop()
{
    SendTo(m_aActive, &CKSrvBase::OnLevelStop);
}
void CKServiceManager::Freeze()
{
    SendTo(m_aActive, &CKSrvBase::Freeze);
}
void CKServiceManager::Unfreeze()
{
    SendTo(m_aActive, &CKSrvBase::Unfreeze);
}
void CKServiceManager::Update(const CKTimer& a_rTimer)
{
    SendTo(m_aActive, &CKSrvBase::Update, a_rTimer);
}
void CKServiceManager::OnSectorLoadedEarly(u32 a_ui32Sector)
{
    SendTo(m_aActive, &CKSrvBase::OnSectorLoadedEarly, a_ui32Sector);
}
void CKServiceManager::OnSectorLoaded(u32 a_ui32Sector)
{
    SendTo(m_aActive, &CKSrvBase::OnSectorLoaded, a_ui32Sector);
}
void CKServiceManager::OnSectorUnloaded(u32 a_ui32Sector)
{
    SendTo(m_aActive, &CKSrvBase::OnSectorUnloaded, a_ui32Sector);
}
void CKServiceManager::OnSectorUnloadedLate(u32 a_ui32Sector)
{
    SendTo(m_aActive, &CKSrvBase::OnSectorUnloadedLate, a_ui32Sector);
}
void CKServiceManager::OnFirstFrame()
{
    SendTo(m_aActive, &CKSrvBase::OnFirstFrame);
}
