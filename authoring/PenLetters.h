#pragma once

// Capitals as a round pen writes them: for the title of the game and those of its pages.

#include "platform/gfx/Image.h"

// Strokes from the top (0) to the foot (1) of a letter. Accents stand above, down to -0.4.
struct PenLetter
{
    f32 m_fWidth = 0.0f;
    std::vector<std::vector<CKVector2>> m_aStrokes;
};

const PenLetter* FindPenLetter(char16_t a_cLetter); // null when there is none
std::u16string GetPenLetters();                     // all that there are

// These leave their mark in the alpha of a picture. Sizes are pixels.
void DrawPenLine(gfx::Image& a_rInk, CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius);
void DrawPenLetter(gfx::Image& a_rInk, const PenLetter& a_rLetter, CKVector2 a_vCorner, f32 a_fSize, f32 a_fPen);
// In the middle of the picture's width.
void WritePenLine(gfx::Image& a_rInk, std::u16string_view a_sText, f32 a_fTop, f32 a_fSize, f32 a_fGap, f32 a_fPen);
