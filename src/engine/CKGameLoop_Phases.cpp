#include "engine/CKGameLoop.h"

#include "audio/CKSoundManager.h"
#include "core/CKClock.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLevel.h"
#include "engine/CKServiceManager.h"
#include "engine/CKTrcMessageQueue.h"
#include "engine/CLocManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"

#include <functional>

template <class Phase, class... T>
void CKGameLoop::SendToManagers(Phase a_Phase, T... a_Arguments)
{
    for (CKManagerBase* pManager :
         std::initializer_list<CKManagerBase*>{m_pServiceManager, m_pGraphic, m_pInput, m_pSoundManager})
        std::invoke(a_Phase, pManager, a_Arguments...);
}

// The level and the game manager hear of every phase before the managers.
template <class Phase, class... T>
void CKGameLoop::SendToAll(Phase a_Phase, T... a_Arguments)
{
    std::invoke(a_Phase, m_pLevel, a_Arguments...);
    if (m_pGameManager)
        std::invoke(a_Phase, m_pGameManager, a_Arguments...);
    SendToManagers(a_Phase, a_Arguments...);
}

void CKGameLoop::RegisterForSave(CKLoadContext a_eSave)
{
    const auto forward = [=](std::initializer_list<CKBaseObject*> a_apObjects)
    {
        for (CKBaseObject* pObject : a_apObjects)
            if (pObject)
                pObject->RegisterForSave(a_eSave);
    };
    CLocManager* pLocManager = Pages().m_pLocManager;
    if (a_eSave == CKLoadContext::Level)
        forward({pLocManager, m_pServiceManager, m_pGraphic, m_pInput, m_pSoundManager, m_pGameManager});
    else if (a_eSave == CKLoadContext::Game)
        forward({pLocManager, m_pServiceManager, m_pGameManager, m_pInput, m_pSoundManager, m_pGraphic});
    else if (IsSaveContext(a_eSave))
        forward({m_pServiceManager, m_pGameManager, m_pInput});
}

void CKGameLoop::Notify(u32 a_ui32Kind)
{
    SendToAll(&CKUpdatableBase::Notify, a_ui32Kind);
}

void CKGameLoop::OnLevelStart()
{
    m_bFirstFramePending = true;
    m_pClock->Start();
    SendToAll(&CKUpdatableBase::OnLevelStart);
}

void CKGameLoop::OnLevelRestart()
{
    OnRestartBegin();
    m_bFirstFramePending = true;
    m_pClock->Reset();
    SendToAll(&CKUpdatableBase::OnLevelRestart);
    PrepareEvent();
}

void CKGameLoop::RunFirstFrameStep()
{
    m_pGraphic->RestartRenderer();
    SendToManagers(&CKManagerBase::OnFirstFrame);
    m_pGameManager->OnFirstFrame();
    m_bFirstFramePending = false;
}

void CKGameLoop::OnRestartBegin()
{
    SendToManagers(&CKUpdatableBase::OnRestartBegin);
    Pages().m_pCoreManager->ReleaseAllObjects();
}

void CKGameLoop::PrepareEvent()
{
    SendToManagers(&CKUpdatableBase::PrepareEvent);
}

void CKGameLoop::OnStopBegin()
{
    SendToManagers(&CKUpdatableBase::OnStopBegin);
}

void CKGameLoop::OnLevelStop()
{
    m_pTrcMessageQueue->m_bEnabled = false;
    m_pTrcMessageQueue->m_bAllowGroupA = false;
    m_pTrcMessageQueue->m_bAllowGroupB = false;
    OnStopBegin();
    m_pClock->Pause();
    SendToAll(&CKUpdatableBase::OnLevelStop);
    m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene | CRenderer::k_SkipOverlay | CRenderer::k_SkipClear;
    RunBlockedFrame();
}

void CKGameLoop::Freeze()
{
    m_pClock->Freeze();
    SendToAll(&CKUpdatableBase::Freeze);
}

void CKGameLoop::Unfreeze()
{
    m_pClock->Run();
    SendToAll(&CKUpdatableBase::Unfreeze);
}

void CKGameLoop::OnSectorLoadedEarly(u32 a_ui32Sector)
{
    SendToAll(&CKUpdatableBase::OnSectorLoadedEarly, a_ui32Sector);
}

void CKGameLoop::OnSectorLoaded(u32 a_ui32Sector)
{
    SendToAll(&CKUpdatableBase::OnSectorLoaded, a_ui32Sector);
}

void CKGameLoop::OnSectorUnloaded(u32 a_ui32Sector)
{
    SendToAll(&CKUpdatableBase::OnSectorUnloaded, a_ui32Sector);
    Pages().m_pCoreManager->ReleaseObjectsOfSector(a_ui32Sector);
}

void CKGameLoop::OnSectorUnloadedLate(u32 a_ui32Sector)
{
    SendToAll(&CKUpdatableBase::OnSectorUnloadedLate, a_ui32Sector);
}
