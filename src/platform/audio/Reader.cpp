#include "platform/audio/Reader.h"

#include "platform/audio/Decoder.h"
#include "platform/audio/StreamFile.h"

#include <algorithm>

namespace audio
{

std::unique_ptr<Reader> OpenFile(const std::filesystem::path& a_rPath)
{
    if (auto pStreamFile = std::make_unique<StreamFile>(); pStreamFile->Open(a_rPath))
        return pStreamFile;
    if (auto pDecoder = std::make_unique<Decoder>(); pDecoder->Open(a_rPath))
        return pDecoder;
    return nullptr;
}

u32 Silence::Read(std::span<i16> a_aSamples)
{
    std::fill(a_aSamples.begin(), a_aSamples.end(), i16(0));
    return u32(a_aSamples.size());
}

Queue::Queue(u32 a_ui32Rate, u32 a_ui32Channels)
{
    m_ui32Rate = std::max(a_ui32Rate, 1u);
    m_ui32Channels = std::clamp(a_ui32Channels, 1u, 2u);
}

void Queue::Write(std::span<const i16> a_aSamples)
{
    std::lock_guard lock(m_Mutex);
    const std::size_t frames = a_aSamples.size() / m_ui32Channels;
    m_aSamples.insert(m_aSamples.end(), a_aSamples.begin(), a_aSamples.begin() + frames * m_ui32Channels);
    m_ui64Written += frames;
}

void Queue::End()
{
    std::lock_guard lock(m_Mutex);
    m_bEnded = true;
}

f64 Queue::GetWrittenSeconds() const
{
    std::lock_guard lock(m_Mutex);
    return f64(m_ui64Written) / m_ui32Rate;
}

u32 Queue::Read(std::span<i16> a_aSamples)
{
    std::lock_guard lock(m_Mutex);
    const std::size_t frames = std::min(a_aSamples.size(), m_aSamples.size()) / m_ui32Channels;
    const auto end = m_aSamples.begin() + frames * m_ui32Channels;
    std::copy(m_aSamples.begin(), end, a_aSamples.begin());
    m_aSamples.erase(m_aSamples.begin(), end);
    return u32(frames);
}

bool Queue::IsWaiting() const
{
    std::lock_guard lock(m_Mutex);
    return !m_bEnded || !m_aSamples.empty();
}

} // namespace audio
