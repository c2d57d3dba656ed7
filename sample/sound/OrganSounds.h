#pragma once

// What is heard of a barrel organ, and of the feast when it has played.

#include "core/CKTypes.h"

#include <span>

class CKMusicPlayList;
class CKSoundList;
class SampleLevel;
class Sounds;

enum FireworksSound : i32
{
    k_RocketRises,
    k_RocketBursts,
    k_WagonCreaks,
    k_OrganPlays, // the whole tune
};

CKSoundList* AddOrganSounds(Sounds& a_rSounds, std::span<const f32> a_afPitches); // by CKHkQ4SoundActivator::Sound
CKSoundList* AddFireworksSounds(Sounds& a_rSounds);                               // by FireworksSound
CKSoundList* AddRocketSounds(Sounds& a_rSounds);                                  // the first two of them
CKMusicPlayList* AddHush(SampleLevel& a_rLevel);                                  // in place of the music of any place
