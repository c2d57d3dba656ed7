#pragma once

// Texts that the player reads, in the current language.

#include "engine/CKGameDataBase.h"

#include <span>

class CKTextBase : public CKClass<CKTextBase, CKGameDataBase, 12, 448>
{
};

class CKLocText : public CKClass<CKLocText, CKTextBase, 12, 416>
{
public:
    const char16_t* GetText() const { return m_sText.c_str(); } // empty while no language is loaded
    void CopyText(std::span<char16_t> a_aTo) const;

    std::u16string m_sText; // set by the localisation manager
};

// A text of the game: a line of speech, a label.
class CKStdText : public CKClass<CKStdText, CKLocText, 12, 418>
{
public:
    CKBaseObject* m_pSpeaker = nullptr; // who says it

protected:
    void TransferData(CKBodyIo& a_rIo) override;
};

// A text that the program itself shows, found by its number.
class CKTrcText : public CKClass<CKTrcText, CKLocText, 12, 417>
{
};

// Somebody whose lines are among the texts.
class CKLocSpeaker : public CKClass<CKLocSpeaker, CKGameDataBase, 12, 419>
{
public:
    bool IsSpeaking() const;
};
