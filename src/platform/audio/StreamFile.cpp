#include "platform/audio/StreamFile.h"

#include <algorithm>

namespace audio
{

bool StreamFile::Write(const std::filesystem::path& a_rPath, u32 a_ui32Rate, u16 a_ui16Channels,
                       std::span<const std::vector<i16>> a_aClips)
{
    std::vector<Clip> aClips;
    std::vector<i16> aSamples;
    for (const std::vector<i16>& raClip : a_aClips)
    {
        const u32 ui32Frames = u32(raClip.size() / a_ui16Channels);
        aClips.push_back({u32(aSamples.size() / a_ui16Channels), ui32Frames});
        aSamples.insert(aSamples.end(), raClip.begin(), raClip.begin() + std::ptrdiff_t(ui32Frames) * a_ui16Channels);
    }

    const FlacSamples flac = EncodeFlac(aSamples, a_ui32Rate, a_ui16Channels);
    bool bGood = aSamples.empty() || !flac.m_aBlocks.empty();
    platform::File file;
    if (!bGood || !file.Open(a_rPath, platform::FileMode::Create))
        return false;
    u64 ui64Position = 0;
    const auto put = [&](std::span<const std::byte> a_aBytes)
    {
        bGood = bGood && file.Write(ui64Position, a_aBytes) == a_aBytes.size();
        ui64Position += a_aBytes.size();
    };
    const Header header = {
        .m_ui32Rate = a_ui32Rate, .m_ui16Channels = a_ui16Channels, .m_ui16Clips = u16(aClips.size())};
    const FlacPart part = {.m_Header = flac.m_Header, .m_ui32Blocks = u32(flac.m_aui32BlockEnds.size())};
    put(std::as_bytes(std::span(&header, 1)));
    put(std::as_bytes(std::span(aClips)));
    put(std::as_bytes(std::span(&part, 1)));
    put(std::as_bytes(std::span(flac.m_aui32BlockEnds)));
    put(std::as_bytes(std::span(flac.m_aBlocks)));
    return file.Close() && bGood;
}

bool StreamFile::Open(const std::filesystem::path& a_rPath)
{
    Header header;
    if (!m_File.Open(a_rPath, platform::FileMode::Read) ||
        m_File.Read(0, std::as_writable_bytes(std::span(&header, 1))) != sizeof(header) ||
        (header.m_Mark != k_Flac && header.m_Mark != k_Plain) || !IsPlayable(header.m_ui32Rate, header.m_ui16Channels))
        return false;
    m_ui32Rate = header.m_ui32Rate;
    m_ui32Channels = header.m_ui16Channels;
    m_aClips.resize(header.m_ui16Clips);
    const auto aClips = std::as_writable_bytes(std::span(m_aClips));
    m_ui64Samples = sizeof(header) + aClips.size();
    return m_File.Read(sizeof(header), aClips) == aClips.size() && (header.m_Mark == k_Plain || OpenFlac());
}

bool StreamFile::OpenFlac()
{
    FlacPart flac;
    if (m_File.Read(m_ui64Samples, std::as_writable_bytes(std::span(&flac, 1))) != sizeof(flac) ||
        flac.m_ui32Blocks > m_File.GetSize() / sizeof(u32))
        return false;
    m_pDecoder = std::make_unique<FlacDecoder>(flac.m_Header, m_ui32Channels);
    m_aui32BlockEnds.resize(flac.m_ui32Blocks);
    const auto aEnds = std::as_writable_bytes(std::span(m_aui32BlockEnds));
    const u64 ui64Ends = m_ui64Samples + sizeof(flac);
    m_ui64Samples = ui64Ends + aEnds.size();
    return m_File.Read(ui64Ends, aEnds) == aEnds.size();
}

bool StreamFile::Seek(u32 a_ui32Clip, f64 a_fSeconds)
{
    if (a_ui32Clip >= m_aClips.size())
        return false;
    const Clip& rClip = m_aClips[a_ui32Clip];
    const u32 ui32Start = u32(std::clamp(a_fSeconds * m_ui32Rate, 0.0, f64(rClip.m_ui32Frames)));
    m_ui32Left = rClip.m_ui32Frames - ui32Start;
    m_ui64Frame = u64(rClip.m_ui32First) + ui32Start;
    return true;
}

u32 StreamFile::Read(std::span<i16> a_aSamples)
{
    const u32 ui32Frames = u32(std::min(a_aSamples.size() / m_ui32Channels, std::size_t(m_ui32Left)));
    const std::span<i16> aWanted = a_aSamples.first(std::size_t(ui32Frames) * m_ui32Channels);
    const u32 ui32Read = m_pDecoder ? ReadFlac(aWanted) : ReadPlain(aWanted);
    m_ui64Frame += ui32Read;
    m_ui32Left = ui32Read == ui32Frames ? m_ui32Left - ui32Read : 0; // a file that was cut off ends the clip
    return ui32Read;
}

u32 StreamFile::ReadPlain(std::span<i16> a_aSamples)
{
    const std::size_t frameSize = m_ui32Channels * sizeof(i16);
    return u32(m_File.Read(m_ui64Samples + m_ui64Frame * frameSize, std::as_writable_bytes(a_aSamples)) / frameSize);
}

u32 StreamFile::ReadFlac(std::span<i16> a_aSamples)
{
    std::size_t filled = 0;
    while (filled < a_aSamples.size())
    {
        const u64 ui64Frame = m_ui64Frame + filled / m_ui32Channels;
        const u64 ui64Block = ui64Frame / k_ui32FlacBlock;
        if (ui64Block >= m_aui32BlockEnds.size())
            break;
        if (m_Block != ui64Block)
            DecodeBlock(u32(ui64Block));
        const std::size_t start = std::size_t(ui64Frame % k_ui32FlacBlock) * m_ui32Channels;
        const std::size_t count = std::min(a_aSamples.size() - filled, m_aBlock.size() - start);
        std::copy_n(m_aBlock.begin() + std::ptrdiff_t(start), count, a_aSamples.begin() + std::ptrdiff_t(filled));
        filled += count;
    }
    return u32(filled / m_ui32Channels);
}

// What is damaged is silent, and what follows comes in time.
void StreamFile::DecodeBlock(u32 a_ui32Block)
{
    const u32 ui32Start = a_ui32Block == 0 ? 0 : m_aui32BlockEnds[a_ui32Block - 1];
    const u32 ui32End = std::max(m_aui32BlockEnds[a_ui32Block], ui32Start);
    const std::span<std::byte> aBytes = m_pDecoder->MakeRoom(ui32End - ui32Start);
    m_File.Read(m_ui64Samples + ui32Start, aBytes);
    const std::span<const i16> aSamples = m_pDecoder->Decode();
    m_aBlock.assign(std::size_t(k_ui32FlacBlock) * m_ui32Channels, 0);
    std::copy_n(aSamples.begin(), std::min(aSamples.size(), m_aBlock.size()), m_aBlock.begin());
    m_Block = a_ui32Block;
}

} // namespace audio
