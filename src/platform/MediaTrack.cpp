#include "platform/MediaTrack.h"

extern "C"
{
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include <algorithm>
#include <cmath>
#include <mutex>
#include <utility>

namespace platform
{

namespace
{
constexpr int k_i32BufferSize = 32768;
constexpr u64 k_ui64LargestInMemory = 256 << 20; // a larger file stays on disk
constexpr f64 k_fStampTolerance = 0.002;         // some formats round times to milliseconds
constexpr f64 k_fDurationTolerance = 0.5;
constexpr i64 k_i64MostPixels = 8192 * 4352; // of a picture: a few kilobytes could ask for gigabytes

// This decodes the first pictures.
bool FindStreamInfo(AVFormatContext& a_rFormat)
{
    std::vector<AVDictionary*> apOptions(a_rFormat.nb_streams);
    for (AVDictionary*& rpOptions : apOptions)
        av_dict_set_int(&rpOptions, "max_pixels", k_i64MostPixels, 0);
    const bool bFound = avformat_find_stream_info(&a_rFormat, apOptions.data()) >= 0;
    for (AVDictionary*& rpOptions : apOptions)
        av_dict_free(&rpOptions);
    return bFound;
}
} // namespace

bool MediaSource::Open(const std::filesystem::path& a_rPath, bool a_bInMemory)
{
    *this = {};
    m_pFile = std::make_shared<File>();
    if (!m_pFile->Open(a_rPath, FileMode::Read))
        return false;
    m_ui64Size = m_pFile->GetSize();
    if (!a_bInMemory || m_ui64Size > k_ui64LargestInMemory)
        return true;
    m_paBytes = std::make_shared<std::vector<std::byte>>(m_ui64Size);
    return std::exchange(m_pFile, nullptr)->Read(0, *m_paBytes) == m_ui64Size;
}

std::size_t MediaSource::Read(u64 a_ui64Offset, std::span<std::byte> a_aData) const
{
    if (a_ui64Offset >= m_ui64Size)
        return 0;
    if (m_pFile)
        return m_pFile->Read(a_ui64Offset, a_aData);
    const std::size_t size = std::min<u64>(a_aData.size(), m_ui64Size - a_ui64Offset);
    std::copy_n(m_paBytes->data() + a_ui64Offset, size, a_aData.data());
    return size;
}

MediaTrack::MediaTrack() : m_pPacket(av_packet_alloc()), m_pFrame(av_frame_alloc())
{
    // Whoever asked for the file says what is wrong with it, and only once.
    static std::once_flag s_Silenced;
    std::call_once(s_Silenced, av_log_set_level, AV_LOG_QUIET);
}

MediaTrack::~MediaTrack()
{
    Close();
    av_packet_free(&m_pPacket);
    av_frame_free(&m_pFrame);
}

bool MediaTrack::Open(MediaSource a_Source, Kind a_eKind, u32 a_ui32Number)
{
    m_Source = std::move(a_Source);
    m_eKind = a_eKind;
    m_ui32Number = a_ui32Number;
    return Start();
}

bool MediaTrack::Start()
{
    Close();
    if (OpenFormat() && OpenCodec())
        Next();
    m_fFirstTime = m_fFrameTime;
    return m_bHasFrame;
}

void MediaTrack::Close()
{
    avcodec_free_context(&m_pCodec);
    avformat_close_input(&m_pFormat);
    if (m_pBytes)
        av_freep(&m_pBytes->buffer);
    avio_context_free(&m_pBytes);
    m_pStream = nullptr;
    m_ui64Position = 0;
    m_fFrameEnd = 0.0;
    m_bHasFrame = false;
}

bool MediaTrack::OpenFormat()
{
    m_pBytes = avio_alloc_context(static_cast<u8*>(av_malloc(k_i32BufferSize)), k_i32BufferSize, 0, this, ReadBytes,
                                  nullptr, SeekBytes);
    m_pFormat = avformat_alloc_context();
    m_pFormat->pb = m_pBytes;
    m_pFormat->protocol_whitelist = av_strdup("none"); // play lists name other files and addresses
    return avformat_open_input(&m_pFormat, "", nullptr, nullptr) >= 0 && FindStreamInfo(*m_pFormat);
}

bool MediaTrack::OpenCodec()
{
    AVStream* pStream = FindStream(m_eKind, m_ui32Number);
    const AVCodec* pCodec = pStream ? avcodec_find_decoder(pStream->codecpar->codec_id) : nullptr;
    if (!pCodec)
        return false;
    m_pCodec = avcodec_alloc_context3(pCodec);
    if (avcodec_parameters_to_context(m_pCodec, pStream->codecpar) < 0)
        return false;
    m_pCodec->pkt_timebase = pStream->time_base;
    m_pCodec->max_pixels = k_i64MostPixels;
    m_pCodec->thread_count = m_eKind == Kind::Pictures ? 4 : 1;
    if (avcodec_open2(m_pCodec, pCodec, nullptr) < 0)
        return false;
    m_pStream = pStream;
    return true;
}

AVStream* MediaTrack::FindStream(Kind a_eKind, u32 a_ui32Number) const
{
    if (!m_pFormat)
        return nullptr;
    const AVMediaType eType = a_eKind == Kind::Pictures ? AVMEDIA_TYPE_VIDEO : AVMEDIA_TYPE_AUDIO;
    for (AVStream* pStream : std::span(m_pFormat->streams, m_pFormat->nb_streams))
    {
        const bool bCover = pStream->disposition & AV_DISPOSITION_ATTACHED_PIC;
        if (pStream->codecpar->codec_type == eType && !bCover && a_ui32Number-- == 0)
            return pStream;
    }
    return nullptr;
}

u32 MediaTrack::CountTracks(Kind a_eKind) const
{
    u32 ui32Count = 0;
    while (FindStream(a_eKind, ui32Count))
        ++ui32Count;
    return ui32Count;
}

f64 MediaTrack::GetDuration() const
{
    return m_pFormat && m_pFormat->duration > 0 ? f64(m_pFormat->duration) / AV_TIME_BASE : 0.0;
}

f64 MediaTrack::GetFrameRate() const
{
    const AVRational rate = av_guess_frame_rate(m_pFormat, m_pStream, nullptr);
    return rate.num > 0 && rate.den > 0 ? av_q2d(rate) : 0.0;
}

std::optional<f64> MediaTrack::ToTime(i64 a_i64Stamp, const AVStream& a_rStream) const
{
    if (a_i64Stamp == AV_NOPTS_VALUE)
        return std::nullopt;
    const i64 i64Start = m_pFormat->start_time == AV_NOPTS_VALUE ? 0 : m_pFormat->start_time;
    return f64(a_i64Stamp) * av_q2d(a_rStream.time_base) - f64(i64Start) / AV_TIME_BASE;
}

// The next one of this track.
bool MediaTrack::ReadPacket()
{
    do
    {
        av_packet_unref(m_pPacket);
        const int i32Result = av_read_frame(m_pFormat, m_pPacket);
        m_bReadError = i32Result < 0 && i32Result != AVERROR_EOF;
        if (i32Result < 0)
            return false;
        const AVStream& rStream = *m_pFormat->streams[m_pPacket->stream_index];
        const f64 fTime = ToTime(m_pPacket->pts, rStream).value_or(m_fFrameEnd);
        m_fReadUntil = std::max(m_fReadUntil, fTime + f64(m_pPacket->duration) * av_q2d(rStream.time_base));
    } while (m_pPacket->stream_index != m_pStream->index);
    return true;
}

void MediaTrack::Next()
{
    m_bHasFrame = false;
    if (!m_pStream)
        return;
    // Damaged packets are passed over. After the last one the decoder hands out what it still holds.
    bool bMorePackets = true;
    while (avcodec_receive_frame(m_pCodec, m_pFrame) < 0)
    {
        if (!bMorePackets)
            return;
        bMorePackets = ReadPacket();
        avcodec_send_packet(m_pCodec, bMorePackets ? m_pPacket : nullptr);
    }
    m_bHasFrame = true;
    m_fFrameTime = ToTime(m_pFrame->best_effort_timestamp, *m_pStream).value_or(m_fFrameEnd);
    const f64 fRate = m_eKind == Kind::Pictures ? GetFrameRate() : m_pFrame->sample_rate;
    m_fFrameEnd = m_fFrameTime + std::max(m_pFrame->nb_samples, 1) / std::max(fRate, 1.0);
}

bool MediaTrack::IsCutShort() const
{
    if (m_bHasFrame)
        return false;
    if (!m_pStream || m_bReadError)
        return true;
    const bool bDurationIsGuessed = m_pFormat->duration_estimation_method == AVFMT_DURATION_FROM_BITRATE;
    return !bDurationIsGuessed && m_fReadUntil < GetDuration() - k_fDurationTolerance;
}

bool MediaTrack::SeekPacket(f64 a_fTime)
{
    if (!m_pStream)
        return false;
    const f64 fTime = std::max(a_fTime, m_fFirstTime);
    const f64 fTolerance = m_eKind == Kind::Pictures ? k_fStampTolerance : 0.0; // sound may begin at any sample
    const f64 fStamp = (fTime + fTolerance - *ToTime(0, *m_pStream)) / av_q2d(m_pStream->time_base);
    return av_seek_frame(m_pFormat, m_pStream->index, std::llround(fStamp), AVSEEK_FLAG_BACKWARD) >= 0;
}

// Formats without an index land somewhere near, and the next frame that can be decoded may be too late. Others can't
// seek at all, and are read from their beginning.
void MediaTrack::Seek(f64 a_fTime)
{
    const f64 fLatest = std::max(a_fTime, m_fFirstTime) + k_fStampTolerance;
    for (const f64 fEarlier : {0.0, 1.0, 4.0, 16.0})
    {
        const f64 fTime = a_fTime - fEarlier;
        if (!SeekPacket(fTime))
            break;
        avcodec_flush_buffers(m_pCodec);
        Next();
        if (m_bHasFrame && m_pFrame->best_effort_timestamp != AV_NOPTS_VALUE && m_fFrameTime <= fLatest)
            return;
        if (fTime <= 0.0)
            break;
    }
    Start();
}

f64 MediaTrack::FindKeyFrameTime(f64 a_fAround)
{
    constexpr f64 k_fRunUp = 2.0; // for the formats that only land somewhere near
    f64 fNearest = a_fAround;
    f64 fLeastDistance = INFINITY;
    if (!SeekPacket(a_fAround - k_fRunUp))
        return fNearest;
    while (ReadPacket())
    {
        const std::optional<f64> time =
            ToTime(m_pPacket->pts != AV_NOPTS_VALUE ? m_pPacket->pts : m_pPacket->dts, *m_pStream);
        if (time > a_fAround + fLeastDistance)
            break;
        if (time && m_pPacket->flags & AV_PKT_FLAG_KEY && std::abs(*time - a_fAround) < fLeastDistance)
        {
            fNearest = *time;
            fLeastDistance = std::abs(*time - a_fAround);
        }
    }
    return fNearest;
}

int MediaTrack::ReadBytes(void* a_pTrack, u8* a_pBytes, int a_i32Size)
{
    MediaTrack& rTrack = *static_cast<MediaTrack*>(a_pTrack);
    const std::size_t size =
        rTrack.m_Source.Read(rTrack.m_ui64Position, std::as_writable_bytes(std::span(a_pBytes, a_i32Size)));
    rTrack.m_ui64Position += size;
    if (size != 0)
        return int(size);
    return rTrack.m_ui64Position < rTrack.m_Source.GetSize() ? AVERROR(EIO) : AVERROR_EOF;
}

i64 MediaTrack::SeekBytes(void* a_pTrack, i64 a_i64Offset, int a_i32Whence)
{
    MediaTrack& rTrack = *static_cast<MediaTrack*>(a_pTrack);
    if (a_i32Whence & AVSEEK_SIZE)
        return i64(rTrack.m_Source.GetSize());
    if ((a_i32Whence & ~AVSEEK_FORCE) != SEEK_SET || a_i64Offset < 0)
        return AVERROR(EINVAL);
    rTrack.m_ui64Position = u64(a_i64Offset);
    return a_i64Offset;
}

} // namespace platform
