#pragma once

// Pieces of music, written as bars of six steps: a lead plays the melody over a harp and a bass.

#include "sample/sound/Studio.h"

struct Score
{
    using Instrument = Take (*)(f32 a_fPitch, f32 a_fSeconds);
    struct Bar
    {
        const char* m_szChord;  // "G", "Em"
        const char* m_szMelody; // "D5:2 F#4 -:3": notes and rests, with their steps if more than one
    };

    f32 m_fStep = 0.25f;               // seconds
    std::array<u8, 6> m_aui8Harp{};    // for each step, which note of the chord: 0 is its root, 3 the octave above
    std::vector<Instrument> m_apLeads; // the melody is played once by each
    std::vector<Bar> m_aBars;
};

// It begins with two bars of accompaniment and rings out at the end.
audio::Wave Perform(const Score& a_rScore);
// When its notes begin, in seconds of what is performed; of those that follow each other closely, the first.
std::vector<f32> GetBeats(const Score& a_rScore, f32 a_fGap = 0.42f);
// Without either, for ever, and in one channel.
audio::Wave PerformLoop(const Score& a_rScore);

Score ComposeJig();      // bright, about 50 seconds
Score ComposeWaltz();    // calm, about 35 seconds
Score ComposeBrawl();    // quick and cheeky, about 40 seconds
Score ComposeSerenade(); // of an evening, about 40 seconds
Score ComposeFair();     // for who competes, about a minute
Score ComposeGallop();   // by night, nearly a minute
Score ComposeLull();     // a clock that runs down, and up again: about 14 seconds
