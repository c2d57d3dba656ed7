#include "render/CKGraphic.h"

#include "core/CKClass.h"
#include "core/CKMemoryManager.h"
#include "engine/CKSavingManager.h"
#include "engine/app/CKAppConfig.h"
#include "platform/Window.h"
#include "platform/gfx/Device.h"
#include "render/CAnimationManager.h"
#include "render/CBackgroundManager.h"
#include "render/CCloneManager.h"
#include "render/CLightManager.h"
#include "render/CManager2dBase.h"
#include "render/CRasterManager.h"
#include "render/CRenderer.h"
#include "render/CSGMovable.h"
#include "render/CShaderManager.h"
#include "render/CSpawnManager.h"
#include "render/CVideoManager.h"
#include "render/CViewManager.h"

static const CKClassDescriptor<CKGraphic> s_Descriptor;

CKGraphic::CKGraphic()
    : m_pRenderer(CreateObject<CRenderer>())
    , m_pRasterManager(std::make_unique<CRasterManager>())
    , m_pAnimationManager(CreateObject<CAnimationManager>())
{
}

CKGraphic::~CKGraphic()
{
    DestroyObject(m_pRenderer);
    DestroyObject(m_pAnimationManager);
}

i32 CKGraphic::Init(CKAppConfig& a_rConfig)
{
    if (!gfx::Start(a_rConfig.m_hWnd->GetHandle()))
        return k_i32DeviceFailed;
    ChooseVideoMode(a_rConfig);
    ProbeCapabilities();
    m_pShaderManager = CreateObject<CShaderManager>();
    Pages().m_pRasterManager = m_pRasterManager.get();
    Pages().m_pAnimationManager = m_pAnimationManager;
    return 1;
}

void CKGraphic::Shutdown()
{
    m_pRenderer->Shutdown();
    DestroyObject(std::exchange(m_pShaderManager, nullptr));
    Pages().m_pRasterManager = nullptr;
    Pages().m_pAnimationManager = nullptr;
    gfx::Stop();
}

void CKGraphic::ProbeCapabilities()
{
    constexpr u64 k_ui64LeastTextureMemory = 32 << 20;
    const gfx::Caps& rCaps = gfx::GetCaps();
    const bool bMipMaps = rCaps.m_bMipMaps && rCaps.m_ui64TextureMemory > k_ui64LeastTextureMemory;
    const std::pair<bool, Cap> aCaps[] = {{rCaps.m_bLinearFilter, k_LinearFilter},
                                          {bMipMaps, k_MipMaps},
                                          {bMipMaps && rCaps.m_bLinearMipMaps, k_LinearMipMaps},
                                          {rCaps.m_bAnySizeTextures, k_AnySizeTextures},
                                          {rCaps.m_bScaledCopy, k_ScaledCopy}};
    m_ui32Caps = 0;
    for (const auto& [bHas, eCap] : aCaps)
        if (bHas)
            m_ui32Caps |= eCap;
}

void CKGraphic::CreateRenderer(CKAppConfig& a_rConfig)
{
    m_pRenderer->Init(a_rConfig);
}

void CKGraphic::RestartRenderer()
{
    m_pRenderer->Restart();
}

i32 CKGraphic::RecreateRasters()
{
    return m_pRenderer->m_pViewManager ? m_pRenderer->m_pViewManager->RecreateRasters() : 0;
}

void CKGraphic::Update(const CKTimer& a_rTimer)
{
    m_pRenderer->Update(a_rTimer);
    if (const std::optional<CKColour> signal = GetMemoryManager().TakeFailureSignal())
        m_pRenderer->m_pViewManager->ClearAndShow(*signal);
}

void CKGraphic::AdvanceFrameStamp()
{
    constexpr u16 k_ui16Last = 0xFFFE;
    s_ui16FrameStamp = s_ui16FrameStamp == k_ui16Last ? 1 : s_ui16FrameStamp + 1;
}

void CKGraphic::OnLevelStop()
{
    m_pRenderer->m_pVideoManager->StopAll();
    m_pRenderer->m_pManager2d->OnLevelStop();
    m_pRenderer->m_pSpawnManager->OnLevelStop();
}

void CKGraphic::Freeze()
{
    m_pRenderer->m_pVideoManager->PausePlaying();
}

void CKGraphic::Unfreeze()
{
    m_pRenderer->m_pVideoManager->ResumePlaying();
}

void CKGraphic::OnSectorLoadedEarly(u32 a_ui32Sector)
{
    m_pRenderer->m_pSpawnManager->OnSectorLoadedEarly(a_ui32Sector);
}

void CKGraphic::OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused)
{
    m_pRenderer->m_pManager2d->OnLanguageLoaded(a_ui32Value, a_ui32Unused);
    m_pRenderer->m_pVideoManager->OnLanguageChanged(a_ui32Value, a_ui32Unused);
}

void CKGraphic::OnLanguageUnloading()
{
    m_pRenderer->m_pManager2d->OnLanguageUnloading();
}

void CKGraphic::Unload()
{
    m_pRasterManager->Release();
    m_pRenderer->Unload();
    if (m_pShaderManager)
        m_pShaderManager->Unload();
}

void CKGraphic::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Game))
        return;
    m_pRenderer->TransferBody(a_rIo);
    m_pRasterManager->TransferBody(a_rIo);
}

void CKGraphic::AfterLoad(CKLoadContext a_eContext)
{
    m_pRenderer->AfterLoad(a_eContext);
}

void CKGraphic::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level || a_eSave == CKLoadContext::LevelTexts)
        Pages().m_pSavingManager->AddObject(this);
    if (a_eSave == CKLoadContext::Level)
        m_pAnimationManager->RegisterForSave(a_eSave);
    m_pRenderer->RegisterForSave(a_eSave);
}

bool CKGraphic::FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject)
{
    const CRenderer& rRenderer = *m_pRenderer;
    CSGMovable* pCameraNode = rRenderer.m_pViewManager ? rRenderer.m_pViewManager->m_pCameraNode : nullptr;
    for (CKRegisteredBase* pObject : std::initializer_list<CKRegisteredBase*>{
             pCameraNode, rRenderer.m_pCloneManager, m_pAnimationManager, rRenderer.m_pManager2d,
             rRenderer.m_pBackgroundManager, rRenderer.m_pFlashManager, rRenderer.m_pLightManager,
             rRenderer.m_pVideoManager, rRenderer.m_pSpawnManager})
        if (pObject && pObject->GetFullClassId() == MakeFullClassId(a_ui32Category, a_ui32ClassId))
        {
            a_rpObject = pObject;
            return true;
        }
    return rRenderer.m_pManager2d->FindObject(a_ui32Category, a_ui32ClassId, a_ui32Index, a_rpObject);
}
