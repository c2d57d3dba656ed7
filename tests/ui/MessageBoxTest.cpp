// Questions, whatever else is going on.

#include "core/CKMessage.h"
#include "engine/CKLocText.h"
#include "events/CKComparedData.h"
#include "game/CKGameMessages.h"
#include "tests/ui/MenuBox.h"

#include "ui/menu/CKMenuMessageBox.h"

#include <functional>

namespace
{
using Box = CFlashMessageBox2d;

class MessageBoxTest : public MenuBox
{
protected:
    MessageBoxTest()
    {
        m_Movie.m_UI.m_ui32Flags = CKFlashUI::k_OwnDriver | CKFlashUI::k_ModalInput | CKFlashUI::k_FixedStep;
        for (std::size_t i = 0; i < CKMenuMessageBox::k_ui8ButtonCount; ++i)
        {
            TestButton& rButton = m_Buttons.emplace_back(m_Screen, i, CKMenuMessageBox::k_ui8ButtonCount);
            rButton.m_Button.m_aui8Neighbours = {TestButton::k_ui8None, TestButton::k_ui8None, u8(i - 1), u8(i + 1)};
            m_Screen.m_Widgets.push_back(&rButton.m_Button);
        }
        m_Box.m_pScreen = &m_Screen;
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        s_ui32Frame = 0;
        m_Event.m_bStaysFired = true;
    }
    ~MessageBoxTest() override { Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox; }

    // The player's plan: what happens in each frame of the wait.
    Box::Answer Ask(Box::Type a_eType, Box::Answer a_ePreselected, std::function<void(u32)> a_fnPlay,
                    f32 a_fSeconds = Box::k_fNoTimeLimit)
    {
        const auto fnBefore = std::exchange(s_fnPlay, std::move(a_fnPlay));
        const u32 ui32Before = std::exchange(s_ui32Frame, 0);
        const Box::Answer eAnswer = m_Box.ShowMessage(u"?", a_eType, a_ePreselected, PlayFrame, a_fSeconds);
        s_fnPlay = fnBefore;
        s_ui32Frame = ui32Before;
        return eAnswer;
    }
    static void Feed(Key a_eKey, bool a_bDown) { Pages().m_pInput->FeedKeyMessage(a_eKey, a_bDown); }
    // So many steps to the right, then yes.
    static std::function<void(u32)> PressAfter(u32 a_ui32Steps)
    {
        return [=](u32 a_ui32Frame)
        {
            constexpr u32 k_ui32Ready = 50; // nobody answers in the first half second
            constexpr u32 k_ui32PerKey = 20;
            const u32 ui32Key = a_ui32Frame / k_ui32PerKey;
            if (a_ui32Frame >= k_ui32Ready && a_ui32Frame % k_ui32PerKey < 2)
                Feed(ui32Key < 3 + a_ui32Steps ? Key::Right : Key::Return, a_ui32Frame % k_ui32PerKey == 0);
        };
    }

    CKMenuMessageBox m_Screen;
    TestMovie m_Movie{m_Screen, m_Sector};
    std::list<TestButton> m_Buttons;
    Box m_Box;
    CKComparedData m_Event;

private:
    static bool PlayFrame()
    {
        const auto fnPlay = s_fnPlay; // it may ask something itself
        fnPlay(s_ui32Frame++);
        return false;
    }

    static inline std::function<void(u32)> s_fnPlay;
    static inline u32 s_ui32Frame = 0;
};
} // namespace

TEST_F(MessageBoxTest, EveryButtonOfEveryTypeAnswers)
{
    using enum Box::Answer;
    using enum Box::Type;
    constexpr std::pair<Box::Type, std::array<Box::Answer, 3>> k_aTypes[] = {
        {k_OneButton, {k_Ok, k_Ok, k_Ok}},        {k_OkCancel, {k_Ok, k_Cancel, k_Cancel}},
        {k_YesNo, {k_Yes, k_No, k_No}},           {k_RetryCancel, {k_Retry, k_Cancel, k_Cancel}},
        {k_YesNoCancel, {k_Yes, k_No, k_Cancel}}, {k_AbortRetryIgnore, {k_Abort, k_Retry, k_Ignore}},
    };
    for (const auto& [eType, raAnswers] : k_aTypes)
        for (u32 i = 0; i < raAnswers.size(); ++i)
            EXPECT_EQ(Ask(eType, raAnswers[0], PressAfter(i)), raAnswers[i]) << eType << " " << i;
    EXPECT_EQ(Ask(k_YesNoCancel, k_Cancel, PressAfter(0)), k_Cancel) << "what is preselected has the focus";
    EXPECT_FALSE(m_Box.IsShowing());
    EXPECT_FALSE(Pages().m_pFlashManager->m_bModal);
}

TEST_F(MessageBoxTest, EscapeCancelsAndThePointerChooses)
{
    const auto tapEscape = [](u32 a_ui32Frame)
    {
        if (a_ui32Frame % 60 == 0)
            Feed(Key::Escape, a_ui32Frame == 60); // it comes up with the next question
    };
    EXPECT_EQ(Ask(Box::k_OneButton, Box::k_Ok, tapEscape, 3.0f), Box::k_Ok);
    EXPECT_EQ(Ask(Box::k_YesNo, Box::k_Yes, tapEscape, 3.0f), Box::k_No);
    EXPECT_EQ(Ask(Box::k_YesNoCancel, Box::k_Yes, tapEscape, 3.0f), Box::k_Cancel);
    EXPECT_EQ(Ask(Box::k_AbortRetryIgnore, Box::k_Retry, tapEscape, 3.0f), Box::k_Retry) << "it has to be chosen";

    EXPECT_EQ(Ask(
                  Box::k_YesNo, Box::k_Yes,
                  [&](u32 a_ui32Frame)
                  {
                      if (a_ui32Frame == 60)
                          MoveMouse(*m_Engine.m_Config.m_hWnd, 160, 96, 5, 5); // the second button
                      else if (a_ui32Frame == 64)
                          ClickMouse(platform::MouseButton::Left);
                  },
                  3.0f),
              Box::k_No);
}

// Also over a page that has opened by itself, but not in a pause: that is his who has paused.
TEST_F(MessageBoxTest, InPlayBothPlayersKeysAnswer)
{
    AddPage(Screen::k_RecordInfo, 1);
    AddPage(Screen::k_PauseStory, 1);
    Game().SetPlayerCount(2);
    const auto expectAnswer = [this](Key a_eKey, u32 a_ui32Frame, bool a_bAnswers)
    {
        u32 ui32Last = 0;
        const auto play = [&](u32 a_ui32Now)
        {
            ui32Last = a_ui32Now;
            if (a_ui32Now == a_ui32Frame || a_ui32Now == a_ui32Frame + 2)
                Feed(a_eKey, a_ui32Now == a_ui32Frame);
        };
        EXPECT_EQ(Ask(Box::k_YesNo, Box::k_No, play, 1.0f), Box::k_No);
        EXPECT_EQ(ui32Last < a_ui32Frame + 5, a_bAnswers) << u32(a_eKey);
        Feed(a_eKey, false);
    };
    constexpr u32 k_ui32Ready = 50, k_ui32ReadyInPause = 80; // whose frames are shorter here
    constexpr Key k_aeKeys[] = {Key::Space, Key::F, Key::RightControl, Key::RightShift};
    Game().RequestPhase(CKQ4GameManager::k_Play);
    Step(2);
    expectAnswer(Key::F, 5, false);
    for (const Key eKey : k_aeKeys)
        expectAnswer(eKey, k_ui32Ready, true);

    for (const u32 reader : {0, 1})
    {
        ASSERT_TRUE(Game().OpenInPause(Screen::k_RecordInfo, reader));
        Step(3);
        ASSERT_EQ(Game().GetScreen(), Screen::k_RecordInfo);
        for (const Key eKey : k_aeKeys)
            expectAnswer(eKey, k_ui32ReadyInPause, true);
        Game().RequestPhase(CKQ4GameManager::k_Play);
        Step(3);
    }
    Tap(Key::F10);
    ASSERT_EQ(Game().GetScreen(), Screen::k_PauseStory);
    expectAnswer(Key::Space, k_ui32ReadyInPause, false);
    expectAnswer(Key::RightControl, k_ui32ReadyInPause, true);
}

TEST_F(MessageBoxTest, AScriptHearsTheAnswerToItsOwnQuestion)
{
    struct Hand : CGraphicSubManagerBase // presses in the frames of the wait
    {
        void Update(const CKTimer&) override { m_fnPlay(m_ui32Frame++); }

        std::function<void(u32)> m_fnPlay = PressAfter(1);
        u32 m_ui32Frame = 0;
    };
    Game().m_aAnswerEvents[1].m_apEvents.push_back(&m_Event);
    Ask(Box::k_YesNo, Box::k_Yes, PressAfter(1));
    Step();
    EXPECT_FALSE(m_Event.m_bFired) << "the game's own question is none of its business";

    Hand hand;
    Pages().m_pGraphic->m_pRenderer->AddUpdateManager(hand);
    CKStdText text;
    text.m_sText = u"?";
    SendMessage(Game(), k_MsgFirstQuestion + 3, &text); // yes or no
    Pages().m_pGraphic->m_pRenderer->RemoveUpdateManager(hand);
    Step();
    EXPECT_TRUE(m_Event.m_bFired);
}

TEST_F(MessageBoxTest, TimesOutAndNoticesEndWhileTheClockStands)
{
    Pages().m_pClock->Suspend(); // which doesn't pace the frames either
    static TestTime& s_rTime = m_Engine.m_Time;
    const auto passTime = []
    {
        s_rTime.Pass(EngineBox::k_fFrameTime);
        return false;
    };
    const i64 i64Start = m_Engine.m_Time.GetNanoseconds();
    const auto getSeconds = [&] { return f32(m_Engine.m_Time.GetNanoseconds() - i64Start) * 1e-9f; };
    EXPECT_EQ(Ask(
                  Box::k_YesNo, Box::k_No, [&](u32) { passTime(); }, 2.0f),
              Box::k_No);
    EXPECT_NEAR(getSeconds(), 2.0f, 0.1f);
    m_Box.ShowNotice(0, true);
    EXPECT_TRUE(m_Box.IsShowing());
    m_Box.FinishNotice(passTime);
    EXPECT_FALSE(m_Box.IsShowing());
    EXPECT_NEAR(getSeconds(), 3.0f, 0.2f);
}

TEST_F(MessageBoxTest, AQuestionInsideAQuestionGivesTheFirstOneBack)
{
    Box::Answer eInner = Box::k_NoAnswer;
    const auto fnAnswer = PressAfter(1);
    const Box::Answer eOuter = Ask(Box::k_YesNo, Box::k_Yes,
                                   [&](u32 a_ui32Frame)
                                   {
                                       if (a_ui32Frame == 5)
                                           eInner = Ask(Box::k_YesNoCancel, Box::k_Yes, PressAfter(2));
                                       fnAnswer(a_ui32Frame);
                                   });
    EXPECT_EQ(eInner, Box::k_Cancel);
    EXPECT_EQ(eOuter, Box::k_No);
}

TEST_F(MessageBoxTest, TheWindowClosesDuringAQuestion)
{
    EXPECT_EQ(Ask(Box::k_YesNo, Box::k_No, [&](u32) { m_Engine.Loop().RequestQuit(); }), Box::k_No);
}
