// How a contest is framed: the pages before and after it, its three attempts, and who comes to them.

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKMessage.h"
#include "engine/CKLocTextAccessor.h"
#include "events/CKComparedData.h"
#include "game/CKGameMessages.h"
#include "game/progress/CKQ4Player.h"
#include "tests/ui/MenuBox.h"

#include <set>

namespace
{
// Somebody else decides who wins.
class Contest : public CKClass<Contest, CKHkVarnithGameBase, 2, 1213>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        if (a_ui16Message == k_Prepare)
            m_afGoals.push_back(a_rPayload.GetValue().m_f32);
        return k_Handled;
    }
    f32 GetResult(u32, u32) const override { return 0.0f; }

    std::vector<f32> m_afGoals;
};

class ContestsTest : public MenuBox
{
protected:
    static constexpr u8 k_ui8Event = 2;

    ContestsTest()
    {
        CKContestData& rData = Game().m_Contests;
        rData.m_apEvents[k_ui8Event] = &m_Contest;
        rData.m_afPointGoals[k_ui8Event] = {100.0f, 200.0f, 300.0f};
        rData.m_apEventAttemptTexts[k_ui8Event] = &m_Texts;
        m_Over.m_bStaysFired = true;
        rData.m_aGameEventLists[CKContestData::k_ContestOver].m_apEvents.push_back(&m_Over);
        m_Text.m_sText = u"Reach %POINTS%!";
        m_Texts.m_apTexts = {&m_Text};
        Game().m_pConfirmAccessor = &m_Texts;
        for (const Screen::Id eScreen : {Screen::k_Explanation, Screen::k_RecordInfo, Screen::k_Series})
            AddPage(eScreen, 1).Button(0).m_aStates[CKInterfaceButton::k_Pressed].m_aui8Screens = {Screen::k_InPlay};
        Way().Choose(k_ui8Event);
        Way().SetDifficulty(2);
    }
    ~ContestsTest() override
    {
        Game().m_Contests = {};
        Game().m_pConfirmAccessor = nullptr;
    }

    static CKEventWay& Way() { return Game().m_EventWay; }
    // The player reads the page and goes on, as the page itself would have it.
    void Leave(Screen::Id a_eScreen)
    {
        Wait(0.7f);
        EXPECT_EQ(Game().GetScreen(), a_eScreen);
        Tap(Key::Return);
        if (a_eScreen == Screen::k_Explanation)
            Way().EndExplanation();
        while (Way().GetResults().AreShown())
            Way().EndResult();
        Wait(0.5f);
        EXPECT_TRUE(Game().IsInPlay());
    }
    void Win(u8 a_ui8Winner)
    {
        EXPECT_TRUE(Way().IsPlaying());
        Way().SetWinner(a_ui8Winner);
        SendMessage(Game(), k_MsgWinnerShown);
        Step(3);
    }

    Contest m_Contest;
    CKComparedData m_Over;
    CKStdText m_Text;
    CKLocTextAccessor m_Texts;
};
} // namespace

TEST_F(ContestsTest, AStoryTakesThreeWinsAgainstThreeOthers)
{
    testing::internal::CaptureStderr(); // where questions go without a screen
    std::set<u8> opponents = {Way().GetHero(1)};
    SendMessage(Game(), k_MsgBeginEvent);
    Leave(Screen::k_Explanation);
    for (u8 attempt = 0; attempt < 3; ++attempt)
    {
        EXPECT_EQ(Way().GetAttempt(), attempt);
        EXPECT_FALSE(m_Over.m_bFired);
        Win(0);
        Leave(Screen::k_RecordInfo);
        opponents.insert(Way().GetHero(1));
    }
    EXPECT_EQ(opponents.size(), 3u);
    EXPECT_EQ(m_Contest.m_afGoals, (std::vector<f32>{100.0f, 200.0f, 300.0f}));
    EXPECT_NE(testing::internal::GetCapturedStderr().find("Reach 200!"), std::string::npos);
    EXPECT_TRUE(m_Over.m_bFired);
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui16EventsDone, 1 << k_ui8Event);
    EXPECT_FALSE(Way().IsOn());
}

TEST_F(ContestsTest, WhoLosesMayChooseAgain)
{
    SendMessage(Game(), k_MsgBeginEvent);
    Leave(Screen::k_Explanation);
    Win(1);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Series);
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui16EventsDone, 0);
    EXPECT_FALSE(Way().IsOn());
}

TEST_F(ContestsTest, OutsideTheStoryThePagesLeadOn)
{
    Game().SetFlag(CKQ4GameManager::k_EventGame, true);
    m_Engine.Loop().OnLevelRestart();
    Leave(Screen::k_Explanation);
    Win(1);
    Leave(Screen::k_RecordInfo);
    EXPECT_EQ(Way().GetSeries().GetWins(0), 1u) << "both have won a tie";
    EXPECT_EQ(m_Contest.m_afGoals, std::vector<f32>{0.0f});
    EXPECT_EQ(Game().GetDifficulty(), 2);
}

TEST_F(ContestsTest, ALevelWithoutThePagesGoesOnAllTheSame)
{
    Game().m_Screens.m_apMenus = {};
    SendMessage(Game(), k_MsgBeginEvent);
    for (u8 attempt = 0; attempt < 3; ++attempt)
    {
        Wait(0.25f);
        Win(0);
    }
    Wait(0.25f);
    EXPECT_TRUE(m_Over.m_bFired);
}
