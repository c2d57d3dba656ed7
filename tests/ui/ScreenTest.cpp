// Menu pages: how they open, take the players' keys, and give way to the next one.

#include "events/CKComparedData.h"
#include "tests/ui/MenuBox.h"

using ui8s = std::vector<u8>;

TEST_F(MenuBox, APauseIsAPageOverTheFrozenWorldAndLeadsToOthersAndBack)
{
    TestPage& rPause = AddPage(Screen::k_PauseStory, 3);
    TestPage& rStatistic = AddPage(Screen::k_Statistic, 1);
    rPause.Button(1).m_aStates[CKInterfaceButton::k_Pressed].m_aui8Screens = {Screen::k_Statistic};
    rPause.Button(2).m_aStates[CKInterfaceButton::k_Pressed].m_aui8Screens = {Screen::k_InPlay};
    rStatistic.Button(0).m_aStates[CKInterfaceButton::k_Pressed].m_aui8Screens = {Screen::k_PauseStory};
    rStatistic.Button(0).m_ui8ShortcutAction = MenuAction::k_Back;

    EXPECT_TRUE(Game().IsInPlay());
    Tap(Key::Escape);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory);
    EXPECT_FALSE(Pages().m_pClock->GetTimer().IsRunning());
    Tap(Key::Return); // it has only just opened
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{});
    Wait(0.5f);

    Tap(Key::Down);
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], 1);
    EXPECT_EQ(rPause.Button(1).m_ui8State, CKInterfaceButton::k_Focused);
    EXPECT_EQ(rPause.Button(0).m_ui8State, CKInterfaceButton::k_Idle);
    PressKey(Key::Return);
    Step(2);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory) << "its movie closes first";
    Wait(0.3f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Statistic);
    Wait(0.7f);
    EXPECT_EQ(rStatistic.m_aui8Pressed, ui8s{}) << "the key that opened the page is still down";
    ReleaseKey(Key::Return);
    Tap(Key::Escape);
    Wait(0.3f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory);

    Wait(0.6f);
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], 0) << "each page begins anew";
    EXPECT_EQ(rPause.Button(0).m_ui8State, CKInterfaceButton::k_Focused);
    Tap(Key::Up);
    Tap(Key::Down);
    Tap(Key::Down);
    Tap(Key::Return);
    Wait(0.3f);
    EXPECT_TRUE(Game().IsInPlay());
    EXPECT_FALSE(Game().IsInMenu());
}

TEST_F(MenuBox, APageThatClosesForItselfComesAgain)
{
    TestPage& rPause = AddPage(Screen::k_PauseStory, 2);
    Tap(Key::Escape);
    for (const bool bSaysSo : {true, false})
    {
        if (!bSaysSo)
            rPause.m_InMessages[CKMenuInterfaceBase::k_InClosed] = nullptr;
        Wait(0.6f);
        Tap(Key::Down);
        EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], 1);
        rPause.CloseAndGoTo(Screen::k_PauseStory);
        Wait(0.4f);
        EXPECT_FALSE(rPause.IsClosing());
        EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], 0);
    }
}

TEST_F(MenuBox, AContestThatWasChosenInThePauseBeginsAfterIt)
{
    AddPage(Screen::k_Series, 1);
    CKComparedData event;
    event.m_bStaysFired = true;
    Game().m_Contests.m_aEventTriggerLists[3].m_apEvents.push_back(&event);
    Game().m_EventWay.OpenList();
    Step(2);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Series) << "it opens the pause by itself";
    Game().m_EventWay.ChooseFromList(3);
    EXPECT_FALSE(event.m_bFired);
    Game().RequestScreen(Screen::k_InPlay);
    Step(3);
    EXPECT_TRUE(Game().IsInPlay());
    EXPECT_TRUE(event.m_bFired);
}

TEST_F(MenuBox, AHeldDirectionRepeatsAndPassesWhatIsSkipped)
{
    TestPage& rPause = AddPage(Screen::k_PauseStory, 5);
    Tap(Key::Escape);
    Wait(0.6f);
    rPause.Button(1).SetFlag(CKInterfaceButton::k_Skipped, true);
    rPause.Button(2).SetDisabled(true);
    PressKey(Key::Down);
    ui8s aFocus;
    for (u32 i = 0; i < 60; ++i)
    {
        Step();
        if (const u8 focus = rPause.m_Focus.m_aui8Focus[0]; aFocus.empty() || aFocus.back() != focus)
            aFocus.push_back(focus);
    }
    EXPECT_EQ(aFocus, (ui8s{0, 2, 3, 4}));
    ReleaseKey(Key::Down);
    EXPECT_EQ(rPause.Button(2).m_ui8State, CKInterfaceButton::k_IdleDisabled);
}

TEST_F(MenuBox, AHeldDirectionIsAsFastAtAnyFrameRate)
{
    constexpr f64 k_fHeld = 2.1;
    constexpr u8 k_ui8Steps = 11; // at once, then five a second
    TestPage& rPause = AddPage(Screen::k_PauseStory, 3 * k_ui8Steps);
    Tap(Key::Escape);
    Wait(0.6f);
    u8 ui8Focus = 0;
    for (const u32 fps : {30u, 60u}) // a frame of a pause takes 16 ms at least
    {
        PressKey(Key::Down);
        for (u32 frame = 0; frame < u32(k_fHeld * fps); ++frame)
            m_Engine.StepFrame(1.0 / fps);
        ReleaseKey(Key::Down);
        Step(2);
        EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], ui8Focus += k_ui8Steps) << fps;
    }
}

TEST_F(MenuBox, TwoPlayersPressOnTheirOwnWhileOneHoldsHisButton)
{
    TestPage& rPause = AddPage(Screen::k_PauseStory, 3);
    Tap(Key::Escape);
    Game().SetPlayerActive(1, true);
    Wait(0.6f);
    VirtualPad first;
    VirtualPad second;
    Step(2);
    second.Press(PadButton::South);
    Wait(0.5f);
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{0}) << "once, however long it is held";
    Tap(Key::S);
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus, (std::array<u8, 2>{1, 0}));
    EXPECT_EQ(rPause.Button(0).m_ui8State, CKInterfaceButton::k_Focused) << "it is the other player's";
    Tap(Key::Space);
    Tap(Key::F);
    EXPECT_EQ(rPause.m_aui8Pressed, (ui8s{0, 1, 1}));
    second.Release(PadButton::South);
    for (const Key eKey : {Key::Return, Key::Down, Key::Down, Key::RightControl, Key::Up, Key::RightShift})
        Tap(eKey);
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus, (std::array<u8, 2>{1, 1}));
    EXPECT_EQ(rPause.m_aui8Pressed, (ui8s{0, 1, 1, 2, 1})) << "each with what he plays with";
}

TEST_F(MenuBox, AFriendPausesToo)
{
    TestPage& rPause = AddPage(Screen::k_PauseStory, 3);
    Tap(Key::F10);
    EXPECT_TRUE(Game().IsInPlay()) << "nobody plays with that key";
    Game().SetPlayerCount(2);
    Tap(Key::F10);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory);
    EXPECT_TRUE(Game().IsPlayerActive(1));
    EXPECT_FALSE(Game().IsPlayerActive(0));

    Wait(0.6f);
    Tap(Key::Down);
    Tap(Key::S); // the other's key
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus[1], 1);
    Tap(Key::RightControl);
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{1});
    MoveMouse(*m_Engine.m_Config.m_hWnd, 160, 48, 5, 5);
    ClickMouse(platform::MouseButton::Left);
    Step(3);
    EXPECT_EQ(rPause.m_aui8Pressed, (ui8s{1, 0}));

    rPause.Button(1).m_ui8ShortcutAction = MenuAction::k_Start;
    Step(10);
    Tap(Key::F10);
    EXPECT_EQ(rPause.m_aui8Pressed, (ui8s{1, 0, 1})) << "it closes what it opened";
}

TEST_F(MenuBox, ChosenKeysPressButtonsUnlessMenusNeedThem)
{
    TestPage& rPause = AddPage(Screen::k_PauseStory, 3);
    CKInputControl& rJump = *Pages().m_pInput->GetActionMap(k_GameControls)->GetActionControl(GameAction::k_Jump);
    rJump.SetOwnKey(Key::X);
    Tap(Key::Escape);
    Wait(0.6f);
    Tap(Key::Space);
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{});
    Tap(Key::X);
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{0});
    rJump.SetOwnKey(Key::Down);
    Tap(Key::Down);
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{0});
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], 1);
}

TEST_F(MenuBox, ThePointerTakesTheFocusAndClicks)
{
    TestPage& rPause = AddPage(Screen::k_PauseStory, 3);
    Tap(Key::Escape);
    Wait(0.6f);
    MoveMouse(*m_Engine.m_Config.m_hWnd, 160, 144, 5, 5); // 0.6 from the top is 0.4 from below
    Step(2);
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], 2);
    ClickMouse(platform::MouseButton::Left);
    Step(3);
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{2});
    Step(10);
    Tap(Key::Up); // the resting pointer doesn't hold it
    EXPECT_EQ(rPause.m_Focus.m_aui8Focus[0], 1);

    MoveMouse(*m_Engine.m_Config.m_hWnd, 10, 144, -150, 0);
    ClickMouse(platform::MouseButton::Left);
    Step(10);
    EXPECT_EQ(rPause.m_aui8Pressed, ui8s{2}) << "a click beside the buttons";
    MoveMouse(*m_Engine.m_Config.m_hWnd, 160, 48, 150, -96);
    ClickMouse(platform::MouseButton::Left); // before the focus has followed
    Step(10);
    EXPECT_EQ(rPause.m_aui8Pressed, (ui8s{2, 0}));
}

TEST_F(MenuBox, APageThatTheLevelLacksIsRefused)
{
    Tap(Key::Escape);
    EXPECT_TRUE(Game().IsInPlay()) << "or the world would stand for ever";
    TestPage& rPause = AddPage(Screen::k_PauseStory, 1);
    Tap(Key::Escape);
    rPause.CloseAndGoTo(Screen::k_Shop);
    EXPECT_FALSE(rPause.IsClosing());
    Game().RequestScreen(Screen::k_Shop);
    Step(2);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory);
}

TEST_F(MenuBox, ALevelRestartsAndEndsWithThePageOpen)
{
    AddPage(Screen::k_PauseStory, 2);
    for (const bool bRestart : {true, false})
    {
        Tap(Key::Escape);
        EXPECT_TRUE(Game().IsInMenu());
        if (bRestart)
            Game().RestartLevel();
        else
            m_Engine.Loop().OnLevelStop();
        Step(3);
        EXPECT_FALSE(Game().IsInMenu());
        EXPECT_EQ(Game().IsInPlay(), bRestart);
    }
}
