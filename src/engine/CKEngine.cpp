#include "engine/CKEngine.h"

#include "core/CKBlockPool.h"
#include "core/CKClass.h"
#include "core/CKCore.h"
#include "core/CKThread.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CLocManager.h"
#include "engine/app/CKAppConfig.h"
#include "platform/gfx/Device.h"

#include <memory>
#include <string>

namespace
{

// These two are always there, like the core itself.
const std::unique_ptr<CKCoreManager> s_pCoreManager = []
{
    InitCore();
    Pages().m_pAppConfig = &GetAppConfig();
    auto pCoreManager = std::make_unique<CKCoreManager>();
    Pages().m_pCoreManager = pCoreManager.get();
    return pCoreManager;
}();

constinit bool s_bEngineStarted = false;
std::string s_sBadFile;

} // namespace

i32 InitEngine(CKAppConfig& a_rConfig)
{
    InitMainThread();
    Pages().m_pGameLoop = CreateObject<CKGameLoop>();
    if (!GetGameLoop()) // the heap has said why
        return 0;
    const i32 result = GetGameLoop()->Init(a_rConfig);
    if (result != 1)
        return result;
    Pages().m_pLocManager = CreateObject<CLocManager>();
    if (!Pages().m_pLocManager)
        return 0;
    const bool bLoaded = Pages().m_pLoadingManager->LoadGameFile() == 1;
    s_sBadFile = Pages().m_pLoadingManager->GetRefusal();
    if (!bLoaded)
        return k_i32GameFileFailed;
    gfx::CompilePrograms();
    s_bEngineStarted = true;
    Pages().m_pGameManager->StartGame();
    s_sBadFile = Pages().m_pLoadingManager->GetRefusal(); // the first level's, or texts
    if (!s_sBadFile.empty())
        return k_i32GameFileFailed;
    GetGameLoop()->SetActive(true);
    return 1;
}

const std::string& GetBadFile()
{
    return s_sBadFile;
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
    Pages().m_pGameLoop = nullptr;
    DestroyObject(Pages().m_pLocManager);
    Pages().m_pLocManager = nullptr;
    Pages().m_pCoreManager->FreeUidTable();
    ShutdownMainThread();
    FreeBlockPools();
}

CKGameLoop* GetGameLoop()
{
    return Pages().m_pGameLoop;
}
