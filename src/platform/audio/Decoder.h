#pragma once

#include "platform/MediaTrack.h"
#include "platform/audio/Reader.h"

struct SwrContext;

namespace audio
{

// Any sound file that the system's decoders know, or a sound track of a film, as a single clip.
class Decoder : public Reader
{
public:
    ~Decoder() override;

    bool Open(const std::filesystem::path& a_rPath);
    bool Open(platform::MediaSource a_Source, u32 a_ui32Track);

    bool Seek(u32 a_ui32Clip, f64 a_fSeconds) override;
    u32 Read(std::span<i16> a_aSamples) override;

private:
    bool ConvertFrame(); // false at the end of the file

    platform::MediaTrack m_Track;
    SwrContext* m_pConverter = nullptr;
    i32 m_i32Format = -1; // of the samples that the converter takes
    i32 m_i32CodedChannels = 0;
    bool m_bAtBeginning = true;
    std::optional<f64> m_Entry;  // the time asked for, until a frame reaches it
    std::vector<i16> m_aSamples; // decoded, from m_Next on not yet read
    std::size_t m_Next = 0;
};

} // namespace audio
