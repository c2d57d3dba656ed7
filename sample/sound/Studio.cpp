#include "sample/sound/Studio.h"

#include <cmath>
#include <utility>

f32 Oscillator::Next(f32 a_fPitch)
{
    m_fPhase += k_fTwoPi * a_fPitch / k_ui32StudioRate;
    if (m_fPhase > k_fTwoPi)
        m_fPhase -= k_fTwoPi;
    return m_fPhase;
}

// Each sample of a damped wave follows from the two before it.
void AddPartial(Take& a_rTake, f32 a_fPitch, f32 a_fVolume, f32 a_fDecay)
{
    constexpr f32 k_fHighestPitch = 0.4f * k_ui32StudioRate;
    constexpr f32 k_fInaudible = 8.0f; // decay times seconds
    if (a_fPitch > k_fHighestPitch)
        return;
    const f64 step = f64(k_fTwoPi) * a_fPitch / k_ui32StudioRate;
    const f64 damping = std::exp(-f64(a_fDecay) / k_ui32StudioRate);
    const f64 pull = 2.0 * damping * std::cos(step);
    f64 sample = 0.0;
    f64 next = a_fVolume * std::sin(step);
    const std::size_t count = std::min(a_rTake.size(), std::size_t(k_fInaudible / a_fDecay * k_ui32StudioRate));
    for (f32& rfOut : std::span(a_rTake).first(count))
    {
        rfOut += f32(sample);
        sample = std::exchange(next, pull * next - damping * damping * sample);
    }
}

// A string: the nearer to its end it is plucked (0 to 0.5), the brighter it sounds. High partials die first.
static Take Pluck(f32 a_fPitch, f32 a_fSeconds, f32 a_fWhere, u32 a_ui32Partials)
{
    constexpr f32 k_fDampingTime = 0.25f; // a hand stops the string after the note
    const f32 length = a_fSeconds + k_fDampingTime;
    Take string(std::size_t(length * k_ui32StudioRate));
    for (f32 n = 1.0f; n <= f32(a_ui32Partials); ++n)
        AddPartial(string, n * a_fPitch, std::sin(0.5f * k_fTwoPi * n * a_fWhere) / (n * std::sqrt(n)),
                   1.2f + n * a_fPitch / 300.0f);
    return Record(length, [&, pSample = string.data()](f32 a_fTime) mutable
                  { return *pSample++ * std::min((length - a_fTime) / k_fDampingTime, 1.0f); });
}

Take PlayHarp(f32 a_fPitch, f32 a_fSeconds)
{
    return Pluck(a_fPitch, a_fSeconds, 0.3f, 5);
}

Take PlayLute(f32 a_fPitch, f32 a_fSeconds)
{
    return Pluck(a_fPitch, a_fSeconds, 0.22f, 9);
}

// It swells, and a long note begins to waver.
Take PlayFlute(f32 a_fPitch, f32 a_fSeconds)
{
    constexpr f32 k_fAttack = 0.05f;
    constexpr f32 k_fRelease = 0.09f;
    constexpr f32 k_fWaverRate = 5.2f;
    const f32 length = a_fSeconds + 0.4f * k_fRelease;
    Oscillator pipe;
    return Record(length,
                  [&](f32 a_fTime)
                  {
                      const f32 waver =
                          std::sin(k_fTwoPi * k_fWaverRate * a_fTime) * std::clamp(2.5f * a_fTime - 0.5f, 0.0f, 1.0f);
                      const f32 phase = pipe.Next(a_fPitch * (1.0f + 0.005f * waver));
                      const f32 breath = std::min({a_fTime / k_fAttack, (length - a_fTime) / k_fRelease, 1.0f});
                      const f32 overtones = 0.28f * std::sin(2.0f * phase) + 0.1f * std::sin(3.0f * phase);
                      return 0.6f * breath * (1.0f + 0.1f * waver) * (std::sin(phase) + breath * overtones);
                  });
}

Tape::Tape(f32 a_fSeconds, u32 a_ui32Channels)
    : m_aChannels(a_ui32Channels, Take(std::size_t(a_fSeconds * k_ui32StudioRate)))
{
}

void Tape::Add(const Take& a_rTake, f32 a_fTime, f32 a_fVolume, f32 a_fPan)
{
    f32 side = -1.0f;
    for (Take& rChannel : m_aChannels)
    {
        const f32 volume = a_fVolume * std::sqrt(1.0f + std::exchange(side, 1.0f) * a_fPan);
        std::size_t at = std::size_t(a_fTime * k_ui32StudioRate);
        for (const f32 sample : a_rTake)
            rChannel[at++ % rChannel.size()] += sample * volume;
    }
}

// Sound goes to and fro between walls, and gets duller each time. Each channel has walls of its own.
void Tape::AddRoom(f32 a_fShare)
{
    constexpr std::size_t k_aWays[] = {701, 853, 1021, 1213, 1487}; // in samples
    constexpr std::size_t k_WaySpread = 37;
    constexpr f32 k_fDecay = 4.5f;
    constexpr f32 k_fBrightness = 0.6f;
    for (std::size_t c = 0; c < m_aChannels.size(); ++c)
    {
        const Take dry = m_aChannels[c];
        for (const std::size_t way : k_aWays)
        {
            Take air(way + c * k_WaySpread);
            const f32 kept = std::exp(-k_fDecay * f32(air.size()) / k_ui32StudioRate);
            f32 echo = 0.0f;
            for (std::size_t i = 0; i < dry.size(); ++i)
            {
                f32& rfAir = air[i % air.size()];
                echo += k_fBrightness * (rfAir - echo);
                rfAir = dry[i] + kept * echo;
                m_aChannels[c][i] += echo * a_fShare / std::size(k_aWays);
            }
        }
    }
}

audio::Wave Tape::Finish(f32 a_fPeak) const
{
    f32 loudest = 1e-6f;
    for (const Take& rChannel : m_aChannels)
        for (const f32 sample : rChannel)
            loudest = std::max(loudest, std::abs(sample));
    const f32 scale = a_fPeak * 32767.0f / loudest;

    audio::Wave wave = {k_ui32StudioRate, u32(m_aChannels.size()), {}};
    wave.m_aSamples.reserve(m_aChannels.size() * m_aChannels[0].size());
    for (std::size_t i = 0; i < m_aChannels[0].size(); ++i)
        for (const Take& rChannel : m_aChannels)
            wave.m_aSamples.push_back(i16(rChannel[i] * scale));
    return wave;
}
