#include "platform/audio/Output.h"

#include "platform/TimeSource.h"
#include "platform/audio/OutputDevice.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace audio
{

static constexpr auto k_Tick = std::chrono::milliseconds(10);
static constexpr i64 k_i64Second = 1'000'000'000; // nanoseconds
static constexpr i64 k_i64BetweenLooks = 2 * k_i64Second;
static constexpr i64 k_i64BetweenAttempts = 30 * k_i64Second;
static constexpr u32 k_ui32RenderStep = 1024; // frames

Output::Device::~Device()
{
    if (alcGetCurrentContext() == m_pContext)
        alcMakeContextCurrent(nullptr);
    if (m_pContext)
        alcDestroyContext(m_pContext);
    if (m_pDevice)
        alcCloseDevice(m_pDevice);
}

std::unique_ptr<Output::Device> Output::Device::OpenSpeakers()
{
    auto pDevice = std::make_unique<Device>();
    pDevice->m_pDevice = alcOpenDevice(nullptr);
    if (pDevice->m_pDevice)
        pDevice->m_pContext = alcCreateContext(pDevice->m_pDevice, nullptr);
    return pDevice->m_pContext ? std::move(pDevice) : nullptr;
}

std::unique_ptr<Output::Device> Output::Device::OpenLoopback()
{
    static const auto s_pOpen =
        reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    auto pDevice = std::make_unique<Device>();
    pDevice->m_bLoopback = true;
    pDevice->m_pDevice = s_pOpen ? s_pOpen(nullptr) : nullptr;
    if (pDevice->m_pDevice)
        pDevice->m_pContext = alcCreateContext(pDevice->m_pDevice, pDevice->GetAttributes(Layout::Automatic).data());
    return pDevice->m_pContext ? std::move(pDevice) : nullptr;
}

std::vector<ALCint> Output::Device::GetAttributes(Layout a_eLayout) const
{
    // Names that the headers of Debian 12 don't have yet.
    constexpr ALCint k_OutputMode = 0x19AC, k_AnyMode = 0x19AD, k_HeadphonesMode = 0x19B2;
    constexpr ALCint k_aModes[] = {k_AnyMode,       k_HeadphonesMode, ALC_QUAD_SOFT,
                                   ALC_STEREO_SOFT, ALC_5POINT1_SOFT, ALC_7POINT1_SOFT};
    const ALCint headphones = a_eLayout == Layout::Headphones;
    if (m_bLoopback)
        return {ALC_FORMAT_CHANNELS_SOFT,
                ALC_STEREO_SOFT,
                ALC_FORMAT_TYPE_SOFT,
                ALC_FLOAT_SOFT,
                ALC_FREQUENCY,
                ALCint(k_ui32LoopbackRate),
                ALC_HRTF_SOFT,
                headphones,
                ALC_OUTPUT_LIMITER_SOFT,
                ALC_FALSE,
                0};
    std::vector<ALCint> attributes = {ALC_HRTF_SOFT, a_eLayout == Layout::Automatic ? ALC_DONT_CARE_SOFT : headphones};
    if (alcIsExtensionPresent(m_pDevice, "ALC_SOFT_output_mode"))
        attributes.insert(attributes.end(), {k_OutputMode, k_aModes[std::size_t(a_eLayout)]});
    attributes.push_back(0);
    return attributes;
}

void Output::Device::SetLayout(Layout a_eLayout)
{
    static const auto s_pReset =
        reinterpret_cast<LPALCRESETDEVICESOFT>(alcGetProcAddress(nullptr, "alcResetDeviceSOFT"));
    s_pReset(m_pDevice, GetAttributes(a_eLayout).data());
}

void Output::Device::SetPaused(bool a_bPaused)
{
    static const auto s_pPause =
        reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(nullptr, "alcDevicePauseSOFT"));
    static const auto s_pResume =
        reinterpret_cast<LPALCDEVICERESUMESOFT>(alcGetProcAddress(nullptr, "alcDeviceResumeSOFT"));
    if (!m_bLoopback)
        (a_bPaused ? s_pPause : s_pResume)(m_pDevice);
}

bool Output::Device::IsLost() const
{
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(m_pDevice, ALC_CONNECTED, 1, &connected);
    return connected == ALC_FALSE;
}

i64 Output::Device::GetMixedTime() const
{
    static const auto s_pGet =
        reinterpret_cast<LPALCGETINTEGER64VSOFT>(alcGetProcAddress(nullptr, "alcGetInteger64vSOFT"));
    ALCint64SOFT time = 0;
    s_pGet(m_pDevice, ALC_DEVICE_CLOCK_SOFT, 1, &time);
    return time;
}

void Output::Device::Render(std::span<f32> a_aStereo)
{
    static const auto s_pRender =
        reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    s_pRender(m_pDevice, a_aStereo.data(), ALCsizei(a_aStereo.size() / 2));
}

ALuint NewSource()
{
    ALuint source = 0;
    alGenSources(1, &source);
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(source, AL_SOURCE_RESAMPLER_SOFT, alGetInteger(AL_NUM_RESAMPLERS_SOFT) - 1); // the finest
    return source;
}

// The names of all output devices; each ends with a zero.
static std::string ListDevices()
{
    const char* pNames = alcGetString(nullptr, ALC_ALL_DEVICES_SPECIFIER);
    const char* pEnd = pNames;
    while (pEnd && *pEnd)
        pEnd += std::char_traits<char>::length(pEnd) + 1;
    return pNames ? std::string(pNames, pEnd) : std::string();
}

Output::Output() = default;

Output::~Output()
{
    Close();
}

bool Output::Open(Kind a_eKind)
{
    Close();
    m_bStopping = false;
    std::unique_ptr<Device> pDevice;
    if (a_eKind == Kind::Speakers)
    {
        m_sKnownDevices = ListDevices();
        m_i64NextAttempt = platform::GetTimeSource().GetNanoseconds() + k_i64BetweenAttempts;
        pDevice = Device::OpenSpeakers();
    }
    if (!pDevice)
        pDevice = Device::OpenLoopback();
    if (!pDevice)
        return false;
    SwitchTo(std::move(pDevice));
    if (a_eKind == Kind::Speakers)
        m_Thread = std::thread(&Output::Run, this);
    return true;
}

void Output::Close()
{
    if (m_Thread.joinable())
    {
        {
            std::lock_guard lock(m_Mutex);
            m_bStopping = true;
        }
        m_Wake.notify_one();
        m_Thread.join();
    }
    m_aStreams.clear();
    m_aVoices = {};
    m_pDevice.reset();
}

void Output::Render(std::span<f32> a_aStereo)
{
    while (m_pDevice && !a_aStereo.empty())
    {
        Serve();
        const std::size_t count = std::min<std::size_t>(a_aStereo.size(), 2 * k_ui32RenderStep);
        m_pDevice->Render(a_aStereo.first(count));
        a_aStereo = a_aStereo.subspan(count);
    }
}

void Output::RestartDevice()
{
    if (auto pDevice = Device::OpenLoopback())
    {
        std::lock_guard lock(m_Mutex);
        SwitchTo(std::move(pDevice));
    }
}

void Output::SetAsleep(bool a_bAsleep)
{
    std::lock_guard lock(m_Mutex);
    m_bAsleep = a_bAsleep;
    m_Wake.notify_one();
}

void Output::SetMasterVolume(f32 a_fVolume)
{
    std::lock_guard lock(m_Mutex);
    m_fMasterVolume = a_fVolume;
    if (m_pDevice)
        alListenerf(AL_GAIN, a_fVolume);
}

void Output::SetLayout(Layout a_eLayout)
{
    std::lock_guard lock(m_Mutex);
    if (std::exchange(m_eLayout, a_eLayout) != a_eLayout && m_pDevice)
        m_pDevice->SetLayout(a_eLayout);
}

void Output::Run()
{
    std::unique_lock lock(m_Mutex);
    while (!m_bStopping)
    {
        if (m_bAsleep)
            Sleep(lock);
        m_bStreamAdded = false;
        lock.unlock();
        WatchSpeakers();
        Serve();
        if (m_pDevice->m_bLoopback)
            RenderSilence();
        lock.lock();
        m_Wake.wait_for(lock, k_Tick, [this] { return m_bStopping || m_bStreamAdded; });
    }
}

void Output::Serve()
{
    {
        std::lock_guard lock(m_Mutex);
        HaltTurnedDown(m_pDevice->GetMixedTime());
        MakeFreshStreams();
        m_aBeingFilled = m_aStreams;
    }
    for (const auto& pStream : m_aBeingFilled)
        FillStream(*pStream);
    m_aBeingFilled.clear();
}

// A source that is cut off clicks. So it is turned down, which the library spreads over its next round of mixing, and
// halted only after that.
void Output::HaltTurnedDown(i64 a_i64Before)
{
    HaltVoices(a_i64Before);
    HaltStreams(a_i64Before);
}

void Output::WatchSpeakers()
{
    std::unique_ptr<Device> pNext;
    if (!m_pDevice->m_bLoopback)
    {
        if (!m_pDevice->IsLost())
            return;
        pNext = Device::OpenLoopback();
        m_sKnownDevices.clear(); // others may be there already
    }
    else if (const i64 now = platform::GetTimeSource().GetNanoseconds(); now >= m_i64NextLook)
    {
        m_i64NextLook = now + k_i64BetweenLooks;
        std::string devices = ListDevices();
        if (devices == m_sKnownDevices && now < m_i64NextAttempt)
            return;
        m_i64NextAttempt = now + k_i64BetweenAttempts; // another program may have it until then
        m_sKnownDevices = std::move(devices);
        pNext = Device::OpenSpeakers();
    }
    if (pNext)
    {
        std::lock_guard lock(m_Mutex);
        SwitchTo(std::move(pNext));
    }
}

void Output::Sleep(std::unique_lock<std::mutex>& a_rLock)
{
    m_pDevice->SetPaused(true);
    m_Wake.wait(a_rLock, [this] { return m_bStopping || !m_bAsleep; });
    m_pDevice->SetPaused(false);
    m_i64SilentUntil = platform::GetTimeSource().GetNanoseconds();
}

void Output::RenderSilence()
{
    const i64 now = platform::GetTimeSource().GetNanoseconds();
    if (now - m_i64SilentUntil > k_i64Second || now < m_i64SilentUntil) // the machine slept
        m_i64SilentUntil = now;
    std::array<f32, 2 * k_ui32RenderStep> samples;
    while (const i64 frames = (now - m_i64SilentUntil) * k_ui32LoopbackRate / k_i64Second)
    {
        const i64 count = std::min<i64>(frames, k_ui32RenderStep);
        m_pDevice->Render(std::span(samples).first(std::size_t(2 * count)));
        m_i64SilentUntil += count * k_i64Second / k_ui32LoopbackRate;
    }
}

// What plays goes on where it was. After a loss nobody knows where that is: short sounds have ended, loops begin anew.
void Output::SwitchTo(std::unique_ptr<Device> a_pDevice)
{
    if (m_pDevice)
    {
        HaltTurnedDown(std::numeric_limits<i64>::max());
        for (Voice& voice : m_aVoices)
            NotePlace(voice);
        for (const auto& pStream : m_aStreams)
            NotePlace(*pStream);
    }
    alcMakeContextCurrent(a_pDevice->m_pContext);
    m_pDevice = std::move(a_pDevice);
    if (m_eLayout != Layout::Automatic)
        m_pDevice->SetLayout(m_eLayout);
    m_i64SilentUntil = platform::GetTimeSource().GetNanoseconds();

    alDistanceModel(AL_NONE);
    alListenerf(AL_GAIN, m_fMasterVolume);
    for (Voice& voice : m_aVoices)
        CreateSource(voice);
    for (const auto& pStream : m_aStreams)
        CreateSource(*pStream);
}

i32 Output::GetSourceState(u32 a_ui32Source) const
{
    ALint state = AL_STOPPED;
    alGetSourcei(a_ui32Source, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED && m_pDevice->IsLost() ? AL_PLAYING : state;
}

} // namespace audio
