#pragma once

// For names of files and textures: only the letters of ASCII have a case, whatever the locale says.

#include <algorithm>
#include <string_view>

constexpr char ToLower(char a_c)
{
    return a_c >= 'A' && a_c <= 'Z' ? char(a_c + 'a' - 'A') : a_c;
}

constexpr bool EqualWithoutCase(std::string_view a_sA, std::string_view a_sB)
{
    return std::ranges::equal(a_sA, a_sB, {}, ToLower, ToLower);
}
