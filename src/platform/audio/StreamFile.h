#pragma once

#include "platform/File.h"
#include "platform/audio/Flac.h"
#include "platform/audio/Reader.h"

#include <array>
#include <optional>

namespace audio
{

// The container of music and speech: numbered clips, all of one rate.
//   "CKSF", u32 rate, u16 channels, u16 clips, then for each clip u32 first frame and u32 frames, then the samples of
//   all clips in FLAC: its header, u16 0, u32 blocks, for each block u32 where it ends, then the blocks
// "CKST" is the same with plain samples.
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
    using Mark = std::array<char, 4>;
    static constexpr Mark k_Plain = {'C', 'K', 'S', 'T'};
    static constexpr Mark k_Flac = {'C', 'K', 'S', 'F'};
    struct Header
    {
        Mark m_Mark = k_Flac;
        u32 m_ui32Rate = 0;
        u16 m_ui16Channels = 0;
        u16 m_ui16Clips = 0;
    };
    struct Clip
    {
        u32 m_ui32First = 0;
        u32 m_ui32Frames = 0;
    };
    struct FlacPart
    {
        FlacHeader m_Header = {};
        u16 m_ui16Unused = 0;
        u32 m_ui32Blocks = 0;
    };

    bool OpenFlac();
    u32 ReadPlain(std::span<i16> a_aSamples);
    u32 ReadFlac(std::span<i16> a_aSamples);
    void DecodeBlock(u32 a_ui32Block);

    platform::File m_File;
    std::vector<Clip> m_aClips;
    u64 m_ui64Samples = 0; // where they begin in the file
    u64 m_ui64Frame = 0;   // the next one
    u32 m_ui32Left = 0;    // frames of the current clip

    std::unique_ptr<FlacDecoder> m_pDecoder; // of plain samples null
    std::vector<u32> m_aui32BlockEnds;       // in bytes
    std::optional<u32> m_Block;              // the decoded one
    std::vector<i16> m_aBlock;
};

} // namespace audio
