// The display's settings: video modes and anti-aliasing.

#include "core/CKYellowPages.h"
#include "engine/app/CKAppConfig.h"
#include "platform/gfx/Device.h"
#include "render/CKGraphic.h"

#include <algorithm>

namespace
{
f32 GetRatio(const gfx::VideoMode& a_rMode)
{
    return static_cast<f32>(a_rMode.m_i32Width) / static_cast<f32>(a_rMode.m_i32Height);
}
} // namespace

u32 CKGraphic::FindVideoMode(std::span<const gfx::VideoMode> a_aModes, const gfx::VideoMode& a_rWish)
{
    if (const auto same = std::ranges::find(a_aModes, a_rWish); same != a_aModes.end())
        return static_cast<u32>(same - a_aModes.begin());
    for (const bool bAnyShape : {false, true})
    {
        u32 ui32Best = 0;
        i32 i32BestWidth = k_i32WidestTooSmall;
        for (u32 i = 0; i < a_aModes.size(); ++i)
        {
            const gfx::VideoMode& rMode = a_aModes[i];
            if (rMode.m_i32Depth == a_rWish.m_i32Depth && rMode.m_bExclusive == a_rWish.m_bExclusive &&
                rMode.m_i32Width > i32BestWidth && rMode.m_i32Width < a_rWish.m_i32Width &&
                (bAnyShape || GetRatio(rMode) == GetRatio(a_rWish)))
            {
                ui32Best = i;
                i32BestWidth = rMode.m_i32Width;
            }
        }
        if (i32BestWidth > k_i32WidestTooSmall)
            return ui32Best;
    }
    return 0;
}

void CKGraphic::ChooseVideoMode(CKAppConfig& a_rConfig)
{
    if (a_rConfig.m_bFullScreen)
    {
        gfx::VideoMode wish = gfx::GetVideoModes().front();
        wish.m_i32Width = std::min(wish.m_i32Width, a_rConfig.m_i32Width);
        wish.m_i32Height = std::min(wish.m_i32Height, a_rConfig.m_i32Height);
        wish.m_bExclusive = true;
        gfx::SetVideoMode(FindVideoMode(gfx::GetVideoModes(), wish));
    }
    StoreScreenSize(a_rConfig);
}

void CKGraphic::StoreScreenSize(CKAppConfig& a_rConfig) const
{
    i32 i32Width = 0;
    i32 i32Height = 0;
    GetVideoModeInfo(GetCurrentVideoModeIndex(), i32Width, i32Height, a_rConfig.m_i32Depth);
    if (!IsFullScreen())
        return; // the window tells its size itself
    a_rConfig.m_i32Width = i32Width;
    a_rConfig.m_i32Height = i32Height;
}

bool CKGraphic::IsFullScreen() const
{
    return gfx::GetVideoModes()[gfx::GetVideoMode()].m_bExclusive;
}

i32 CKGraphic::GetLastVideoModeIndex() const
{
    return static_cast<i32>(gfx::GetVideoModes().size()) - 1;
}

i32 CKGraphic::GetCurrentVideoModeIndex() const
{
    return IsFullScreen() ? static_cast<i32>(gfx::GetVideoMode()) - 1 : -1;
}

void CKGraphic::GetVideoModeInfo(i32 a_i32Index, i32& a_ri32Width, i32& a_ri32Height, i32& a_ri32Depth) const
{
    const auto aModes = gfx::GetVideoModes();
    const gfx::VideoMode& rMode = aModes[std::min(static_cast<std::size_t>(a_i32Index + 1), aModes.size() - 1)];
    a_ri32Width = rMode.m_i32Width;
    a_ri32Height = rMode.m_i32Height;
    a_ri32Depth = rMode.m_i32Depth;
}

bool CKGraphic::SetVideoMode(i32 a_i32Index)
{
    if (!IsFullScreen() || !gfx::SetVideoMode(static_cast<u32>(a_i32Index + 1)))
        return false;
    StoreScreenSize(*Pages().m_pAppConfig);
    RecreateRasters();
    return true;
}

bool CKGraphic::SetAntiAliasing(bool a_bEnabled, u32 a_ui32Level)
{
    return gfx::SetSamples(a_bEnabled ? a_ui32Level : 0);
}

u32 CKGraphic::GetAntiAliasingLevelCount() const
{
    return gfx::GetMaxSamples() + 1;
}
