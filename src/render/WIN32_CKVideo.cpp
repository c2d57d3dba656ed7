#include "render/WIN32_CKVideo.h"

#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "engine/CLocManager.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Immediate.h"
#include "platform/video/Film.h"
#include "render/COverlayStates.h"
#include "render/ScreenQuad.h"

#include <algorithm>

static const CKClassDescriptor<WIN32_CKVideo> s_Descriptor;

namespace
{
constexpr u32 k_ui32MusicTrack = 0;

// One for each language, behind the music.
u32 GetSpeechTrack()
{
    return std::max<u16>(Pages().m_pLocManager->GetAudioLanguage() + 1, 1);
}
} // namespace

std::unique_ptr<video::Film> WIN32_CKVideo::Open() const
{
    video::Film::Settings settings = {.m_bInMemory = HasFlag(k_Unmanaged | k_InMemory), .m_bLoop = HasFlag(k_Loop)};
    if (settings.m_bInMemory)
        settings.m_aSoundTracks = {{k_ui32MusicTrack}};
    else if (!HasFlag(k_KeepStreams))
        settings.m_aSoundTracks = {{k_ui32MusicTrack}, {GetSpeechTrack()}};
    auto pFilm =
        video::Film::Open(Pages().m_pFileManager->ResolvePath(m_sFileName), std::move(settings), GetSoundOutput());
    if (pFilm)
        SetVolumes(*pFilm);
    return pFilm;
}

void WIN32_CKVideo::SetVolumes(video::Film& a_rFilm) const
{
    CKStreamManager& rStreams = Pages().m_pSoundManager->m_StreamManager;
    a_rFilm.SetVolume(k_ui32MusicTrack, rStreams.GetMusicVolume());
    a_rFilm.SetVolume(GetSpeechTrack(), rStreams.GetSpeechVolume());
}

WIN32_CKVideo::Placement WIN32_CKVideo::GetPlacement(CKVector2 a_vScreen) const
{
    CKVector2 vSize = a_vScreen;
    if (HasFlag(k_KeepAspect) && m_fAspectRatio > 0.0f)
    {
        if (!HasFlag(k_FitHeight) && a_vScreen.y / a_vScreen.x > m_fAspectRatio)
            vSize.y = a_vScreen.x * m_fAspectRatio;
        else
            vSize.x = a_vScreen.y / m_fAspectRatio;
    }
    return {{(a_vScreen.x - vSize.x) * 0.5f, (a_vScreen.y - vSize.y) * 0.5f}, vSize};
}

void WIN32_CKVideo::DrawFrame(gfx::Raster& a_rFrame) const
{
    if (!gfx::Camera::GetCurrent())
        return;
    const auto [vOffset, vSize] = GetPlacement(GetSize(*gfx::Camera::GetTarget()));
    const CKColour colour = {.a = static_cast<u8>(std::min(m_ui32Opacity, k_ui32Opaque))};

    const COverlayStates states(GetBlendFactors(m_eBlendMode));
    gfx::DrawScreen(gfx::Primitive::Fan, MakeScreenQuad(CoverPixels(vSize, vOffset), {}, colour), {}, &a_rFrame);
}
