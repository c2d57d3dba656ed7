#include "platform/audio/StreamFile.h"

#include <algorithm>

namespace audio
{

bool StreamFile::Write(const std::filesystem::path& a_rPath, u32 a_ui32Rate, u16 a_ui16Channels,
                       std::span<const std::vector<i16>> a_aClips)
{
    platform::File file;
    if (!file.Open(a_rPath, platform::FileMode::Create))
        return false;
    u64 position = 0;
    bool bGood = true;
    const auto put = [&](std::span<const std::byte> a_aBytes)
    {
        bGood = bGood && file.Write(position, a_aBytes) == a_aBytes.size();
        position += a_aBytes.size();
    };

    const Header header = {
        .m_ui32Rate = a_ui32Rate, .m_ui16Channels = a_ui16Channels, .m_ui16Clips = u16(a_aClips.size())};
    std::vector<Clip> clips;
    u32 first = 0;
    for (const std::vector<i16>& samples : a_aClips)
    {
        clips.push_back({first, u32(samples.size() / a_ui16Channels)});
        first += clips.back().m_ui32Frames;
    }
    put(std::as_bytes(std::span(&header, 1)));
    put(std::as_bytes(std::span(clips)));
    for (std::size_t i = 0; i < clips.size(); ++i)
        put(std::as_bytes(std::span(a_aClips[i]).first(std::size_t(clips[i].m_ui32Frames) * a_ui16Channels)));
    return file.Close() && bGood;
}

bool StreamFile::Open(const std::filesystem::path& a_rPath)
{
    Header header;
    if (!m_File.Open(a_rPath, platform::FileMode::Read) ||
        m_File.Read(0, std::as_writable_bytes(std::span(&header, 1))) != sizeof(header) ||
        header.m_aMark != Header().m_aMark || !IsPlayable(header.m_ui32Rate, header.m_ui16Channels))
        return false;
    m_ui32Rate = header.m_ui32Rate;
    m_ui32Channels = header.m_ui16Channels;
    m_aClips.resize(header.m_ui16Clips);
    const auto clips = std::as_writable_bytes(std::span(m_aClips));
    return m_File.Read(sizeof(header), clips) == clips.size();
}

bool StreamFile::Seek(u32 a_ui32Clip, f64 a_fSeconds)
{
    if (a_ui32Clip >= m_aClips.size())
        return false;
    const Clip& clip = m_aClips[a_ui32Clip];
    const u32 start = u32(std::clamp(a_fSeconds * m_ui32Rate, 0.0, f64(clip.m_ui32Frames)));
    m_ui32Left = clip.m_ui32Frames - start;
    m_ui64Position = sizeof(Header) + m_aClips.size() * sizeof(Clip) +
                     (u64(clip.m_ui32First) + start) * m_ui32Channels * sizeof(i16);
    return true;
}

u32 StreamFile::Read(std::span<i16> a_aSamples)
{
    const std::size_t frames = std::min(a_aSamples.size() / m_ui32Channels, std::size_t(m_ui32Left));
    const std::size_t frameSize = m_ui32Channels * sizeof(i16);
    const std::size_t read =
        m_File.Read(m_ui64Position, std::as_writable_bytes(a_aSamples.first(frames * m_ui32Channels))) / frameSize;
    m_ui64Position += read * frameSize;
    m_ui32Left = read == frames ? m_ui32Left - u32(read) : 0; // a file that was cut off ends the clip
    return u32(read);
}

} // namespace audio
