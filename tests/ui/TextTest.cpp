#include "core/CKText.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "tests/ui/FlatFixture.h"

// Letters and spaces are half as wide as high, so every text stands in a grid.
class TextTest : public FlatFixture
{
protected:
    static constexpr f32 k_fLine = 0.1f; // 24 pixels
    static constexpr f32 k_fCell = k_fLine / 2;

    TextTest()
    {
        Pages().m_pGraphic->m_pRenderer->AddUpdateManager(m_rManager);
        m_rManager.m_pSceneD = &m_Scene;
        m_Scene.AddWidget(m_Text);
        m_Text.m_vPosition = {0.0f, 1.0f};
        m_Text.m_fFontSize = k_fLine / CTextPart2d::k_fLineHeight;
        m_Text.m_vBox = {9.5f * k_fCell, 4.0f * k_fLine};
        m_Text.SetFont(0);
        m_Text.Show();
        m_Engine.Loop().OnLevelStart();
    }

    // A line as a row of "#" and ".", up to its last letter.
    std::string ReadLine(u32 a_ui32Line)
    {
        const gfx::Image picture = m_Engine.GetPicture();
        std::string sCells;
        for (i32 x = 6; x < 160; x += 12)
            sCells += picture.At(x, i32(a_ui32Line) * 24 + 12) == CKColour{255, 255, 255, 255} ? '#' : '.';
        return sCells.substr(0, sCells.find_last_of('#') + 1);
    }
    std::vector<std::string> ReadLines(std::u16string_view a_sText)
    {
        m_Text.SetString(a_sText);
        m_Engine.StepFrame();
        std::vector<std::string> asLines;
        for (u32 i = 0; i < 4; ++i)
            asLines.push_back(ReadLine(i));
        return asLines;
    }

    CScene2d m_Scene;
    CText2d m_Text;
};

using Lines = std::vector<std::string>;

TEST_F(TextTest, WordsFindTheirLines)
{
    const struct
    {
        const char16_t* m_szText;
        Lines m_asLines;
    } aCases[] = {
        {u"A B\\nC", {".#.#", ".#", "", ""}},
        {u"aa bb cc dd", {".##.##", ".##.##", "", ""}},
        {u"aa bb\\ecc", {".##", ".##.##", "", ""}},             // both or none
        {u"aaa\\ebbb\\eccc", {".###", ".###.###", "", ""}},     // too long for any line: it may break
        {u"a bbb\\eccc\\eddd", {".#.###", ".###.###", "", ""}}, // wherever it begins
        {u"aaaaaaaaaaa b", {"", ".#", "", ""}},                 // a word that fits nowhere takes a line
        {u"", {"", "", "", ""}},
    };
    for (const auto& rCase : aCases)
        EXPECT_EQ(ReadLines(rCase.m_szText), rCase.m_asLines)
            << std::string(rCase.m_szText, rCase.m_szText + WStrLen(rCase.m_szText));
}

TEST_F(TextTest, LinesStandWhereTheyAreJustified)
{
    m_Text.m_vBox.x = 8.0f * k_fCell;
    m_Text.m_eHJustify = CTextPart2d::k_JustifyRight;
    m_Text.m_eVJustify = CTextPart2d::k_JustifyBottom;
    EXPECT_EQ(ReadLines(u"ab\\ncd"), (Lines{"", "", ".....##", ".....##"}));
    m_Text.m_eHJustify = CTextPart2d::k_JustifyBoth;
    m_Text.m_eVJustify = CTextPart2d::k_JustifySpread;
    m_Text.BuildLines();
    EXPECT_EQ(ReadLines(u"a b\\nc"), (Lines{".#....#", "", "", ".#"}));
    EXPECT_EQ(ReadLines(u"a b"), (Lines{".#....#", "", "", ""})) << "a single line stays at the top";

    m_Text.FitToText();
    EXPECT_NEAR(m_Text.m_vBox.x, 5.0f * k_fCell, 0.0001f);
    EXPECT_EQ(ReadLine(0), ".#....#") << "as it was drawn last";
    m_Engine.StepFrame();
    EXPECT_EQ(ReadLine(0), ".#.#") << "its own box holds it";
}

TEST_F(TextTest, ShowsNamedValuesAndFollowsThem)
{
    m_Engine.m_Texts.m_NamedValues.push_back({7, HashName("COINS")});
    EXPECT_EQ(ReadLines(u"x%COINS% %GONE%y"), (Lines{".##.#", "", "", ""}));
    m_Engine.m_Texts.SetValueByName("COINS", 1234);
    m_Engine.StepFrame();
    EXPECT_EQ(ReadLine(0), ".#####.#");
    EXPECT_EQ(ReadLines(u"#$999# 5%"), (Lines{".#.##", "", "", ""})) << "an unknown key, and a percent sign alone";
}

TEST_F(TextTest, ScrollsUntilItsLastLineShows)
{
    m_Text.m_vBox.y = 2.0f * k_fLine;
    m_Text.m_fScrollInterval = 0.05f;
    EXPECT_EQ(ReadLines(u"a\\nbb\\nccc"), (Lines{".#", ".##", "", ""}));
    for (u32 i = 0; i < 16; ++i)
        m_Engine.StepFrame();
    EXPECT_EQ(ReadLine(0), ".##");
    EXPECT_EQ(ReadLine(1), ".###");
}

TEST_F(TextTest, TellsThatATextIsTooLong)
{
    m_Text.SetString(std::u16string(400, u'x'));
    EXPECT_NE(m_Text.Measure().x, 0.0f);
    EXPECT_LT(m_Text.Measure().x, 60 * k_fCell);
}
