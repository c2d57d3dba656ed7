#include "authoring/FilmWriter.h"

#include "platform/audio/Flac.h"

extern "C"
{
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cstring>
#include <memory>

namespace video
{

namespace
{
class Writer
{
public:
    explicit Writer(const FilmDraft& a_rDraft)
        : m_rDraft(a_rDraft), m_Picture(a_rDraft.m_i32Width, a_rDraft.m_i32Height)
    {
        av_log_set_level(AV_LOG_QUIET);
    }
    ~Writer();

    bool Write(const std::filesystem::path& a_rPath);

private:
    struct SoundTrack
    {
        const audio::Wave& m_rWave;
        u32 m_ui32Block; // frames; as long as a picture, so that both can be entered at the same time
        std::unique_ptr<audio::FlacEncoder> m_pEncoder;
        i64 m_i64Next = 0; // frame that is yet to be written
    };

    bool AddPictureTrack();
    bool AddSoundTrack(const audio::Wave& a_rWave);
    bool WritePicture(u32 a_ui32Index);
    bool Encode(const AVFrame* a_pFrame);
    bool WriteSound(u32 a_ui32Track, u32 a_ui32Index);
    bool WritePacket(u32 a_ui32Stream, AVRational a_TimeBase);

    const FilmDraft& m_rDraft;
    gfx::Image m_Picture;
    AVFormatContext* m_pFormat = nullptr;
    AVCodecContext* m_pCodec = nullptr;
    std::vector<SoundTrack> m_aSoundTracks;
    SwsContext* m_pConverter = nullptr;
    AVFrame* m_pFrame = av_frame_alloc();
    AVPacket* m_pPacket = av_packet_alloc();
};

Writer::~Writer()
{
    av_packet_free(&m_pPacket);
    av_frame_free(&m_pFrame);
    sws_freeContext(m_pConverter);
    avcodec_free_context(&m_pCodec);
    if (m_pFormat)
        avio_closep(&m_pFormat->pb);
    avformat_free_context(m_pFormat);
}

bool Writer::Write(const std::filesystem::path& a_rPath)
{
    bool bGood = avformat_alloc_output_context2(&m_pFormat, nullptr, "matroska", nullptr) >= 0 && AddPictureTrack();
    if (m_pFormat)
        m_pFormat->flags |= AVFMT_FLAG_BITEXACT; // the same film every time, without a random id
    for (const audio::Wave& rWave : m_rDraft.m_aSoundTracks)
        bGood = bGood && AddSoundTrack(rWave);
    bGood = bGood && avio_open(&m_pFormat->pb, ("file:" + a_rPath.string()).c_str(), AVIO_FLAG_WRITE) >= 0 &&
            avformat_write_header(m_pFormat, nullptr) >= 0;
    for (u32 i = 0; bGood && i < m_rDraft.m_ui32FrameCount; ++i)
    {
        bGood = WritePicture(i);
        for (u32 ui32Track = 0; ui32Track < m_rDraft.m_aSoundTracks.size(); ++ui32Track)
            bGood = bGood && WriteSound(ui32Track, i);
    }
    return bGood && Encode(nullptr) && av_write_trailer(m_pFormat) >= 0 && avio_closep(&m_pFormat->pb) >= 0;
}

bool Writer::AddPictureTrack()
{
    const AVCodec* pCodec = avcodec_find_encoder_by_name("libx264");
    m_pCodec = avcodec_alloc_context3(pCodec ? pCodec : avcodec_find_encoder(AV_CODEC_ID_MPEG4));
    m_pCodec->width = m_pFrame->width = m_rDraft.m_i32Width;
    m_pCodec->height = m_pFrame->height = m_rDraft.m_i32Height;
    m_pFrame->format = m_pCodec->pix_fmt = AV_PIX_FMT_YUV420P;
    m_pCodec->colorspace = AVCOL_SPC_SMPTE170M; // what the converter makes
    m_pCodec->framerate = {int(m_rDraft.m_ui32Rate), 1};
    m_pCodec->time_base = av_inv_q(m_pCodec->framerate);
    m_pCodec->gop_size = int(m_rDraft.m_ui32KeyFrameDistance);
    m_pCodec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;

    AVDictionary* pOptions = nullptr;
    av_dict_parse_string(&pOptions, pCodec ? "preset=veryfast" : "qmax=2:sc_threshold=1000000000", "=", ":", 0);
    if (pCodec)
        av_dict_set_int(&pOptions, "crf", m_rDraft.m_ui32Loss, 0);
    av_dict_set(&pOptions, "x264-params", "scenecut=0", 0); // key frames only where they are asked for
    const bool bOpened = avcodec_open2(m_pCodec, nullptr, &pOptions) >= 0;
    av_dict_free(&pOptions);

    m_pConverter = sws_getContext(m_pCodec->width, m_pCodec->height, AV_PIX_FMT_RGBA, m_pCodec->width, m_pCodec->height,
                                  m_pCodec->pix_fmt, SWS_BILINEAR, nullptr, nullptr, nullptr);
    AVStream* pStream = avformat_new_stream(m_pFormat, nullptr);
    if (!bOpened || !m_pConverter || !pStream)
        return false;
    pStream->avg_frame_rate = m_pCodec->framerate;
    return avcodec_parameters_from_context(pStream->codecpar, m_pCodec) >= 0 && av_frame_get_buffer(m_pFrame, 0) >= 0;
}

bool Writer::AddSoundTrack(const audio::Wave& a_rWave)
{
    AVStream* pStream = avformat_new_stream(m_pFormat, nullptr);
    if (!pStream)
        return false;
    AVCodecParameters& rSound = *pStream->codecpar;
    rSound.codec_type = AVMEDIA_TYPE_AUDIO;
    rSound.codec_id = AV_CODEC_ID_FLAC;
    rSound.sample_rate = int(a_rWave.m_ui32Rate);
    av_channel_layout_default(&rSound.ch_layout, int(a_rWave.m_ui32Channels));

    const u32 ui32Block = a_rWave.m_ui32Rate / m_rDraft.m_ui32Rate;
    auto pEncoder = std::make_unique<audio::FlacEncoder>(a_rWave.m_ui32Rate, a_rWave.m_ui32Channels, ui32Block);
    const audio::FlacHeader header = pEncoder->GetHeader();
    rSound.extradata = static_cast<u8*>(av_mallocz(header.size() + AV_INPUT_BUFFER_PADDING_SIZE));
    rSound.extradata_size = int(header.size());
    std::ranges::copy(header, rSound.extradata);
    m_aSoundTracks.push_back({a_rWave, ui32Block, std::move(pEncoder)});
    return true;
}

bool Writer::WritePicture(u32 a_ui32Index)
{
    m_rDraft.m_Paint(a_ui32Index + 1, m_Picture);
    const u8* const apPlanes[4] = {reinterpret_cast<const u8*>(m_Picture.m_aPixels.data())};
    const int ai32RowSizes[4] = {m_Picture.m_i32Width * int(sizeof(CKColour))};
    m_pFrame->pts = a_ui32Index;
    return av_frame_make_writable(m_pFrame) >= 0 &&
           sws_scale(m_pConverter, apPlanes, ai32RowSizes, 0, m_Picture.m_i32Height, m_pFrame->data,
                     m_pFrame->linesize) > 0 &&
           Encode(m_pFrame);
}

// Null: what the encoder still holds.
bool Writer::Encode(const AVFrame* a_pFrame)
{
    bool bGood = avcodec_send_frame(m_pCodec, a_pFrame) >= 0;
    while (bGood && avcodec_receive_packet(m_pCodec, m_pPacket) >= 0)
    {
        m_pPacket->duration = 1;
        bGood = WritePacket(0, m_pCodec->time_base);
    }
    return bGood;
}

// What begins before the picture ends.
bool Writer::WriteSound(u32 a_ui32Track, u32 a_ui32Index)
{
    SoundTrack& rTrack = m_aSoundTracks[a_ui32Track];
    const audio::Wave& rWave = rTrack.m_rWave;
    const i64 i64All = i64(rWave.m_aSamples.size() / rWave.m_ui32Channels);
    const i64 i64End = std::min(i64(a_ui32Index + 1) * rWave.m_ui32Rate / m_rDraft.m_ui32Rate, i64All);
    while (rTrack.m_i64Next < i64End)
    {
        const i64 i64Frames = std::min<i64>(rTrack.m_ui32Block, i64All - rTrack.m_i64Next);
        const auto aBlock = rTrack.m_pEncoder->Encode(
            std::span(rWave.m_aSamples)
                .subspan(rTrack.m_i64Next * rWave.m_ui32Channels, i64Frames * rWave.m_ui32Channels));
        if (aBlock.empty() || av_new_packet(m_pPacket, int(aBlock.size())) < 0)
            return false;
        std::memcpy(m_pPacket->data, aBlock.data(), aBlock.size());
        m_pPacket->pts = m_pPacket->dts = rTrack.m_i64Next;
        m_pPacket->duration = i64Frames;
        m_pPacket->flags = AV_PKT_FLAG_KEY;
        rTrack.m_i64Next += i64Frames;
        if (!WritePacket(1 + a_ui32Track, {1, int(rWave.m_ui32Rate)}))
            return false;
    }
    return true;
}

bool Writer::WritePacket(u32 a_ui32Stream, AVRational a_TimeBase)
{
    m_pPacket->stream_index = int(a_ui32Stream);
    av_packet_rescale_ts(m_pPacket, a_TimeBase, m_pFormat->streams[a_ui32Stream]->time_base);
    return av_interleaved_write_frame(m_pFormat, m_pPacket) >= 0;
}
} // namespace

bool WriteFilm(const std::filesystem::path& a_rPath, const FilmDraft& a_rDraft)
{
    std::error_code error;
    std::filesystem::create_directories(a_rPath.parent_path(), error);
    return Writer(a_rDraft).Write(a_rPath);
}

} // namespace video
