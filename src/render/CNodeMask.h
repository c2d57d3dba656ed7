#pragma once

// Some of a skeleton's nodes, by their numbers.

#include "core/CKBodyIo.h"

#include <array>
#include <bit>

struct CNodeMask
{
    static constexpr u32 k_ui32MostNodes = 128;

    static constexpr CNodeMask Range(u32 a_ui32First, u32 a_ui32Count)
    {
        CNodeMask mask;
        for (u32 i = a_ui32First; i < a_ui32First + a_ui32Count && i < k_ui32MostNodes; ++i)
            mask.m_aui64Bits[i / 64] |= u64(1) << i % 64;
        return mask;
    }

    constexpr bool Has(u32 a_ui32Node) const
    {
        return a_ui32Node < k_ui32MostNodes && m_aui64Bits[a_ui32Node / 64] >> a_ui32Node % 64 & 1;
    }
    template <class Function>
    void ForEach(Function a_Function) const
    {
        for (u32 word = 0; word < m_aui64Bits.size(); ++word)
            for (u64 left = m_aui64Bits[word]; left != 0; left &= left - 1)
                a_Function(word * 64 + u32(std::countr_zero(left)));
    }

    friend constexpr CNodeMask operator&(const CNodeMask& a_rA, const CNodeMask& a_rB)
    {
        return {{a_rA.m_aui64Bits[0] & a_rB.m_aui64Bits[0], a_rA.m_aui64Bits[1] & a_rB.m_aui64Bits[1]}};
    }
    friend constexpr CNodeMask operator|(const CNodeMask& a_rA, const CNodeMask& a_rB)
    {
        return {{a_rA.m_aui64Bits[0] | a_rB.m_aui64Bits[0], a_rA.m_aui64Bits[1] | a_rB.m_aui64Bits[1]}};
    }
    bool operator==(const CNodeMask&) const = default;

    std::array<u64, 2> m_aui64Bits = {};
};
template <>
inline constexpr bool k_bPlainInFile<CNodeMask> = true;
