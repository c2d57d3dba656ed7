#include "engine/CKLevel.h"

#include "core/CKClass.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "engine/CKTrcMessageQueue.h"
#include "events/CKTriggerSynchro.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"

static const CKClassDescriptor<CKLevel> s_Descriptor;

namespace
{
// With a message box that says why.
template <class Condition>
void HoldGameUntil(Condition a_IsMet)
{
    constexpr i32 k_i32SectorIsLate = 203;
    constexpr u8 k_ui8Priority = 2;
    const auto serveAndAsk = [a_IsMet]
    {
        Pages().m_pLoadingManager->ServeStreaming();
        return a_IsMet();
    };
    Pages().m_pTrcMessageQueue->Post(k_i32SectorIsLate, k_ui8Priority, serveAndAsk);
}
} // namespace

void CKLevel::Unload()
{
    Pages().m_pGlobalSectorRoot = nullptr;
    m_Uid = {};
    m_pTriggerSynchro = nullptr;
    m_apSectors.clear();
    m_i32CurrentSector = 0;
    m_i32RequestedSector = k_i32NoSector;
    m_bSwitchPending = false;
}

void CKLevel::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pTriggerSynchro);
    a_rIo.Counted<u32>(m_apSectors);
    a_rIo.Fields(m_i32StartSector, m_ui8SectorFileBase);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_Uid);
    if (!a_rIo.IsReading())
        return;
    m_i32CurrentSector = 0;
    m_i32LoadingSector = 0; // for the rest of the file
    if (const CKSector* pFirst = GetSector(0))
        Pages().m_pGlobalSectorRoot = pFirst->m_pSceneRoot;
}

void CKLevel::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    m_i32LoadingSector = k_i32NoSector;
    if (CKSector* pFirst = GetSector(0))
        pFirst->SetCurrent(true);
}

i32 CKLevel::GetLevelNumber() const
{
    return Pages().m_pGameManager ? Pages().m_pGameManager->GetCurrentLevelNumber() : 0;
}

CKSector* CKLevel::GetSector(i32 a_i32Sector) const
{
    const auto index = static_cast<std::size_t>(a_i32Sector);
    return index < m_apSectors.size() ? m_apSectors[index] : nullptr;
}

bool CKLevel::IsSectorLoaded(i32 a_i32Sector) const
{
    if (a_i32Sector == 0)
        return true;
    const CKSector* pSector = GetSector(a_i32Sector);
    return pSector && a_i32Sector == m_i32CurrentSector && pSector->IsCurrent();
}

CKSector* CKLevel::GetNextLoadedSector(const CKSector* a_pPrevious) const
{
    CKSector* pFirst = GetSector(0);
    if (a_pPrevious)
        return a_pPrevious == pFirst ? nullptr : pFirst;
    return IsSectorLoaded(m_i32CurrentSector) ? GetSector(m_i32CurrentSector) : pFirst;
}

void CKLevel::StartAtSector(i32 a_i32Sector)
{
    const i32 i32Sector = a_i32Sector == k_i32NoSector ? m_i32StartSector : a_i32Sector;
    if (i32Sector != 0)
        StartStreaming(i32Sector, true);
}

void CKLevel::RequestSector(i32 a_i32Sector, bool a_bSynchronous)
{
    if (!GetSector(a_i32Sector))
        return;
    m_i32RequestedSector = a_i32Sector;
    if (m_bSwitching) // whoever is being told of a sector asks for another: the next frame sees to it
        return;
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    if (IsLoading(a_i32Sector))
    {
        if (a_bSynchronous)
        {
            RequestSectorWithMessage(a_i32Sector);
            rLoading.WaitForStreaming();
        }
        return;
    }
    if (a_i32Sector == m_i32CurrentSector)
        return;
    UnloadCurrentSector();
    if (a_bSynchronous)
        rLoading.WaitForStreaming();
    if (a_i32Sector != 0)
        StartStreaming(a_i32Sector, a_bSynchronous);
}

void CKLevel::RequestSectorWithMessage(i32 a_i32Sector)
{
    if (!IsLoading(a_i32Sector))
        RequestSector(a_i32Sector, false);
    if (IsLoading(a_i32Sector))
        HoldGameUntil([=, this] { return !IsLoading(a_i32Sector); });
}

bool CKLevel::IsLoading(i32 a_i32Sector) const
{
    return m_i32LoadingSector == a_i32Sector && m_i32UnloadingSector == k_i32NoSector;
}

void CKLevel::StartStreaming(i32 a_i32Sector, bool a_bSynchronous)
{
    const CKSector* pSector = GetSector(a_i32Sector);
    if (!pSector || m_i32UnloadingSector != k_i32NoSector)
        return;
    m_i32LoadingSector = a_i32Sector;
    m_ui8SceneFlags |= k_ui8SceneChanged;
    if (Pages().m_pLoadingManager->StreamSector(GetSectorFile(a_i32Sector), a_bSynchronous,
                                                [this](i32, bool a_bLoaded) { OnSectorStreamed(a_bLoaded); }))
        pSector->FireStreamingEvents();
    else
        m_i32LoadingSector = k_i32NoSector;
}

// On the streaming thread.
void CKLevel::OnSectorStreamed(bool a_bLoaded)
{
    if (a_bLoaded)
    {
        m_i32CurrentSector = m_i32LoadingSector.load();
        m_bSwitchPending = true;
    }
    m_i32LoadingSector = k_i32NoSector;
    m_i32UnloadingSector = k_i32NoSector;
}

bool CKLevel::CancelStreaming()
{
    const std::scoped_lock lock(m_StreamingLock); // or the sector may arrive meanwhile
    if (m_i32LoadingSector == k_i32NoSector)
        return false;
    m_i32UnloadingSector = m_i32LoadingSector.load();
    Pages().m_pLoadingManager->CancelStreaming();
    return true;
}

void CKLevel::UnloadCurrentSector()
{
    m_ui8SceneFlags |= k_ui8SceneChanged;
    if (CancelStreaming())
    {
        HoldGameUntil([] { return !Pages().m_pLoadingManager->IsStreaming(); });
        return;
    }
    const i32 i32Sector = m_i32CurrentSector;
    if (i32Sector == 0)
        return;
    LeaveSector();
    m_i32UnloadingSector = i32Sector;
    Pages().m_pLoadingManager->UnloadSector(GetSectorFile(i32Sector));
    m_i32CurrentSector = 0;
    m_i32UnloadingSector = k_i32NoSector;
}

void CKLevel::Update(const CKTimer& a_rTimer)
{
    Pages().m_pLoadingManager->ServeStreaming();
    if (const i32 i32Arrived = TakeArrivedSector(); i32Arrived != k_i32NoSector)
        EnterSector(i32Arrived);
    StreamByPosition(Pages().m_pGameManager->GetFocusPosition());
    for (CKSector* pSector = GetNextLoadedSector(nullptr); pSector; pSector = GetNextLoadedSector(pSector))
        pSector->UpdateObjects(a_rTimer);
    m_ui8SceneFlags = 0;
}

void CKLevel::StreamByPosition(const CKVector3& a_vPosition)
{
    const auto findSector = [&](i32 a_i32From)
    {
        const CKSector* pSector = GetSector(a_i32From);
        return pSector ? pSector->FindTriggerSector(a_vPosition) : k_i32NoSector;
    };
    i32 i32Wanted = findSector(m_i32CurrentSector);
    if (i32Wanted == k_i32NoSector)
        i32Wanted = findSector(m_i32LoadingSector);
    if (i32Wanted == k_i32NoSector || i32Wanted == m_i32CurrentSector)
        i32Wanted = m_i32LoadingSector == k_i32NoSector ? m_i32RequestedSector : k_i32NoSector;
    if (i32Wanted != k_i32NoSector)
        RequestSector(i32Wanted, false);
}

// In one step, or a sector that arrives just now would be entered in this frame and again in the next.
i32 CKLevel::TakeArrivedSector()
{
    const std::scoped_lock lock(m_StreamingLock);
    return m_bSwitchPending.exchange(false) ? m_i32CurrentSector.load() : k_i32NoSector;
}

// The first sector, when the level has started, and the one that has been read.
void CKLevel::EnterSector(i32 a_i32Sector)
{
    m_bSwitching = true;
    CKSector* pStreamed = a_i32Sector != 0 ? GetSector(a_i32Sector) : nullptr;
    if (pStreamed)
    {
        pStreamed->SetCurrent(true);
        AttachSectorScene(*pStreamed);
    }
    CKGraphic& rGraphic = *Pages().m_pGraphic;
    rGraphic.RestartRenderer();
    if (std::exchange(m_bGlobalSectorPending, false))
        BroadcastSectorLoaded(0);
    if (pStreamed)
        BroadcastSectorLoaded(a_i32Sector);
    rGraphic.RestartRenderer(); // those who have heard of it may have moved things
    if (pStreamed)
        pStreamed->FireCurrentEvents();
    m_bSwitching = false;
}

// The streamed one, if it was entered.
void CKLevel::LeaveSector()
{
    const i32 i32Sector = m_i32CurrentSector;
    CKSector* pSector = GetSector(i32Sector);
    if (i32Sector == 0 || !pSector || !pSector->IsCurrent())
        return;
    m_bSwitching = true;
    BroadcastSectorUnloaded(i32Sector);
    DetachSectorScene(*pSector);
    pSector->SetCurrent(false);
    m_bSwitching = false;
}

void CKLevel::AttachSectorScene(const CKSector& a_rSector)
{
    CSGSectorRoot* pRoot = a_rSector.m_pSceneRoot;
    m_ui8SceneFlags |= k_ui8SceneChanged;
    CSGRootNode* pScene = Pages().m_pSceneRoot;
    if (!pRoot || pRoot->m_pParent || !pScene || pScene->m_pParent) // a damaged file may hang the scene from its sector
        return;
    CRenderLock lock;
    pScene->AddChild(*pRoot);
}

void CKLevel::DetachSectorScene(const CKSector& a_rSector)
{
    m_ui8SceneFlags |= k_ui8SceneChanged;
    if (!a_rSector.m_pSceneRoot || !Pages().m_pSceneRoot)
        return;
    CRenderLock lock;
    Pages().m_pSceneRoot->RemoveChild(*a_rSector.m_pSceneRoot);
}

void CKLevel::BroadcastSectorLoaded(i32 a_i32Sector)
{
    CKGameLoop& rGameLoop = *Pages().m_pGameLoop;
    rGameLoop.OnSectorLoadedEarly(static_cast<u32>(a_i32Sector));
    rGameLoop.OnSectorLoaded(static_cast<u32>(a_i32Sector));
    if (CKSector* pSector = GetSector(a_i32Sector))
        pSector->OnAnnounced();
}

void CKLevel::BroadcastSectorUnloaded(i32 a_i32Sector)
{
    CKGameLoop& rGameLoop = *Pages().m_pGameLoop;
    rGameLoop.OnSectorUnloaded(static_cast<u32>(a_i32Sector));
    rGameLoop.OnSectorUnloadedLate(static_cast<u32>(a_i32Sector));
}

void CKLevel::OnLevelStart()
{
    for (CKSector* pSector : m_apSectors)
        if (pSector)
            pSector->OnLevelStart();
    m_ui8SceneFlags = k_ui8SceneChanged;
    m_bGlobalSectorPending = true;
    m_bSwitchPending = true;
}

void CKLevel::OnLevelRestart()
{
    for (CKSector* pSector : m_apSectors)
        if (pSector)
            pSector->OnLevelRestart();
    for (u32 i = 0; i < m_apSectors.size(); ++i)
        SetTriggersActive(i, IsSectorLoaded(static_cast<i32>(i)));
}

void CKLevel::OnLevelStop()
{
    CancelStreaming();
    LeaveSector();
    if (!m_bGlobalSectorPending)
        BroadcastSectorUnloaded(0);
    Pages().m_pLoadingManager->WaitForStreaming();
}

void CKLevel::OnSectorLoadedEarly(u32 a_ui32Sector)
{
    if (CKSector* pSector = GetSector(static_cast<i32>(a_ui32Sector)))
        pSector->OnSectorLoadedEarly();
}

void CKLevel::OnSectorLoaded(u32 a_ui32Sector)
{
    SetTriggersActive(a_ui32Sector, true);
}

void CKLevel::OnSectorUnloaded(u32 a_ui32Sector)
{
    SetTriggersActive(a_ui32Sector, false);
}

void CKLevel::OnSectorUnloadedLate(u32 a_ui32Sector)
{
    if (CKSector* pSector = GetSector(static_cast<i32>(a_ui32Sector)))
        pSector->OnSectorUnloadedLate();
}

void CKLevel::SetTriggersActive(u32 a_ui32Sector, bool a_bActive)
{
    CKTriggerSynchroEntry* pEntry = m_pTriggerSynchro ? m_pTriggerSynchro->FindEntry(a_ui32Sector) : nullptr;
    if (pEntry && pEntry->m_bActive != a_bActive)
        pEntry->SetDomainsActive(a_bActive);
}
