// The whole way through a sports event, by the pages of the sample world: from the menus and from the story, alone and
// as two, won and lost, left and begun again.

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "game/menus/CKQ4MenuMain.h"
#include "game/menus/CKQ4MenuPauseStory.h"
#include "game/menus/CKQ4MenuStory.h"
#include "game/menus/events/CKQ4MenuCharacter.h"
#include "game/menus/events/CKQ4MenuPauseVarnith.h"
#include "game/menus/events/CKQ4MenuSeries.h"
#include "game/menus/events/CKQ4MenuSeriesTable.h"
#include "game/menus/events/CKQ4MenuVarnithMode.h"
#include "game/menus/events/CKQ4MenuVarnithProgress.h"
#include "game/menus/events/CKQ4MenuVarnithTest.h"
#include "game/menus/records/CKQ4MenuRecord.h"
#include "game/menus/records/CKQ4MenuRecordName.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "sample/levels/valleys/Valleys.h"
#include "tests/sample/PageRoad.h"
#include "tests/support/Hands.h"
#include "ui/widgets/CText2d.h"

namespace
{
using Pause = CKQ4MenuPauseVarnith;
using Standings = CKQ4MenuVarnithProgress;
using platform::Key;

constexpr u8 k_ui8Event = 2, k_ui8Next = 3; // the second one has no place of its own
constexpr u32 k_ui32Category = 2;           // with decimals, and worth something
constexpr PageWalker::Step k_GoOn = {Screen::k_RecordInfo, 0};
constexpr PageWalker::Step k_Read = {Screen::k_Explanation, 0};
constexpr PageWalker::Step k_PauseGame = {Screen::k_InPlay, 0};

// Over as soon as it begins.
class Duel : public CKClass<Duel, CKHkVarnithGameBase, 2, 1000>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload&) override
    {
        if (a_ui16Message == k_Prepare)
            CKQ4GameManager::Get()->StartEventCountdown(*this);
        else if (a_ui16Message == k_Begin && !m_bLasts)
            CKQ4GameManager::Get()->ShowEventWinner(m_ui8Winner);
        return k_Handled;
    }
    f32 GetResult(u32 a_ui32Player, u32 a_ui32Category) const override
    {
        return a_ui32Category == k_ui32Category ? m_afDistances[a_ui32Player] : 0.0f;
    }
    bool IsFinished() const override { return true; }

    u8 m_ui8Winner = 0;
    bool m_bLasts = false;
    std::array<f32, 2> m_afDistances = {};
};

class EventRoad : public PageRoad
{
protected:
    using PageRoad::PageRoad;

    void BeforeFrame() override
    {
        CKContestData& rData = Game().m_Contests;
        rData.m_apEvents.fill(&m_Duel);
        rData.m_apEventRefsA[k_ui8Next] = rData.m_apEventRefsA[k_ui8Event];
        Game().GetCurrentPlayer()->m_ui16EventsUnlocked = 1 << k_ui8Event | 1 << k_ui8Next;
    }
    static const CKEventWay& Way() { return Game().m_EventWay; }
    static const CKQ4RecordTable::Entry& GetRecord(u32 a_ui32Rank)
    {
        return Game().GetCurrentPlayer()->m_Records.m_aRanks[a_ui32Rank][k_ui8Event];
    }

    Duel m_Duel;
};

class EventRoadFromMenus : public EventRoad
{
protected:
    bool Choose(bool a_bTwoPlayers)
    {
        Steps steps = {{Screen::k_Language, 1},
                       {Screen::k_PressStart, 0},
                       {Screen::k_Main_PC, CKQ4MenuMain::k_Contests},
                       {Screen::k_VarnithChar, PageWalker::k_ui8Focused}};
        if (a_bTwoPlayers)
            steps.push_back({Screen::k_VarnithChar, PageWalker::k_ui8Focused, Key::RightControl}); // whom he can have
        m_Box.m_bFriendComes = a_bTwoPlayers;
        steps.insert(steps.end(), {{Screen::k_VarnithMode, CKQ4MenuVarnithMode::k_Difficulty, Key::Right},
                                   {Screen::k_VarnithMode, CKQ4MenuVarnithMode::k_GoOn},
                                   {Screen::k_VarnithTest, k_ui8Event},
                                   k_Read});
        return Walk(steps, CKCommonGameManager::k_Play);
    }
};

class EventRoadFromStory : public EventRoad
{
protected:
    EventRoadFromStory() : EventRoad({1, 16, 3, 0}) {} // after the bell

    static void StepOntoPlate()
    {
        CKHeroAccess& rJoss = *Game().GetHeroGroup()->GetHero(0);
        rJoss.PlaceAt(Land(GetLieOfValleys).Drop(GetTrialsPlate()).m_vPoint, rJoss.GetDirection());
    }
    // Both, with what they have chosen.
    bool ComeBack(const Steps& a_rSteps)
    {
        return WalkUntil(a_rSteps,
                         []
                         {
                             const CKGrpQ4Hero* pHeroes = Game().GetHeroGroup();
                             return Game().GetCurrentLevelNumber() == 1 && Game().IsInPlay() && pHeroes &&
                                    pHeroes->GetControlledHeroCount() == 2 && Game().GetDifficulty() == 2;
                         });
    }
};
} // namespace

TEST_F(EventRoadFromMenus, FriendsSignTheirRecordsAndGoOn)
{
    const CKQ4RecordTable before = Game().GetCurrentPlayer()->m_Records;
    m_Duel.m_bLasts = true;
    ASSERT_TRUE(Choose(true));
    EXPECT_EQ(Game().GetHeroGroup()->GetControlledHeroCount(), 2u);
    EXPECT_EQ(std::pair(Game().GetCharacter(0), Game().GetCharacter(1)), std::pair(u8(0), u8(4)));
    EXPECT_EQ(Game().GetDifficulty(), 1);
    ASSERT_TRUE(Walk({k_PauseGame, {Screen::k_PauseVarnith, Pause::k_StartAgain}}, CKCommonGameManager::k_Play));

    // Each signs, and reads the table.
    m_Duel.m_bLasts = false;
    m_Duel.m_afDistances = {900.0f, 800.0f};
    const auto isAtStandings = [] { return Game().GetScreen() == Screen::k_VarnithProgress; };
    constexpr PageWalker::Step k_Sign = {Screen::k_RecordName, CKQ4MenuRecordName::k_Done};
    constexpr PageWalker::Step k_LeaveTable = {Screen::k_Record, CKQ4MenuRecord::k_Back};
    ASSERT_TRUE(WalkUntil({k_Read, k_GoOn, k_Sign, k_LeaveTable, k_GoOn, k_Sign, k_LeaveTable}, isAtStandings));
    for (u32 rank = 0; rank < 2; ++rank)
    {
        EXPECT_EQ(GetRecord(rank).m_sName, u"AAA");
        EXPECT_EQ(GetRecord(rank).m_ui8Character, Game().GetCharacter(rank));
        EXPECT_EQ(GetRecord(rank).m_afValues[k_ui32Category], m_Duel.m_afDistances[rank]);
    }
    for (u32 rank = 2; rank < CKQ4RecordTable::k_ui32RankCount; ++rank)
        EXPECT_EQ(GetRecord(rank).m_sName, before.m_aRanks[rank - 2][k_ui8Event].m_sName);

    const auto getWins = [] { return std::pair(Way().GetSeries().GetWins(0), Way().GetSeries().GetWins(1)); };
    using Wins = std::pair<u32, u32>;
    EXPECT_EQ(getWins(), Wins(1, 0));
    m_Duel.m_afDistances = {1.0f, 2.0f};
    ASSERT_TRUE(
        WalkUntil({{Screen::k_VarnithProgress, Standings::k_StartAgain}, k_Read, k_GoOn, k_GoOn}, isAtStandings));
    EXPECT_EQ(getWins(), Wins(0, 1)) << "what is played again counts once";
    constexpr PageWalker::Step k_Next = {Screen::k_VarnithProgress, Standings::k_GoOn};
    ASSERT_TRUE(WalkUntil({k_Next, k_Read, k_GoOn, k_GoOn}, isAtStandings));
    EXPECT_EQ(getWins(), Wins(0, 2));
    ASSERT_TRUE(Walk({{Screen::k_VarnithProgress, Standings::k_Leave}}, CKCommonGameManager::k_FrontEnd));
    EXPECT_EQ(getWins(), Wins(0, 2)) << "they may choose another event, or difficulty";

    // A series of two ends by itself.
    EXPECT_TRUE(WalkUntil({{Screen::k_VarnithTest, CKQ4MenuVarnithTest::k_Back},
                           {Screen::k_VarnithMode, CKQ4MenuVarnithMode::k_GoOn},
                           {Screen::k_VarnithTest, CKQ4MenuVarnithTest::k_Series},
                           k_Read,
                           k_GoOn,
                           k_GoOn},
                          isAtStandings));
    EXPECT_EQ(getWins(), Wins(0, 1));
    EXPECT_TRUE(WalkUntil({k_Next, k_Read, k_GoOn, k_GoOn}, isAtStandings));
    EXPECT_EQ(Way().GetEvent(), k_ui8Next);
    EXPECT_EQ(getWins(), Wins(0, 2));
    const auto isAtTable = [] { return Game().GetScreen() == Screen::k_SeriesProgress; };
    EXPECT_TRUE(WalkUntil({k_Next}, isAtTable));
    EXPECT_TRUE(WalkUntil({{Screen::k_SeriesProgress, CKQ4MenuSeriesTable::k_OnceMore}, k_Read, k_GoOn, k_GoOn},
                          isAtStandings));
    EXPECT_EQ(getWins(), Wins(0, 1)) << "from the first event on";
    EXPECT_EQ(Way().GetEvent(), k_ui8Event);
    EXPECT_TRUE(WalkUntil({k_Next, k_Read, k_GoOn, k_GoOn}, isAtStandings));
    EXPECT_TRUE(WalkUntil({k_Next}, isAtTable));
    EXPECT_TRUE(Walk({{Screen::k_SeriesProgress, CKQ4MenuSeriesTable::k_Leave}}, CKCommonGameManager::k_FrontEnd));
}

TEST_F(EventRoadFromMenus, WhoPlaysAloneSignsForNobodyElse)
{
    m_Duel.m_ui8Winner = 1;
    m_Duel.m_afDistances = {0.1f, 900.0f};
    ASSERT_TRUE(Choose(false));
    EXPECT_TRUE(WalkUntil({k_GoOn, k_GoOn}, [] { return Game().GetScreen() == Screen::k_VarnithProgress; }));
    EXPECT_NE(GetRecord(0).m_afValues[k_ui32Category], 900.0f);
    EXPECT_TRUE(Walk({{Screen::k_VarnithProgress, Standings::k_Leave}}, CKCommonGameManager::k_FrontEnd));
}

// However the program was begun, nothing leads his hero on.
TEST_F(EventRoadFromStory, WhoeverComesBackStandsUntilHePlays)
{
    const auto wait = [this](u32 a_ui32Frames)
    { return WalkUntil({}, [&] { return a_ui32Frames == 0 || --a_ui32Frames == 0; }); };
    ASSERT_TRUE(Walk({}, CKCommonGameManager::k_Play));
    TapKey(Key::S);
    m_Duel.m_ui8Winner = 1;
    const CKVector3 vAway = Game().GetHeroGroup()->GetHero(0)->GetPosition();
    StepOntoPlate();
    ASSERT_TRUE(wait(20));
    Game().GetHeroGroup()->GetHero(0)->PlaceAt(vAway, {0, 0, 1});
    ASSERT_TRUE(wait(40));
    EXPECT_TRUE(Game().IsInPlay()) << "he has only run across";
    StepOntoPlate();
    ASSERT_TRUE(WalkUntil({{Screen::k_Series, k_ui8Event},
                           {Screen::k_Character, CKQ4MenuCharacter::k_Joss},
                           k_Read,
                           {Screen::k_Series, CKQ4MenuSeries::k_Leave}},
                          [] { return Game().GetCurrentLevelNumber() == 1 && Game().IsInPlay(); }));
    const CKVector3 vBack = Game().GetHeroGroup()->GetLeader()->GetPosition();
    ASSERT_TRUE(wait(150));
    EXPECT_LT(DistanceXZ(vBack, Game().GetHeroGroup()->GetLeader()->GetPosition()), 0.5f);
}

TEST_F(EventRoadFromStory, FriendsAreTwoAgainWhateverHasHappenedThere)
{
    constexpr PageWalker::Step k_ChooseEvent = {Screen::k_Series, k_ui8Event};
    constexpr PageWalker::Step k_LeaveList = {Screen::k_Series, CKQ4MenuSeries::k_Leave};
    constexpr PageWalker::Step k_Joss = {Screen::k_Character, CKQ4MenuCharacter::k_Joss};
    ASSERT_TRUE(Walk({}, CKCommonGameManager::k_Play));
    Game().SetPlayerCount(2);
    Game().m_EventWay.SetDifficulty(2);
    ASSERT_TRUE(ComeBack({}));

    // Won, at the third attempt. Either friend drives these pages.
    StepOntoPlate();
    ASSERT_TRUE(WalkUntil(
        {k_ChooseEvent},
        [] { return Game().GetScreen() == Screen::k_Character && HearsKeys(*Game().GetMenu(Screen::k_Character)); }));
    Game().SetFlag(CKQ4GameManager::k_StoryGame, false); // as from a chapter
    for (const Key eKey : {Key::Right, Key::RightControl})
    {
        PressKey(eKey);
        for (u32 i = 0; i < 5; ++i)
            m_Engine->StepFrame(0.04f);
        ReleaseKey(eKey);
    }
    EXPECT_FALSE(HearsKeys(*Game().GetMenu(Screen::k_Character))) << "he has chosen";
    Game().SetFlag(CKQ4GameManager::k_StoryGame, true);
    ASSERT_TRUE(Walk({k_Read}, CKCommonGameManager::k_Play));
    EXPECT_EQ(Game().GetPlayerCount(), 1u);
    EXPECT_EQ(Game().GetDifficulty(), 0);
    EXPECT_EQ(Game().GetHeroGroup()->GetLeader()->GetHeroIndex(), 11);
    ASSERT_TRUE(WalkUntil({}, [] { return Game().GetScreen() == Screen::k_RecordInfo; }));
    EXPECT_EQ(Game().GetMenuDriver(), 1u) << "who has played reads";
    ASSERT_TRUE(ComeBack({k_GoOn, k_GoOn, k_GoOn, {Screen::k_LoadSave, 0}}));
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui16EventsDone, 1 << k_ui8Event);
    EXPECT_EQ(Game().GetCharacter(0), 0) << "each round is the other friend's, and so is what comes next";
    constexpr u32 k_ui32Tobin = 3; // the best at it, until now
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui16CharactersUnlocked >> k_ui32Tobin & 1, 1);

    // Lost: it's the friend's turn. Begun again from the list and from the pause, and left.
    m_Duel.m_ui8Winner = 1;
    constexpr PageWalker::Step k_Proposed = {Screen::k_Character, PageWalker::k_ui8Focused};
    const auto isOrlaThere = [] { return Game().GetHeroGroup()->GetLeader()->GetHeroIndex() == 11; };
    StepOntoPlate();
    ASSERT_TRUE(WalkUntil({k_ChooseEvent, k_Proposed, k_Read, k_ChooseEvent, k_Proposed, k_Read}, isOrlaThere));
    ASSERT_TRUE(ComeBack({k_LeaveList}));
    m_Duel.m_bLasts = true;
    StepOntoPlate();
    ASSERT_TRUE(ComeBack({k_ChooseEvent,
                          k_Joss,
                          k_Read,
                          k_PauseGame,
                          {Screen::k_PauseVarnith, Pause::k_StartAgain},
                          k_ChooseEvent,
                          k_Joss,
                          k_Read,
                          k_PauseGame,
                          {Screen::k_PauseVarnith, Pause::k_StartAgain},
                          k_LeaveList}));

    // Left for the menus: whoever begins there with a friend has him.
    StepOntoPlate();
    EXPECT_TRUE(ComeBack({k_ChooseEvent,
                          k_Joss,
                          k_Read,
                          k_PauseGame,
                          {Screen::k_PauseVarnith, Pause::k_Leave},
                          {Screen::k_Story, CKQ4MenuStory::k_TwoPlayers}}));
}
