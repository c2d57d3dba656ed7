#include "sample/sound/Noises.h"

#include "sample/sound/Studio.h"

#include <cmath>
#include <random>

namespace
{
// The same on every machine.
class Dice
{
public:
    explicit Dice(u32 a_ui32Seed) : m_Engine(a_ui32Seed) {}
    f32 Between(f32 a_fLow, f32 a_fHigh) { return std::lerp(a_fLow, a_fHigh, f32(m_Engine()) / f32(m_Engine.max())); }

private:
    std::mt19937 m_Engine;
};

// From 0 to 1 and back to 0, while the share goes from 0 to 1.
f32 Arch(f32 a_fShare)
{
    return std::max(std::sin(0.5f * k_fTwoPi * a_fShare), 0.0f);
}

// How loud something gets that is so far off the pitch at which it rings.
f32 Resonate(f32 a_fOff, f32 a_fWidth)
{
    return 1.0f / (1.0f + a_fOff * a_fOff / (a_fWidth * a_fWidth));
}

// It rings, and rises in pitch as it nears the surface.
Take MakeBubble(f32 a_fPitch)
{
    const f32 length = 70.0f / a_fPitch;
    Oscillator bubble;
    return Record(length,
                  [&](f32 a_fTime)
                  {
                      const f32 share = a_fTime / length;
                      return std::sin(bubble.Next(a_fPitch * (1.0f + 0.6f * share))) * std::exp(-5.0f * share);
                  });
}

Take MakeChirp(f32 a_fFrom, f32 a_fTo, f32 a_fSeconds, f32 a_fTrill)
{
    constexpr f32 k_fTrillRate = 45.0f;
    Oscillator throat;
    return Record(a_fSeconds,
                  [&](f32 a_fTime)
                  {
                      const f32 share = a_fTime / a_fSeconds;
                      const f32 trill = 1.0f + a_fTrill * std::sin(k_fTwoPi * k_fTrillRate * a_fTime);
                      return std::sin(throat.Next(std::lerp(a_fFrom, a_fTo, share * share) * trill)) * Arch(share);
                  });
}

// The two pitches at which the mouth rings.
struct Vowel
{
    f32 m_fLow;
    f32 m_fHigh;
};
constexpr std::string_view k_sVowels = "aeiouy";
constexpr Vowel k_aVowels[] = {{730, 1150}, {480, 1850}, {310, 2200}, {480, 850}, {330, 800}, {330, 1900}};

// The overtones of the voice, as loud as the mouth makes them on its way from one vowel to the other.
Take MakeSyllable(const Vowel& a_rFrom, const Vowel& a_rTo, f32 a_fPitch, f32 a_fSeconds)
{
    constexpr f32 k_fHighestOvertone = 3000.0f;
    Oscillator voice;
    return Record(a_fSeconds,
                  [&](f32 a_fTime)
                  {
                      const f32 share = a_fTime / a_fSeconds;
                      const f32 pitch = a_fPitch * (0.94f + 0.12f * Arch(0.2f + 0.8f * share));
                      const f32 phase = voice.Next(pitch);
                      const f32 low = std::lerp(a_rFrom.m_fLow, a_rTo.m_fLow, share);
                      const f32 high = std::lerp(a_rFrom.m_fHigh, a_rTo.m_fHigh, share);
                      f32 sample = 0.0f;
                      for (f32 n = 1.0f; n * a_fPitch < k_fHighestOvertone; ++n)
                          sample += std::sin(n * phase) * (0.4f / (n * n) + Resonate(n * pitch - low, 90.0f) +
                                                           0.4f * Resonate(n * pitch - high, 120.0f));
                      return sample * std::min(2.0f * Arch(share), 1.0f);
                  });
}
} // namespace

audio::Wave MakeSplashing()
{
    constexpr f32 k_fLength = 5.0f;
    constexpr u32 k_ui32Bubbles = 2200;
    Dice dice(1);
    Tape tape(k_fLength, 1);
    for (u32 i = 0; i < k_ui32Bubbles; ++i)
    {
        const f32 pitch = 450.0f * std::exp2(dice.Between(0.0f, 3.6f));
        const f32 volume = std::pow(dice.Between(0.3f, 1.0f), 4.0f) / std::sqrt(pitch);
        tape.Add(MakeBubble(pitch), dice.Between(0.0f, k_fLength), volume);
    }
    return tape.Finish(0.8f);
}

// A few figures, each a chirp that is repeated.
audio::Wave MakeBirdSong(u32 a_ui32Seed)
{
    constexpr u32 k_ui32Figures = 3;
    constexpr f32 k_fFigureTime = 0.5f;
    Dice dice(a_ui32Seed);
    Tape tape(k_ui32Figures * k_fFigureTime + 1.0f, 1);
    for (u32 figure = 0; figure < k_ui32Figures; ++figure)
    {
        const f32 count = std::floor(dice.Between(1.5f, 7.0f));
        const f32 from = dice.Between(2300.0f, 4600.0f);
        const f32 to = from * dice.Between(0.65f, 1.4f);
        const Take chirp = MakeChirp(from, to, 0.6f * k_fFigureTime / count, count < 3.0f ? 0.05f : 0.0f);
        for (f32 i = 0.0f; i < count; ++i)
            tape.Add(chirp, (f32(figure) + 0.9f * i / count) * k_fFigureTime, 0.6f + 0.4f * i / count);
    }
    tape.AddRoom(0.3f);
    return tape.Finish(0.6f);
}

audio::Wave MakeTwitter()
{
    constexpr f32 k_fLength = 9.0f;
    Dice dice(31);
    Tape tape(k_fLength, 1);
    for (const f32 begin : {0.2f, 5.1f})
        for (f32 time = begin; time < begin + 1.1f; time += dice.Between(0.07f, 0.16f))
            tape.Add(MakeChirp(dice.Between(3900.0f, 5200.0f), dice.Between(3000.0f, 4600.0f), 0.07f, 0.04f), time,
                     dice.Between(0.4f, 1.0f));
    return tape.Finish(0.35f);
}

// An open mouth, and a throat that shakes.
audio::Wave MakeBleat(f32 a_fPitch, f32 a_fSeconds)
{
    constexpr f32 k_fShakes = 8.5f; // a second
    Take bleat = MakeSyllable(k_aVowels[1], k_aVowels[0], a_fPitch, a_fSeconds);
    for (std::size_t i = 0; i < bleat.size(); ++i)
        bleat[i] *= 0.6f + 0.4f * std::sin(k_fTwoPi * k_fShakes * f32(i) / k_ui32StudioRate);
    Tape tape(a_fSeconds + 0.3f, 1);
    tape.Add(bleat, 0.0f);
    return tape.Finish(0.5f);
}

audio::Wave MakeTrot()
{
    constexpr f32 k_fStride = 0.37f;
    constexpr u32 k_ui32Strides = 3;
    Dice dice(17);
    Tape tape(k_fStride * k_ui32Strides, 1);
    for (u32 i = 0; i < k_ui32Strides; ++i)
        for (const f32 hoof : {0.0f, 0.1f, 0.5f, 0.6f})
        {
            f32 dull = 0.0f;
            tape.Add(Record(0.07f,
                            [&](f32 a_fTime)
                            {
                                dull += (dice.Between(-1.0f, 1.0f) - dull) * 0.14f;
                                return dull * std::exp(-60.0f * a_fTime);
                            }),
                     k_fStride * (f32(i) + hoof), dice.Between(0.7f, 1.0f));
        }
    return tape.Finish(0.4f);
}

audio::Wave MakeChime(f32 a_fPitch, u32 a_ui32Strokes)
{
    struct Partial
    {
        f32 m_fRatio;
        f32 m_fVolume;
        f32 m_fDecay;
    };
    // Those that lie close together beat against each other.
    constexpr Partial k_aPartials[] = {{0.5f, 0.5f, 0.9f},   {0.503f, 0.2f, 0.9f}, {1.0f, 0.7f, 1.2f},
                                       {1.19f, 0.5f, 1.5f},  {1.5f, 0.2f, 2.2f},   {2.0f, 0.9f, 1.8f},
                                       {2.006f, 0.3f, 1.8f}, {3.0f, 0.5f, 3.0f},   {4.16f, 0.3f, 5.0f},
                                       {5.43f, 0.2f, 8.0f},  {6.8f, 0.15f, 12.0f}};
    constexpr f32 k_fRinging = 8.0f;
    constexpr f32 k_fBetweenStrokes = 1.7f;
    Take stroke(std::size_t(k_fRinging * k_ui32StudioRate));
    for (const Partial& rPartial : k_aPartials)
        AddPartial(stroke, a_fPitch * rPartial.m_fRatio, rPartial.m_fVolume, rPartial.m_fDecay);
    Tape tape(k_fRinging + f32(a_ui32Strokes - 1) * k_fBetweenStrokes, 1);
    for (u32 i = 0; i < a_ui32Strokes; ++i)
        tape.Add(stroke, f32(i) * k_fBetweenStrokes);
    return tape.Finish(0.8f);
}

audio::Wave MakeCoins()
{
    constexpr f32 k_fRinging = 0.5f;
    constexpr u32 k_ui32Coins = 6;
    Dice dice(9);
    Tape tape(1.1f, 1);
    for (u32 i = 0; i < k_ui32Coins; ++i)
    {
        const f32 pitch = dice.Between(3100.0f, 4600.0f);
        Take clink(std::size_t(k_fRinging * k_ui32StudioRate));
        for (const auto& [ratio, decay] : {std::pair(1.0f, 16.0f), {1.52f, 24.0f}, {2.31f, 40.0f}})
            AddPartial(clink, pitch * ratio, 0.5f / ratio, decay);
        tape.Add(clink, 0.07f * f32(i) + dice.Between(0.0f, 0.04f), dice.Between(0.5f, 1.0f));
    }
    return tape.Finish(0.5f);
}

audio::Wave MakeRattle()
{
    constexpr f32 k_fLength = 1.6f, k_fRinging = 0.16f, k_fFirstGap = 0.085f, k_fHurry = 0.965f;
    Dice dice(23);
    Tape tape(k_fLength, 1);
    f32 gap = k_fFirstGap;
    for (f32 time = 0.0f; time < k_fLength - k_fRinging; time += gap, gap *= k_fHurry)
    {
        Take clank(std::size_t(k_fRinging * k_ui32StudioRate));
        const f32 pitch = dice.Between(620.0f, 900.0f);
        for (const auto& [ratio, decay] : {std::pair(1.0f, 26.0f), {2.73f, 40.0f}, {5.1f, 60.0f}})
            AddPartial(clank, pitch * ratio, 0.6f / ratio, decay);
        tape.Add(clank, time, dice.Between(0.5f, 1.0f));
    }
    return tape.Finish(0.6f);
}

audio::Wave MakeFlourish()
{
    constexpr f32 k_afPitches[] = {392.0f, 494.0f, 587.0f, 784.0f, 988.0f, 1175.0f, 1568.0f};
    constexpr f32 k_fStep = 0.075f, k_fRinging = 1.6f;
    Tape tape(k_fStep * f32(std::size(k_afPitches)) + k_fRinging, 1);
    for (std::size_t i = 0; i < std::size(k_afPitches); ++i)
        tape.Add(PlayHarp(k_afPitches[i], k_fRinging), k_fStep * f32(i), 0.7f + 0.05f * f32(i));
    return tape.Finish(0.7f);
}

// Noise that grows dull, over a thump that sinks.
audio::Wave MakeBang()
{
    constexpr f32 k_fLength = 1.8f;
    Dice dice(7);
    Oscillator thump;
    f32 dull = 0.0f;
    Tape tape(k_fLength + 0.8f, 1);
    tape.Add(Record(k_fLength,
                    [&](f32 a_fTime)
                    {
                        dull += (dice.Between(-1.0f, 1.0f) - dull) * (0.03f + 0.6f * std::exp(-9.0f * a_fTime));
                        const f32 deep = std::sin(thump.Next(34.0f + 90.0f * std::exp(-14.0f * a_fTime)));
                        return 2.2f * dull * std::exp(-3.2f * a_fTime) + 0.9f * deep * std::exp(-5.0f * a_fTime);
                    }),
             0.0f);
    tape.AddRoom(0.35f);
    return tape.Finish(0.95f);
}

audio::Wave MakeWind()
{
    constexpr f32 k_fLength = 2.4f;
    constexpr f32 k_fLap = 0.3f; // its end fades into its start
    constexpr f32 k_fTurns = 3.0f;
    Dice dice(11);
    f32 low = 0.0f;
    f32 high = 0.0f;
    Tape tape(k_fLength, 1);
    tape.Add(Record(k_fLength + k_fLap,
                    [&](f32 a_fTime)
                    {
                        const f32 gust = 0.5f + 0.5f * std::sin(k_fTwoPi * k_fTurns * a_fTime / k_fLength);
                        const f32 share = k_fTwoPi * (320.0f + 420.0f * gust) / k_ui32StudioRate;
                        high += (dice.Between(-1.0f, 1.0f) - high) * share;
                        low += (high - low) * share * 0.5f;
                        const f32 fade = std::min({a_fTime / k_fLap, (k_fLength + k_fLap - a_fTime) / k_fLap, 1.0f});
                        return (high - low) * (0.6f + 0.4f * gust) * std::sqrt(fade);
                    }),
             0.0f);
    return tape.Finish(0.5f);
}

// Each hinge sticks and slips, the faster the gate moves, and the planks ring with every slip.
audio::Wave MakeCreak()
{
    constexpr f32 k_fLength = 1.0f; // as long as the leaves take
    constexpr f32 k_aPlanks[] = {410.0f, 960.0f, 1730.0f};
    constexpr f32 k_fHighest = 2600.0f;
    Dice dice(11);
    Tape tape(k_fLength + 1.0f, 1);
    for (const f32 slowest : {46.0f, 61.0f}) // slips per second
    {
        Oscillator hinge;
        f32 rough = 0.0f;
        const Take creak = Record(k_fLength,
                                  [&](f32 a_fTime)
                                  {
                                      const f32 swing = Arch(a_fTime / k_fLength);
                                      rough += (dice.Between(-1.0f, 1.0f) - rough) * 0.004f;
                                      const f32 rate = slowest * (1.0f + 1.1f * swing + 2.0f * rough);
                                      const f32 phase = hinge.Next(rate);
                                      f32 sample = 0.0f;
                                      for (f32 n = 1.0f; n * rate < k_fHighest; ++n)
                                          for (const f32 plank : k_aPlanks)
                                              sample += std::cos(n * phase) * Resonate(n * rate - plank, 70.0f);
                                      return sample * std::sqrt(swing);
                                  });
        tape.Add(creak, 0.001f * slowest);
    }
    tape.AddRoom(0.25f);
    return tape.Finish(0.6f);
}

audio::Wave MakeRolling()
{
    constexpr f32 k_fLength = 1.2f, k_fLap = 0.2f; // its end fades into its start
    constexpr u32 k_ui32Rollers = 11;
    Dice dice(23);
    f32 low = 0.0f, high = 0.0f;
    Tape tape(k_fLength, 1);
    tape.Add(
        Record(k_fLength + k_fLap,
               [&](f32 a_fTime)
               {
                   high += (dice.Between(-1.0f, 1.0f) - high) * 0.09f;
                   low += (high - low) * 0.015f;
                   return (high - low) * std::sqrt(std::min({a_fTime, k_fLength + k_fLap - a_fTime, k_fLap}) / k_fLap);
               }),
        0.0f, 0.7f);
    for (u32 i = 0; i < k_ui32Rollers; ++i)
    {
        Oscillator roller;
        const f32 pitch = dice.Between(95.0f, 190.0f);
        tape.Add(Record(0.12f, [&](f32 a_fTime) { return std::sin(roller.Next(pitch)) * std::exp(-32.0f * a_fTime); }),
                 k_fLength * (f32(i) + dice.Between(0.0f, 0.25f)) / k_ui32Rollers, dice.Between(0.5f, 0.9f));
    }
    return tape.Finish(0.55f);
}

audio::Wave MakeSqueak()
{
    constexpr f32 k_fLength = 2.6f;
    Tape tape(k_fLength, 1);
    f32 start = 0.1f;
    for (const f32 pitch : {900.0f, 1180.0f, 1010.0f})
    {
        tape.Add(MakeChirp(pitch, 1.35f * pitch, 0.13f, 0.05f), start, 0.5f);
        start += 0.24f;
    }
    return tape.Finish(0.25f);
}

audio::Wave MakeDragging()
{
    constexpr f32 k_fLength = 0.8f, k_fLap = 0.15f;
    Dice dice(37);
    f32 low = 0.0f, high = 0.0f, rumble = 0.0f;
    Tape tape(k_fLength, 1);
    tape.Add(Record(k_fLength + k_fLap,
                    [&](f32 a_fTime)
                    {
                        const f32 noise = dice.Between(-1.0f, 1.0f);
                        high += (noise - high) * 0.22f;
                        low += (high - low) * 0.05f;
                        rumble += (noise - rumble) * 0.012f;
                        const f32 shove = 0.45f + 0.55f * Arch(std::fmod(2.0f * a_fTime / k_fLength, 1.0f));
                        const f32 joint = std::sqrt(std::min({a_fTime, k_fLength + k_fLap - a_fTime, k_fLap}) / k_fLap);
                        return (0.7f * (high - low) + 3.0f * rumble) * shove * joint;
                    }),
             0.0f, 0.8f);
    return tape.Finish(0.5f);
}

audio::Wave MakeWhine()
{
    constexpr f32 k_fLength = 0.9f, k_fLap = 0.15f, k_fTeeth = 420.0f, k_fRing = 1310.0f;
    Dice dice(41);
    Oscillator teeth, blade, beat;
    f32 grit = 0.0f;
    Tape tape(k_fLength, 1);
    tape.Add(Record(k_fLength + k_fLap,
                    [&](f32 a_fTime)
                    {
                        const f32 phase = teeth.Next(k_fTeeth) / k_fTwoPi;
                        grit += (dice.Between(-1.0f, 1.0f) - grit) * 0.5f;
                        const f32 bite = 2.0f * (phase - std::floor(phase)) - 1.0f;
                        const f32 ring = std::sin(blade.Next(k_fRing)) * (0.6f + 0.4f * std::sin(beat.Next(11.0f)));
                        const f32 joint = std::sqrt(std::min({a_fTime, k_fLength + k_fLap - a_fTime, k_fLap}) / k_fLap);
                        return (0.5f * bite + 0.35f * ring + 0.4f * grit) * joint;
                    }),
             0.0f, 0.8f);
    return tape.Finish(0.4f);
}

audio::Wave MakeThud(f32 a_fSeconds, f32 a_fPitch, f32 a_fGrit)
{
    Dice dice(static_cast<u32>(a_fPitch));
    Oscillator body;
    f32 dull = 0.0f;
    Tape tape(a_fSeconds, 1);
    tape.Add(Record(a_fSeconds,
                    [&](f32 a_fTime)
                    {
                        const f32 share = a_fTime / a_fSeconds;
                        dull += (dice.Between(-1.0f, 1.0f) - dull) * (0.08f + 0.5f * a_fGrit * std::exp(-7.0f * share));
                        const f32 deep = std::sin(body.Next(a_fPitch * (0.6f + std::exp(-9.0f * share))));
                        return deep * std::exp(-7.0f * share) + (0.6f + a_fGrit) * dull * std::exp(-9.0f * share);
                    }),
             0.0f);
    return tape.Finish(0.7f);
}

// Air that is cut: it gets sharper, and dull again.
audio::Wave MakeWhoosh(f32 a_fSeconds, f32 a_fPitch)
{
    Dice dice(static_cast<u32>(a_fPitch));
    f32 low = 0.0f;
    f32 high = 0.0f;
    Tape tape(a_fSeconds, 1);
    tape.Add(Record(a_fSeconds,
                    [&](f32 a_fTime)
                    {
                        const f32 arch = Arch(a_fTime / a_fSeconds);
                        const f32 share = std::min(1.0f, k_fTwoPi * a_fPitch * (0.5f + arch) / k_ui32StudioRate);
                        high += (dice.Between(-1.0f, 1.0f) - high) * share;
                        low += (high - low) * share * 0.4f;
                        return (high - low) * arch * arch;
                    }),
             0.0f);
    return tape.Finish(0.45f);
}

audio::Wave MakePlop(f32 a_fSeconds, u32 a_ui32Bubbles)
{
    Dice dice(a_ui32Bubbles);
    Tape tape(a_fSeconds + 0.2f, 1);
    for (u32 i = 0; i < a_ui32Bubbles; ++i)
    {
        const f32 at = dice.Between(0.0f, 1.0f);
        const f32 pitch = 380.0f * std::exp2(dice.Between(0.0f, 2.6f));
        tape.Add(MakeBubble(pitch), at * at * a_fSeconds, (1.0f - 0.7f * at) / std::sqrt(pitch));
    }
    return tape.Finish(0.6f);
}

// Vowels that stand together are a syllable. The voice sinks from one stop to the next.
audio::Wave MakeSpeech(std::string_view a_sText, f32 a_fPitch)
{
    constexpr std::string_view k_sStops = ",.!";
    constexpr f32 k_fConsonantTime = 0.025f;
    constexpr f32 k_fStopTime = 0.3f;
    const auto getVowel = [&](std::size_t a_Index) { return k_aVowels[k_sVowels.find(a_sText[a_Index])]; };
    Dice dice(u32(a_sText.size()));
    Take speech;
    f32 height = 1.0f;
    for (std::size_t i = 0; i < a_sText.size();)
    {
        const std::size_t end = std::min(a_sText.find_first_not_of(k_sVowels, i), a_sText.size());
        if (end == i)
        {
            const bool bStop = k_sStops.find(a_sText[i++]) != k_sStops.npos;
            speech.resize(speech.size() + std::size_t((bStop ? k_fStopTime : k_fConsonantTime) * k_ui32StudioRate));
            height = bStop ? 1.0f : height;
            continue;
        }
        const bool bLast = a_sText.find_first_of(k_sStops, end) <= a_sText.find_first_of(k_sVowels, end);
        const f32 pitch = a_fPitch * height * (bLast ? 0.85f : dice.Between(0.95f, 1.2f));
        const f32 seconds = 0.08f + 0.07f * f32(end - i) + (bLast ? 0.18f : 0.0f);
        const Take syllable = MakeSyllable(getVowel(i), getVowel(end - 1), pitch, seconds);
        speech.insert(speech.end(), syllable.begin(), syllable.end());
        height *= 0.98f;
        i = end;
    }
    Tape tape(f32(speech.size()) / k_ui32StudioRate + k_fStopTime, 1);
    tape.Add(speech, 0.0f);
    return tape.Finish(0.7f);
}

// The harder it is blown, the more it shines.
audio::Wave BlowHorn(std::initializer_list<HornNote> a_aNotes)
{
    constexpr u32 k_ui32Overtones = 9;
    constexpr f32 k_fEcho = 0.6f;
    f32 length = k_fEcho;
    for (const HornNote& rNote : a_aNotes)
        length += rNote.m_fSeconds;
    Tape tape(length, 1);
    f32 begin = 0.0f;
    for (const HornNote& rNote : a_aNotes)
    {
        Oscillator lips;
        tape.Add(Record(rNote.m_fSeconds,
                        [&](f32 a_fTime)
                        {
                            const f32 breath =
                                std::min(a_fTime / 0.05f, 1.0f) * std::min((rNote.m_fSeconds - a_fTime) / 0.09f, 1.0f);
                            const f32 phase = lips.Next(rNote.m_fPitch * (1.0f + 0.004f * std::sin(34.0f * a_fTime)));
                            f32 sample = 0.0f;
                            f32 volume = breath;
                            for (u32 n = 1; n <= k_ui32Overtones; ++n, volume *= 0.45f + 0.3f * breath)
                                sample += std::sin(f32(n) * phase) * volume;
                            return sample;
                        }),
                 begin);
        begin += rNote.m_fSeconds;
    }
    tape.AddRoom(0.3f);
    return tape.Finish(0.55f);
}

audio::Wave MakeRoar()
{
    constexpr f32 k_fLength = 3.0f;
    constexpr u32 k_ui32Voices = 90;
    Dice dice(11);
    Tape tape(k_fLength, 1);
    for (u32 i = 0; i < k_ui32Voices; ++i)
    {
        const Vowel& rFrom = k_aVowels[i % 2 * 3]; // "a" and "o"
        const Take voice = MakeSyllable(rFrom, k_aVowels[0], dice.Between(130.0f, 420.0f), dice.Between(0.5f, 1.3f));
        tape.Add(voice, dice.Between(0.0f, k_fLength), dice.Between(0.3f, 1.0f));
    }
    return tape.Finish(0.5f);
}

audio::Wave MakeCheer(u32 a_ui32Seed)
{
    constexpr f32 k_fLength = 0.7f;
    Dice dice(a_ui32Seed + 40);
    const f32 pitch = dice.Between(170.0f, 420.0f);
    Tape tape(k_fLength + 0.3f, 1);
    tape.Add(MakeSyllable(k_aVowels[a_ui32Seed % 2 * 4], k_aVowels[a_ui32Seed % 3], pitch, 0.16f), 0.0f, 0.7f);
    tape.Add(MakeSyllable(k_aVowels[1], k_aVowels[0], pitch * 1.35f, k_fLength - 0.16f), 0.14f);
    tape.AddRoom(0.25f);
    return tape.Finish(0.5f);
}
