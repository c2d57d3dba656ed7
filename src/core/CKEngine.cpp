#include "core/CKEngine.h"

#include "core/CKBlockPool.h"
#include "core/CKClass.h"
#include "core/CKCoreManager.h"
#include "core/CKFileManager.h"
#include "core/CKGameLoop.h"
#include "core/CKGameManagerBase.h"
#include "core/CKLoadingManager.h"
#include "core/CKMemoryManager.h"
#include "core/CKThread.h"
#include "core/CLocManager.h"
#include "core/app/CKAppConfig.h"
#include "platform/gfx/Device.h"

#include <cstdio>
#include <memory>

namespace
{

// In the order in which they need each other. No constructor may rely on another static object: none has to exist yet.
struct CoreObjects
{
    CoreObjects()
    {
        CKYellowPages::SetInstance(&m_Pages);
        m_Pages.SetAppConfig(&GetAppConfig());
        m_Pages.SetClassRegistry(&m_ClassRegistry);
        m_pCoreManager = std::make_unique<CKCoreManager>();
        m_Pages.SetCoreManager(m_pCoreManager.get());
        m_pFileManager = std::make_unique<CKFileManager>();
        m_Pages.SetFileManager(m_pFileManager.get());
    }

    ~CoreObjects()
    {
        m_pFileManager.reset();
        m_Pages.SetFileManager(nullptr);
        m_pCoreManager.reset();
        m_Pages.SetCoreManager(nullptr);
        CKYellowPages::SetInstance(nullptr);
    }

    CKYellowPages m_Pages;
    CKClassRegistry m_ClassRegistry;
    std::unique_ptr<CKCoreManager> m_pCoreManager;
    std::unique_ptr<CKFileManager> m_pFileManager;
};

constinit std::unique_ptr<CoreObjects> s_pCoreObjects;
constinit bool s_bEngineStarted = false;

} // namespace

void InitCoreOnce()
{
    if (CKYellowPages::Get())
        return;
    CreateMemoryManager();
    if (!k_bSystemHeap)
        GetMemoryManager().AddHeap(CKMemoryPool::k_ui32LargestRegion);
    InitBlockPools();
    s_pCoreObjects = std::make_unique<CoreObjects>();
}

void InitCore()
{
    InitCoreOnce();
}

void ShutdownCore()
{
    s_pCoreObjects.reset();
    GetMemoryManager().Release();
    DestroyMemoryManager();
}

i32 InitEngine(CKAppConfig& a_rConfig)
{
    InitMainThread();
    Pages().SetGameLoop(CreateObject<CKGameLoop>());
    if (!GetGameLoop()) // the heap has said why
        return 0;
    const i32 result = GetGameLoop()->Init(a_rConfig);
    if (result != 1)
    {
        if (result != CKGameLoop::k_i32RendererFailed) // which has a message box
            std::fputs("A part of the engine can't start.\n", stderr);
        return result;
    }
    Pages().SetLocManager(CreateObject<CLocManager>());
    if (!Pages().m_pLocManager || Pages().m_pLoadingManager->LoadGameFile() != 1) // the loader says why, too
        return 0;
    gfx::CompilePrograms();
    s_bEngineStarted = true;
    Pages().m_pGameManager->StartGame();
    GetGameLoop()->SetActive(true);
    return 1;
}

bool IsEngineStarted()
{
    return s_bEngineStarted;
}

bool TickEngine()
{
    return GetGameLoop()->RunFrame();
}

void ShutdownEngine()
{
    s_bEngineStarted = false;
    if (CKLoadingManager* const pLoadingManager = Pages().m_pLoadingManager)
    {
        pLoadingManager->UnloadAll();
        pLoadingManager->FreeGameObjects();
    }
    if (GetGameLoop())
        GetGameLoop()->Shutdown();
    DestroyObject(GetGameLoop());
    Pages().SetGameLoop(nullptr);
    DestroyObject(Pages().m_pLocManager);
    Pages().SetLocManager(nullptr);
    Pages().m_pCoreManager->FreeUidTable();
    ShutdownMainThread();
    FreeBlockPools();
}

CKGameLoop* GetGameLoop()
{
    return Pages().m_pGameLoop;
}
