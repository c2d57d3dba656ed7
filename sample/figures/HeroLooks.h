#pragma once

// What the heroes of the adventure look like, and those who enter the sports events.

#include "authoring/Words.h"
#include "sample/figures/HeroClips.h"

namespace figure
{
enum class Luggage : u8
{
    None,
    Lantern,     // at his belt
    LanternSack, // and one on her back
};

struct HeroLook
{
    Look m_Look;
    Build m_Build;
    Luggage m_eLuggage;
    f32 m_fPitch; // of all that he does
};

constexpr u32 k_ui32EntrantCount = 12;

const HeroLook& GetHeroLook(u32 a_ui32Hero); // Joss, Orla, Pell
const HeroLook& GetEntrantLook(u32 a_ui32Entrant);
const Words& GetEntrantName(u32 a_ui32Entrant);
} // namespace figure
