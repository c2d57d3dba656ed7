#pragma once

// Who has a record, and how he signs it.

#include "core/CKTypes.h"

class CKMenuInterfaceBase;

void ShowPortrait(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Bound, u8 a_ui8Character);
void ShowPlayerMarks(const CKMenuInterfaceBase& a_rPage, u32 a_ui32FirstBound, u32 a_ui32Player); // only his

// With letters and digits: his name, or three of them where he has no keyboard.
constexpr u32 k_ui32SignatureLength = 3;
constexpr char16_t k_cErase = u'\b';
char16_t StepLetter(char16_t a_cLetter, bool a_bForward); // through the alphabet and the digits, and round
bool IsLetterTyped();                                     // or the key that erases one
char16_t TakeTypedLetter();                               // 0: there is none
