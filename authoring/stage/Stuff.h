#pragma once

// What things are made of. The pictures are pale, and whatever is made of them gives them its own colour.

#include "platform/gfx/Texture.h"

class SampleLevel;

enum class Stuff : u8
{
    Plain,
    Glow, // takes no light
    Plaster,
    Wood,
    Stone,
    Tiles,
    Thatch,
    Rock,
    Foliage,
    // Pictures with holes. They cast no shadow.
    Leaves,
    Grass,
    Wheat,
    Poppies,
    Daisies,
    Lupins,
    // These lie over the land's own colours.
    Soil,
    Cobbles,
    Count,
};

constexpr bool IsCutOut(Stuff a_eStuff)
{
    return a_eStuff >= Stuff::Leaves && a_eStuff <= Stuff::Lupins;
}

// What comes right before the lens isn't drawn, unless it is a wall or the land.
constexpr bool GivesWay(Stuff a_eStuff, bool a_bOfBuilding)
{
    return IsCutOut(a_eStuff) || (!a_bOfBuilding && (a_eStuff <= Stuff::Glow || a_eStuff == Stuff::Wood ||
                                                     a_eStuff == Stuff::Thatch || a_eStuff == Stuff::Foliage));
}

constexpr bool IsMasonry(Stuff a_eStuff)
{
    return a_eStuff == Stuff::Stone || a_eStuff == Stuff::Rock;
}

constexpr bool IsLow(Stuff a_eStuff) // grass and flowers
{
    return a_eStuff >= Stuff::Grass && a_eStuff <= Stuff::Lupins;
}

void AddStuffTextures(SampleLevel& a_rLevel);
gfx::Ref<gfx::Texture> GetTexture(Stuff a_eStuff); // null for the first two
f32 GetTextureSize(Stuff a_eStuff);                // in metres
