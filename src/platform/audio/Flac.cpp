#include "platform/audio/Flac.h"

extern "C"
{
#include <libavcodec/avcodec.h>
}

#include <algorithm>

namespace audio
{

FlacEncoder::FlacEncoder(u32 a_ui32Rate, u32 a_ui32Channels, u32 a_ui32Block)
    : m_pCodec(avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_FLAC)))
    , m_pFrame(av_frame_alloc())
    , m_pPacket(av_packet_alloc())
{
    m_pCodec->sample_fmt = AV_SAMPLE_FMT_S16;
    m_pCodec->sample_rate = int(a_ui32Rate);
    m_pCodec->time_base = {1, m_pCodec->sample_rate};
    m_pCodec->frame_size = int(a_ui32Block);
    m_pCodec->compression_level = 8;
    av_channel_layout_default(&m_pCodec->ch_layout, int(a_ui32Channels));
    avcodec_open2(m_pCodec, nullptr, nullptr);
}

FlacEncoder::~FlacEncoder()
{
    av_packet_free(&m_pPacket);
    av_frame_free(&m_pFrame);
    avcodec_free_context(&m_pCodec);
}

FlacHeader FlacEncoder::GetHeader() const
{
    FlacHeader header = {};
    if (m_pCodec->extradata_size == int(header.size()))
        std::copy_n(m_pCodec->extradata, header.size(), header.begin());
    return header;
}

std::span<const std::byte> FlacEncoder::Encode(std::span<const i16> a_aSamples)
{
    av_packet_unref(m_pPacket);
    av_frame_unref(m_pFrame);
    m_pFrame->format = m_pCodec->sample_fmt;
    m_pFrame->sample_rate = m_pCodec->sample_rate;
    m_pFrame->nb_samples = int(a_aSamples.size()) / m_pCodec->ch_layout.nb_channels;
    if (!avcodec_is_open(m_pCodec) || av_channel_layout_copy(&m_pFrame->ch_layout, &m_pCodec->ch_layout) < 0 ||
        av_frame_get_buffer(m_pFrame, 0) < 0)
        return {};
    std::ranges::copy(a_aSamples, reinterpret_cast<i16*>(m_pFrame->data[0]));
    if (avcodec_send_frame(m_pCodec, m_pFrame) < 0 || avcodec_receive_packet(m_pCodec, m_pPacket) < 0)
        return {};
    return std::as_bytes(std::span(m_pPacket->data, std::size_t(m_pPacket->size)));
}

FlacDecoder::FlacDecoder(const FlacHeader& a_rHeader, u32 a_ui32Channels)
    : m_ui32Channels(a_ui32Channels)
    , m_pCodec(avcodec_alloc_context3(avcodec_find_decoder(AV_CODEC_ID_FLAC)))
    , m_pFrame(av_frame_alloc())
    , m_pPacket(av_packet_alloc())
{
    m_pCodec->extradata = static_cast<u8*>(av_mallocz(a_rHeader.size() + AV_INPUT_BUFFER_PADDING_SIZE));
    m_pCodec->extradata_size = int(a_rHeader.size());
    std::ranges::copy(a_rHeader, m_pCodec->extradata);
    m_pCodec->err_recognition = AV_EF_CRCCHECK | AV_EF_EXPLODE; // damage would be loud
    m_pCodec->thread_count = 1;
    m_pCodec->log_level_offset = AV_LOG_TRACE; // says nothing
    avcodec_open2(m_pCodec, nullptr, nullptr);
}

FlacDecoder::~FlacDecoder()
{
    av_packet_free(&m_pPacket);
    av_frame_free(&m_pFrame);
    avcodec_free_context(&m_pCodec);
}

std::span<std::byte> FlacDecoder::MakeRoom(std::size_t a_Size)
{
    // No block is longer than its plain samples by more than a few bytes.
    constexpr std::size_t k_Spare = 256;
    av_packet_unref(m_pPacket);
    if (a_Size > k_ui32FlacBlock * m_ui32Channels * sizeof(i16) + k_Spare || av_new_packet(m_pPacket, int(a_Size)) < 0)
        return {};
    return std::as_writable_bytes(std::span(m_pPacket->data, a_Size));
}

std::span<const i16> FlacDecoder::Decode()
{
    if (!avcodec_is_open(m_pCodec) || m_pPacket->size == 0 || avcodec_send_packet(m_pCodec, m_pPacket) < 0 ||
        avcodec_receive_frame(m_pCodec, m_pFrame) < 0 || m_pFrame->format != AV_SAMPLE_FMT_S16 ||
        m_pFrame->nb_samples > int(k_ui32FlacBlock) || m_pFrame->ch_layout.nb_channels != int(m_ui32Channels))
        return {};
    return {reinterpret_cast<const i16*>(m_pFrame->data[0]), std::size_t(m_pFrame->nb_samples) * m_ui32Channels};
}

FlacSamples EncodeFlac(std::span<const i16> a_aSamples, u32 a_ui32Rate, u32 a_ui32Channels)
{
    FlacEncoder encoder(a_ui32Rate, a_ui32Channels);
    FlacSamples flac = {.m_Header = encoder.GetHeader()};
    const std::size_t blockSize = std::size_t(k_ui32FlacBlock) * a_ui32Channels;
    for (; !a_aSamples.empty(); a_aSamples = a_aSamples.subspan(std::min(blockSize, a_aSamples.size())))
    {
        const auto aBlock = encoder.Encode(a_aSamples.first(std::min(blockSize, a_aSamples.size())));
        if (aBlock.empty())
            return {};
        const u8* pBytes = reinterpret_cast<const u8*>(aBlock.data());
        flac.m_aBlocks.insert(flac.m_aBlocks.end(), pBytes, pBytes + aBlock.size());
        flac.m_aui32BlockEnds.push_back(u32(flac.m_aBlocks.size()));
    }
    return flac;
}

std::vector<i16> DecodeFlac(const FlacSamples& a_rFlac, u32 a_ui32Channels)
{
    FlacDecoder decoder(a_rFlac.m_Header, a_ui32Channels);
    std::vector<i16> aSamples;
    u32 ui32Start = 0;
    for (const u32 ui32End : a_rFlac.m_aui32BlockEnds)
    {
        if (ui32End <= ui32Start || ui32End > a_rFlac.m_aBlocks.size())
            break;
        const std::span<std::byte> aBytes = decoder.MakeRoom(ui32End - ui32Start);
        std::copy_n(std::as_bytes(std::span(a_rFlac.m_aBlocks)).begin() + ui32Start, aBytes.size(), aBytes.begin());
        const std::span<const i16> aBlock = decoder.Decode();
        if (aBlock.empty())
            break;
        aSamples.insert(aSamples.end(), aBlock.begin(), aBlock.end());
        ui32Start = ui32End;
    }
    return aSamples;
}

} // namespace audio
