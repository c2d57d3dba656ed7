#pragma once

// Both players' keys, as a table on two pages: an action in each row, and the names of all actions one after the other.

#include "input/CKInputActions.h"

#include <optional>
#include <string>

class CKInputControl;

namespace CKKeyTable
{
constexpr u8 k_ui8Rows = 9;
constexpr u8 k_ui8Pages = 2;
constexpr u8 k_ui8NameCount = k_ui8Pages * k_ui8Rows; // the last one is empty

std::optional<u8> GetAction(u8 a_ui8Page, u8 a_ui8Row); // none in a row that stays empty
constexpr u8 GetName(u8 a_ui8Page, u8 a_ui8Row)
{
    return u8(a_ui8Page * k_ui8Rows + a_ui8Row);
}
CKInputControl& GetControl(u8 a_ui8Action, u32 a_ui32Player);
std::u16string GetKey(u8 a_ui8Page, u8 a_ui8Row, u32 a_ui32Player, u32 a_ui32Variant); // its picture; 1: pressed
} // namespace CKKeyTable
