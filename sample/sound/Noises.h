#pragma once

// What is heard in the sample world besides music. All have one channel, so that they can come from a place.

#include "platform/audio/Output.h"

#include <initializer_list>
#include <string_view>

audio::Wave MakeSplashing();              // a loop
audio::Wave MakeBirdSong(u32 a_ui32Seed); // each seed is another song
audio::Wave MakeTwitter();                // of swallows up there, with long rests: a loop
audio::Wave MakeBleat(f32 a_fPitch, f32 a_fSeconds);
audio::Wave MakeTrot(); // of small hooves on grass: a loop
audio::Wave MakeChime(f32 a_fPitch, u32 a_ui32Strokes);
audio::Wave MakeFlourish(); // of a harp, for something precious

audio::Wave MakeCoins();    // change hands
audio::Wave MakeBang();     // far echoes and all
audio::Wave MakeWind();     // a loop: it howls round and round
audio::Wave MakeRattle();   // of an iron pot with something in it, faster and faster
audio::Wave MakeCreak();    // of a heavy gate that swings open
audio::Wave MakeRolling();  // a loop: something heavy on wooden rollers
audio::Wave MakeSqueak();   // a loop: wet wood, or somebody who is afraid
audio::Wave MakeDragging(); // a loop: something heavy over grass, shove by shove
audio::Wave MakeWhine();    // a loop: of a saw that runs

// What heroes do. All are short.
audio::Wave MakeThud(f32 a_fSeconds, f32 a_fPitch, f32 a_fGrit); // a step, a landing, a blow; grit: 0 soft to 1 harsh
audio::Wave MakeWhoosh(f32 a_fSeconds, f32 a_fPitch);
audio::Wave MakePlop(f32 a_fSeconds, u32 a_ui32Bubbles);

// A horn that calls to a contest.
struct HornNote
{
    f32 m_fPitch;
    f32 m_fSeconds;
};
audio::Wave BlowHorn(std::initializer_list<HornNote> a_aNotes);

// People at the edge of a contest.
audio::Wave MakeRoar();                // a loop
audio::Wave MakeCheer(u32 a_ui32Seed); // one of them

// Somebody who can say only vowels says the text, in small letters, and minds its commas and full stops.
audio::Wave MakeSpeech(std::string_view a_sText, f32 a_fPitch);
