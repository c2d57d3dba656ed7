#include "render/CRenderer.h"

#include "core/CKClass.h"
#include "core/CKThread.h"
#include "engine/app/CKAppConfig.h"
#include "render/CBackgroundManager.h"
#include "render/CCloneManager.h"
#include "render/CKGraphic.h"
#include "render/CLightManager.h"
#include "render/CManager2dBase.h"
#include "render/CSGRootNode.h"
#include "render/CSpawnManager.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CRenderer> s_Descriptor;

namespace
{
// Of the game's managers.
constexpr CKFullClassId k_Manager2d = MakeFullClassId(13, 16);
constexpr CKFullClassId k_FlashManager = MakeFullClassId(13, 28);

CKMutex s_Mutex;
} // namespace

CRenderer::CRenderer()
    : m_pCloneManager(CreateObject<CCloneManager>())
    , m_pManager2d(static_cast<CManager2dBase*>(CreateObjectById(k_Manager2d)))
    , m_pBackgroundManager(CreateObject<CBackgroundManager>())
    , m_pLightManager(CreateObject<CLightManager>())
    , m_pFlashManager(static_cast<CKBaseObject*>(CreateObjectById(k_FlashManager)))
    , m_pVideoManager(CreateObject<CVideoManager>())
    , m_pSpawnManager(CreateObject<CSpawnManager>())
{
}

CRenderer::~CRenderer()
{
    for (CKBaseObject* pManager :
         std::initializer_list<CKBaseObject*>{m_pManager2d, m_pCloneManager, m_pBackgroundManager, m_pFlashManager,
                                              m_pLightManager, m_pVideoManager, m_pSpawnManager})
        DestroyObject(pManager);
}

void CRenderer::Init(CKAppConfig& a_rConfig)
{
    m_pViewManager = std::make_unique<CViewManager>(a_rConfig);
    m_pManager2d->Init();
}

void CRenderer::Shutdown()
{
    if (!m_pViewManager)
        return;
    m_pManager2d->Shutdown();
    m_pViewManager.reset();
}

void CRenderer::Lock()
{
    s_Mutex.lock();
}

void CRenderer::Unlock()
{
    s_Mutex.unlock();
}

void CRenderer::Unload()
{
    m_pSceneRoot = nullptr;
    m_pPersistentSceneRoot = nullptr;
    PublishSceneRoots();
    m_UpdateList.clear();
}

void CRenderer::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    std::vector<CGraphicSubManagerBase*> apManagers = m_UpdateList;
    a_rIo.Fields(m_pSceneRoot, m_pPersistentSceneRoot, m_BackgroundColor);
    a_rIo.Unused<f32>(0.8f);
    a_rIo.Fields(m_ui32Flags);
    a_rIo.Counted<u32>(apManagers);
    if (!a_rIo.IsReading())
        return;
    m_ui32Flags &= ~k_ui32SkipFlags;
    for (CGraphicSubManagerBase* pManager : apManagers)
        if (pManager)
            AddUpdateManager(*pManager);
    PublishSceneRoots();
}

void CRenderer::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    m_pBackgroundManager->HideAll();
    RemoveUpdateManager(*m_pVideoManager);
    AddUpdateManager(*m_pVideoManager);
}

void CRenderer::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        for (CKBaseObject* pObject :
             std::initializer_list<CKBaseObject*>{m_pSceneRoot, m_pPersistentSceneRoot, m_pFlashManager})
            if (pObject)
                pObject->RegisterForSave(a_eSave);
    for (CGraphicSubManagerBase* pManager : m_UpdateList)
        pManager->RegisterForSave(a_eSave);
}

void CRenderer::PublishSceneRoots()
{
    Pages().m_pSceneRoot = m_pSceneRoot;
    Pages().m_pPersistentSceneRoot = m_pPersistentSceneRoot;
}

void CRenderer::AddUpdateManager(CGraphicSubManagerBase& a_rManager)
{
    if (std::ranges::find(m_UpdateList, &a_rManager) == m_UpdateList.end())
        m_UpdateList.push_back(&a_rManager);
}

void CRenderer::RemoveUpdateManager(CGraphicSubManagerBase& a_rManager)
{
    std::erase(m_UpdateList, &a_rManager);
}

bool CRenderer::IsSceneDrawn()
{
    return !(Pages().m_pGraphic->m_pRenderer->m_ui32Flags & k_SkipScene);
}

bool CRenderer::IsOverlayDrawn()
{
    return !(Pages().m_pGraphic->m_pRenderer->m_ui32Flags & k_SkipOverlay);
}
