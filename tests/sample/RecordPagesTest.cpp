// Records and moves, played by keys on the pages that the sample world has.

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKFileManager.h"
#include "core/CKMessage.h"
#include "core/CKSaveDevice.h"
#include "game/CKGameMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/CKQ4MenuPauseStory.h"
#include "game/menus/CKQ4MenuSkill.h"
#include "game/menus/records/CKQ4MenuRecord.h"
#include "game/menus/records/CKQ4MenuRecordInfo.h"
#include "game/menus/records/CKQ4MenuRecordName.h"
#include "game/progress/CKQ4Player.h"
#include "sample/ui/Portraits.h"
#include "sample/ui/Screens.h"
#include "tests/support/EngineBox.h"
#include "tests/support/FocusWay.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CText2d.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;

// Is over, with results like those of a record but for the last value.
class Leap : public CKClass<Leap, CKHkVarnithGameBase, 2, 1000>
{
public:
    f32 GetResult(u32 a_ui32Player, u32 a_ui32Category) const override
    {
        const CKQ4RecordTable& rRecords = CKQ4GameManager::Get()->GetCurrentPlayer()->m_Records;
        const f32 more = a_ui32Category == 4 ? m_afMore[a_ui32Player] : 0.0f;
        return rRecords.GetValue(0, 2, a_ui32Category) + more;
    }

    std::array<f32, 2> m_afMore = {};
};

class RecordPages : public testing::Test
{
protected:
    RecordPages()
    {
        {
            World world(m_Data.m_Path);
            SampleLevel& rLevel = world.AddLevel(1, "stage");
            world.AddStart(rLevel, 0, "stage");
            Screens screens(world, rLevel, MakeLook(world, rLevel));
            AddEntrants(world, rLevel);
            AddPauses(screens);
            AddRecords(screens);
            AddNewRecord(screens);
            AddSkills(screens);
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
    static CKQ4Player& Player() { return *Game().GetCurrentPlayer(); }
    static CKMenuInterfaceBase& Page() { return *Game().GetMenu(Game().GetScreen()); }
    static const CKQ4RecordTable::Entry& GetRecord(u32 a_ui32Rank)
    {
        return Player().m_Records.m_aRanks[a_ui32Rank][0];
    }
    static std::u16string GetLine(u32 a_ui32Bound) { return Page().GetBoundObject<CText2d>(a_ui32Bound)->GetString(); }
    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += k_fStep)
            m_Engine.StepFrame(k_fStep);
    }
    void Tap(Key a_eKey, f32 a_fThen = 0.3f)
    {
        PressKey(a_eKey);
        Wait(2 * k_fStep);
        ReleaseKey(a_eKey);
        Wait(a_fThen);
    }
    // Goes there, and presses it.
    void Press(Screen::Id a_ePage, u8 a_ui8Widget, Key a_eWay = Key::Down)
    {
        ASSERT_EQ(Game().GetScreen(), a_ePage);
        const u8& rui8Focus = Page().m_Focus.m_aui8Focus[Game().IsPlayerActive(0) ? 0 : 1];
        for (u32 i = 0; i < 12 && rui8Focus != a_ui8Widget; ++i)
            Tap(a_eWay);
        ASSERT_EQ(rui8Focus, a_ui8Widget) << "on page " << u32(a_ePage);
        PressOn(Key::Return);
    }
    void PressOn(Key a_eKey)
    {
        Tap(a_eKey);
        WaitForPage();
    }
    void WaitForPage() // until it hears keys
    {
        for (u32 i = 0; i < 160 && Game().IsInMenu() && !HearsKeys(Page()); ++i)
            Wait(k_fStep);
    }
    void EndAttempt()
    {
        Game().m_pCurrentEvent = &m_Leap;
        Game().m_EventWay.Choose(0);
        Game().m_EventWay.Begin();
        Wait(0.2f);
        Game().m_EventWay.EndAttempt();
    }
    void ShowAttempt()
    {
        EndAttempt();
        Wait(0.2f);
        WaitForPage();
    }

    static constexpr f32 k_fStep = 1.0f / 32.0f;
    const TempFolder m_Data{"RecordPagesTest"};
    AgreeingBox m_Box;
    EngineBox m_Engine;
    Leap m_Leap;
};
} // namespace

TEST_F(RecordPages, ShowWhatIsBehindEachScore)
{
    using Table = CKQ4MenuRecord;
    Tap(Key::Escape, 1.3f);
    ASSERT_NO_FATAL_FAILURE(Press(Screen::k_PauseStory, CKQ4MenuPauseStory::k_Records));
    EXPECT_EQ(static_cast<Table&>(Page()).GetEvent(), CKQ4GameManager::k_ui8NoEvent) << "which is also the last one";
    Tap(Key::Right, 1.3f);
    EXPECT_EQ(static_cast<Table&>(Page()).GetEvent(), 0);
    const i32 i32Score = Game().GetEventScore(0, GetRecord(1).m_afValues);
    const std::string sScore = std::to_string(i32Score);
    EXPECT_EQ(GetLine(Table::k_FirstScore + 1), std::u16string(sScore.begin(), sScore.end()));
    for (u32 rank = 1; rank < CKQ4RecordTable::k_ui32RankCount; ++rank)
        EXPECT_LT(Game().GetEventScore(0, GetRecord(rank).m_afValues),
                  Game().GetEventScore(0, GetRecord(rank - 1).m_afValues));

    ASSERT_NO_FATAL_FAILURE(Press(Screen::k_Record, Table::k_FirstHolder + 1));
    ASSERT_EQ(Game().GetScreen(), Screen::k_RecordInfo);
    EXPECT_EQ(Page().GetText(CKQ4MenuRecordInfo::k_TotalText)->m_apObjects[0]->m_Text->m_sText,
              std::u16string(sScore.begin(), sScore.end()));
    PressOn(Key::Return);
    ASSERT_EQ(Game().GetScreen(), Screen::k_Record);
    EXPECT_EQ(static_cast<Table&>(Page()).GetEvent(), 0);
    Tap(Key::Escape, 1.3f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory);
}

TEST_F(RecordPages, WhoeverBeatsARecordSignsIt)
{
    using Name = CKQ4MenuRecordName;
    struct Case
    {
        f32 m_fMore; // than the third record
        u32 m_ui32Rank;
    };
    const CKSaveDevice& rDevice = *Pages().m_pFileManager->m_pSaveDevice;
    EXPECT_FALSE(rDevice.HasFile());
    // An equal score comes after the other one.
    for (const Case& rCase : {Case{-100.0f, 5}, {1.0f, 2}, {0.0f, 3}})
    {
        SCOPED_TRACE(rCase.m_fMore);
        const CKQ4RecordTable before = Player().m_Records;
        m_Leap.m_afMore[0] = rCase.m_fMore;
        ShowAttempt();
        ASSERT_NO_FATAL_FAILURE(Press(Screen::k_RecordInfo, CKQ4MenuRecordInfo::k_GoOn));
        if (rCase.m_ui32Rank < CKQ4RecordTable::k_ui32RankCount)
        {
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_RecordName, Name::k_FirstForward + 2, Key::Left));
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_RecordName, Name::k_FirstForward, Key::Left));
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_RecordName, Name::k_FirstBack));
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_RecordName, Name::k_FirstBack));
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_RecordName, Name::k_Done, Key::Left));
            EXPECT_TRUE(rDevice.HasFile()) << "whatever happens on the pages that follow";
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_Record, CKQ4MenuRecord::k_FirstHolder));
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_RecordInfo, CKQ4MenuRecordInfo::k_GoOn));
            EXPECT_EQ(GetRecord(rCase.m_ui32Rank).m_sName, u"9BA");
            ASSERT_NO_FATAL_FAILURE(Press(Screen::k_Record, CKQ4MenuRecord::k_Back));
        }
        Wait(0.1f);
        for (u32 rank = 0; rank < rCase.m_ui32Rank; ++rank)
            EXPECT_EQ(GetRecord(rank).m_sName, before.m_aRanks[rank][0].m_sName);
        EXPECT_TRUE(Game().IsInPlay()) << "page " << u32(Game().GetScreen());
        EXPECT_FALSE(Game().m_EventWay.GetResults().AreShown());
    }
}

TEST_F(RecordPages, MovesSayWhatTheyCostAndWhoTeachesThem)
{
    using Skills = CKQ4MenuSkill;
    Player().m_ui32Money = 70;
    Player().m_ui16MovesOffered = 1 << 1 | 1 << 2 | 1 << 3 | 1 << 5;
    Player().m_ui16MovesLearned = 1 << 5;
    Tap(Key::Escape, 1.3f);
    ASSERT_NO_FATAL_FAILURE(Press(Screen::k_PauseStory, CKQ4MenuPauseStory::k_Skills));
    ASSERT_EQ(Game().GetScreen(), Screen::k_Skill);
    const auto& rPage = static_cast<const Skills&>(Page());
    struct Case
    {
        u8 m_ui8Move;
        Skills::Status m_eStatus;
        u32 m_ui32Cost;
    };
    for (const Case& rCase : {Case{0, Skills::k_Learned, 0},
                              {2, Skills::k_ForSale, 40},
                              {3, Skills::k_ForSale, 60},
                              {11, Skills::k_TooExpensive, 80},
                              {12, Skills::k_NotOffered, 60},
                              {13, Skills::k_Learned, 0},
                              {22, Skills::k_NotOffered, 150}})
    {
        const Skills::Offer offer = rPage.GetOffer(rCase.m_ui8Move);
        EXPECT_EQ(std::pair(offer.m_eStatus, offer.m_ui32Cost), std::pair(rCase.m_eStatus, rCase.m_ui32Cost))
            << u32(rCase.m_ui8Move);
    }
    EXPECT_EQ(GetLine(Skills::k_Price), u"0");
    for (u32 i = 0; i < 2; ++i)
        Tap(Key::Down);
    EXPECT_EQ(GetLine(Skills::k_Price), u"40");
    Tap(Key::Escape, 1.3f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_PauseStory);
}

// First the one, then the other, with the keys that he plays with.
TEST_F(RecordPages, EachFriendReadsAndSignsHisOwnResult)
{
    Game().SetFlag(CKQ4GameManager::k_EventGame, true);
    Game().SetPlayerCount(2);
    m_Leap.m_afMore = {200.0f, 100.0f};
    ShowAttempt();
    for (const u32 player : {0, 1})
    {
        SCOPED_TRACE(player);
        const Key eLeft = player == 0 ? Key::A : Key::Left, eRight = player == 0 ? Key::D : Key::Right;
        const Key ePress = player == 0 ? Key::F : Key::RightShift;
        ASSERT_EQ(Game().GetScreen(), Screen::k_RecordInfo);
        EXPECT_EQ(Game().m_EventWay.GetResults().GetPlayer(), player);
        EXPECT_EQ(Game().GetMenuDriver(), player);
        PressOn(ePress);
        ASSERT_EQ(Game().GetScreen(), Screen::k_RecordName);
        Tap(eLeft);
        for (u32 i = 0; i <= player; ++i)
            Tap(ePress);
        Tap(eRight);
        PressOn(ePress);
        ASSERT_EQ(Game().GetScreen(), Screen::k_Record);
        PressOn(ePress);
    }
    EXPECT_EQ(GetRecord(0).m_sName, u"AAB");
    EXPECT_EQ(GetRecord(1).m_sName, u"AAC");
    EXPECT_EQ(Game().m_EventWay.GetSeries().GetWins(0), 1u);
    EXPECT_EQ(Game().m_EventWay.GetSeries().GetWins(1), 0u);
}

// Wherever they are on their way, and whoever hasn't come to sign.
TEST_F(RecordPages, NothingIsLostWithTheWindow)
{
    constexpr u32 k_ui32PageCount = 6;
    constexpr u8 k_ui8Fenna = 5;
    Game().m_SavedGames.SaveOptions(true);
    for (u32 page = 0; page < k_ui32PageCount; ++page)
    {
        SCOPED_TRACE(page);
        Game().SetFlag(CKQ4GameManager::k_EventGame, true);
        Game().SetPlayerCount(2);
        m_Leap.m_afMore = {200.0f, 100.0f};
        ShowAttempt();
        for (u32 i = 0; i < page; ++i)
        {
            if (Game().GetScreen() == Screen::k_RecordName)
                Tap(Key::Left);
            PressOn(Game().GetScreen() == Screen::k_Record ? Key::Escape : Key::Return);
        }
        const std::array<i32, 2> aiScores = Game().m_EventWay.GetResults().GetScores();
        Player().m_ui16CharactersUnlocked = 0;
        SendMessage(Game(), k_MsgUnlockCharacter, u32(k_ui8Fenna));
        Game().RequestQuit();
        while (m_Engine.StepFrame(k_fStep))
            continue;
        Start();
        for (const i32 i32Score : aiScores)
            EXPECT_TRUE(std::ranges::any_of(Player().m_Records.m_aRanks, [=](const auto& a_raRank)
                                            { return Game().GetEventScore(0, a_raRank[0].m_afValues) == i32Score; }));
        EXPECT_EQ(Player().m_ui16CharactersUnlocked, 1 << k_ui8Fenna);
    }
}

// Nobody answers any more whether there shall be a file.
TEST_F(RecordPages, TheFirstRecordIsntLostWithTheWindow)
{
    const CKSaveDevice& rDevice = *Pages().m_pFileManager->m_pSaveDevice;
    Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox;
    m_Leap.m_afMore[0] = 200.0f;
    ShowAttempt();
    ASSERT_FALSE(rDevice.HasFile());
    const i32 i32Score = Game().m_EventWay.GetResults().GetScores()[0];
    Game().RequestQuit();
    while (m_Engine.StepFrame(k_fStep))
        continue;
    Start();
    EXPECT_EQ(Game().GetEventScore(0, GetRecord(0).m_afValues), i32Score);
}

TEST_F(RecordPages, WithoutAPageToSignNobodyIsAskedTo)
{
    Game().m_Screens.m_apMenus[Screen::k_RecordName] = nullptr;
    m_Leap.m_afMore[0] = 1.0f;
    ShowAttempt();
    PressOn(Key::Return);
    EXPECT_TRUE(Game().IsInPlay());
}

// Though each second ahead gives points, too.
TEST_F(RecordPages, ATugIsWorthMoreTheSoonerItIsWon)
{
    constexpr f32 k_fTimeLimit = 30.0f, k_fSoonest = 6.0f;
    i32 later = 0;
    for (f32 seconds = k_fTimeLimit; seconds >= k_fSoonest; seconds -= 1.0f)
    {
        const std::array<f32, 5> afResult = {1.0f, 1.0f, k_fTimeLimit - seconds, 0.0f, seconds};
        const i32 score = Game().GetEventScore(CKHkVarnithGameBase::k_Rope, afResult);
        EXPECT_GT(score, later) << seconds;
        later = score;
    }
}

TEST_F(RecordPages, WhoeverStillHammersReadsHisResult)
{
    EndAttempt();
    for (u32 i = 0; i < 6; ++i)
        Tap(Key::F, 0.1f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_RecordInfo);
    EXPECT_FALSE(Page().IsClosing());
}
