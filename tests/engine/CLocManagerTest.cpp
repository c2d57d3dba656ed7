#include "engine/CLocManager.h"

#include "core/CKText.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
constexpr u32 k_ui32QuitText = 300;
constexpr u32 k_ui32SaveText = 301;

class CLocManagerTest : public testing::Test
{
protected:
    CLocManagerTest()
    {
        m_Authored.m_Texts = {&m_Hello, &m_Silence};
        m_Authored.m_TextMap = {{k_ui32QuitText, &m_Quit}, {k_ui32SaveText, &m_Save}};
        m_Authored.m_NamedValues = {{5, HashName("coins")}};
        m_Authored.m_ai32LanguageCodes = {1, 2};
        m_Authored.m_i32AudioLanguage = {-1, 0};
        m_pGameFile = std::make_unique<ObjectFile>(
            std::vector<CKBaseObject*>{&m_Authored, &m_Hello, &m_Silence, &m_Quit, &m_Save}, CKLoadContext::Game);
        EXPECT_TRUE(m_pGameFile->Read());
    }

    void LoadLanguage(const char16_t* a_szHello, const char16_t* a_szQuit)
    {
        m_Hello.m_sText = a_szHello;
        m_Quit.m_sText = a_szQuit;
        std::vector<u8> aBytes;
        CKBodyIo write = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::GlobalTexts);
        write.Body(m_Authored);
        CKBodyIo read = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::GlobalTexts);
        read.Body(Loaded());
        EXPECT_FALSE(read.IsDamaged());
        EXPECT_EQ(read.GetBytesLeft(), 0u);
    }

    CLocManager& Loaded() { return m_pGameFile->GetCopy(m_Authored); }
    std::u16string GetProgramText(u32 a_ui32Id) { return Loaded().GetText(a_ui32Id)->GetText(); }
    std::u16string GetHello() { return m_pGameFile->GetCopy(m_Hello).GetText(); }

    CLocManager m_Authored;
    CKStdText m_Hello, m_Silence;
    CKTrcText m_Quit, m_Save;
    std::unique_ptr<ObjectFile> m_pGameFile;
};

TEST_F(CLocManagerTest, FillsTheTextsInEveryLanguage)
{
    EXPECT_EQ(GetHello(), u"");
    EXPECT_EQ(GetProgramText(k_ui32QuitText), u"");
    LoadLanguage(u"Hello", u"Quit");
    EXPECT_EQ(GetHello(), u"Hello");
    EXPECT_EQ(GetProgramText(k_ui32QuitText), u"Quit");
    EXPECT_EQ(GetProgramText(k_ui32SaveText), u"-NO TRC DEFINED-"); // not translated
    EXPECT_EQ(GetProgramText(1), u"-NO TRC DEFINED-");

    Loaded().OnLanguageUnloading();
    EXPECT_EQ(GetHello(), u"");
    EXPECT_EQ(GetProgramText(k_ui32QuitText), u"");
    EXPECT_EQ(GetProgramText(1), u"");
    LoadLanguage(u"Guten Tag", u"Schlu\u00DF");
    EXPECT_EQ(GetHello(), u"Guten Tag");
    EXPECT_EQ(GetProgramText(k_ui32QuitText), u"Schlu\u00DF");
}

TEST_F(CLocManagerTest, KeepsNamedValues)
{
    CLocManager& rManager = Loaded();
    EXPECT_EQ(rManager.GetValue(rManager.FindValue("coins")), 5);
    EXPECT_TRUE(rManager.SetValueByName("coins", 7));
    EXPECT_EQ(rManager.GetValue(0), 7);
    EXPECT_FALSE(rManager.SetValueByName("lives", 7));
    EXPECT_FALSE(rManager.SetValue(1, 7));
    EXPECT_EQ(rManager.GetValue(1), 0);
}

TEST_F(CLocManagerTest, ChoosesLanguages)
{
    struct Case
    {
        i32 m_i32System;
        std::vector<i32> m_i32Codes;
        u16 m_ui16Language;
    };
    for (const Case& rCase : {Case{2, {1, 2, 3}, 1}, {2, {2, 1, 2}, 2}, {5, {0, 1, 2}, 1}, {5, {0, 2}, 0}})
    {
        m_Authored.m_i32SystemLanguage = rCase.m_i32System;
        m_Authored.m_ai32LanguageCodes = rCase.m_i32Codes;
        EXPECT_EQ(m_Authored.GetDefaultLanguage(), rCase.m_ui16Language);
    }

    m_Authored.m_ai32LanguageCodes = {0, 1, 2};
    m_Authored.m_i32AudioLanguage = {2, -1, 3};
    EXPECT_EQ(m_Authored.MapAudioLanguage(0), 2);
    EXPECT_EQ(m_Authored.MapAudioLanguage(1), 1);
    EXPECT_EQ(m_Authored.MapAudioLanguage(2), 2); // there is no language 3
}
} // namespace
