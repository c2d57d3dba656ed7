#include "ui/CManager2d.h"

#include "core/CKClass.h"
#include "platform/gfx/Image.h"
#include "render/COverlayStates.h"
#include "render/CRenderList.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"
#include "ui/CMenuManager.h"
#include "ui/CScene2d.h"
#include "ui/FontIo.h"
#include "ui/movie/CKFlashManager.h"

static const CKClassDescriptor<CManager2d> s_Descriptor;

void CManager2d::Init()
{
    Pages().m_pManager2d = this;
    m_bLayoutPending = true;
}

void CManager2d::Shutdown()
{
    Unload();
    Pages().m_pManager2d = nullptr;
}

void CManager2d::Unload()
{
    Super::Unload();
    m_pMessageBox = &m_StandInBox;
    m_pMenuManager = nullptr;
    m_pSceneA = m_pSceneB = m_pSceneC = m_pSceneD = nullptr;
    ReleaseFonts();
}

void CManager2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
        a_rIo.Unused<u32>();
    else if (a_rIo.IsIn(CKLoadContext::LevelTexts))
        TransferFonts(a_rIo);
    else if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pMenuManager, m_pSceneB, m_pSceneC, m_pSceneA, m_pSceneD);
    m_bLayoutPending = true;
}

void CManager2d::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level && m_pMenuManager && m_pMenuManager->m_pMessageBox)
        m_pMessageBox = m_pMenuManager->m_pMessageBox;
}

// The level's menu manager.
bool CManager2d::FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32, CKRegisteredBase*& a_rpObject)
{
    if (!m_pMenuManager || MakeFullClassId(a_ui32Category, a_ui32ClassId) != CMenuManager::k_FullClassId)
        return false;
    a_rpObject = m_pMenuManager;
    return true;
}

void CManager2d::OnLevelStop()
{
    Pages().m_pFlashManager->StopAllPlaying();
}

void CManager2d::RequestRender(gfx::Camera&)
{
    m_bLayoutPending = true;
}

void CManager2d::RenderPending()
{
    const CViewManager& rView = *Pages().m_pViewManager;
    if (!m_bLayoutPending || !rView.m_pCameraRaster)
        return;
    m_bLayoutPending = false;
    m_fAspect = rView.m_fScreenAspect;
    gfx::GetCanvas().SetIdentity();
    gfx::GetCanvas().SetMetric(m_fAspect, 1.0f);
    NotifyEvent(CEvent2d::k_Layout, true);
    Pages().m_pFlashManager->LayoutAll();
}

void CManager2d::UpdateMenus(const CKTimer& a_rTimer)
{
    RenderPending();
    if (m_pMenuManager && m_pMenuManager->m_pMessageBox)
        m_pMenuManager->m_pMessageBox->Render(a_rTimer);
}

void CManager2d::OnLanguageLoaded(u32, u32)
{
    NotifyEvent(CEvent2d::k_FontsLoaded, true);
    NotifyEvent(CEvent2d::k_TextsChanged, true);
}

void CManager2d::OnLanguageUnloading()
{
    ReleaseFonts();
}

bool CManager2d::IsActive()
{
    return CRenderer::IsOverlayDrawn();
}

void CManager2d::Update(const CKTimer& a_rTimer)
{
    const u32 pending = std::exchange(m_ui32PendingEvents, 0);
    for (u32 i = 0; i < CEvent2d::k_KindCount; ++i)
        if (pending & 1u << i)
            NotifyEvent(CEvent2d::Kind(i), true);
    Pages().m_pFlashManager->UpdateAll(a_rTimer);
}

void CManager2d::QueueForRender(const CRenderView& a_rView, f32)
{
    const std::pair<CGraphicSubManagerBase*, u32> aItems[] = {
        {m_pSceneA, k_ui32ListBehindVideo}, {this, k_ui32ListsOverVideo}, {m_pSceneD, k_ui32ListOverAll}};
    for (const auto& [pItem, list] : aItems)
        if (pItem)
            a_rView.m_raLists[list].Add(*pItem);
}

void CManager2d::Draw(const CKTimer& a_rTimer)
{
    if (m_pSceneC)
        m_pSceneC->Draw(a_rTimer);
    {
        const COverlayStates states(GetBlendFactors(CDrawMode::Blended));
        Pages().m_pFlashManager->RenderAll(a_rTimer);
    }
    if (m_pMenuManager)
        m_pMenuManager->Draw(a_rTimer);
    if (m_pSceneB)
        m_pSceneB->Draw(a_rTimer);
}

void CManager2d::NotifyEvent(CEvent2d::Kind a_eKind, bool a_bImmediately)
{
    CEvent2d event = {.m_eKind = a_eKind};
    if (a_bImmediately)
        NotifyNow(event);
    else
        m_ui32PendingEvents |= 1u << a_eKind;
}

void CManager2d::NotifyNow(CEvent2d& a_rEvent)
{
    CScene2d* const pMenuScene = m_pMenuManager ? m_pMenuManager->m_pScene : nullptr;
    for (CScene2d* pScene : {m_pSceneB, m_pSceneD, pMenuScene, m_pSceneC, m_pSceneA})
        if (pScene)
            pScene->TellWidgets(a_rEvent);
    if (a_rEvent.m_eKind == CEvent2d::k_FontsLoaded)
        Pages().m_pFlashManager->ApplyFontsAll();
    else if (a_rEvent.m_eKind == CEvent2d::k_TextsChanged)
        Pages().m_pFlashManager->RefreshTextsAll();
}
