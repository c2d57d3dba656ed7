#pragma once

// What several pages do with their texts, and how things are bought there.

#include "core/CKTypes.h"

class CKLocTextAccessor;
class CKMenuInterfaceBase;
class CKSoundList;

// A page's lines are texts among its bound objects. One that the page doesn't have is left out.
void ClearLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line);
void WriteLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line, u32 a_ui32Number);
// With its named values as they are now.
void WriteLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line, const CKLocTextAccessor* a_pTexts, u32 a_ui32Text);

// Asks the text, and takes the money with the first sound. False: the player doesn't want it.
bool BuyOnPage(const CKLocTextAccessor* a_pTexts, u32 a_ui32Question, u32 a_ui32Price, const CKSoundList* a_pSounds);
