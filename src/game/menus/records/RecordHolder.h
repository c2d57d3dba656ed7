#pragma once

// Who has a record, and how he signs it.

#include "core/CKTypes.h"

class CKMenuInterfaceBase;

void ShowPortrait(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Bound, u8 a_ui8Character);
void ShowPlayerMarks(const CKMenuInterfaceBase& a_rPage, u32 a_ui32FirstBound, u32 a_ui32Player); // only his

constexpr u32 k_ui32SignatureLength = 3;
char16_t StepLetter(char16_t a_cLetter, bool a_bForward); // through the alphabet and the digits, and round
