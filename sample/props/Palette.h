#pragma once

// The finishes that many things share.

#include "authoring/stage/Model.h"

constexpr Finish k_Timber = {Stuff::Wood, Rgb(0x7C563C)};
constexpr Finish k_Planks = {Stuff::Wood, Rgb(0xB88C5C)};
constexpr Finish k_Masonry = {Stuff::Stone, Rgb(0xD0C4B0)};
constexpr Finish k_Straw = {Stuff::Thatch, Rgb(0xE0B860)};
constexpr Finish k_Iron = {Stuff::Plain, Rgb(0x3C3C48)};
constexpr Finish k_Linen = {Stuff::Plain, Rgb(0xF8F0E0)};
constexpr Finish k_Gold = {Stuff::Plain, Rgb(0xF0C048)};

constexpr Tint k_Red = Rgb(0xD84434), k_Blue = Rgb(0x3C7CC8), k_Yellow = Rgb(0xF8C440), k_Green = Rgb(0x48A068);
constexpr Tint k_aFeastColours[] = {k_Red, k_Yellow, k_Blue, k_Linen.m_Tint, k_Green};

constexpr Tint k_Terracotta = Rgb(0xD06840), k_Brick = Rgb(0xB04C38), k_Slate = Rgb(0x647C9C);
