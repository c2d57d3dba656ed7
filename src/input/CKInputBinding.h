#pragma once

// One key, button or direction that an action can be bound to.

#include "platform/InputDevices.h"
#include "platform/Keys.h"

// Glyphs are private-use characters of the button font; the picture of the pressed button follows each.
constexpr u16 k_ui16NoGlyph = u'?';

struct CKInputBinding
{
    enum Kind : u8
    {
        k_Key,
        k_PadButton,
        k_PadHalfAxis, // axis x 2, + 1 for the positive half
        k_MouseButton,
        k_MouseMotion,
        k_Unbound = 255
    };
    enum class Motion : u8
    {
        Left,
        Right,
        Up,
        Down,
        Count
    };

    constexpr CKInputBinding() = default;
    constexpr CKInputBinding(platform::Key a_eKey) : m_eKind(k_Key), m_ui16Code(u16(a_eKey)) {}
    constexpr CKInputBinding(platform::PadButton a_eButton) : m_eKind(k_PadButton), m_ui16Code(u16(a_eButton)) {}
    constexpr CKInputBinding(platform::PadAxis a_eAxis, bool a_bPositive)
        : m_eKind(k_PadHalfAxis), m_ui16Code(u16(u32(a_eAxis) * 2 + a_bPositive))
    {
    }
    constexpr CKInputBinding(platform::MouseButton a_eButton) : m_eKind(k_MouseButton), m_ui16Code(u16(a_eButton)) {}
    constexpr CKInputBinding(Motion a_eMotion) : m_eKind(k_MouseMotion), m_ui16Code(u16(a_eMotion)) {}

    bool operator==(const CKInputBinding&) const = default;
    bool IsBound() const { return m_eKind != k_Unbound; }

    u8 GetFilterLevel() const;             // weaker deflections read as 0
    u16 GetGlyph(u32 a_ui32Variant) const; // variant 1: pressed

    Kind m_eKind = k_Unbound;
    u16 m_ui16Code = 0;
};
