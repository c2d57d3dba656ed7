#include "sample/sound/OrganSounds.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSoundList.h"
#include "audio/CKSrvMusic.h"
#include "authoring/World.h"
#include "sample/sound/Noises.h"
#include "sample/sound/Sounds.h"

#include <cmath>

namespace
{
// Two of them, an octave apart and not quite in tune. Each begins with a puff.
Take PlayPipes(f32 a_fPitch, f32 a_fSeconds)
{
    constexpr f32 k_fAttack = 0.02f;
    constexpr f32 k_fRelease = 0.1f;
    constexpr f32 k_fOutOfTune = 1.004f;
    const f32 length = a_fSeconds + 0.4f * k_fRelease;
    Oscillator low, high;
    return Record(length,
                  [&](f32 a_fTime)
                  {
                      const f32 deep = low.Next(a_fPitch);
                      const f32 bright = high.Next(2.0f * k_fOutOfTune * a_fPitch);
                      const f32 breath = std::min({a_fTime / k_fAttack, (length - a_fTime) / k_fRelease, 1.0f});
                      const f32 puff = 0.4f * std::exp(-45.0f * a_fTime) * std::sin(5.0f * deep);
                      return 0.42f * breath *
                             (std::sin(deep) + 0.4f * std::sin(3.0f * deep) + 0.14f * std::sin(5.0f * deep) +
                              0.45f * std::sin(bright) + 0.16f * std::sin(2.0f * bright) + puff);
                  });
}

audio::Wave MakeOrganChord(std::initializer_list<f32> a_afPitches)
{
    constexpr f32 k_fLength = 0.8f;
    Tape tape(k_fLength + 0.8f, 1);
    for (const f32 pitch : a_afPitches)
        tape.Add(PlayPipes(pitch, k_fLength), 0.0f);
    tape.AddRoom(0.35f);
    return tape.Finish(0.6f);
}

struct ReedNote
{
    f32 m_fTime;
    f32 m_fSeconds;
    f32 m_fSag; // the share of its pitch that it loses
};

// Reeds that don't get on with each other, and run out of air.
audio::Wave MakeSourReeds(std::initializer_list<ReedNote> a_aNotes)
{
    constexpr f32 k_fRoom = 0.5f;
    const ReedNote& rLast = *std::prev(a_aNotes.end());
    Tape tape(rLast.m_fTime + rLast.m_fSeconds + k_fRoom, 1);
    for (const ReedNote& rNote : a_aNotes)
        for (const f32 pitch : {196.0f, 208.0f, 277.0f})
        {
            Oscillator reed;
            tape.Add(Record(rNote.m_fSeconds,
                            [&](f32 a_fTime)
                            {
                                const f32 share = a_fTime / rNote.m_fSeconds;
                                const f32 phase = reed.Next(pitch * (1.0f - rNote.m_fSag * share * share));
                                f32 sample = 0.0f;
                                for (f32 n = 1.0f; n <= 9.0f; ++n)
                                    sample += std::sin(n * phase) / n;
                                const f32 breath = std::min(a_fTime / 0.015f, 1.0f) * (1.0f - share * share * share);
                                return sample * breath;
                            }),
                     rNote.m_fTime);
        }
    tape.AddRoom(0.2f);
    return tape.Finish(0.6f);
}

// Of a rocket.
audio::Wave MakeWhistle()
{
    constexpr f32 k_fLength = 0.9f;
    Oscillator rocket;
    Tape tape(k_fLength + 0.2f, 1);
    tape.Add(Record(k_fLength,
                    [&](f32 a_fTime)
                    {
                        const f32 share = a_fTime / k_fLength;
                        return std::sin(rocket.Next(900.0f + 1400.0f * share * share)) * (1.0f - share);
                    }),
             0.0f);
    return tape.Finish(0.25f);
}

// It begins with what heroes have to play.
Score ComposeOrganTune()
{
    return {.m_fStep = 0.2f,
            .m_aui8Harp = {0, 4, 5, 3, 4, 5},
            .m_apLeads = {PlayPipes},
            .m_aBars = {{"G", "G4:2 B4:2 D5:2"},
                        {"C", "E5:2 D5:2 B4:2"},
                        {"G", "D5:2 G4:4"},
                        {"G", "G4 A4 B4 C5 D5 E5"},
                        {"C", "G5:3 E5:3"},
                        {"D", "F#5:2 D5:2 F#5:2"},
                        {"D", "A5:3 D5 E5 F#5"},
                        {"G", "G5:5 -"}}};
}
} // namespace

// A group's notes sound alike. Armour makes them an octave lower.
CKSoundList* AddOrganSounds(Sounds& a_rSounds, std::span<const f32> a_afPitches)
{
    constexpr std::size_t k_NotesInGroup = 4;
    std::vector<audio::Wave> aWaves;
    for (const f32 octave : {1.0f, 0.5f})
        for (const f32 pitch : a_afPitches)
            aWaves.push_back(MakeOrganChord({octave * pitch}));
    aWaves.push_back(MakeOrganChord({392.0f, 494.0f, 587.0f})); // it begins
    aWaves.push_back(MakeChime(1568.0f, 1));                    // right
    aWaves.push_back(MakeSourReeds({{0.0f, 0.3f, 0.1f}}));      // wrong
    aWaves.push_back(MakeFlourish());                           // solved
    aWaves.push_back(MakeThud(0.5f, 190.0f, 0.1f));             // its crank, while it waits
    aWaves.push_back(MakeSourReeds({{0.0f, 0.2f, 0.0f}, {0.27f, 0.85f, 0.3f}}));
    CKSoundList* pSounds = a_rSounds.AddList(std::move(aWaves), 9.0f, 60.0f);
    std::vector<CKSound*> apNotes;
    for (std::size_t i = 0; i < 2 * a_afPitches.size(); ++i)
        apNotes.insert(apNotes.end(), k_NotesInGroup, pSounds->m_apSounds[i]);
    pSounds->m_apSounds.erase(pSounds->m_apSounds.begin(),
                              pSounds->m_apSounds.begin() + std::ptrdiff_t(2 * a_afPitches.size()));
    pSounds->m_apSounds.insert(pSounds->m_apSounds.begin(), apNotes.begin(), apNotes.end());
    return pSounds;
}

CKSoundList* AddFireworksSounds(Sounds& a_rSounds)
{
    return a_rSounds.AddList({MakeWhistle(), MakeBang(), MakeCreak(), PerformLoop(ComposeOrganTune())}, 20.0f, 150.0f);
}

CKSoundList* AddRocketSounds(Sounds& a_rSounds)
{
    return a_rSounds.AddList({MakeWhistle(), MakeBang()}, 20.0f, 150.0f);
}

CKMusicPlayList* AddHush(SampleLevel& a_rLevel)
{
    auto* pList = a_rLevel.New<CKMusicPlayList>();
    pList->m_ui8Priority = 1;
    a_rLevel.GetService<CKSrvMusic>()->m_apPlayLists.push_back(pList);
    return pList;
}
