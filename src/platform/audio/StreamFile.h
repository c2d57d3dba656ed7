#pragma once

#include "platform/File.h"
#include "platform/audio/Reader.h"

#include <array>

namespace audio
{

// The container of music and speech: numbered clips of plain samples, all of one rate.
//   "CKST", u32 rate, u16 channels, u16 clips, then for each clip u32 first frame and u32 frames, then the samples
class StreamFile : public Reader
{
public:
    // Each clip holds interleaved samples.
    static bool Write(const std::filesystem::path& a_rPath, u32 a_ui32Rate, u16 a_ui16Channels,
                      std::span<const std::vector<i16>> a_aClips);

    // False when the file isn't one of ours.
    bool Open(const std::filesystem::path& a_rPath);

    bool Seek(u32 a_ui32Clip, f64 a_fSeconds) override;
    u32 Read(std::span<i16> a_aSamples) override;

private:
    struct Header
    {
        std::array<char, 4> m_aMark = {'C', 'K', 'S', 'T'};
        u32 m_ui32Rate = 0;
        u16 m_ui16Channels = 0;
        u16 m_ui16Clips = 0;
    };
    struct Clip
    {
        u32 m_ui32First = 0;
        u32 m_ui32Frames = 0;
    };

    platform::File m_File;
    std::vector<Clip> m_aClips;
    u64 m_ui64Position = 0; // in the file, in bytes
    u32 m_ui32Left = 0;     // frames of the current clip
};

} // namespace audio
