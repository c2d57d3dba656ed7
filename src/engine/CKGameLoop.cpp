#include "engine/CKGameLoop.h"

#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKErrorTable.h"
#include "core/CKFileManager.h"
#include "core/CKSaveDevice.h"
#include "core/CKThread.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKMessageBoxBase.h"
#include "engine/CKSavingManager.h"
#include "engine/CKServiceManager.h"
#include "engine/CKTrcMessageQueue.h"
#include "engine/app/CKAppConfig.h"
#include "engine/app/CKMainWindow.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CManager2dBase.h"
#include "render/CShaderManager.h"
#include "render/CVideoManager.h"

static const CKClassDescriptor<CKGameLoop> s_Descriptor;

namespace
{
template <class T>
using Publish = T* CKYellowPages::*;

template <class T>
void Create(T*& a_rpObject, Publish<T> a_Publish)
{
    a_rpObject = CreateObject<T>();
    Pages().*a_Publish = a_rpObject;
}

template <class T>
void Destroy(T*& a_rpObject, Publish<T> a_Publish)
{
    DestroyObject(a_rpObject);
    a_rpObject = nullptr;
    Pages().*a_Publish = nullptr;
}

template <class T>
i32 StartManager(T*& a_rpManager, Publish<T> a_Publish, CKAppConfig& a_rConfig)
{
    Create(a_rpManager, a_Publish);
    return a_rpManager->Init(a_rConfig);
}

template <class T>
void EndManager(T*& a_rpManager, Publish<T> a_Publish)
{
    if (a_rpManager)
        a_rpManager->Shutdown();
    Destroy(a_rpManager, a_Publish);
}
} // namespace

CKGameLoop::CKGameLoop() = default;
CKGameLoop::~CKGameLoop() = default;

i32 CKGameLoop::Init(CKAppConfig& a_rConfig)
{
    m_pTrcMessageQueue = std::make_unique<CKTrcMessageQueue>();
    Pages().m_pTrcMessageQueue = m_pTrcMessageQueue.get();
    m_pErrorTable = std::make_unique<CKErrorTable>();
    Pages().m_pErrorTable = m_pErrorTable.get();
    m_pErrorTable->CreateAll();
    m_pClock = std::make_unique<CKClock>();
    Pages().m_pClock = m_pClock.get();

    if (StartManager(m_pGraphic, &CKYellowPages::m_pGraphic, a_rConfig) != 1)
        return k_i32RendererFailed;
    m_pGraphic->CreateRenderer(a_rConfig);
    if (StartManager(m_pInput, &CKYellowPages::m_pInput, a_rConfig) != 1 ||
        StartManager(m_pSoundManager, &CKYellowPages::m_pSoundManager, a_rConfig) != 1 ||
        StartManager(m_pServiceManager, &CKYellowPages::m_pServiceManager, a_rConfig) != 1)
        return 0;

    Pages().m_pFileManager->m_pSaveDevice->Init(a_rConfig.GetSaveFileName());
    Create(m_pLoadingManager, &CKYellowPages::m_pLoadingManager);
    Create(m_pSavingManager, &CKYellowPages::m_pSavingManager);
    Create(m_pLevel, &CKYellowPages::m_pLevel);
    m_pGraphic->m_pShaderManager->LoadCacheFile();
    return 1;
}

void CKGameLoop::Shutdown()
{
    EndManager(m_pGameManager, &CKYellowPages::m_pGameManager);
    Destroy(m_pLevel, &CKYellowPages::m_pLevel);
    Pages().m_pTrcMessageQueue = nullptr;
    m_pTrcMessageQueue.reset();
    Destroy(m_pLoadingManager, &CKYellowPages::m_pLoadingManager);
    Destroy(m_pSavingManager, &CKYellowPages::m_pSavingManager);
    EndManager(m_pServiceManager, &CKYellowPages::m_pServiceManager);
    EndManager(m_pSoundManager, &CKYellowPages::m_pSoundManager);
    EndManager(m_pGraphic, &CKYellowPages::m_pGraphic);
    EndManager(m_pInput, &CKYellowPages::m_pInput);
    Pages().m_pClock = nullptr;
    m_pClock.reset();
    Pages().m_pErrorTable = nullptr;
    m_pErrorTable.reset();
}

void CKGameLoop::SetGameManager(CKGameManagerBase* a_pGameManager)
{
    EndManager(m_pGameManager, &CKYellowPages::m_pGameManager);
    m_pGameManager = a_pGameManager;
    Pages().m_pGameManager = a_pGameManager;
}

bool CKGameLoop::RunFrame()
{
    if (IsQuitting())
    {
        PumpMessages(false);
        return !m_pGameManager->PrepareQuit();
    }
    m_bInBlockedFrame = false;
    m_pClock->Tick();
    const CKTimer& rTimer = m_pClock->GetTimer();
    m_pGameManager->Update(rTimer);
    if (m_bFirstFramePending)
        RunFirstFrameStep();

    m_pGraphic->PreUpdate(rTimer);
    m_pInput->PreUpdate(rTimer);
    m_pSoundManager->PreUpdate(rTimer);
    m_pServiceManager->Update(rTimer);
    m_pSoundManager->Update(rTimer);
    m_pGraphic->Update(rTimer);
    m_pSoundManager->PostUpdate(rTimer);
    m_pGraphic->PostUpdate(rTimer);

    RunSystemMessages();
    PumpMessages(false);
    return true;
}

// Between two levels the switches stay as they are.
void CKGameLoop::RunSystemMessages()
{
    if (m_pClock->GetTimer().m_i32Mode != CKTimer::k_Paused)
    {
        m_pTrcMessageQueue->m_bEnabled = true;
        m_pTrcMessageQueue->m_bAllowGroupA = true;
        m_pTrcMessageQueue->m_bAllowGroupB = m_pGameManager->IsSaveAllowedNow();
    }
    m_pTrcMessageQueue->Dispatch();
}

bool CKGameLoop::RunBlockedFrame()
{
    m_bInBlockedFrame = true;
    m_pClock->Tick();
    const CKTimer& rTimer = m_pClock->GetTimer();
    const bool bMayContinue = !m_pGameManager || m_pGameManager->MayContinue();

    m_pInput->PreUpdate(rTimer);
    m_pSoundManager->PreUpdate(rTimer);
    m_pGraphic->PreUpdate(rTimer);
    m_pSoundManager->Update(rTimer);
    CKMessageBoxBase* pMessageBox = ShowSystemMessage();
    m_pGraphic->Update(rTimer);
    if (pMessageBox)
        pMessageBox->Release();
    m_pSoundManager->PostUpdate(rTimer);
    m_pGraphic->PostUpdate(rTimer);

    PumpMessages(true);
    return bMayContinue && !IsQuitting();
}

// For this picture only; null when no system message may run.
CKMessageBoxBase* CKGameLoop::ShowSystemMessage() const
{
    const CManager2dBase* pManager2d = CManager2dBase::Get();
    CKMessageBoxBase* pMessageBox = pManager2d ? pManager2d->GetMessageBox() : nullptr;
    if (!pMessageBox || !m_pTrcMessageQueue->CanDispatch())
        return nullptr;
    pMessageBox->ShowNotice(static_cast<u32>(*m_pTrcMessageQueue->GetFirstCode()), false);
    return pMessageBox;
}

void CKGameLoop::SetActive(bool a_bActive)
{
    if (m_bActive == a_bActive)
        return;
    m_bActive = a_bActive;
    CKAudioDevice& rAudioDevice = m_pSoundManager->m_AudioDevice;
    // Films also play while the world is frozen.
    if (CVideoManager* pVideoManager = Pages().m_pVideoManager)
        m_bActive ? pVideoManager->ResumeAll() : pVideoManager->PauseAll();
    if (!m_bActive)
    {
        m_bFrozenByDeactivation = m_pClock->GetTimer().IsRunning();
        if (!m_bFrozenByDeactivation)
            return;
        m_pClock->Freeze();
        m_fVolumeBeforeDeactivation = rAudioDevice.GetMasterVolume();
        rAudioDevice.SetMasterVolume(0.0f);
    }
    else if (m_bFrozenByDeactivation)
    {
        m_pClock->Run();
        rAudioDevice.SetMasterVolume(m_fVolumeBeforeDeactivation);
    }
}
