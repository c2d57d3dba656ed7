#pragma once

// Counts what goes to the graphics card:
//
//     const DrawCount before = DrawCount::Get();
//     engine.StepFrame();
//     const u32 draws = DrawCount::Get().m_ui32Draws - before.m_ui32Draws;

#include "core/CKTypes.h"

struct DrawCount
{
    static DrawCount Get(); // since the first call

    u32 m_ui32Draws = 0;
    u32 m_ui32Triangles = 0; // particles have two each
};
