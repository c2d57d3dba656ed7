#pragma once

// The signs of music, dance and contests, and those who watch.

#include "platform/gfx/Image.h"

constexpr u32 k_ui32NoteKinds = 5; // the last one fits none of the others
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
