#pragma once

#include "core/CKTypes.h"

#include <array>
#include <iterator>
#include <string>

// A text in every language: English, French.
constexpr i32 k_ai32LanguageCodes[] = {1, 0};
using Words = std::array<std::u16string, std::size(k_ai32LanguageCodes)>;
