#include "render/CKPBuffer.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"
#include "platform/gfx/Camera.h"
#include "render/CKGraphic.h"
#include "render/CRenderList.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"

#include <algorithm>
#include <bit>

static const CKClassDescriptor<CKPBuffer> s_Descriptor;

namespace
{
struct WorkRaster
{
    i32 m_i32Level = 0;
    gfx::Ref<gfx::Raster> m_pRaster = nullptr;
};

struct Shared
{
    u32 m_ui32Users = 0;
    std::pair<i32, i32> m_PictureSize = {-1, -1}; // that the rasters were made for
    std::array<gfx::Ref<gfx::Raster>, CKPBuffer::k_i32LevelCount> m_apCopies;
    bool m_bOutdated = false;
    std::vector<WorkRaster> m_aWorkRasters;
    gfx::Ref<gfx::Texture> m_pTexture;
};
Shared s_Shared;

gfx::Ref<gfx::Raster> CreateRaster(i32 a_i32Level)
{
    constexpr i32 k_i32TinySide = 8;
    constexpr i32 k_i32Depth = 24;
    const auto getSide = [a_i32Level](i32 a_i32PictureSide)
    {
        if (a_i32Level == CKPBuffer::k_i32TinyLevel)
            return k_i32TinySide;
        return std::max(1, i32(std::bit_floor(u32(a_i32PictureSide))) / 2 >> a_i32Level);
    };
    return gfx::Raster::Create(gfx::RasterKind::CameraTexture, getSide(s_Shared.m_PictureSize.first),
                               getSide(s_Shared.m_PictureSize.second), k_i32Depth, true);
}
} // namespace

CKPBuffer::~CKPBuffer()
{
    Release();
}

void CKPBuffer::Unload()
{
    Release();
    m_pTexture = nullptr;
    Super::Unload();
}

void CKPBuffer::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pTexture);
    if (a_rIo.IsReading())
        Acquire();
}

void CKPBuffer::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

void CKPBuffer::Acquire()
{
    if (!std::exchange(m_bAcquired, true))
        ++s_Shared.m_ui32Users;
    if (m_pTexture)
        s_Shared.m_pTexture = m_pTexture;
}

void CKPBuffer::Release()
{
    if (!std::exchange(m_bAcquired, false) || --s_Shared.m_ui32Users != 0)
        return;
    if (s_Shared.m_pTexture)
        s_Shared.m_pTexture->SetRaster(nullptr);
    s_Shared = {};
}

void CKPBuffer::QueueForRender(const CRenderView& a_rView, f32)
{
    a_rView.m_raLists[k_ui32LateList].Add(*this);
}

void CKPBuffer::Draw(const CKTimer&)
{
    if (!m_bAcquired || !(Pages().m_pGraphic->m_ui32Caps & CKGraphic::k_ScaledCopy))
        return;
    gfx::Camera& rCamera = *gfx::Camera::GetCurrent();
    rCamera.End();
    UpdateRasters();
    Grab(*GetCopy(0));
    s_Shared.m_bOutdated = false;
    rCamera.Begin();
}

u32 CKPBuffer::RequestRaster(i32 a_i32Level)
{
    s_Shared.m_aWorkRasters.push_back({a_i32Level});
    return u32(s_Shared.m_aWorkRasters.size() - 1);
}

void CKPBuffer::UpdateRasters()
{
    const gfx::Raster& rPicture = *Pages().m_pViewManager->m_pCameraRaster;
    const std::pair size(rPicture.m_i32Width, rPicture.m_i32Height);
    const bool resized = std::exchange(s_Shared.m_PictureSize, size) != size;
    if (resized)
        for (i32 level = 0; level < k_i32LevelCount; ++level)
            s_Shared.m_apCopies[level] = CreateRaster(level);
    for (WorkRaster& rWork : s_Shared.m_aWorkRasters)
        if (resized || !rWork.m_pRaster)
            rWork.m_pRaster = CreateRaster(rWork.m_i32Level);
    if (s_Shared.m_pTexture)
        s_Shared.m_pTexture->SetRaster(s_Shared.m_apCopies[0]);
}

gfx::Raster* CKPBuffer::GetCopy(i32 a_i32Level)
{
    return s_Shared.m_apCopies[a_i32Level].Get();
}

gfx::Raster* CKPBuffer::GetWorkRaster(u32 a_ui32Index)
{
    const std::vector<WorkRaster>& raWork = s_Shared.m_aWorkRasters;
    return a_ui32Index < raWork.size() ? raWork[a_ui32Index].m_pRaster.Get() : nullptr;
}

void CKPBuffer::MarkCopyOutdated()
{
    s_Shared.m_bOutdated = GetCopy(0) != nullptr;
}

void CKPBuffer::RefreshCopy()
{
    if (std::exchange(s_Shared.m_bOutdated, false))
        Grab(*GetCopy(0));
}

void CKPBuffer::Grab(gfx::Raster& a_rTarget)
{
    gfx::CopyScaled(*Pages().m_pViewManager->m_pCameraRaster, a_rTarget);
}
