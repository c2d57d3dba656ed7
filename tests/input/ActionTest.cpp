#include "core/CKClass.h"
#include "engine/CKTrcMessageQueue.h"
#include "tests/input/InputBox.h"

namespace
{
using ActionTest = InputBox;

TEST_F(ActionTest, AButtonActsOnceAndTellsHowLongItIsHeld)
{
    const CKInputActionMap& rGame = *m_rInput.GetActionMap(m_rInput.FindMappingSet("IKCommonGameManager"));
    const CKInputActionMap& rMenu = *m_rInput.GetActionMap(m_rInput.FindMappingSet("Flash Manager"));
    EXPECT_EQ(m_rInput.GetActionMap(m_rInput.FindMappingSet("another")), nullptr);
    EXPECT_EQ(rGame.m_aControls.size(), 92u);
    EXPECT_EQ(rMenu.GetActionState(40), 0);

    for (const Key eKey : {Key::Space, Key::Left, Key::Return})
        PressKey(eKey);
    Step();
    EXPECT_EQ(rGame.GetActionState(2), 255);
    EXPECT_FLOAT_EQ(rGame.GetActionHeldTime(2), k_fFrame);
    EXPECT_EQ(rGame.GetActionState(44 + 2), 0);
    EXPECT_TRUE(m_rInput.IsAnyButtonDown());
    EXPECT_EQ(m_rInput.m_Devices.m_ui8Activity, CKInputDevices::k_KeyboardUsed);

    Step(2);
    EXPECT_EQ(rGame.GetActionState(2), 0);
    EXPECT_FLOAT_EQ(rGame.GetActionHeldTime(2), 3 * k_fFrame);
    EXPECT_EQ(rGame.GetActionState(44 + 10), 255) << "directions read as held";
    EXPECT_EQ(rMenu.GetActionState(20 + 4), 255) << "and so do the menus";

    ReleaseKey(Key::Space);
    Step();
    EXPECT_EQ(rGame.GetActionHeldTime(2), 0.0f);
}

TEST_F(ActionTest, EveryTapBetweenFramesActsOnce)
{
    VirtualPad pad;
    Step();
    const std::pair<GameAction::Id, std::function<void()>> aTaps[] = {
        {GameAction::k_Jump, [] { TapKey(Key::Space); }},
        {GameAction::k_Hit, [] { ClickMouse(MouseButton::Left); }},
        {GameAction::k_Grab, [&] { pad.Tap(PadButton::North); }},
    };
    for (const auto& [eAction, tap] : aTaps)
    {
        std::string sStates;
        for (u32 frame = 0; frame < 5; ++frame)
        {
            if (frame < 2)
                tap();
            Step();
            sStates += State(eAction) ? 'x' : '-';
        }
        EXPECT_EQ(sStates, "x-x--") << u32(eAction);
    }

    pad.Move(PadAxis::RightTrigger, 1.0f);
    pad.Move(PadAxis::RightTrigger, 0.0f);
    Step();
    EXPECT_EQ(State(GameAction::k_CallHero), 255);
    Step();
    EXPECT_EQ(Held(GameAction::k_CallHero), 0.0f);
}

TEST_F(ActionTest, WorksWhileTheGameStands)
{
    m_Engine.Loop().Freeze();
    PressKey(Key::Return);
    Step();
    EXPECT_EQ(State(MenuAction::k_Validate), 255);
    for (u32 i = 0; i < 2; ++i)
    {
        m_Engine.m_Time.Pass(0.5);
        m_Engine.Loop().RunBlockedFrame();
    }
    EXPECT_NEAR(Held(MenuAction::k_Validate), 1.0f, 0.05f);
}

TEST_F(ActionTest, APressThatWasUsedUpGoesNoFurther)
{
    VirtualPad pad;
    Step();
    struct Case
    {
        const char* m_szName;
        std::function<void()> m_Use;
        bool m_bGameHears;
        bool m_bMenuHears;
    };
    const Case aCases[] = {
        {"cleared", [&] { m_rInput.ClearInputStates(); }, false, false},
        {"window", [&] { m_rInput.OnWindowActivate(true); }, false, false},
        {"menu opens", [&] { m_rInput.EnableControlGroup(k_MenuControls, true); }, true, false},
        {"level begins", [&] { m_rInput.EnableControlGroup(k_GameControls, true); }, true, true},
        {"pause ends", [&] { m_Engine.Loop().Unfreeze(); }, false, true},
    };
    for (const Case& rCase : aCases)
    {
        SCOPED_TRACE(rCase.m_szName);
        pad.Press(PadButton::South);
        Step();
        EXPECT_EQ(State(GameAction::k_Jump), 255);
        EXPECT_EQ(State(MenuAction::k_Validate), 255);
        rCase.m_Use();
        Step();
        EXPECT_EQ(State(GameAction::k_Jump), 0);
        EXPECT_EQ(Held(GameAction::k_Jump) > 0.0f, rCase.m_bGameHears);
        EXPECT_EQ(State(MenuAction::k_Validate) != 0, rCase.m_bMenuHears);
        pad.Release(PadButton::South);
        Step();
    }

    m_rInput.EnableControlGroup(k_GameControls, false);
    PressKey(Key::Up);
    Step();
    EXPECT_EQ(State(GameAction::k_Up, 1), 0);
    EXPECT_EQ(State(MenuAction::k_Up), 255);
    m_rInput.ClearInputStates();
    Step();
    EXPECT_EQ(State(MenuAction::k_Up), 0);
    EXPECT_FALSE(m_rInput.IsAnyButtonDown());
}

TEST_F(ActionTest, OfFriendsWhoCompeteByTurnsOnlyOneIsHeard)
{
    using enum GameAction::Id;
    constexpr Key k_aeKeys[] = {Key::Space, Key::RightControl}; // of a jump, by player
    for (const std::optional<u32> turn : {std::optional(1u), std::optional(0u), std::optional<u32>()})
    {
        m_rInput.SetTurn(turn);
        EXPECT_EQ(m_rInput.GetActor(0), turn.value_or(0));
        for (const u32 player : {0, 1})
        {
            SCOPED_TRACE(player);
            PressKey(k_aeKeys[player]);
            Step();
            EXPECT_EQ(State(k_Jump), turn.value_or(0) == player ? 255 : 0);
            EXPECT_EQ(State(k_Jump, 1), !turn && player == 1 ? 255 : 0);
            ReleaseKey(k_aeKeys[player]);
            Step();
        }
    }

    PressKey(Key::RightControl);
    Step();
    m_rInput.SetTurn(1);
    Step();
    EXPECT_EQ(State(k_Jump), 0) << "he has held it since before his turn";
}

TEST_F(ActionTest, NothingActsBehindASystemMessage)
{
    PressKey(Key::W);
    Step();
    u32 frames = 0;
    Pages().m_pTrcMessageQueue->Post(200, 1,
                                     [&]
                                     {
                                         EXPECT_TRUE(frames == 0 || State(GameAction::k_Up) == 0);
                                         PressKey(Key::Space);
                                         return ++frames > 3;
                                     });
    Step();
    EXPECT_EQ(frames, 4u);
    EXPECT_EQ(State(GameAction::k_Up), 255);
    EXPECT_EQ(State(GameAction::k_Jump), 0);
}

TEST_F(ActionTest, TheMouseMovesCursorAndPointerUntilAKeyIsUsed)
{
    const CKVector2& vPointer = m_rInput.m_Devices.m_vPointer;
    EXPECT_EQ(vPointer.x, -2.0f);
    MoveMouse(*m_Engine.m_Config.m_hWnd, 80, 60, -5, 40);
    Step();
    EXPECT_EQ(State(GameAction::k_CursorLeft), 64);
    EXPECT_EQ(State(GameAction::k_CursorDown), 255);
    EXPECT_EQ(State(GameAction::k_CursorDown, 1), 0);
    MoveMouse(*m_Engine.m_Config.m_hWnd, 80, 60, -10, 0);
    m_Engine.StepFrame(2 * k_fFrame);
    EXPECT_EQ(State(GameAction::k_CursorLeft), 64) << "the same speed at half the frame rate";
    Step();
    EXPECT_EQ(State(GameAction::k_CursorLeft), 0);
    EXPECT_NEAR(vPointer.x, 0.25f, 0.01f);
    EXPECT_NEAR(vPointer.y, 0.75f, 0.01f);
    TapKey(Key::Down);
    Step(2);
    EXPECT_EQ(vPointer.x, -2.0f);
}
} // namespace
