#pragma once

// What several pages do with their texts, and how things are bought there.

#include "core/CKTypes.h"

#include <string_view>

class CKLocTextAccessor;
class CKMenuInterfaceBase;
class CKSoundList;

// A page's lines are texts among its bound objects. One that the page doesn't have is left out.
void ClearLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line);
void WriteLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line, u32 a_ui32Number);
// With its named values as they are now.
void WriteLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line, const CKLocTextAccessor* a_pTexts, u32 a_ui32Text);

// For results, which come by themselves: whoever still hammers as he did in play doesn't press them away. In every
// frame after the page has locked its input for so long.
constexpr f32 k_fSeesPage = 1.0f;
void WaitForHands(CKMenuInterfaceBase& a_rPage);

// Instead of the button's own caption, until the page is left.
void NameButton(const CKMenuInterfaceBase& a_rPage, u8 a_ui8Button, std::u16string_view a_sCaption);

// Asks the text, and takes the money with the first sound. False: the player doesn't want it.
bool BuyOnPage(const CKLocTextAccessor* a_pTexts, u32 a_ui32Question, u32 a_ui32Price, const CKSoundList* a_pSounds);
