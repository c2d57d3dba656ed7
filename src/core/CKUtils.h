#pragma once

// Small things that every room uses.

#include "core/CKTypes.h"

#include <cstddef>

constexpr i32 k_i32RandMax = 32767;

// 0 to k_i32RandMax. Every thread has its own sequence, the same in every run.
i32 RandInt();
void SeedRand(u32 a_ui32Seed);
// 0 to 1, both included.
inline f32 RandFraction()
{
    return static_cast<f32>(RandInt()) / k_i32RandMax;
}

// An item of an array of pointers; null past its end.
template <class Array>
constexpr typename Array::value_type GetListItem(const Array& a_aItems, std::size_t a_index)
{
    return a_index < a_aItems.size() ? a_aItems[a_index] : nullptr;
}
