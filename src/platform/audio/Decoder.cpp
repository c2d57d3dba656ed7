#include "platform/audio/Decoder.h"

extern "C"
{
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
}

#include <algorithm>

namespace audio
{

Decoder::~Decoder()
{
    av_packet_free(&m_pPacket);
    av_frame_free(&m_pFrame);
    swr_free(&m_pConverter);
    avcodec_free_context(&m_pCodec);
    avformat_close_input(&m_pFormat);
}

bool Decoder::Open(const std::filesystem::path& a_rPath)
{
    // With "file:" in front, a name can't choose another protocol.
    if (avformat_open_input(&m_pFormat, ("file:" + a_rPath.string()).c_str(), nullptr, nullptr) < 0 ||
        avformat_find_stream_info(m_pFormat, nullptr) < 0)
        return false;
    const AVCodec* pCodec = nullptr;
    m_i32Stream = av_find_best_stream(m_pFormat, AVMEDIA_TYPE_AUDIO, -1, -1, &pCodec, 0);
    if (m_i32Stream < 0)
        return false;
    m_pCodec = avcodec_alloc_context3(pCodec);
    avcodec_parameters_to_context(m_pCodec, m_pFormat->streams[m_i32Stream]->codecpar);
    if (avcodec_open2(m_pCodec, pCodec, nullptr) < 0 || m_pCodec->sample_rate <= 0)
        return false;

    m_ui32Rate = u32(m_pCodec->sample_rate);
    m_ui32Channels = m_pCodec->ch_layout.nb_channels == 1 ? 1 : 2;
    if (m_pCodec->ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
        av_channel_layout_default(&m_pCodec->ch_layout, m_pCodec->ch_layout.nb_channels);
    AVChannelLayout layout;
    av_channel_layout_default(&layout, int(m_ui32Channels));
    swr_alloc_set_opts2(&m_pConverter, &layout, AV_SAMPLE_FMT_S16, int(m_ui32Rate), &m_pCodec->ch_layout,
                        m_pCodec->sample_fmt, m_pCodec->sample_rate, 0, nullptr);
    m_i32Format = m_pCodec->sample_fmt;
    m_i32CodedChannels = m_pCodec->ch_layout.nb_channels;
    m_pFrame = av_frame_alloc();
    m_pPacket = av_packet_alloc();
    return m_pConverter && swr_init(m_pConverter) >= 0;
}

bool Decoder::Seek(u32 a_ui32Clip, f64 a_fSeconds)
{
    if (a_ui32Clip != 0)
        return false;
    const i64 start = m_pFormat->start_time == AV_NOPTS_VALUE ? 0 : m_pFormat->start_time;
    av_seek_frame(m_pFormat, -1, start + i64(a_fSeconds * AV_TIME_BASE), AVSEEK_FLAG_BACKWARD);
    avcodec_flush_buffers(m_pCodec);
    m_fSkipUntil = f64(start) / AV_TIME_BASE + a_fSeconds;
    m_aSamples.clear();
    m_Next = 0;
    return true;
}

u32 Decoder::Read(std::span<i16> a_aSamples)
{
    std::size_t filled = 0;
    while (filled < a_aSamples.size() && (m_Next < m_aSamples.size() || DecodeFrame()))
    {
        const std::size_t count = std::min(a_aSamples.size() - filled, m_aSamples.size() - m_Next);
        std::copy_n(m_aSamples.begin() + m_Next, count, a_aSamples.begin() + filled);
        filled += count;
        m_Next += count;
    }
    return u32(filled / m_ui32Channels);
}

bool Decoder::DecodeFrame()
{
    int result = avcodec_receive_frame(m_pCodec, m_pFrame);
    while (result == AVERROR(EAGAIN))
    {
        const bool read = av_read_frame(m_pFormat, m_pPacket) >= 0;
        if (!read)
            avcodec_send_packet(m_pCodec, nullptr); // hand out what is left
        else if (m_pPacket->stream_index == m_i32Stream)
            avcodec_send_packet(m_pCodec, m_pPacket); // a damaged packet is passed over
        av_packet_unref(m_pPacket);
        result = avcodec_receive_frame(m_pCodec, m_pFrame);
    }
    if (result < 0 || m_pFrame->format != m_i32Format || m_pFrame->ch_layout.nb_channels != m_i32CodedChannels)
        return false;

    m_aSamples.resize(std::size_t(m_pFrame->nb_samples) * m_ui32Channels);
    u8* pOut = reinterpret_cast<u8*>(m_aSamples.data());
    const int frames = swr_convert(m_pConverter, &pOut, m_pFrame->nb_samples,
                                   const_cast<const u8**>(m_pFrame->extended_data), m_pFrame->nb_samples);
    m_aSamples.resize(std::size_t(std::max(frames, 0)) * m_ui32Channels);

    m_Next = 0;
    if (m_pFrame->best_effort_timestamp != AV_NOPTS_VALUE)
    {
        const f64 time = f64(m_pFrame->best_effort_timestamp) * av_q2d(m_pFormat->streams[m_i32Stream]->time_base);
        const f64 frame = std::max(m_fSkipUntil - time, 0.0) * m_ui32Rate + 0.5;
        m_Next = std::min(std::size_t(frame) * m_ui32Channels, m_aSamples.size());
    }
    return true;
}

} // namespace audio
