#pragma once

// All that the Chaff can be seen doing. They stand on a post, in the place of legs, and hop.

#include "sample/figures/FigureParts.h"

#include <span>

namespace figure
{

enum class ChaffWeapon : u8
{
    Rake,
    Pitchfork,
    Flails,
    Fists, // of those in barrels
    Turnip,
};

// A type of enemies: their clips, and which of them stands in each row of their dictionary.
struct ChaffClips
{
    std::vector<gfx::Clip> m_aClips;
    std::vector<u32> m_aui32Rows;
};
ChaffClips MakeChaffClips(u8 a_ui8Type);

} // namespace figure
