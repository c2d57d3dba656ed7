#pragma once

// Identity of an object across files. All zero means none.

#include "core/CKTypes.h"

#include <array>

class CKUniqueId
{
public:
    constexpr CKUniqueId() = default;
    constexpr CKUniqueId(u32 a_ui32Word0, u32 a_ui32Word1, u32 a_ui32Word2, u32 a_ui32Word3)
        : m_aWords{a_ui32Word0, a_ui32Word1, a_ui32Word2, a_ui32Word3}
    {
    }

    constexpr bool IsNull() const { return *this == CKUniqueId(); }
    constexpr void Clear() { *this = CKUniqueId(); }
    constexpr bool operator==(const CKUniqueId&) const = default;

    // Microseconds of the clock in the two low words.
    void MakeFromClock();
    // Reads "0x1, 0x2, 0x3, 0x4"; anything less leaves the id null and answers false.
    bool Parse(const char* a_szText);

    std::array<u32, 4> m_aWords = {};
};
static_assert(sizeof(CKUniqueId) == 16);
