#include "authoring/Tones.h"

#include <algorithm>
#include <cmath>
#include <numbers>

std::vector<i16> MakeTone(f64 a_fFrequency, f64 a_fSeconds, u32 a_ui32Rate)
{
    std::vector<i16> samples(static_cast<std::size_t>(a_fSeconds * a_ui32Rate));
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = i16(20000.0 * std::sin(2.0 * std::numbers::pi * a_fFrequency * f64(i) / a_ui32Rate));
    return samples;
}

std::vector<i16> MakeTune(std::span<const Note> a_aNotes, u32 a_ui32Rate)
{
    constexpr f64 k_fAttack = 0.005; // seconds
    constexpr f64 k_fDecay = 4.0;    // per second
    std::vector<i16> tune;
    for (const Note& note : a_aNotes)
    {
        std::vector<i16> tone = MakeTone(note.m_fFrequency, note.m_fSeconds, a_ui32Rate);
        for (std::size_t i = 0; i < tone.size(); ++i)
        {
            const f64 fTime = f64(i) / a_ui32Rate;
            const f64 fEdge = std::min({fTime, note.m_fSeconds - fTime, k_fAttack}) / k_fAttack;
            tone[i] = i16(tone[i] * fEdge * std::exp(-k_fDecay * fTime));
        }
        tune.insert(tune.end(), tone.begin(), tone.end());
    }
    return tune;
}
