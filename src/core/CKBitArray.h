#pragma once

// So many bits, all clear at first. Unlike std::bitset it hands out a word's worth at a time, for searches.

#include "core/CKTypes.h"

#include <array>

template <u32 Count>
class CKBitArray
{
public:
    static constexpr u32 k_ui32WordBits = 64;

    bool IsSet(u32 a_ui32Bit) const { return (GetRestOfWord(a_ui32Bit) & 1) != 0; }
    void Set(u32 a_ui32Bit) { m_aWords[a_ui32Bit / k_ui32WordBits] |= u64(1) << a_ui32Bit % k_ui32WordBits; }
    void Clear(u32 a_ui32Bit) { ClearIf(a_ui32Bit, true); }
    void ClearIf(u32 a_ui32Bit, bool a_bCondition) // without a branch
    {
        m_aWords[a_ui32Bit / k_ui32WordBits] &= ~(u64(a_bCondition) << a_ui32Bit % k_ui32WordBits);
    }

    // This bit, as the lowest, and those that follow it in its word.
    u64 GetRestOfWord(u32 a_ui32Bit) const
    {
        return m_aWords[a_ui32Bit / k_ui32WordBits] >> a_ui32Bit % k_ui32WordBits;
    }
    void Prefetch(u32 a_ui32Bit) const { __builtin_prefetch(&m_aWords[a_ui32Bit / k_ui32WordBits]); }

private:
    std::array<u64, (Count + k_ui32WordBits - 1) / k_ui32WordBits> m_aWords{};
};
