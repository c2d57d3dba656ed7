#pragma once

// Who has a record, or is about to.

#include "core/CKTypes.h"

class CKMenuInterfaceBase;

void ShowPortrait(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Bound, u8 a_ui8Character);
void ShowPlayerMarks(const CKMenuInterfaceBase& a_rPage, u32 a_ui32FirstBound, u32 a_ui32Player); // only his
