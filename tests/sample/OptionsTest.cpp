// The options, played by keys on the pages that the sample world has.

#include "game/CKQ4GameManager.h"
#include "game/menus/CKQ4MenuPauseStory.h"
#include "game/menus/options/CKQ4MenuOptionControlsOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionKeyboardConfigOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionOutGame.h"
#include "game/menus/options/CKQ4MenuOptionRecapitulationOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionSoundOutGame.h"
#include "input/CKInput.h"
#include "sample/ui/Screens.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CTextPart2d.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;
using First = CKQ4MenuOptionOutGame;
using Sound = CKQ4MenuOptionSoundOutGame;
using Controls = CKQ4MenuOptionControlsOutGamePC;
using Keys = CKQ4MenuOptionKeyboardConfigOutGamePC;

class CountingBox : public AgreeingBox
{
public:
    Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer a_ePreselected, Condition a_pCondition,
                          f32 a_fSeconds) override
    {
        m_sLast = a_pText ? a_pText->m_sText : std::u16string();
        return AgreeingBox::ShowLocMessage(a_pText, a_eType, a_ePreselected, a_pCondition, a_fSeconds);
    }

    std::u16string m_sLast;
};

class OptionsTest : public testing::Test
{
protected:
    OptionsTest()
    {
        {
            World world(m_Data.m_Path);
            SampleLevel& rLevel = world.AddLevel(1, "stage");
            world.AddStart(rLevel, 0, "stage");
            Screens screens(world, rLevel, MakeLook(world, rLevel));
            AddPauses(screens);
            AddOptions(screens);
            AddGameTexts(world, rLevel);
            EXPECT_TRUE(world.Write());
        }
        Start();
    }
    void Start()
    {
        m_Engine.Restart(CKFullClassId(0));
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        StartWrittenWorld(m_Data.m_Path);
        Pages().m_pManager2d->m_pMessageBox = &m_Box; // the level has brought its own
        Wait(0.2f);
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static CKMenuInterfaceBase& Page() { return *Game().GetMenu(Game().GetScreen()); }
    static CKGameOptions& Edited() { return Game().m_Options.m_Edited; }
    static CKGameOptions& Current() { return Game().m_Options.m_Current; }
    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += k_fStep)
            m_Engine.StepFrame(k_fStep);
    }
    void Tap(Key a_eKey)
    {
        PressKey(a_eKey);
        Wait(2 * k_fStep);
        ReleaseKey(a_eKey);
        Wait(0.3f);
    }
    void Focus(u8 a_ui8Widget, Key a_eWay = Key::Down)
    {
        for (u32 i = 0; i < 12 && Page().m_Focus.m_aui8Focus[0] != a_ui8Widget; ++i)
            Tap(a_eWay);
        ASSERT_EQ(Page().m_Focus.m_aui8Focus[0], a_ui8Widget) << "on page " << u32(Game().GetScreen());
    }
    void Press(u8 a_ui8Widget, Key a_eWay = Key::Down)
    {
        Focus(a_ui8Widget, a_eWay);
        Tap(Key::Return);
        Wait(1.2f); // until another page hears keys
    }
    void OpenOptions()
    {
        Tap(Key::Escape);
        Wait(1.2f);
        Press(CKQ4MenuPauseStory::k_Options);
        ASSERT_EQ(Game().GetScreen(), Screen::k_OptionOutGamePC);
    }
    void GoBack()
    {
        Tap(Key::Escape);
        Wait(1.2f);
    }
    void BindKey(u8 a_ui8Button, Key a_eKey)
    {
        Focus(a_ui8Button);
        Tap(Key::Return);
        Tap(a_eKey);
    }
    const CKLocText* GetBackCaption()
    {
        return static_cast<CKInterfaceButton&>(*Page().GetWidget(First::k_Back)).m_pTextWidget->GetText()->GetLocText();
    }
    static Key GetJumpKey()
    {
        return Key(
            Pages().m_pInput->GetControl(GameAction::k_Jump, 0).m_aSlots[CKInputControl::k_OwnKeySlot].m_ui16Code);
    }

    static constexpr f32 k_fStep = 1.0f / 32.0f;
    const TempFolder m_Data{"OptionsTest"};
    CountingBox m_Box;
    EngineBox m_Engine;
};
} // namespace

TEST_F(OptionsTest, AreDroppedOnTheWayBackUnlessTheyAreApplied)
{
    const f32 music = Current().m_fMusicVolume;
    for (const bool bApplied : {false, true})
    {
        SCOPED_TRACE(bApplied);
        OpenOptions();
        const CKLocText* const pBack = GetBackCaption();
        ASSERT_NO_FATAL_FAILURE(Focus(First::k_InvertX));
        Tap(Key::Right);
        EXPECT_NE(GetBackCaption(), pBack) << "the button says that it drops what was changed";
        ASSERT_NO_FATAL_FAILURE(Press(First::k_Sound));
        ASSERT_EQ(Game().GetScreen(), Screen::k_OptionSoundOutGame);
        PressKey(Key::Right);
        Wait(1.0f);
        ReleaseKey(Key::Right);
        EXPECT_GT(Edited().m_fMusicVolume, music + 0.1f) << "a held key goes on and on";
        GoBack();
        EXPECT_GT(Edited().m_fMusicVolume, music) << "the page before goes on with the same options";
        EXPECT_TRUE(Edited().m_bGameFlag1);
        if (bApplied)
        {
            ASSERT_NO_FATAL_FAILURE(Press(First::k_Keep));
        }
        EXPECT_EQ(GetBackCaption() == pBack, bApplied);
        GoBack();
        EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory);
        EXPECT_EQ(Current().m_fMusicVolume > music, bApplied);
        EXPECT_EQ(Game().IsInvertX(), bApplied);
        GoBack();
        EXPECT_FALSE(Game().IsInMenu());
    }
    Start();
    EXPECT_GT(Current().m_fMusicVolume, music);
    EXPECT_TRUE(Game().IsInvertX());

    OpenOptions();
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Defaults));
    EXPECT_EQ(Edited().m_fMusicVolume, music);
    EXPECT_FALSE(Edited().m_bGameFlag1);
}

TEST_F(OptionsTest, APlayerChoosesHisKeys)
{
    constexpr u8 k_ui8Jump = GameAction::k_Jump;
    Game().m_SavedGames.SaveOptions(true); // or the first key would ask for a file
    OpenOptions();
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Controls));
    ASSERT_NO_FATAL_FAILURE(Press(Controls::k_Keys));
    ASSERT_EQ(Game().GetScreen(), Screen::k_OptionKeyboardConfigOutGamePC);
    const struct
    {
        Key m_eKey;
        Key m_eThen;
        bool m_bRefused;
    } aCases[] = {
        {Key::X, Key::X, false},
        {Key::L, Key::X, true}, // the other player's
        {Key::Escape, Key::X, false},
        {Key::Return, Key::Return, false}, // which mustn't begin anew
    };
    for (const auto& rCase : aCases)
    {
        SCOPED_TRACE(u32(rCase.m_eKey));
        m_Box.m_sLast.clear();
        ASSERT_NO_FATAL_FAILURE(BindKey(k_ui8Jump, rCase.m_eKey));
        EXPECT_EQ(GetJumpKey(), rCase.m_eThen);
        EXPECT_EQ(!m_Box.m_sLast.empty(), rCase.m_bRefused);
        EXPECT_EQ(Game().GetScreen(), Screen::k_OptionKeyboardConfigOutGamePC);
        EXPECT_EQ(Page().m_Focus.m_aui8Focus[0], k_ui8Jump);
    }

    // The last row of the first page and of the second one.
    ASSERT_NO_FATAL_FAILURE(BindKey(CKKeyTable::k_ui8Rows - 1, Key::V));
    const CKInput& rInput = *Pages().m_pInput;
    const auto hasKey = [&](GameAction::Id a_eAction, Key a_eKey)
    { return rInput.GetControl(a_eAction, 0).m_aSlots[CKInputControl::k_OwnKeySlot] == CKInputBinding(a_eKey); };
    EXPECT_TRUE(hasKey(GameAction::k_CallHero, Key::V));
    Tap(Key::Left);
    ASSERT_NO_FATAL_FAILURE(Press(Keys::k_SecondPage));
    EXPECT_TRUE(Page().GetWidget(CKKeyTable::k_ui8Rows - 1)->HasFlag(CKInterfaceWidgetBase::k_Skipped));
    Tap(Key::Right);
    ASSERT_NO_FATAL_FAILURE(BindKey(CKKeyTable::k_ui8Rows - 2, Key::B));
    EXPECT_TRUE(hasKey(GameAction::k_CursorDown, Key::B));

    GoBack();
    ASSERT_EQ(Game().GetScreen(), Screen::k_OptionControlsOutGamePC);
    ASSERT_NO_FATAL_FAILURE(Press(Controls::k_FirstDefaultKeys));
    EXPECT_EQ(GetJumpKey(), Key::Space);
    ASSERT_NO_FATAL_FAILURE(Press(Controls::k_AllKeys));
    ASSERT_NO_FATAL_FAILURE(Press(CKQ4MenuOptionRecapitulationOutGamePC::k_SecondPage));
    GoBack();
    ASSERT_EQ(Game().GetScreen(), Screen::k_OptionControlsOutGamePC);
}

TEST_F(OptionsTest, KeysStayOnceTheyAreTaken)
{
    OpenOptions();
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Controls));
    ASSERT_NO_FATAL_FAILURE(Press(Controls::k_Keys));
    ASSERT_NO_FATAL_FAILURE(BindKey(GameAction::k_Jump, Key::X));
    for (u32 page = 0; page < 4; ++page)
        GoBack();
    EXPECT_FALSE(Game().IsInMenu());
    EXPECT_EQ(GetJumpKey(), Key::X);
    Start();
    EXPECT_EQ(GetJumpKey(), Key::X) << "saved at once";
    OpenOptions();
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Defaults));
    EXPECT_EQ(GetJumpKey(), Key::Space);
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Sound));
    GoBack();
    GoBack();
    EXPECT_EQ(GetJumpKey(), Key::X) << "the defaults were dropped";

    ASSERT_NO_FATAL_FAILURE(Press(CKQ4MenuPauseStory::k_Options));
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Defaults));
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Controls));
    ASSERT_NO_FATAL_FAILURE(Press(Controls::k_Keys));
    ASSERT_NO_FATAL_FAILURE(BindKey(GameAction::k_Jump, Key::V));
    for (u32 page = 0; page < 3; ++page)
        GoBack();
    EXPECT_EQ(GetJumpKey(), Key::V) << "taken after the defaults";
}

TEST_F(OptionsTest, AreLeftByThePadOfWhoeverHasPaused)
{
    VirtualPad first;
    Wait(0.1f);
    VirtualPad second;
    Wait(0.1f);
    const auto pressBack = [this](VirtualPad& a_rPad)
    {
        a_rPad.Tap(platform::PadButton::East);
        Wait(1.2f);
        return Game().GetScreen();
    };
    Game().SetPlayerCount(2);
    Tap(Key::F10);
    Game().RequestScreen(Screen::k_OptionKeyboardConfigOutGamePC);
    Wait(1.2f);
    EXPECT_EQ(pressBack(first), Screen::k_OptionKeyboardConfigOutGamePC);
    EXPECT_EQ(pressBack(second), Screen::k_OptionControlsOutGamePC);
}

TEST_F(OptionsTest, ALevelThatEndsDuringTheQuestionForAKeyLeavesTheMenusAlive)
{
    OpenOptions();
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Controls));
    ASSERT_NO_FATAL_FAILURE(Press(Controls::k_Keys));
    Tap(Key::Return);
    Game().RequestLevel(1);
    Wait(0.5f);
    EXPECT_FALSE(Game().IsInMenu());
    OpenOptions();
    EXPECT_EQ(Game().GetScreen(), Screen::k_OptionOutGamePC);
}

TEST_F(OptionsTest, APadGoesToTheOtherPlayerAndBack)
{
    const VirtualPad pad;
    Wait(0.1f);
    const CKInput& rInput = *Pages().m_pInput;
    const CKPadGuid guid = rInput.GetPadGuid(0);
    ASSERT_NE(guid, CKPadGuid());
    OpenOptions();
    ASSERT_NO_FATAL_FAILURE(Press(First::k_Controls));
    Tap(Key::Right);
    ASSERT_NO_FATAL_FAILURE(Focus(Controls::k_SecondPad));
    Tap(Key::Right);
    EXPECT_EQ(rInput.GetPadGuid(0), guid) << "not before it is said";
    ASSERT_NO_FATAL_FAILURE(Press(Controls::k_TakePads));
    EXPECT_EQ(rInput.GetPadGuid(0), CKPadGuid());
    EXPECT_EQ(rInput.GetPadGuid(1), guid);
    GoBack();
    GoBack();
    EXPECT_EQ(rInput.GetPadGuid(0), guid);
}
