// Where the player gets to when he saves and loads, whatever comes of it.

#include "authoring/CKWorldWriter.h"
#include "core/CKFileManager.h"
#include "core/CKText.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSaveDialog.h"
#include "game/menus/CKQ4MenuLoadSave.h"
#include "game/progress/CKQ4Player.h"
#include "tests/ui/MenuBox.h"

#include <deque>
#include <fstream>
#include <functional>
#include <set>

namespace
{
constexpr i32 k_i32Back = -2; // chooses no slot

// Agrees to everything but the texts with these numbers.
class AnsweringBox : public CFlashMessageBox2d
{
public:
    Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer, Condition, f32) override
    {
        const u32 ui32Text = a_pText ? std::stoul(std::string(a_pText->m_sText.begin(), a_pText->m_sText.end())) : 0;
        m_Asked.insert(ui32Text);
        return a_eType == k_OneButton ? k_Ok : m_Refused.contains(ui32Text) ? k_No : k_Yes;
    }
    bool CanAsk() const override { return true; }
    void ShowNotice(u32, bool) override {}
    void FinishNotice(Condition) override {}
    void Release() override {}

    std::set<u32> m_Refused;
    std::set<u32> m_Asked;
};

// The player knows at once what he wants.
class ChosenSlot : public CKQ4MenuLoadSave
{
public:
    explicit ChosenSlot(CKSector& a_rSector) : m_Movie(*this, a_rSector) {}
    void Update(CKStatePhase a_ePhase, u8) override
    {
        if (a_ePhase != CKStatePhase::Update)
            return;
        m_bBack = m_i32Slot == k_i32Back;
        if (!m_bBack)
            CKQ4GameManager::Get()->m_i32ChosenSaveSlot = m_i32Slot;
    }

    i32 m_i32Slot = 0;
    TestMovie m_Movie;
};

class SaveSequenceTest : public MenuBox
{
protected:
    SaveSequenceTest()
    {
        WriteWorld();
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        EXPECT_EQ(Pages().m_pLoadingManager->LoadGameFile(), 1);
        Game().RequestLevel(1);
        Game().StartGame();
        for (u32 i = u32(CKSaveText::ProbeFailed); i <= u32(CKSaveText::OtherFile); ++i)
        {
            const std::string sNumber = std::to_string(i);
            m_Numbers.emplace_back().m_sText.assign(sNumber.begin(), sNumber.end());
            m_Engine.m_Texts.m_TextMap[i] = &m_Numbers.back();
        }
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        for (const Screen::Id eScreen : {Screen::k_Main_PC, Screen::k_Story, Screen::k_PauseStory})
            AddPage(eScreen, 1);
        Game().m_Screens.m_apMenus[Screen::k_LoadSave] = &m_Slots;
        Game().SetFlag(CKQ4GameManager::k_StoryGame, true);
    }
    ~SaveSequenceTest() override
    {
        m_Engine.m_Texts.m_TextMap.clear();
        Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox;
    }

    // A level that can be saved.
    void WriteWorld()
    {
        CKQ4GameManager game;
        game.Init();
        CLocManager texts;
        texts.m_ai32LanguageCodes = {1};
        CKLevel level;
        CKWorldWriter::Objects apObjects = {&level, &game, game.m_pGameStructure};
        apObjects.insert(apObjects.end(), game.m_apPlayers.begin(), game.m_apPlayers.end());
        CKWorldWriter writer(m_Data.m_Path);
        EXPECT_TRUE(writer.WriteGame(CKQ4GameManager::k_FullClassId, {&game, game.m_pGameStructure, &texts}) &&
                    writer.WriteLevel(1, {apObjects}) && writer.WriteTexts(0, {&texts}) && writer.WriteTexts(0, 1, {}));
        game.Shutdown();
    }
    void Enter(CKCommonGameManager::Phase a_ePhase)
    {
        Game().ForgetGame();
        Game().SetFlag(CKQ4GameManager::k_StoryGame, true);
        Game().RequestPhase(a_ePhase);
        Wait(0.5f);
    }
    void Save(i32 a_i32Slot, f32 a_fPlayTime)
    {
        Game().m_SavedGames.m_LastSave = {};
        m_Slots.m_i32Slot = a_i32Slot;
        Game().GetCurrentPlayer()->m_fPlayTime = a_fPlayTime;
        Game().RequestSaveIfAllowed(true, false);
        Wait(1.0f);
    }
    void Load(i32 a_i32Slot)
    {
        m_Slots.m_i32Slot = a_i32Slot;
        Game().GetCurrentPlayer()->m_fPlayTime = 0.0f;
        if (Game().GetPhase() == CKCommonGameManager::k_FrontEnd)
            Game().SetFlag(CKQ4GameManager::k_ProfileLoadRequested, true);
        else
            Game().m_SavedGames.RequestLoad();
        Wait(1.0f);
    }
    std::filesystem::path GetFolder() const
    {
        return m_Engine.m_Documents.m_Path / m_Engine.m_Config.m_szPublisher / m_Engine.m_Config.m_szClassName;
    }
    std::filesystem::path GetFile() const { return GetFolder() / (m_Engine.m_Config.m_szShortName + ".sav"); }
    void ExpectRunningOn(const char* a_szWhat)
    {
        EXPECT_TRUE(Game().IsInPlay()) << a_szWhat;
        EXPECT_FALSE(Game().IsInMenu()) << a_szWhat;
    }

    const TempFolder m_Data{"SaveSequenceTest"};
    AnsweringBox m_Box;
    std::deque<CKTrcText> m_Numbers;
    ChosenSlot m_Slots{m_Sector};
};
} // namespace

TEST_F(SaveSequenceTest, ASaveLeadsToTheStoryOrBack)
{
    constexpr u32 k_ui32Refused = u32(CKSaveText::AskCreate);
    const struct
    {
        const char* m_szWhat;
        i32 m_i32Slot;
        bool m_bInTheWay;
        std::set<u32> m_Refused;
        Screen::Id m_ePage;
        bool m_bSaved;
    } aCases[] = {
        {"no to the first question", 2, false, {0}, Screen::k_Story, false},
        {"backs out", k_i32Back, false, {}, Screen::k_Main_PC, false},
        {"wants no file", 2, false, {k_ui32Refused}, Screen::k_Story, false},
        {"can't be written", 2, true, {}, Screen::k_Story, false},
        {"done", 2, false, {}, Screen::k_Story, true},
    };
    for (const auto& rCase : aCases)
        for (const auto ePhase : {CKCommonGameManager::k_FrontEnd, CKCommonGameManager::k_Play})
        {
            SCOPED_TRACE(rCase.m_szWhat);
            std::filesystem::remove_all(GetFolder());
            if (rCase.m_bInTheWay)
                std::filesystem::create_directories(GetFile());
            Enter(ePhase);
            m_Box.m_Refused = rCase.m_Refused;
            Save(rCase.m_i32Slot, 7.0f);
            if (ePhase == CKCommonGameManager::k_Play)
                ExpectRunningOn(rCase.m_szWhat);
            else
                EXPECT_EQ(Game().GetScreen(), rCase.m_ePage);
            EXPECT_EQ(std::filesystem::is_regular_file(GetFile()), rCase.m_bSaved);
        }
}

TEST_F(SaveSequenceTest, ALoadLeadsToTheStoryOrToTheMainMenu)
{
    const auto cut = [this] { std::filesystem::resize_file(GetFile(), 100); };
    const auto damage = [this]
    {
        std::fstream file(GetFile(), std::ios::in | std::ios::out | std::ios::binary);
        for (const i32 i32Place : {40, 40 + CKSaveFile::k_i32ProfileBlockSize / 2}) // the profiles stand there twice
            file.seekp(i32Place) << "something else";
    };
    const struct
    {
        const char* m_szWhat;
        i32 m_i32Slot;
        std::function<void()> m_Damage;
        CKSaveText m_eTold;
    } aCases[] = {
        {"nothing there", 2, [this] { std::filesystem::remove(GetFile()); }, CKSaveText::NoData},
        {"cut", 2, cut, CKSaveText::Damaged},
        {"damaged", 2, damage, CKSaveText::Damaged},
        {"backs out", k_i32Back, [] {}, CKSaveText::AskGiveUpLoad},
        {"done", 2, [] {}, CKSaveText::Loaded},
    };
    for (const auto& rCase : aCases)
        for (const auto ePhase : {CKCommonGameManager::k_FrontEnd, CKCommonGameManager::k_Play})
        {
            SCOPED_TRACE(rCase.m_szWhat);
            std::filesystem::remove_all(GetFolder());
            Enter(CKCommonGameManager::k_Play);
            Save(2, 7.0f);
            ASSERT_TRUE(std::filesystem::exists(GetFile()));
            rCase.m_Damage();
            m_Box.m_Asked.clear();
            Enter(ePhase);
            Load(rCase.m_i32Slot);
            const bool bLoaded = rCase.m_eTold == CKSaveText::Loaded;
            if (ePhase == CKCommonGameManager::k_Play)
                ExpectRunningOn(rCase.m_szWhat);
            else
                EXPECT_EQ(Game().GetScreen(), bLoaded ? Screen::k_Story : Screen::k_Main_PC);
            EXPECT_EQ(Game().GetCurrentPlayer()->m_fPlayTime >= 7.0f, bLoaded);
            EXPECT_TRUE(m_Box.m_Asked.contains(u32(rCase.m_eTold)));
        }
}

TEST_F(SaveSequenceTest, ALevelWithoutThePageOffersNoSlot)
{
    Game().m_Screens.m_apMenus[Screen::k_LoadSave] = nullptr;
    Save(0, 1.0f);
    ExpectRunningOn("without the page");
    EXPECT_FALSE(std::filesystem::exists(GetFile()));
}

TEST_F(SaveSequenceTest, PlayMaySaveInEverySlot)
{
    Enter(CKCommonGameManager::k_FrontEnd);
    Game().SetFlag(CKQ4GameManager::k_NewGame, true); // which wasn't saved at its beginning
    Enter(CKCommonGameManager::k_Play);
    EXPECT_FALSE(Game().HasFlag(CKQ4GameManager::k_NewGame));
    EXPECT_TRUE(Game().HasFlag(CKQ4GameManager::k_SaveAnywhere));
}

TEST_F(SaveSequenceTest, TheNextSaveGoesToTheSameSlot)
{
    Save(3, 5.0f);
    m_Slots.m_i32Slot = 1;
    Game().GetCurrentPlayer()->m_fPlayTime = 6.0f;
    m_Box.m_Asked.clear();
    Game().RequestSaveIfAllowed(true, true);
    Wait(0.5f);
    EXPECT_EQ(m_Box.m_Asked, std::set<u32>{0}) << "whether to save, and nothing else";
    EXPECT_GE(Game().GetProfilePlayer(3)->m_fPlayTime, 6.0f);
    EXPECT_FALSE(Game().GetProfilePlayer(1)->m_bUsed);
}

TEST_F(SaveSequenceTest, TheWindowClosesWhileASlotIsChosen)
{
    Enter(CKCommonGameManager::k_FrontEnd);
    m_Slots.m_i32Slot = CKSavedGames::k_i32NoSlot;
    Game().RequestSaveIfAllowed(true, false);
    Game().RequestQuit();
    u32 ui32Frames = 0;
    while (m_Engine.StepFrame() && ++ui32Frames < 64)
        continue;
    EXPECT_LT(ui32Frames, 64u);
}
