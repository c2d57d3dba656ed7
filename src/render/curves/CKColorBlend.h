#pragma once

// A colour on its way to another one, straight through all four channels.

#include "core/CKMath.h"

struct CKColorBlend
{
    void SetNow(CKColour a_Color); // there, and on its way to nowhere
    void SetAlphaNow(u8 a_ui8Alpha);
    void ArriveWithin(CKColour a_Target, f32 a_fSeconds);
    void Advance(f32 a_fSeconds);
    CKColour GetColor() const;

    CKColour m_Target;
    f32 m_fSpeed = 1.0f; // 1: a channel from nothing to full in a second

private:
    CKColourF GetWay() const; // that is left

    CKColourF m_Current = {255.0f, 255.0f, 255.0f, 255.0f}; // bytes would lose the small steps of a fast machine
};
