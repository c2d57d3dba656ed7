#include "camera/CKSrvCamera.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "render/CBackgroundManager.h"
#include "render/CKGraphic.h"
#include "render/CLightManager.h"
#include "render/CManager2dBase.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"

namespace
{
constexpr f32 k_fShortestBackground = 0.001f;

// What every pass begins with; its lists change what they need.
void SetPassStates(bool a_bFog, CKColour a_FogColor = {}, f32 a_fFogDensity = 0.0f)
{
    gfx::State& rState = gfx::GetState();
    rState = gfx::State();
    rState.m_bFog = a_bFog;
    rState.m_FogColour = a_FogColor;
    rState.m_fFogDensity = a_fFogDensity;
}
} // namespace

void CRenderer::Update(const CKTimer& a_rTimer)
{
    if (!m_pViewManager->m_pCameraRaster)
        return;
    for (CGraphicSubManagerBase* pManager : m_UpdateList)
        if (pManager->IsActive())
            pManager->Update(a_rTimer);
    SyncCameras();
    CKGraphic::AdvanceFrameStamp();
    QueueItems(a_rTimer);

    if (!(m_ui32Flags & k_SkipClear))
        m_pViewManager->ClearCamera(false);
    DrawBackground(a_rTimer);
    DrawWorld(a_rTimer);
    DrawOverlay(a_rTimer);
    m_pViewManager->m_pMainCamera->Show();
    m_ui32Flags &= ~k_ui32SkipFlags;
}

// What hangs from bones too gets its place, before the game's objects ask for it.
void CRenderer::Restart()
{
    CRenderLock lock;
    SyncCameras();
    for (CSGRootNode* pRoot : {m_pSceneRoot, m_pPersistentSceneRoot})
        if (pRoot)
            pRoot->UpdateWorldMatrices(false);
}

// Brings the scene's places up to date and puts the cameras where they belong.
void CRenderer::SyncCameras()
{
    CRenderLock lock;
    for (CSGRootNode* pRoot : {m_pSceneRoot, m_pPersistentSceneRoot})
        if (pRoot)
            pRoot->m_Frame.UpdateHierarchy();

    gfx::Frame& rFrame = m_pViewManager->m_pCameraNode->m_Frame;
    if ((rFrame.m_Modelling.flags & CKMatrix::k_ui32Orthonormal) != CKMatrix::k_ui32Orthonormal)
    {
        OrthonormalizeMatrix(rFrame.m_Modelling);
        rFrame.MarkDirty();
    }
    rFrame.UpdateHierarchy();
    InvertMatrix(m_ViewMatrix, rFrame.m_World);

    const gfx::Camera& rMain = *m_pViewManager->m_pMainCamera;
    m_fInvFarSquared = 1.0f / (rMain.m_fFar * rMain.m_fFar);
    gfx::Camera& rBackground = *m_pViewManager->m_pBackgroundCamera;
    rBackground.m_vWindow = rMain.m_vWindow;
    rBackground.m_fFar = GetBackgroundDistance();
    rBackground.m_fNear = rBackground.m_fFar * CViewManager::k_fNearPerFar;
}

// The current sector's, but not less than the first one's, which holds for the whole level.
f32 CRenderer::GetBackgroundDistance() const
{
    f32 fDistance = k_fShortestBackground;
    const auto choose = [&](const CKBackgroundRecord* a_pRecord, f32 a_fLeast)
    {
        if (a_pRecord && a_pRecord->m_fFarDistance != CKBackgroundRecord::k_fNoDistance &&
            a_pRecord->m_fFarDistance >= a_fLeast)
            fDistance = a_pRecord->m_fFarDistance;
    };
    choose(m_pBackgroundManager->GetRecord(0), 0.0f);
    choose(m_pBackgroundManager->GetCurrentRecord(), fDistance);
    return 2.0f * fDistance / (Pages().m_pSrvCamera->GetBackgroundFogDepth() * 0.01f);
}

// Fills the render lists with what is visible.
void CRenderer::QueueItems(const CKTimer& a_rTimer)
{
    const gfx::Camera& rMain = *m_pViewManager->m_pMainCamera;
    const auto queue = [&](CSGRootNode* a_pRoot, u32 a_ui32SkipFlag, const gfx::Camera& a_rCamera)
    {
        if (!a_pRoot || m_ui32Flags & a_ui32SkipFlag)
            return;
        CRenderLock lock;
        a_pRoot->QueueForRender({m_aRenderLists, a_rTimer, a_rCamera, rMain});
    };
    queue(m_pSceneRoot, k_SkipScene, rMain);
    for (CGraphicSubManagerBase* pManager : m_UpdateList)
        if (pManager->IsActive())
            pManager->QueueForRender({m_aRenderLists, a_rTimer, rMain}, CGraphicSubManagerBase::k_fAnyDistance);
    queue(m_pPersistentSceneRoot, k_SkipOverlay, *m_pViewManager->m_p2dCamera);
}

void CRenderer::DrawLists(u32 a_ui32First, u32 a_ui32End, const CKTimer& a_rTimer)
{
    m_pLightManager->SelectLightSet(nullptr, false);
    for (u32 i = a_ui32First; i < a_ui32End; ++i)
        if (!m_aRenderLists[i].IsEmpty())
            m_aRenderLists[i].Draw(a_rTimer, *m_pLightManager);
}

void CRenderer::ClearLists(u32 a_ui32First, u32 a_ui32End)
{
    for (u32 i = a_ui32First; i < a_ui32End; ++i)
        m_aRenderLists[i].Clear();
}

void CRenderer::DrawBackground(const CKTimer& a_rTimer)
{
    gfx::Camera& rCamera = *m_pViewManager->m_pBackgroundCamera;
    if (m_ui32Flags & k_SkipScene || !rCamera.Begin())
        ClearLists(k_ui32BackgroundLists, k_ui32MainLists);
    else
    {
        const CKBackgroundRecord* pRecord = m_pBackgroundManager->GetCurrentRecord();
        const bool bBand = pRecord && pRecord->m_ui32Mode == CKBackgroundRecord::k_HorizonBand;
        const CKSrvCamera& rSight = *Pages().m_pSrvCamera;
        SetPassStates(pRecord && !bBand && pRecord->m_ui32Flags & CKBackgroundRecord::k_BackgroundFog,
                      rSight.GetBackgroundFogColor(), rSight.GetBackgroundFogDensity());
        DrawLists(k_ui32BackgroundLists, k_ui32MainLists, a_rTimer);
        if (bBand)
            m_pBackgroundManager->DrawHorizonBand(m_BackgroundColor);
        rCamera.End();
    }
    if (!(m_ui32Flags & (k_SkipScene | k_SkipClear)))
        m_pViewManager->ClearCamera(true);
}

void CRenderer::DrawWorld(const CKTimer& a_rTimer)
{
    gfx::Camera& rCamera = *m_pViewManager->m_pMainCamera;
    if (m_ui32Flags & k_SkipScene || !rCamera.Begin())
    {
        ClearLists(k_ui32MainLists, k_ui32ListBehindVideo);
        return;
    }
    const CKBackgroundRecord* pRecord = m_pBackgroundManager->GetCurrentRecord();
    const u32 ui32FogFlags = CKBackgroundRecord::k_WorldFog | CKBackgroundRecord::k_NoWorldFog;
    const CKSrvCamera& rSight = *Pages().m_pSrvCamera;
    SetPassStates(pRecord && (pRecord->m_ui32Flags & ui32FogFlags) == CKBackgroundRecord::k_WorldFog,
                  rSight.GetFogColor(), rSight.GetFogDensity());
    DrawLists(k_ui32MainLists, k_ui32LateList, a_rTimer);
    DrawLists(k_ui32LateList, k_ui32ListBehindVideo, a_rTimer);
    rCamera.End();
}

void CRenderer::DrawOverlay(const CKTimer& a_rTimer)
{
    m_pManager2d->RenderPending();

    // A film hides the world; what it leaves free is black.
    const bool bBars = m_pVideoManager->HasLetterboxedVideo();
    const bool bKeepWorld =
        m_pVideoManager->HasLoadingVideo() || !(bBars || m_ui32Flags & (k_SkipOverlay | k_SkipClear));
    const CKColour clearColor = m_pViewManager->m_ClearColor;
    if (bBars)
        m_pViewManager->m_ClearColor = {0, 0, 0, 255};
    m_pViewManager->ClearCamera(bKeepWorld);
    m_pViewManager->m_ClearColor = clearColor;

    gfx::Camera& rCamera = *m_pViewManager->m_p2dCamera;
    if (!rCamera.Begin())
    {
        ClearLists(k_ui32ListBehindVideo, k_ui32RenderListCount);
        return;
    }
    const auto draw = [&](u32 a_ui32First, u32 a_ui32End)
    {
        SetPassStates(false);
        if (m_ui32Flags & k_SkipOverlay)
            ClearLists(a_ui32First, a_ui32End);
        else
            DrawLists(a_ui32First, a_ui32End, a_rTimer);
    };
    draw(k_ui32ListBehindVideo, k_ui32ListsOverVideo);
    m_pVideoManager->Draw(a_rTimer);
    draw(k_ui32ListsOverVideo, k_ui32RenderListCount);
    m_pManager2d->UpdateMenus(a_rTimer);
    rCamera.End();
}
