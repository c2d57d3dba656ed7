#pragma once

// Bits of the flag words that objects keep.

#include "core/CKTypes.h"

template <class Word>
constexpr void SetBit(Word& a_rWord, u32 a_ui32Bit, bool a_bOn)
{
    Word mask = static_cast<Word>(Word{1} << a_ui32Bit);
    a_rWord = static_cast<Word>(a_bOn ? a_rWord | mask : a_rWord & ~mask);
}
constexpr void SetBitInByte(u8& a_rByte, u32 a_ui32Bit, bool a_bOn)
{
    SetBit(a_rByte, a_ui32Bit, a_bOn);
}
constexpr void SetBitInWord(u16& a_rWord, u32 a_ui32Bit, bool a_bOn)
{
    SetBit(a_rWord, a_ui32Bit, a_bOn);
}
constexpr void SetBitInDword(u32& a_rDword, u32 a_ui32Bit, bool a_bOn)
{
    SetBit(a_rDword, a_ui32Bit, a_bOn);
}

// Replaces the field of this width (1 to 32) that begins at bit `shift`.
constexpr void SetBits(u32& a_rDword, u32 a_ui32Value, u32 a_ui32Shift, u32 a_ui32Width)
{
    u32 mask = (~0u >> (32 - a_ui32Width)) << a_ui32Shift;
    a_rDword = (a_rDword & ~mask) | ((a_ui32Value << a_ui32Shift) & mask);
}
