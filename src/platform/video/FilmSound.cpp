#include "platform/video/FilmSound.h"

#include "platform/audio/Decoder.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace video
{

namespace
{
class TrackReader : public audio::Decoder
{
public:
    explicit TrackReader(const FilmSound::Stretch& a_rStretch) : m_Stretch(a_rStretch) {}

    void Enter(f64 a_fTime)
    {
        Seek(0, a_fTime);
        m_ui64Left = u64(std::max(std::round((m_Stretch.m_fEnd - a_fTime) * m_ui32Rate), 0.0));
    }

    u32 Read(std::span<i16> a_aSamples) override
    {
        if (m_ui64Left == 0 && m_Stretch.m_Repeat)
            Enter(*m_Stretch.m_Repeat);
        const u64 ui64Frames = std::min<u64>(a_aSamples.size() / m_ui32Channels, m_ui64Left);
        const std::span<i16> aWanted = a_aSamples.first(ui64Frames * m_ui32Channels);
        std::ranges::fill(aWanted.subspan(Decoder::Read(aWanted) * m_ui32Channels), i16(0));
        m_ui64Left -= ui64Frames;
        return u32(ui64Frames);
    }

private:
    const FilmSound::Stretch m_Stretch;
    u64 m_ui64Left = 0; // frames up to the end
};
} // namespace

FilmSound::FilmSound(audio::Output& a_rOutput, const platform::MediaSource& a_rSource, std::span<const Track> a_aTracks,
                     const Stretch& a_rStretch)
    : m_rOutput(a_rOutput)
{
    // All are made ready first, so that they begin together.
    std::vector<std::pair<std::shared_ptr<TrackReader>, Track>> aReady;
    for (const Track& rTrack : a_aTracks)
        if (auto pReader = std::make_shared<TrackReader>(a_rStretch); pReader->Open(a_rSource, rTrack.m_ui32Number))
        {
            pReader->Enter(a_rStretch.m_fFrom);
            aReady.emplace_back(std::move(pReader), rTrack);
        }
    for (auto& [pReader, track] : aReady)
        m_aStreams.push_back({track.m_ui32Number, m_rOutput.OpenStream(std::move(pReader), track.m_fVolume)});
}

FilmSound::~FilmSound()
{
    for (const Stream& rStream : m_aStreams)
        m_rOutput.CloseStream(rStream.m_Id);
}

void FilmSound::SetVolume(const Track& a_rTrack)
{
    for (const Stream& rStream : m_aStreams)
        if (rStream.m_ui32Track == a_rTrack.m_ui32Number)
            m_rOutput.SetStreamVolume(rStream.m_Id, a_rTrack.m_fVolume);
}

void FilmSound::Pause(bool a_bPaused)
{
    for (const Stream& rStream : m_aStreams)
        m_rOutput.PauseStream(rStream.m_Id, a_bPaused);
}

std::optional<f64> FilmSound::GetProgress()
{
    const f64 fHeard = m_aStreams.empty() ? 0.0 : m_rOutput.GetStreamPosition(m_aStreams.front().m_Id);
    return std::exchange(m_fHeard, fHeard) == fHeard ? std::nullopt : std::optional(fHeard);
}

} // namespace video
