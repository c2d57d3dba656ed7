#pragma once

// The game's texts in the player's language, the languages there are, and the values that texts can show.

#include "engine/CKLocText.h"

#include <map>
#include <vector>

class CLocManager : public CKClass<CLocManager, CKBaseObject, 12, 59>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    struct NamedValue
    {
        i32 m_i32Value = 0;
        u32 m_ui32NameHash = 0; // HashName
    };

    CLocManager();
    // Its body in the game file lists texts and values, those in the text files hold a language's strings.
    void TransferBody(CKBodyIo& a_rIo) override;
    void ReleaseLinks() override;
    void OnLanguageUnloading(); // empties all texts

    // A text of the program; one that says so when there is none of this number.
    const CKLocText* GetText(u32 a_ui32Id) const;

    // -1 for an unknown name.
    i32 FindValue(const char* a_szName) const;
    i32 GetValue(i32 a_i32Index) const; // 0 where there is none
    i32 GetValueCount() const { return static_cast<i32>(m_NamedValues.size()); }
    // The texts on the screen follow. False where there is no such value.
    bool SetValue(i32 a_i32Index, i32 a_i32Value);
    bool SetValueByName(const char* a_szName, i32 a_i32Value) { return SetValue(FindValue(a_szName), a_i32Value); }

    u16 GetDefaultLanguage() const; // what to start in, from the system's language
    // The language whose speech and films the current one uses.
    u16 GetAudioLanguage() const { return MapAudioLanguage(m_ui16Language); }
    u16 MapAudioLanguage(u16 a_ui16Language) const;
    u16 GetLanguageCount() const { return static_cast<u16>(m_ai32LanguageCodes.size()); }

    std::vector<CKLocText*> m_Texts;     // of the game file
    std::map<u32, CKLocText*> m_TextMap; // by text id
    std::vector<NamedValue> m_NamedValues;
    u16 m_ui16Language = 0;
    i32 m_i32SystemLanguage; // a language code
    // For each language:
    std::vector<i32> m_ai32LanguageCodes;
    std::vector<i32> m_i32AudioLanguage; // another language with its speech and films; -1: its own

private:
    void TransferLists(CKBodyIo& a_rIo);
    void TransferLanguage(CKBodyIo& a_rIo);
    void TransferProgramTexts(CKBodyIo& a_rIo);
    bool HasValue(i32 a_i32Index) const { return a_i32Index >= 0 && a_i32Index < GetValueCount(); }

    CKTrcText m_DefaultText;
};
