#include "platform/audio/Decoder.h"

extern "C"
{
#include <libswresample/swresample.h>
}

#include <algorithm>
#include <cmath>

namespace audio
{

Decoder::~Decoder()
{
    swr_free(&m_pConverter);
}

bool Decoder::Open(const std::filesystem::path& a_rPath)
{
    platform::MediaSource source;
    return source.Open(a_rPath) && Open(std::move(source), 0);
}

bool Decoder::Open(platform::MediaSource a_Source, u32 a_ui32Track)
{
    if (!m_Track.Open(std::move(a_Source), platform::MediaTrack::Kind::Sound, a_ui32Track))
        return false;
    AVFrame& rFirst = *m_Track.GetFrame();
    m_i32Format = rFirst.format;
    m_i32CodedChannels = rFirst.ch_layout.nb_channels;
    m_ui32Rate = u32(rFirst.sample_rate);
    m_ui32Channels = m_i32CodedChannels == 1 ? 1 : 2;
    if (!IsPlayable(m_ui32Rate, m_ui32Channels))
        return false;

    if (rFirst.ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
        av_channel_layout_default(&rFirst.ch_layout, m_i32CodedChannels);
    AVChannelLayout layout;
    av_channel_layout_default(&layout, int(m_ui32Channels));
    swr_alloc_set_opts2(&m_pConverter, &layout, AV_SAMPLE_FMT_S16, rFirst.sample_rate, &rFirst.ch_layout,
                        AVSampleFormat(m_i32Format), rFirst.sample_rate, 0, nullptr);
    return m_pConverter && swr_init(m_pConverter) >= 0;
}

bool Decoder::Seek(u32 a_ui32Clip, f64 a_fSeconds)
{
    if (a_ui32Clip != 0)
        return false;
    if (!m_bAtBeginning || a_fSeconds > 0.0)
        m_Track.Seek(a_fSeconds);
    m_bAtBeginning = a_fSeconds <= 0.0;
    m_Entry = a_fSeconds;
    m_aSamples.clear();
    m_Next = 0;
    return true;
}

u32 Decoder::Read(std::span<i16> a_aSamples)
{
    m_bAtBeginning = false;
    std::size_t filled = 0;
    while (filled < a_aSamples.size() && (m_Next < m_aSamples.size() || ConvertFrame()))
    {
        const std::size_t count = std::min(a_aSamples.size() - filled, m_aSamples.size() - m_Next);
        std::copy_n(m_aSamples.begin() + m_Next, count, a_aSamples.begin() + filled);
        filled += count;
        m_Next += count;
    }
    return u32(filled / m_ui32Channels);
}

bool Decoder::ConvertFrame()
{
    const AVFrame* pFrame = m_Track.GetFrame();
    if (!pFrame || pFrame->format != m_i32Format || pFrame->ch_layout.nb_channels != m_i32CodedChannels)
        return false;

    // A track is entered at a frame before the time asked for, unless it begins later than its film.
    const f64 fEarly = m_Entry ? std::round((*m_Entry - m_Track.GetFrameTime()) * m_ui32Rate) : 0.0;
    m_Next = 0;
    if (fEarly < 0.0)
    {
        const f64 fSilence = std::min(-fEarly, f64(m_ui32Rate));
        m_aSamples.assign(std::size_t(fSilence) * m_ui32Channels, 0);
        *m_Entry += fSilence / m_ui32Rate;
        return true;
    }

    m_aSamples.resize(std::size_t(pFrame->nb_samples) * m_ui32Channels);
    u8* pOut = reinterpret_cast<u8*>(m_aSamples.data());
    const int frames = std::max(swr_convert(m_pConverter, &pOut, pFrame->nb_samples,
                                            const_cast<const u8**>(pFrame->extended_data), pFrame->nb_samples),
                                0);
    m_aSamples.resize(std::size_t(frames) * m_ui32Channels);
    m_Next = std::size_t(std::min(fEarly, f64(frames))) * m_ui32Channels;
    if (fEarly < frames)
        m_Entry.reset();
    m_Track.Next();
    return true;
}

} // namespace audio
