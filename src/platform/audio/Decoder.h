#pragma once

#include "platform/audio/Reader.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVPacket;
struct SwrContext;

namespace audio
{

// Any sound file that the system's decoders know, as a single clip.
class Decoder : public Reader
{
public:
    Decoder() = default;
    ~Decoder() override;
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    bool Open(const std::filesystem::path& a_rPath);

    bool Seek(u32 a_ui32Clip, f64 a_fSeconds) override;
    u32 Read(std::span<i16> a_aSamples) override;

private:
    bool DecodeFrame(); // false at the end of the file

    AVFormatContext* m_pFormat = nullptr;
    AVCodecContext* m_pCodec = nullptr;
    SwrContext* m_pConverter = nullptr;
    AVFrame* m_pFrame = nullptr;
    AVPacket* m_pPacket = nullptr;
    i32 m_i32Stream = -1;
    i32 m_i32Format = -1; // of the samples that the converter takes
    i32 m_i32CodedChannels = 0;
    f64 m_fSkipUntil = 0.0;      // seconds; a file is entered at a packet before the time asked for
    std::vector<i16> m_aSamples; // decoded, from m_Next on not yet read
    std::size_t m_Next = 0;
};

} // namespace audio
