#pragma once

// Draws a picture per frame: the far background, the world, then everything flat in front of them.

#include "render/CRenderList.h"

#include <memory>
#include <vector>

class CBackgroundManager;
class CCloneManager;
class CLightManager;
class CManager2dBase;
class CSGRootNode;
class CSpawnManager;
class CVideoManager;
class CViewManager;

class CRenderer : public CKClass<CRenderer, CKBaseObject, 13, 1>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    enum Flag : u32
    {
        // The next picture leaves these out.
        k_SkipScene = 1 << 1,
        k_SkipOverlay = 1 << 2,
        k_SkipClear = 1 << 3,
    };
    static constexpr u32 k_ui32SkipFlags = k_SkipScene | k_SkipOverlay | k_SkipClear;

    CRenderer();
    ~CRenderer() override;

    void Init(CKAppConfig& a_rConfig);
    void Shutdown();
    void Restart();                       // a level has started
    void Update(const CKTimer& a_rTimer); // one picture

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    // Who changes the scene while it may be drawn holds this mutex: `CRenderLock lock;`. It may be taken repeatedly.
    static void Lock();
    static void Unlock();

    // The next picture shows the world; it shows what is flat.
    static bool IsSceneDrawn();
    static bool IsOverlayDrawn();

    void AddUpdateManager(CGraphicSubManagerBase& a_rManager);
    void RemoveUpdateManager(CGraphicSubManagerBase& a_rManager);

    CSGRootNode* m_pSceneRoot = nullptr;
    CSGRootNode* m_pPersistentSceneRoot = nullptr;     // of objects that outlive a level
    CKColour m_BackgroundColor;                        // of the horizon band
    u32 m_ui32Flags = 0;                               // Flag
    std::vector<CGraphicSubManagerBase*> m_UpdateList; // updated and queued every frame, the films last
    f32 m_fInvFarSquared = 0.0f; // of the main camera; turns squared distances into sort keys from 0 to 1
    CKMatrix m_ViewMatrix;       // the world as the main camera stands in it

    std::unique_ptr<CViewManager> m_pViewManager; // from Init to Shutdown
    CCloneManager* const m_pCloneManager;
    CManager2dBase* const m_pManager2d;
    CBackgroundManager* const m_pBackgroundManager;
    CLightManager* const m_pLightManager;
    CKBaseObject* const m_pFlashManager; // plays movies, for the manager of 2D
    CVideoManager* const m_pVideoManager;
    CSpawnManager* const m_pSpawnManager;
    CRenderLists m_aRenderLists;

private:
    void PublishSceneRoots();
    void SyncCameras();
    f32 GetBackgroundDistance() const;
    void QueueItems(const CKTimer& a_rTimer);
    void DrawBackground(const CKTimer& a_rTimer);
    void DrawWorld(const CKTimer& a_rTimer);
    void DrawOverlay(const CKTimer& a_rTimer);
    // From the first up to the end, which is not one of them.
    void DrawLists(u32 a_ui32First, u32 a_ui32End, const CKTimer& a_rTimer);
    void ClearLists(u32 a_ui32First, u32 a_ui32End);
};

struct CRenderLock
{
    CRenderLock() { CRenderer::Lock(); }
    ~CRenderLock() { CRenderer::Unlock(); }
    CRenderLock(const CRenderLock&) = delete;
    CRenderLock& operator=(const CRenderLock&) = delete;
};
