#include "platform/gfx/Font.h"
#include "tests/ui/MenuBox.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CText2d.h"

#include <cmath>

namespace
{
class KeyTextTest : public MenuBox
{
protected:
    KeyTextTest()
    {
        const auto pLetter = gfx::Texture::Create(gfx::Raster::Create(gfx::Image(4, 4, {255, 255, 255, 255}), false));
        auto pFont = std::make_unique<gfx::Font>();
        pFont->SetGlyphs({{CKInputBinding(Key::F).GetGlyph(0), pLetter, {}, 1.0f},
                          {CKInputBinding(Key::RightShift).GetGlyph(0), pLetter, {}, 10.0f},
                          {CKInputBinding(PadButton::West).GetGlyph(0), pLetter, {}, 100.0f},
                          {u'/', pLetter, {}, 1000.0f}});
        m_rManager.SetFont(0, "Keys", std::move(pFont));
        m_rManager.RenderPending();
        m_rManager.m_pSceneD = &m_Scene;
        m_Scene.AddWidget(m_Text);
        m_Text.SetFont(0);
        m_Text.Show();
        AddPage(Screen::k_PauseStory, 1);
    }
    ~KeyTextTest() override { m_rManager.Unload(); }

    // A digit for each picture.
    i32 Read()
    {
        m_Text.SetString(u"#$3#");
        Step(2);
        return i32(std::lround(m_Text.Measure().x / (m_Text.m_fFontSize * CTextPart2d::k_fLineHeight)));
    }

    CManager2d& m_rManager = *Pages().m_pManager2d;
    CScene2d m_Scene;
    CText2d m_Text;
};
} // namespace

TEST_F(KeyTextTest, NamesTheKeysOfWhoeverMustAct)
{
    EXPECT_EQ(Read(), 1);
    Game().SetPlayerCount(2);
    EXPECT_EQ(Read(), 1011) << "he has joined";
    m_Text.m_ui32Reader = 1;
    m_Text.BuildLines();
    EXPECT_EQ(Read(), 10) << "a prompt for him";

    m_Text.m_ui32Reader = CTextPart2d::k_ui32WhoeverActs;
    Tap(Key::F10);
    EXPECT_EQ(Read(), 10) << "he has paused";
    m_Text.m_ui32Reader = CTextPart2d::k_ui32Everybody;
    EXPECT_EQ(Read(), 1011) << "what is to be done in the game";
    Game().RequestPhase(CKCommonGameManager::k_Play);
    Step(2);

    m_Text.m_ui32Reader = CTextPart2d::k_ui32WhoeverActs;
    Game().RequestScreen(Screen::k_PauseStory);
    Game().m_Screens.Update(true);
    EXPECT_EQ(Read(), 1) << "he drives a page that comes in play, like the one of saved games";
    Game().RequestScreen(Screen::k_InPlay);
    Game().m_Screens.Update(true);

    std::optional<VirtualPad> first(std::in_place), second(std::in_place);
    Step();
    second->Tap(PadButton::North);
    EXPECT_EQ(Read(), 100) << "the same button on both pads";
    second.reset();
    EXPECT_EQ(Read(), 1110);
}
