#pragma once

// Where the sounds of the sample world are made: voices of tones and noise, and a tape to mix them on. Times are
// seconds, pitches hertz.

#include "platform/audio/Output.h"

#include <algorithm>

constexpr u32 k_ui32StudioRate = 24000;

using Take = std::vector<f32>; // one channel, at the studio's rate

// Calls the function with the time of each sample. Both ends are softened, so that nothing clicks.
template <class Function>
Take Record(f32 a_fSeconds, Function a_Function)
{
    constexpr f32 k_fEdge = 0.004f;
    Take take(std::size_t(a_fSeconds * k_ui32StudioRate));
    for (std::size_t i = 0; i < take.size(); ++i)
    {
        const f32 time = f32(i) / k_ui32StudioRate;
        take[i] = a_Function(time) * std::min({time, a_fSeconds - time, k_fEdge}) / k_fEdge;
    }
    return take;
}

// A wave whose pitch may change from sample to sample.
class Oscillator
{
public:
    f32 Next(f32 a_fPitch); // the phase, in radians

private:
    f32 m_fPhase = 0.0f;
};

// A tone that dies away; the decay is per second.
void AddPartial(Take& a_rTake, f32 a_fPitch, f32 a_fVolume, f32 a_fDecay);

// Instruments
Take PlayHarp(f32 a_fPitch, f32 a_fSeconds);
Take PlayLute(f32 a_fPitch, f32 a_fSeconds);
Take PlayFlute(f32 a_fPitch, f32 a_fSeconds);

class Tape
{
public:
    Tape(f32 a_fSeconds, u32 a_ui32Channels);

    // What reaches past the end comes in at the start: a tape is a loop. Pan: -1 left, 1 right.
    void Add(const Take& a_rTake, f32 a_fTime, f32 a_fVolume = 1.0f, f32 a_fPan = 0.0f);
    void AddRoom(f32 a_fShare);            // echoes, for a tape that ends in silence
    audio::Wave Finish(f32 a_fPeak) const; // the loudest sample gets this share of the range

private:
    std::vector<Take> m_aChannels;
};
