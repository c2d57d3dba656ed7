#include "render/CViewManager.h"

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKUtils.h"
#include "engine/app/CKAppConfig.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "render/CManager2dBase.h"
#include "render/CSGMovable.h"
#include "render/CVideoManager.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr u32 k_ui32RasterFailed = 0x10003;
constexpr f32 k_fReferenceHeight = 0.75f; // of a 4:3 picture that is 1 wide
} // namespace

CViewManager::CViewManager(CKAppConfig& a_rConfig)
    : m_pMainCamera(std::make_unique<gfx::Camera>())
    , m_p2dCamera(std::make_unique<gfx::Camera>())
    , m_pBackgroundCamera(std::make_unique<gfx::Camera>())
    , m_pCameraNode(CreateObject<CSGMovable>())
    , m_rConfig(a_rConfig)
    , m_p2dFrame(std::make_unique<gfx::Frame>())
{
    Pages().m_pViewManager = this;
    ResetClearColor();
    m_pMainCamera->m_pFrame = &m_pCameraNode->m_Frame;
    m_pBackgroundCamera->m_pFrame = &m_pCameraNode->m_Frame;

    // Looks at the unit square, 1 away.
    SetMatrixPosition(m_p2dFrame->m_Modelling, {0.5f, 0.5f, -1.0f});
    m_p2dFrame->MarkDirty();
    m_p2dFrame->UpdateHierarchy();
    m_p2dCamera->m_pFrame = m_p2dFrame.get();
    m_p2dCamera->m_vWindow = {0.5f, 0.5f};
    m_p2dCamera->m_fNear = 0.01f;
    m_p2dCamera->m_fFar = 1000.0f;
    m_p2dCamera->m_bRightIsRight = true;

    CreateRasters();
    SetFieldOfView(m_fFieldOfView, true, true);
    m_bDeviceGamma = gfx::GetCaps().m_bGammaRamp;
    SetGamma(m_fGamma);
    ClearAndShow(m_rConfig.m_BackColor);
}

CViewManager::~CViewManager()
{
    StopLoadingThread();
    DestroyObject(m_pCameraNode);
    Pages().m_pViewManager = nullptr;
}

i32 CViewManager::CreateRasters()
{
    const i32 i32Width = m_rConfig.m_i32Width;
    const i32 i32Height = m_rConfig.m_i32Height;
    m_pCameraRaster = gfx::Raster::Create(gfx::RasterKind::Camera, i32Width, i32Height, m_rConfig.m_i32Depth);
    m_pDepthRaster = gfx::Raster::Create(gfx::RasterKind::Depth, i32Width, i32Height);
    for (gfx::Camera* pCamera : {m_pMainCamera.get(), m_p2dCamera.get(), m_pBackgroundCamera.get()})
        pCamera->SetRasters(m_pCameraRaster, m_pDepthRaster);
    const CKVector2 vShape = m_pCameraRaster ? GetPictureSize() : CKVector2{1.0f, k_fReferenceHeight};
    m_fAspect = vShape.y / vShape.x;
    m_fScreenAspect = vShape.x / vShape.y;
    const bool bNoSize = i32Width == 0 || i32Height == 0;
    return m_pCameraRaster || bNoSize ? 1 : i32(k_ui32RasterFailed);
}

i32 CViewManager::RecreateRasters()
{
    if (!m_pCameraRaster || m_pCameraRaster->m_i32Width != m_rConfig.m_i32Width ||
        m_pCameraRaster->m_i32Height != m_rConfig.m_i32Height)
        if (const i32 i32Result = CreateRasters(); i32Result != 1)
            return i32Result;
    SetFieldOfView(m_fFieldOfView, true, true);
    if (CManager2dBase::Get())
        CManager2dBase::Get()->RequestRender(*m_pMainCamera);
    return 1;
}

void CViewManager::SetAspectRatio(f32)
{
    SetFieldOfView(m_fFieldOfView, true, true);
    if (CManager2dBase::Get())
        CManager2dBase::Get()->m_bLayoutPending = true;
}

void CViewManager::SetFieldOfView(f32 a_fDegrees, bool a_bForced, bool a_bAspectCorrected)
{
    constexpr f32 k_fSameDegrees = 0.001f;
    if (!m_pCameraRaster || (!a_bForced && std::abs(m_fFieldOfView - a_fDegrees) < k_fSameDegrees))
        return;
    m_fFieldOfView = a_fDegrees;
    const f32 fHalf = std::tan(a_fDegrees * k_fDegreesToRadians * 0.5f);
    const f32 fHeight = a_bAspectCorrected ? k_fReferenceHeight : m_fAspect;
    m_pMainCamera->m_vWindow = {fHalf * fHeight / m_fAspect, fHalf * fHeight};
}

void CViewManager::SetClipPlanes(f32 a_fFar, bool a_bDeriveNear, f32 a_fNear)
{
    constexpr f32 k_fNearestFar = 1.0f;
    constexpr f32 k_fFarthestNear = 0.99f;
    m_fFarClip = std::max(a_fFar, k_fNearestFar);
    m_pMainCamera->m_fFar = m_fFarClip;
    m_pMainCamera->m_fNear = std::min(a_bDeriveNear ? m_fFarClip * k_fNearPerFar : a_fNear, k_fFarthestNear);
}

void CViewManager::SetClearColor(CKColour a_Color)
{
    m_ClearColor = {a_Color.r, a_Color.g, a_Color.b, 0};
}

void CViewManager::ResetClearColor()
{
    SetClearColor(m_rConfig.m_BackColor);
}

void CViewManager::ClearCamera(bool a_bDepthOnly)
{
    m_pMainCamera->Clear(m_ClearColor, !a_bDepthOnly, true);
    // A colour that the game has chosen goes with its level.
    if (Pages().m_pClock->GetTimer().m_i32Mode == CKTimer::k_Paused)
        ResetClearColor();
}

void CViewManager::ClearAndShow(CKColour a_Color)
{
    if (m_pMainCamera->Clear(a_Color, true, true))
        m_pMainCamera->Show();
}

CKVector2 CViewManager::GetPictureSize() const
{
    if (!m_pCameraRaster)
        return {};
    return {static_cast<f32>(m_pCameraRaster->m_i32Width), static_cast<f32>(m_pCameraRaster->m_i32Height)};
}

const CKVector2& CViewManager::GetViewWindow() const
{
    return m_pMainCamera->m_vWindow;
}

bool CViewManager::ProjectToScreen(const CKVector3& a_vPoint, CKVector2& a_rvScreen, bool a_bPixels) const
{
    constexpr f32 k_fLeastDepth = 0.000001f;
    if (!m_pCameraRaster)
        return false;
    const CKVector3 vView = TransformPoint(m_pMainCamera->GetView(), a_vPoint);
    const f32 fDepth = vView.z == 0.0f ? std::copysign(k_fLeastDepth, vView.z) : vView.z;
    const CKVector2 vSize = a_bPixels ? GetPictureSize() : CKVector2{1.0f, 1.0f};
    a_rvScreen = {vView.x / fDepth * vSize.x, vView.y / fDepth * vSize.y};
    return true;
}

CKRay CViewManager::ScreenPointToRay(const CKVector2& a_vPixels) const
{
    if (!m_pCameraRaster)
        return {};
    const f32 fX = a_vPixels.x / GetPictureSize().x;
    const f32 fY = a_vPixels.y / GetPictureSize().y;
    const auto aCorners = m_pMainCamera->GetCorners();
    const auto getPoint = [&](u32 a_ui32TopLeft) // of the near or the far plane
    {
        const CKVector3* pCorners = &aCorners[a_ui32TopLeft];
        return MixVector3(MixVector3(pCorners[0], pCorners[1], fX), MixVector3(pCorners[3], pCorners[2], fX), fY);
    };
    const CKVector3 vNear = getPoint(0);
    return {vNear, getPoint(4) - vNear};
}
