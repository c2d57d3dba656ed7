#pragma once

// Sounds made of tones, for the sample data and the tests.

#include "core/CKTypes.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

// One even tone. It loops without a step when it holds a whole number of waves.
inline std::vector<i16> MakeTone(f64 a_fFrequency, f64 a_fSeconds, u32 a_ui32Rate = 48000)
{
    std::vector<i16> samples(static_cast<std::size_t>(a_fSeconds * a_ui32Rate));
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = i16(20000.0 * std::sin(2.0 * std::numbers::pi * a_fFrequency * f64(i) / a_ui32Rate));
    return samples;
}

struct Note
{
    f64 m_fFrequency = 0.0; // 0: a rest
    f64 m_fSeconds = 0.0;
};

// Plucked notes, one after the other: a piece of music, or the voice of someone who can't speak.
inline std::vector<i16> MakeTune(std::span<const Note> a_aNotes, u32 a_ui32Rate = 48000)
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
