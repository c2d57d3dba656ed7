#include "platform/video/Film.h"

#include "platform/TimeSource.h"

extern "C"
{
#include <libavutil/frame.h>
#include <libavutil/imgutils.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cmath>
#include <utility>

namespace video
{

namespace
{
using Kind = platform::MediaTrack::Kind;

constexpr f64 k_fLowestRate = 1.0;
constexpr f64 k_fHighestRate = 240.0;
constexpr u32 k_ui32MostFrames = 0x7FFFFFFF;
constexpr f64 k_fLongestStill = 30.0; // seconds; a picture that is to come later has a damaged time
constexpr f64 k_fLargestDrift = 0.03; // seconds between the clock and the sound, which is heard in steps
constexpr f64 k_fLargestLag = 0.5;    // of the pictures; beyond it they don't catch up, and the sound goes back to them
} // namespace

std::unique_ptr<Film> Film::Open(const std::filesystem::path& a_rPath, Settings a_Settings, audio::Output& a_rOutput)
{
    std::unique_ptr<Film> pFilm(new Film(std::move(a_Settings), a_rOutput));
    if (!pFilm->m_Source.Open(a_rPath, pFilm->m_Settings.m_bInMemory) || !pFilm->OpenTrack())
        return nullptr;
    return pFilm;
}

Film::Film(Settings a_Settings, audio::Output& a_rOutput)
    : m_Settings(std::move(a_Settings))
    , m_rOutput(a_rOutput)
    , m_pPicture(av_frame_alloc())
    , m_pConverted(av_frame_alloc())
{
}

Film::~Film()
{
    sws_freeContext(m_pConverter);
    av_frame_free(&m_pConverted);
    av_frame_free(&m_pPicture);
}

bool Film::OpenTrack()
{
    if (m_Track.Open(m_Source, Kind::Pictures))
    {
        m_i32Width = m_Track.GetFrame()->width;
        m_i32Height = m_Track.GetFrame()->height;
        if (const f64 fRate = m_Track.GetFrameRate(); fRate > 0.0)
            m_fRate = std::clamp(fRate, k_fLowestRate, k_fHighestRate);
    }
    else if (m_Track.CountTracks(Kind::Pictures) != 0 || !m_Track.Open(m_Source, Kind::Sound))
        return false;
    // Or each jump would search the file for them again.
    std::erase_if(m_Settings.m_aSoundTracks,
                  [this](const FilmSound::Track& a_rTrack) { return a_rTrack.m_ui32Number >= CountSoundTracks(); });
    m_fFirstTime = m_Track.GetFrameTime();
    m_ui32FrameCount =
        m_Track.GetDuration() > 0.0 ? std::max(GetFrameAt(m_Track.GetDuration()) - 1, 1u) : k_ui32MostFrames;
    return true;
}

u32 Film::GetFrameAt(f64 a_fTime) const
{
    return u32(std::clamp(std::round((a_fTime - m_fFirstTime) * m_fRate) + 1.0, 1.0, f64(k_ui32MostFrames)));
}

void Film::SetVolume(u32 a_ui32SoundTrack, f32 a_fVolume)
{
    const auto track = std::ranges::find(m_Settings.m_aSoundTracks, a_ui32SoundTrack, &FilmSound::Track::m_ui32Number);
    if (track == m_Settings.m_aSoundTracks.end() || track->m_fVolume == a_fVolume)
        return;
    track->m_fVolume = a_fVolume;
    if (m_Sound)
        m_Sound->SetVolume(*track);
}

void Film::Pause(bool a_bPaused)
{
    if (m_bPaused == a_bPaused)
        return;
    m_bPaused = a_bPaused;
    m_i64LastLook = platform::GetTimeSource().GetNanoseconds();
    if (m_Sound)
        m_Sound->Pause(a_bPaused);
}

bool Film::IsFrameDue()
{
    if (m_bPaused)
        return false;
    if (m_Sound)
        AdvanceClock();
    if (!m_Sound || m_fClock > m_ui32FramesPassed / m_fRate + k_fLargestLag)
        StartClock();
    return m_fClock >= m_ui32FramesPassed / m_fRate;
}

void Film::StartClock()
{
    m_Sound.reset();
    DecodeFrame(); // after a jump that takes a while, which the sound must not run ahead of
    m_ui32SoundFrameCount = m_ui32FrameCount;
    const FilmSound::Stretch stretch = {GetTimeOf(m_ui32Frame), GetTimeOf(m_ui32FrameCount + 1),
                                        m_Settings.m_bLoop ? std::optional(m_fFirstTime) : std::nullopt};
    m_Sound.emplace(m_rOutput, m_Source, m_Settings.m_aSoundTracks, stretch);
    m_fClock = 0.0;
    m_ui32FramesPassed = 0;
    m_i64LastLook = platform::GetTimeSource().GetNanoseconds();
}

// Only sound that moves sets the clock: a film doesn't wait for speakers that have stopped.
void Film::AdvanceClock()
{
    const i64 i64Now = platform::GetTimeSource().GetNanoseconds();
    m_fClock += f64(i64Now - std::exchange(m_i64LastLook, i64Now)) * 1e-9;
    if (const std::optional<f64> heard = m_Sound->GetProgress())
        m_fClock = std::clamp(m_fClock, *heard - k_fLargestDrift, *heard + k_fLargestDrift);
}

// The last picture whose time has come: a file need not have one for each frame.
void Film::DecodeFrame()
{
    if (std::exchange(m_bMustSeek, false))
    {
        m_Track.Seek(GetTimeOf(m_ui32Frame));
        av_frame_unref(m_pPicture);
    }
    const auto hasCome = [this](f64 a_fTime)
    { return GetFrameAt(a_fTime) <= m_ui32Frame || a_fTime > GetTimeOf(m_ui32Frame) + k_fLongestStill; };
    while (m_Track.GetFrame() && hasCome(m_Track.GetFrameTime()))
    {
        av_frame_unref(m_pPicture);
        av_frame_ref(m_pPicture, m_Track.GetFrame());
        m_Track.Next();
    }
    CorrectFrameCount();
}

// The length that a file states may be a guess, and that of its longest track.
void Film::CorrectFrameCount()
{
    m_bReadError = m_Track.IsCutShort();
    if (m_Track.GetFrame() || m_bReadError)
        m_ui32FrameCount = std::max(m_ui32FrameCount, std::min(m_ui32Frame + 1, k_ui32MostFrames));
    else if (HasPictures() || m_ui32FrameCount == k_ui32MostFrames)
        m_ui32FrameCount = m_ui32Frame;
}

bool Film::ShouldSkip() const
{
    return !m_bPaused && m_Sound && m_fClock >= (m_ui32FramesPassed + 1) / m_fRate;
}

bool Film::CopyFrame(CKColour* a_pPixels, i32 a_i32Width, i32 a_i32Height)
{
    const AVFrame& rFrom = *m_pPicture;
    if (rFrom.width == 0)
        return false;
    m_pConverter =
        sws_getCachedContext(m_pConverter, rFrom.width, rFrom.height, AVPixelFormat(rFrom.format), a_i32Width,
                             a_i32Height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!m_pConverter)
        return false;
    const int* pMatrix = sws_getCoefficients(rFrom.colorspace);
    constexpr int k_i32One = 1 << 16;
    sws_setColorspaceDetails(m_pConverter, pMatrix, rFrom.color_range == AVCOL_RANGE_JPEG, pMatrix, 1, 0, k_i32One,
                             k_i32One);

    // The converter needs room beyond the ends of its rows.
    AVFrame& rTo = *m_pConverted;
    if (rTo.width != a_i32Width || rTo.height != a_i32Height)
        av_frame_unref(&rTo);
    if (sws_scale_frame(m_pConverter, &rTo, &rFrom) < 0)
        return false;
    const int i32RowSize = a_i32Width * int(sizeof(CKColour));
    av_image_copy_plane(reinterpret_cast<u8*>(a_pPixels), i32RowSize, rTo.data[0], rTo.linesize[0], i32RowSize,
                        a_i32Height);
    return true;
}

void Film::NextFrame()
{
    ++m_ui32FramesPassed;
    if (m_ui32Frame++ < m_ui32FrameCount)
        return;
    m_ui32Frame = 1;
    m_bMustSeek = true;
    if (!m_Settings.m_bLoop || m_ui32SoundFrameCount != m_ui32FrameCount)
        m_Sound.reset();
}

u32 Film::FindKeyFrame(u32 a_ui32Near)
{
    const u32 ui32Frame = std::clamp(a_ui32Near, 1u, m_ui32FrameCount);
    if (ui32Frame == 1 || !HasPictures())
        return ui32Frame;
    m_bMustSeek = true;
    return GetFrameAt(m_Track.FindKeyFrameTime(GetTimeOf(ui32Frame)));
}

void Film::GotoFrame(u32 a_ui32Frame)
{
    const u32 ui32Frame = std::clamp(a_ui32Frame, 1u, m_ui32FrameCount);
    m_bMustSeek = m_bMustSeek || ui32Frame != m_ui32Frame;
    m_ui32Frame = ui32Frame;
    m_Sound.reset();
}

} // namespace video
