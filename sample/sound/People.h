#pragma once

// How the people of the game speak. They know vowels only, so their lines always have subtitles: two lines of forty
// letters at most.

#include "authoring/Speech.h"

template <u32 Pitch>
audio::Wave Say(std::u16string_view a_sText);
audio::Wave SayWoodenly(std::u16string_view a_sText);

constexpr Person k_Joss = {"Joss", Say<190>};
constexpr Person k_Orla = {"Orla", Say<165>};
constexpr Person k_Pell = {"Pell", SayWoodenly};
constexpr Person k_Pomfret = {"Pomfret", Say<95>};
constexpr Person k_Ansa = {"Ansa", Say<150>}; // the crier
constexpr Person k_Tobin = {"Tobin", Say<120>};
constexpr Person k_Griet = {"Griet", Say<205>};
constexpr Person k_Bram = {"Bram", Say<112>};     // the watchman
constexpr Person k_Wendel = {"Wendel", Say<125>}; // sells moves
constexpr Person k_Dunstan = {"Dunstan", Say<105>};
constexpr Person k_Chaff = {"Chaff", Say<260>};

audio::Wave SayAt(f32 a_fPitch, std::u16string_view a_sText);

template <u32 Pitch>
audio::Wave Say(std::u16string_view a_sText)
{
    return SayAt(f32(Pitch), a_sText);
}
