#pragma once

// The signs of music, dance and contests, and those who watch.

#include "platform/gfx/Image.h"

constexpr u32 k_ui32NoteKinds = 5; // the last one fits none of the others
constexpr CKColour k_aNoteColours[k_ui32NoteKinds] = {
    {214, 72, 64, 255}, {72, 144, 196, 255}, {104, 168, 72, 255}, {236, 168, 56, 255}, {152, 136, 124, 255}};
gfx::Image PaintNote(u32 a_ui32Kind);

enum class DanceStep : u8
{
    Up,
    Down,
    Left,
    Right,
    Count
};
gfx::Image PaintStep(DanceStep a_eStep);
gfx::Image PaintStepRing(); // where it is to be answered

constexpr u32 k_ui32SpectatorKinds = 6;
gfx::Image PaintSpectator(u32 a_ui32Kind); // from his chest up, with his arms in the air
