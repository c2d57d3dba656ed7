#pragma once

// A number that scripts hand over or ask for.

#include "core/CKTypes.h"

#include <bit>
#include <concepts>

union CKMessageValue
{
    constexpr CKMessageValue() : m_ui32(0) {}
    constexpr CKMessageValue(u32 a_ui32Value) : m_ui32(a_ui32Value) {}
    constexpr CKMessageValue(i32 a_i32Value) : m_ui32(static_cast<u32>(a_i32Value)) {}
    constexpr CKMessageValue(f32 a_fValue) : m_ui32(std::bit_cast<u32>(a_fValue)) {}
    template <std::same_as<bool> T> // no pointer turns into a bool
    constexpr CKMessageValue(T a_bValue) : m_ui32(a_bValue ? 0x01010101 : 0)
    {
    }

    u32 m_ui32;
    i32 m_i32;
    f32 m_f32;
};
