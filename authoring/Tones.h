#pragma once

// Sounds made of tones, for the sample data and the tests.

#include "core/CKTypes.h"

#include <span>
#include <vector>

// One even tone. It loops without a step when it holds a whole number of waves.
std::vector<i16> MakeTone(f64 a_fFrequency, f64 a_fSeconds, u32 a_ui32Rate = 48000);

struct Note
{
    f64 m_fFrequency = 0.0; // 0: a rest
    f64 m_fSeconds = 0.0;
};

// Plucked notes, one after the other: a piece of music, or the voice of someone who can't speak.
std::vector<i16> MakeTune(std::span<const Note> a_aNotes, u32 a_ui32Rate = 48000);
