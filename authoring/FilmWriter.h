#pragma once

#include "platform/audio/Output.h"
#include "platform/gfx/Image.h"

#include <functional>

namespace video
{

// What a film is made of.
struct FilmDraft
{
    i32 m_i32Width = 0; // both even
    i32 m_i32Height = 0;
    u32 m_ui32Rate = 25; // frames per second
    u32 m_ui32FrameCount = 0;
    u32 m_ui32KeyFrameDistance = 25;
    u32 m_ui32Loss = 15; // of what the pictures show; from 25 on it is seen
    std::function<void(u32 a_ui32Frame, gfx::Image& a_rPicture)> m_Paint = {}; // frames count from 1
    std::vector<audio::Wave> m_aSoundTracks = {}; // the music, then the speech of each language
};

// Matroska, with H.264 where FFmpeg has its encoder, otherwise MPEG-4, and FLAC.
bool WriteFilm(const std::filesystem::path& a_rPath, const FilmDraft& a_rDraft);

} // namespace video
