#include "platform/audio/OutputDevice.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <limits>

namespace audio
{

static constexpr f64 k_fReadAhead = 2.5;          // seconds, so that a busy main thread or disk isn't heard
static constexpr f64 k_fBlock = 0.1;              // seconds
static constexpr std::size_t k_MostBlocks = 1000; // a loop of a few samples makes a block of each pass

struct Output::Stream
{
    // Samples on their way to the speakers. They are kept, since another device may have to play them.
    struct Block
    {
        u32 m_ui32Buffer = 0;
        u32 m_ui32Frames = 0;
        std::vector<i16> m_aSamples;
    };
    // One run through the clip.
    struct Pass
    {
        u64 m_ui64From = 0; // frames since the stream began
        f64 m_fTime = 0.0;  // where in the clip, in seconds
    };

    StreamId m_Id = 0;

    // What to play: only the audio thread reads
    std::shared_ptr<const std::filesystem::path> m_pPath;
    u32 m_ui32Clip = 0;
    f64 m_fStart = 0.0;
    bool m_bLoop = false;
    std::shared_ptr<Reader> m_pReader;

    // What is playing: under the lock
    u32 m_ui32Source = 0;
    u32 m_ui32Rate = 0; // 0 until the reader is open
    u32 m_ui32Channels = 0;
    std::deque<Block> m_aBlocks;
    std::deque<Pass> m_aPasses;
    u64 m_ui64Played = 0; // frames before the first block
    u64 m_ui64Queued = 0; // frames in the blocks
    u64 m_ui64Heard = 0;
    f32 m_fVolume = 1.0f;
    i32 m_i32Offset = 0;               // into the first block; kept only from one device to the other
    std::optional<i64> m_TurnedDownAt; // in mixed time; the source has yet to be halted
    bool m_bPaused = false;
    bool m_bClosed = false;
    bool m_bAtEnd = false;

    void ApplyVolume() const { alSourcef(m_ui32Source, AL_GAIN, m_bPaused || m_bClosed ? 0.0f : m_fVolume); }
    void OpenReader();
    Block ReadBlock(bool& a_rbNewPass);
    void QueueBlock(Block& a_rBlock);
    void DropBlocks(std::size_t a_Count);
};

void Output::Stream::OpenReader()
{
    m_pReader = m_pPath ? OpenFile(*m_pPath) : nullptr;
    if (!m_pReader || !m_pReader->Seek(m_ui32Clip, m_fStart))
        m_pReader = std::make_shared<Silence>();
}

Output::Stream::Block Output::Stream::ReadBlock(bool& a_rbNewPass)
{
    Block block;
    const u32 channels = m_pReader->GetChannels();
    block.m_aSamples.resize(std::max(std::size_t(k_fBlock * m_pReader->GetRate()), std::size_t(1)) * channels);
    block.m_ui32Frames = m_pReader->Read(block.m_aSamples);
    a_rbNewPass = block.m_ui32Frames == 0 && m_bLoop && m_pReader->Seek(m_ui32Clip, 0.0);
    if (a_rbNewPass)
        block.m_ui32Frames = m_pReader->Read(block.m_aSamples);
    block.m_aSamples.resize(std::size_t(block.m_ui32Frames) * channels);
    return block;
}

void Output::Stream::QueueBlock(Block& a_rBlock)
{
    alGenBuffers(1, &a_rBlock.m_ui32Buffer);
    alBufferData(a_rBlock.m_ui32Buffer, m_ui32Channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                 a_rBlock.m_aSamples.data(), ALsizei(a_rBlock.m_aSamples.size() * sizeof(i16)), ALsizei(m_ui32Rate));
    alSourceQueueBuffers(m_ui32Source, 1, &a_rBlock.m_ui32Buffer);
}

void Output::Stream::DropBlocks(std::size_t a_Count)
{
    for (; a_Count > 0; --a_Count)
    {
        Block& block = m_aBlocks.front();
        alSourceUnqueueBuffers(m_ui32Source, 1, &block.m_ui32Buffer);
        alDeleteBuffers(1, &block.m_ui32Buffer);
        m_ui64Played += block.m_ui32Frames;
        m_ui64Queued -= block.m_ui32Frames;
        m_aBlocks.pop_front();
    }
}

void Output::MakeFreshStreams()
{
    constexpr std::size_t k_Most = 4; // that one frame opens
    while (m_aFreshStreams.size() < k_Most)
        m_aFreshStreams.push_back(std::make_shared<Stream>());
}

std::shared_ptr<Output::Stream> Output::TakeFreshStream()
{
    std::lock_guard lock(m_Mutex);
    if (m_aFreshStreams.empty())
        return std::make_shared<Stream>();
    std::shared_ptr<Stream> pStream = std::move(m_aFreshStreams.back());
    m_aFreshStreams.pop_back();
    return pStream;
}

StreamId Output::OpenStream(std::shared_ptr<const std::filesystem::path> a_pPath, u32 a_ui32Clip, f64 a_fStart,
                            bool a_bLoop, f32 a_fVolume)
{
    std::shared_ptr<Stream> pStream = TakeFreshStream();
    pStream->m_pPath = std::move(a_pPath);
    pStream->m_ui32Clip = a_ui32Clip;
    pStream->m_fStart = std::max(a_fStart, 0.0);
    pStream->m_bLoop = a_bLoop;
    pStream->m_fVolume = a_fVolume;
    return AddStream(std::move(pStream));
}

StreamId Output::OpenStream(std::shared_ptr<Reader> a_pReader, f32 a_fVolume)
{
    std::shared_ptr<Stream> pStream = TakeFreshStream();
    pStream->m_pReader = std::move(a_pReader);
    pStream->m_fVolume = a_fVolume;
    return AddStream(std::move(pStream));
}

StreamId Output::AddStream(std::shared_ptr<Stream> a_pStream)
{
    std::lock_guard lock(m_Mutex);
    if (!m_pDevice)
        return 0;
    a_pStream->m_Id = ++m_ui32LastId;
    a_pStream->m_aPasses.push_back({0, a_pStream->m_fStart});
    CreateSource(*a_pStream);
    m_aStreams.push_back(std::move(a_pStream));
    m_bStreamAdded = true;
    m_Wake.notify_one();
    return m_ui32LastId;
}

void Output::SetStreamVolume(StreamId a_Stream, f32 a_fVolume)
{
    std::lock_guard lock(m_Mutex);
    if (Stream* pStream = FindStream(a_Stream))
    {
        pStream->m_fVolume = a_fVolume;
        pStream->ApplyVolume();
    }
}

void Output::PauseStream(StreamId a_Stream, bool a_bPaused)
{
    std::lock_guard lock(m_Mutex);
    Stream* pStream = FindStream(a_Stream);
    if (!pStream || pStream->m_bPaused == a_bPaused)
        return;
    pStream->m_bPaused = a_bPaused;
    if (a_bPaused)
        return TurnDown(*pStream);
    pStream->m_TurnedDownAt.reset();
    pStream->ApplyVolume();
    const ALint state = GetSourceState(pStream->m_ui32Source);
    if ((state == AL_PAUSED || state == AL_INITIAL) && !pStream->m_aBlocks.empty())
        alSourcePlay(pStream->m_ui32Source);
}

void Output::CloseStream(StreamId a_Stream)
{
    std::lock_guard lock(m_Mutex);
    Stream* pStream = FindStream(a_Stream);
    if (!pStream)
        return;
    pStream->m_bClosed = true;
    TurnDown(*pStream);
}

void Output::TurnDown(Stream& a_rStream)
{
    a_rStream.ApplyVolume();
    a_rStream.m_TurnedDownAt = m_pDevice->GetMixedTime();
}

void Output::HaltStreams(i64 a_i64Before)
{
    for (const auto& pStream : m_aStreams)
    {
        if (pStream->m_TurnedDownAt.value_or(a_i64Before) >= a_i64Before)
            continue;
        pStream->m_TurnedDownAt.reset();
        alSourcePause(pStream->m_ui32Source);
        if (!pStream->m_bClosed)
            continue;
        alDeleteSources(1, &pStream->m_ui32Source);
        for (const Stream::Block& block : pStream->m_aBlocks)
            alDeleteBuffers(1, &block.m_ui32Buffer);
    }
    std::erase_if(m_aStreams,
                  [](const auto& a_rpStream) { return a_rpStream->m_bClosed && !a_rpStream->m_TurnedDownAt; });
}

bool Output::HasStreamEnded(StreamId a_Stream) const
{
    std::lock_guard lock(m_Mutex);
    const Stream* pStream = FindStream(a_Stream);
    return !pStream ||
           (pStream->m_bAtEnd && (pStream->m_aBlocks.empty() || GetSourceState(pStream->m_ui32Source) == AL_STOPPED));
}

f64 Output::GetStreamPosition(StreamId a_Stream) const
{
    std::lock_guard lock(m_Mutex);
    Stream* pStream = FindStream(a_Stream);
    if (!pStream || pStream->m_ui32Rate == 0)
        return 0.0;
    UpdateHeard(*pStream);
    const Stream::Pass& pass = pStream->m_aPasses.front();
    return pStream->m_ui64Heard == 0 ? 0.0
                                     : pass.m_fTime + f64(pStream->m_ui64Heard - pass.m_ui64From) / pStream->m_ui32Rate;
}

f64 Output::GetStreamTimeLeft(StreamId a_Stream) const
{
    std::lock_guard lock(m_Mutex);
    Stream* pStream = FindStream(a_Stream);
    if (!pStream)
        return 0.0;
    if (!pStream->m_bAtEnd)
        return std::numeric_limits<f64>::infinity();
    UpdateHeard(*pStream);
    return (f64(pStream->m_ui64Played + pStream->m_ui64Queued) - f64(pStream->m_ui64Heard)) / pStream->m_ui32Rate;
}

void Output::UpdateHeard(Stream& a_rStream) const
{
    static const auto s_pGetDoubles = reinterpret_cast<LPALGETSOURCEDVSOFT>(alGetProcAddress("alGetSourcedvSOFT"));
    f64 heard = f64(a_rStream.m_ui64Played);
    const ALint state = GetSourceState(a_rStream.m_ui32Source);
    if (state == AL_STOPPED)
        heard += f64(a_rStream.m_ui64Queued);
    else if (state != AL_INITIAL)
    {
        ALdouble offsetAndLatency[2] = {};
        s_pGetDoubles(a_rStream.m_ui32Source, AL_SEC_OFFSET_LATENCY_SOFT, offsetAndLatency);
        heard += (offsetAndLatency[0] - offsetAndLatency[1]) * a_rStream.m_ui32Rate;
    }
    // The latency is an estimate; time never runs back for that.
    a_rStream.m_ui64Heard = std::max(a_rStream.m_ui64Heard, u64(std::max(heard, 0.0)));
    while (a_rStream.m_aPasses.size() > 1 && a_rStream.m_aPasses[1].m_ui64From <= a_rStream.m_ui64Heard)
        a_rStream.m_aPasses.pop_front();
}

Output::Stream* Output::FindStream(StreamId a_Stream) const
{
    const auto found =
        std::find_if(m_aStreams.begin(), m_aStreams.end(),
                     [&](const auto& a_rpStream) { return a_rpStream->m_Id == a_Stream && !a_rpStream->m_bClosed; });
    return found == m_aStreams.end() ? nullptr : found->get();
}

void Output::FillStream(Stream& a_rStream)
{
    if (!a_rStream.m_pReader)
        a_rStream.OpenReader();
    for (;;)
    {
        {
            std::lock_guard lock(m_Mutex);
            a_rStream.m_ui32Rate = a_rStream.m_pReader->GetRate();
            a_rStream.m_ui32Channels = a_rStream.m_pReader->GetChannels();
            if (a_rStream.m_bClosed)
                return;
            DropPlayedBlocks(a_rStream);
            if (a_rStream.m_ui32Source == 0) // the library has run out of them
                a_rStream.m_bAtEnd = true;
            if (a_rStream.m_bAtEnd || a_rStream.m_aBlocks.size() >= k_MostBlocks ||
                f64(a_rStream.m_ui64Queued) >= k_fReadAhead * a_rStream.m_ui32Rate)
                return;
        }
        bool bNewPass = false;
        Stream::Block block = a_rStream.ReadBlock(bNewPass);

        std::lock_guard lock(m_Mutex);
        if (a_rStream.m_bClosed)
            return;
        if (block.m_ui32Frames == 0)
        {
            a_rStream.m_bAtEnd = true;
            return;
        }
        if (bNewPass)
        {
            UpdateHeard(a_rStream); // or passes would pile up while nobody asks for the position
            a_rStream.m_aPasses.push_back({a_rStream.m_ui64Played + a_rStream.m_ui64Queued, 0.0});
        }
        a_rStream.m_ui64Queued += block.m_ui32Frames;
        a_rStream.QueueBlock(a_rStream.m_aBlocks.emplace_back(std::move(block)));
        KeepPlaying(a_rStream);
    }
}

void Output::DropPlayedBlocks(Stream& a_rStream)
{
    ALint played = 0;
    if (!m_pDevice->IsLost()) // else all of them count as played
        alGetSourcei(a_rStream.m_ui32Source, AL_BUFFERS_PROCESSED, &played);
    a_rStream.DropBlocks(std::size_t(played));
}

// Starts a source that has yet to begin, or that has run dry before its newest block came.
void Output::KeepPlaying(Stream& a_rStream)
{
    const ALint state = GetSourceState(a_rStream.m_ui32Source);
    if (state == AL_STOPPED)
    {
        a_rStream.DropBlocks(a_rStream.m_aBlocks.size() - 1);
        alSourceRewind(a_rStream.m_ui32Source);
    }
    if (state != AL_PLAYING && !a_rStream.m_bPaused)
        alSourcePlay(a_rStream.m_ui32Source);
}

void Output::NotePlace(Stream& a_rStream)
{
    DropPlayedBlocks(a_rStream);
    alGetSourcei(a_rStream.m_ui32Source, AL_SAMPLE_OFFSET, &a_rStream.m_i32Offset);
}

void Output::CreateSource(Stream& a_rStream)
{
    a_rStream.m_ui32Source = NewSource();
    alSourcei(a_rStream.m_ui32Source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);
    a_rStream.ApplyVolume();
    for (Stream::Block& block : a_rStream.m_aBlocks)
        a_rStream.QueueBlock(block);
    if (a_rStream.m_aBlocks.empty())
        return;
    alSourcei(a_rStream.m_ui32Source, AL_SAMPLE_OFFSET, a_rStream.m_i32Offset);
    KeepPlaying(a_rStream);
}

} // namespace audio
