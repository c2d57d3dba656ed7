#pragma once

#include "core/CKTypes.h"

#include <array>
#include <cstddef>
#include <span>
#include <vector>

struct AVCodecContext;
struct AVFrame;
struct AVPacket;

namespace audio
{

// Samples in FLAC: without loss in about a quarter of the room. Each block can be decoded by itself.
constexpr u32 k_ui32FlacBlock = 4096; // frames
using FlacHeader = std::array<u8, 34>;

class FlacEncoder
{
public:
    FlacEncoder(u32 a_ui32Rate, u32 a_ui32Channels, u32 a_ui32Block = k_ui32FlacBlock);
    ~FlacEncoder();
    FlacEncoder(const FlacEncoder&) = delete;
    FlacEncoder& operator=(const FlacEncoder&) = delete;

    FlacHeader GetHeader() const; // for whoever decodes the blocks
    // A block; only the last one may be shorter. The answer stays until the next one, and is empty when it fails.
    std::span<const std::byte> Encode(std::span<const i16> a_aSamples);

private:
    AVCodecContext* m_pCodec;
    AVFrame* m_pFrame;
    AVPacket* m_pPacket;
};

class FlacDecoder
{
public:
    FlacDecoder(const FlacHeader& a_rHeader, u32 a_ui32Channels);
    ~FlacDecoder();
    FlacDecoder(const FlacDecoder&) = delete;
    FlacDecoder& operator=(const FlacDecoder&) = delete;

    std::span<std::byte> MakeRoom(std::size_t a_Size); // for a block to be read into
    // What is in there. It stays until the next one, and is empty when the block is damaged.
    std::span<const i16> Decode();

private:
    const u32 m_ui32Channels;
    AVCodecContext* m_pCodec;
    AVFrame* m_pFrame;
    AVPacket* m_pPacket;
};

// All samples of a recording.
struct FlacSamples
{
    FlacHeader m_Header = {};
    std::vector<u32> m_aui32BlockEnds = {}; // in bytes
    std::vector<u8> m_aBlocks = {};
};
FlacSamples EncodeFlac(std::span<const i16> a_aSamples, u32 a_ui32Rate, u32 a_ui32Channels); // no blocks: it failed
std::vector<i16> DecodeFlac(const FlacSamples& a_rFlac, u32 a_ui32Channels); // up to the first damaged block

} // namespace audio
