#pragma once

#include "core/CKTypes.h"

#include <filesystem>
#include <memory>
#include <span>
#include <vector>

namespace audio
{

constexpr u32 k_ui32LowestRate = 100; // frames a second
constexpr u32 k_ui32HighestRate = 200000;

constexpr bool IsPlayable(u32 a_ui32Rate, u32 a_ui32Channels)
{
    return a_ui32Rate >= k_ui32LowestRate && a_ui32Rate <= k_ui32HighestRate &&
           (a_ui32Channels == 1 || a_ui32Channels == 2);
}

// A recording of one or more clips, read a block at a time as 16-bit samples.
class Reader
{
public:
    virtual ~Reader() = default;

    u32 GetRate() const { return m_ui32Rate; }
    u32 GetChannels() const { return m_ui32Channels; } // one or two, interleaved

    // Comes before the first Read. False when there is no such clip.
    virtual bool Seek(u32 a_ui32Clip, f64 a_fSeconds) = 0;

    // Fills whole frames and answers how many; 0 at the end of the clip.
    virtual u32 Read(std::span<i16> a_aSamples) = 0;

protected:
    u32 m_ui32Rate = 48000;
    u32 m_ui32Channels = 1;
};

// Opens a stream file of ours or, as a single clip, any other sound file. Null when it can't be read.
std::unique_ptr<Reader> OpenFile(const std::filesystem::path& a_rPath);

// Silence without an end, in whatever clip is asked for.
class Silence : public Reader
{
public:
    bool Seek(u32 a_ui32Clip, f64 a_fSeconds) override { return true; }
    u32 Read(std::span<i16> a_aSamples) override;
};

} // namespace audio
