// Who takes part in the sports events, which one it is, and where their pages lead.

#include "engine/CKGameSpawnPoint.h"
#include "game/manager/CKEventSeries.h"
#include "game/menus/events/CKQ4MenuCharacter.h"
#include "game/menus/events/CKQ4MenuExplanation.h"
#include "game/menus/events/CKQ4MenuResult.h"
#include "game/menus/events/CKQ4MenuSeries.h"
#include "game/menus/events/CKQ4MenuSeriesProgress.h"
#include "game/menus/events/CKQ4MenuVarnithChar.h"
#include "game/menus/events/CKQ4MenuVarnithTest.h"
#include "game/menus/records/CKQ4MenuRecord.h"
#include "game/progress/CKQ4Player.h"
#include "tests/support/SaveSlots.h"
#include "tests/ui/MenuBox.h"

#include <set>

namespace
{
template <class T>
class Shown : public T
{
public:
    Shown(CKSector& a_rSector, std::size_t a_Buttons) : m_Movie(*this, a_rSector)
    {
        for (std::size_t i = 0; i < a_Buttons; ++i)
            this->m_Widgets.push_back(&m_Buttons.emplace_back(*this, i, a_Buttons).m_Button);
    }
    bool IsGrey(u8 a_ui8Button) const
    {
        return this->m_Widgets[a_ui8Button]->HasFlag(CKInterfaceWidgetBase::k_Disabled);
    }

private:
    std::list<TestButton> m_Buttons;
    TestMovie m_Movie;
};

class EventPagesTest : public MenuBox
{
protected:
    EventPagesTest()
    {
        testing::internal::CaptureStderr(); // pages that don't matter here are named there
        Game().GetCurrentPlayer()->SetDefaults();
    }
    ~EventPagesTest() override
    {
        testing::internal::GetCapturedStderr();
        Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox;
    }

    template <class T>
    void Show(Shown<T>& a_rPage)
    {
        Game().m_Screens.m_apMenus[a_rPage.GetScreenId()] = &a_rPage;
        Game().RequestScreen(a_rPage.GetScreenId());
        Wait(0.7f);
    }
    void AgreeToAll() { Pages().m_pManager2d->m_pMessageBox = &m_Agreeing; }

    AgreeingBox m_Agreeing;
};
} // namespace

TEST(CKEventSeriesTest, UnlockedEventsFollowEachOther)
{
    const struct
    {
        u16 m_ui16Unlocked;
        u8 m_ui8Event, m_ui8Next;
        bool m_bFinished;
    } aCases[] = {{0x49, 0, 3, false}, {0x49, 3, 6, false}, {0x49, 6, 0, true}, {0x1FF, 7, 8, false},
                  {0x1FF, 8, 0, true}, {0x10, 4, 4, true},  {0x00, 2, 2, true}};
    for (const auto& rCase : aCases)
    {
        const CKEventSeries::Next next = CKEventSeries::FindNext(rCase.m_ui16Unlocked, rCase.m_ui8Event);
        EXPECT_EQ(next.m_ui8Event, rCase.m_ui8Next);
        EXPECT_EQ(next.m_bFinished, rCase.m_bFinished);
    }
    EXPECT_EQ(CKEventSeries::GetFirst(0x48), 3);
}

TEST(CKEventSeriesTest, PointsTellWhoIsAheadAfterAsManyWins)
{
    CKEventSeries series;
    series.SetOn(true);
    series.Count(2, {5, 3});
    EXPECT_TRUE(series.Compare() > 0);
    series.Count(3, {1, 4});
    EXPECT_EQ(series.GetWins(0), series.GetWins(1));
    EXPECT_TRUE(series.Compare() < 0);
    series.TakeBack(); // it is played again
    series.Count(3, {3, 5});
    EXPECT_TRUE(series.Compare() == 0);
    series.BreakTie();
    EXPECT_TRUE(series.Compare() > 0);
    series.SetOn(false);
    EXPECT_TRUE(series.Compare() == 0) << "a single event counts no points";
}

TEST_F(EventPagesTest, APlayerAloneGetsAPartner)
{
    AddPage(Screen::k_VarnithMode, 1);
    Shown<CKQ4MenuVarnithChar> page(m_Sector, 13);
    Show(page);
    EXPECT_FALSE(page.IsGrey(0));
    EXPECT_TRUE(page.IsGrey(1));
    Tap(Key::Return);
    Wait(0.5f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_VarnithMode);
    EXPECT_EQ(Game().GetPlayerCount(), 1u);
    EXPECT_EQ(Game().GetCharacter(0), 0);
    EXPECT_NE(Game().GetCharacter(1), 0);

    std::set<u8> partners;
    for (u32 i = 0; i < 400; ++i)
        partners.insert(CKQ4MenuVarnithChar::DrawPartner(5));
    EXPECT_FALSE(partners.contains(5));
    EXPECT_EQ(partners.size(), 10u);
}

TEST_F(EventPagesTest, FriendsNeverChooseTheSameHero)
{
    AgreeToAll();
    AddPage(Screen::k_VarnithMode, 1);
    Game().GetCurrentPlayer()->m_ui16CharactersUnlocked = 0xFFF;
    Shown<CKQ4MenuVarnithChar> page(m_Sector, 13);
    Show(page);
    Tap(Key::RightControl); // it isn't his turn
    EXPECT_EQ(Game().GetPlayerCount(), 1u);
    Tap(Key::S);
    PressKey(Key::Return); // hero 1, where the second player would begin
    Step(2);
    EXPECT_EQ(Game().GetPlayerCount(), 2u);
    Wait(1.0f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_VarnithChar) << "one press, one hero";
    ReleaseKey(Key::Return);
    Tap(Key::Space); // his turn is over
    Tap(Key::Down);
    Tap(Key::RightControl);
    Wait(0.5f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_VarnithChar);
    Tap(Key::Down);
    Tap(Key::RightControl);
    Wait(0.5f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_VarnithMode);
    EXPECT_EQ(Game().GetCharacter(0), 1);
    EXPECT_EQ(Game().GetCharacter(1), 2);
    EXPECT_TRUE(Game().IsPlayerActive(0));
    EXPECT_FALSE(Game().IsPlayerActive(1));
}

TEST_F(EventPagesTest, APadIsDeafInTheTurnOfAFriendWithKeys)
{
    AgreeToAll();
    AddPage(Screen::k_VarnithMode, 1);
    Game().GetCurrentPlayer()->m_ui16CharactersUnlocked = 1 << 0 | 1 << 4;
    VirtualPad first;
    Shown<CKQ4MenuVarnithChar> page(m_Sector, 13);
    Show(page);
    for (u32 i = 0; i < 2; ++i)
    {
        first.Tap(PadButton::South);
        Wait(0.6f);
    }
    EXPECT_EQ(Game().GetScreen(), Screen::k_VarnithChar);
    for (u8 hero = page.m_Focus.m_aui8Focus[1]; hero < 4; ++hero)
        Tap(Key::Down);
    Tap(Key::RightShift);
    Wait(0.5f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_VarnithMode);
    EXPECT_EQ(Game().GetCharacter(1), 4);
}

TEST_F(EventPagesTest, TheFirstPlayerLeadsOutWhenHisFriendCant)
{
    AgreeToAll();
    AddPage(Screen::k_Main_PC, 1);
    Shown<CKQ4MenuVarnithChar> page(m_Sector, 13);
    static_cast<CKInterfaceButton&>(*page.m_Widgets[CKQ4MenuVarnithChar::k_Back])
        .m_aStates[CKInterfaceButton::k_Pressed]
        .m_aui8Screens = {Screen::k_Main_PC};
    Show(page);
    Tap(Key::Return);
    Tap(Key::Escape);
    Wait(0.5f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Main_PC);
    EXPECT_EQ(Game().GetPlayerCount(), 1u);
}

TEST_F(EventPagesTest, ASeriesNeedsTwoEventsAndBeginsWithTheFirst)
{
    CKGameSpawnPoint place;
    Game().m_Contests.m_apEventRefsA.fill(&place);
    Shown<CKQ4MenuVarnithTest> page(m_Sector, 11);
    Game().GetCurrentPlayer()->m_ui16EventsUnlocked = 0x10;
    Show(page);
    EXPECT_FALSE(page.IsGrey(4));
    EXPECT_TRUE(page.IsGrey(CKQ4MenuVarnithTest::k_Series));
    Game().RequestScreen(Screen::k_InPlay);
    Step(2);
    Game().GetCurrentPlayer()->m_ui16EventsUnlocked = 0x90;
    Show(page);
    EXPECT_FALSE(page.IsGrey(CKQ4MenuVarnithTest::k_Series));
    page.ActivateWidget(CKQ4MenuVarnithTest::k_Series, CKInterfaceWidgetBase::k_Press);
    EXPECT_TRUE(Game().m_EventWay.GetSeries().IsOn());
    EXPECT_EQ(Game().m_EventWay.GetEvent(), 4);
    page.ActivateWidget(7, CKInterfaceWidgetBase::k_Press);
    EXPECT_FALSE(Game().m_EventWay.GetSeries().IsOn());
    EXPECT_EQ(Game().m_EventWay.GetEvent(), 7);

    Game().m_Contests.m_apEventRefsA[4] = nullptr;
    EXPECT_EQ(Game().m_EventWay.GetOpenEvents(), 0x80) << "one that leads nowhere";
    Game().m_Contests = {};
}

TEST_F(EventPagesTest, AnExplanationBeginsTheEventOrLeadsBackToItsPause)
{
    Shown<CKQ4MenuExplanation> page(m_Sector, 1);
    AddPage(Screen::k_PauseVarnith, 1);
    Game().m_Screens.m_apMenus[Screen::k_Explanation] = &page;
    Game().m_EventWay.Choose(2);
    Game().SetFlag(CKQ4GameManager::k_EventGame, true);
    m_Engine.Loop().OnLevelRestart();
    Wait(0.7f);
    ASSERT_EQ(Game().GetScreen(), Screen::k_Explanation);
    Tap(Key::Return);
    Wait(0.5f);
    EXPECT_TRUE(Game().IsInPlay());
    EXPECT_TRUE(Game().m_EventWay.IsPlaying());

    Game().RequestPhase(CKQ4GameManager::k_NoPhase);
    Show(page);
    Tap(Key::Return);
    Wait(0.5f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseVarnith);
}

TEST_F(EventPagesTest, TheStoryOpensItsEventsOneByOne)
{
    Game().GetCurrentPlayer()->m_ui16SeriesEventsOpen = 0x102;
    Shown<CKQ4MenuSeries> page(m_Sector, 10);
    Shown<CKQ4MenuCharacter> heroes(m_Sector, 2);
    Game().m_Screens.m_apMenus[Screen::k_Character] = &heroes;
    Game().RequestPhase(CKQ4GameManager::k_NoPhase);
    Show(page);
    EXPECT_TRUE(page.IsGrey(0));
    page.ActivateWidget(0, CKInterfaceWidgetBase::k_Press);
    EXPECT_FALSE(page.IsClosing());
    page.ActivateWidget(8, CKInterfaceWidgetBase::k_Press);
    EXPECT_EQ(Game().GetCharacter(1), 8);
    Wait(1.0f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Character);
    Tap(Key::Down);
    Tap(Key::Return);
    EXPECT_EQ(Game().GetCharacter(0), 11);

    std::set<u8> opponents;
    for (u32 i = 0; i < 200; ++i)
    {
        Game().m_EventWay.ChooseFromList(1);
        opponents.insert(Game().GetCharacter(1));
    }
    EXPECT_EQ(opponents, (std::set<u8>{2, 5, 6, 7, 9}));
}

TEST_F(EventPagesTest, OnlyRanksAreShownInDetail)
{
    AddPage(Screen::k_RecordInfo, 1);
    Shown<CKQ4MenuRecord> page(m_Sector, 8);
    Show(page);
    page.ActivateWidget(7, CKInterfaceWidgetBase::k_Press);
    EXPECT_FALSE(page.IsClosing()) << "a door of the level's";
    page.ActivateWidget(5, CKInterfaceWidgetBase::k_Press);
    EXPECT_TRUE(page.IsClosing());
}

TEST_F(EventPagesTest, PagesWithoutContentOpenAndClose)
{
    Shown<CKQ4MenuSeriesProgress> series(m_Sector, 1);
    Shown<CKQ4MenuResult> result(m_Sector, 1);
    Show(series);
    EXPECT_EQ(Game().GetScreen(), Screen::k_SeriesProgress);
    Show(result);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Result);
}
