// Saved games and options, in a world of one level with something in it that remembers.

#include "audio/CKSoundManager.h"
#include "authoring/CKWorldWriter.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "core/CKSaveDevice.h"
#include "core/CKText.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSaveDialog.h"
#include "engine/CKSaveSeal.h"
#include "engine/CKSavingManager.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameModule.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "game/progress/CKQ4GameState.h"
#include "game/progress/CKQ4Player.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "ui/CManager2d.h"

#include <gtest/gtest.h>

#include <deque>
#include <fstream>
#include <functional>
#include <set>

#include <signal.h>
#include <sys/ptrace.h>
#include <sys/resource.h>
#include <sys/wait.h>

namespace
{
using enum CKSaveResult;
using Bytes = std::vector<u8>;
using Choice = CKGameManagerBase::ProfileChoice;

std::string s_sSeen; // questions "304? ", messages "332! ", notices "401 ", the profile screen "[ ] "

// Says yes, except once to each of the refusals. Texts are their own numbers.
class ScriptedBox : public CFlashMessageBox2d
{
public:
    Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer, Condition, f32) override
    {
        const std::string sText = a_pText ? std::string(a_pText->m_sText.begin(), a_pText->m_sText.end()) : "save";
        s_sSeen += sText + (a_eType == k_YesNo ? "? " : "! ");
        if (a_eType == k_OneButton)
            return k_Ok;
        return m_Refusals.erase(sText) ? k_No : k_Yes;
    }
    bool CanAsk() const override { return true; }
    void ShowNotice(u32 a_ui32TextId, bool) override
    {
        s_sSeen += std::to_string(a_ui32TextId) + ' ';
        m_bNoticeShown = true;
        const bool bWrites = a_ui32TextId == u32(CKSaveText::Saving) || a_ui32TextId == u32(CKSaveText::Erasing);
        EXPECT_EQ(Pages().m_pGameLoop->m_bQuitAllowed, !bWrites);
    }
    void FinishNotice(Condition) override { Release(); }
    void Release() override { m_bNoticeShown = false; }

    std::set<std::string> m_Refusals;
    bool m_bNoticeShown = false;
};

class Chest : public CKClass<Chest, CKBaseObject, 12, 1150>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override
    {
        a_rIo.Fields(m_ui32Coins);
        if (a_rIo.IsWriting() && m_ui32Coins == k_ui32TooMany)
            a_rIo.Unused<std::array<u8, 6144>>();
    }
    static Chest* Get() { return CastTo<Chest>(Pages().m_pLoadingManager->GetObjectByIndex(12, 1150, 0)); }

    static constexpr u32 k_ui32TooMany = 1'000'000; // there is no room to remember them
    u32 m_ui32Coins = 0;
};
const CKClassDescriptor<Chest> s_Chest;

class ScriptedGame : public CKClass<ScriptedGame, CKQ4GameManager, 12, 1151>
{
public:
    void RegisterForSave(CKLoadContext a_eSave) override
    {
        Super::RegisterForSave(a_eSave);
        if (a_eSave == CKLoadContext::LevelState)
            for (Chest* pChest : Pages().m_pLoadingManager->GetObjectsOfClass<Chest>())
                Pages().m_pSavingManager->AddObject(pChest);
    }
    void OpenProfileSelection(ProfileMode) override { s_sSeen += "[ "; }
    void CloseProfileSelection(ProfileMode) override { s_sSeen += "] "; }
    // A player who has nothing to choose closes the window.
    bool RunProfileSelection(ProfileMode, ProfileChoice& a_rChoice) override
    {
        if (m_Choices.empty())
        {
            RequestQuit();
            return true;
        }
        a_rChoice = m_Choices.front();
        m_Choices.pop_front();
        return false;
    }
    void OnAfterSave(CKSaveResult a_eResult) override { s_sSeen += '=' + std::to_string(i32(a_eResult)); }
    void OnAfterLoad(CKSaveResult a_eResult) override { OnAfterSave(a_eResult); }
    void OnAfterOptionSave(CKSaveResult a_eResult) override { OnAfterSave(a_eResult); }

    std::deque<Choice> m_Choices;
};
const CKClassDescriptor<ScriptedGame> s_Game;

class SavedGamesTest : public testing::Test
{
protected:
    SavedGamesTest()
    {
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        m_Engine.emplace(0);
        WriteWorld();
        Restart();
    }

    // Things to do by their ids, in the order in which all profiles list them. The level has chests.
    void WriteWorld(const std::vector<u32>& a_raui32Tasks = {1, 2, 3}, std::size_t a_Chests = 1, u32 a_ui32Place = 1)
    {
        ScriptedGame game;
        game.Init();
        CKQ4GameSpawnPoint place;
        CKQ4GameState start;
        MakeResident(place, {a_ui32Place, 0, 0, 3});
        MakeResident(start, {0, 0, 0, 1});
        start.m_pOwner = game.m_pGameStructure;
        start.m_pSpawnPoint = &place;
        game.m_pGameStructure->m_GameStates = {&start};
        game.m_pGameStructure->m_pDefaultGameState = &start;
        std::deque<CKQ4GameModule> tasks;
        std::deque<CKQ4GameState> states;
        for (const u32 ui32Task : a_raui32Tasks)
            MakeResident(tasks.emplace_back(), GetTaskId(ui32Task));
        for (CKPlayerBase* pPlayer : game.m_apPlayers)
        {
            MakeResident(states.emplace_back(), {u32(states.size()), 0, 0, 1});
            pPlayer->m_pProfileData = &states.back();
            states.back().m_pOwner = game.m_pGameStructure;
            for (CKQ4GameModule& rTask : tasks)
                states.back().m_aLists[CKGameState::k_Modules].push_back({&rTask});
        }
        CLocManager texts;
        texts.m_ai32LanguageCodes = {1, 0};
        texts.m_NamedValues.push_back({0, HashName("TRC_MC_NEED_FREE_SPACE")});
        std::deque<CKTrcText> numbers;
        for (u32 i = u32(CKSaveText::ProbeFailed); i <= u32(CKSaveText::OtherFile); ++i)
        {
            const std::string sNumber = std::to_string(i);
            numbers.emplace_back().m_sText.assign(sNumber.begin(), sNumber.end());
            texts.m_TextMap[i] = &numbers.back();
        }
        CKLevel level;
        std::deque<Chest> chests(a_Chests);
        CKWorldWriter::Objects apObjects = {&level, &game, game.m_pGameStructure};
        for (Chest& rChest : chests)
            apObjects.push_back(&rChest);
        apObjects.insert(apObjects.end(), game.m_apPlayers.begin(), game.m_apPlayers.end());

        CKWorldWriter writer(m_Data.m_Path);
        EXPECT_TRUE(writer.WriteGame(ScriptedGame::k_FullClassId, {&game, game.m_pGameStructure, &texts}));
        EXPECT_TRUE(writer.WriteLevel(1, {apObjects}));
        for (const u32 ui32Language : {0, 1})
            EXPECT_TRUE(writer.WriteTexts(ui32Language, {&texts}) && writer.WriteTexts(ui32Language, 1, {}));
        game.Shutdown();
    }
    static void MakeResident(CKGameDataBase& a_rObject, const CKUniqueId& a_rId)
    {
        a_rObject.SetUid(a_rId);
        a_rObject.m_ui32Flags = CKGameDataBase::k_Resident;
    }
    static CKUniqueId GetTaskId(u32 a_ui32Task) { return {a_ui32Task, 0, 0, 2}; }
    static CKGameDataBase* FindTask(u32 a_ui32Task)
    {
        return CastTo<CKGameDataBase>(Pages().m_pCoreManager->FindUidObject(GetTaskId(a_ui32Task)));
    }

    // Another run of the program, with the save file of the last one. Answers what the player has seen.
    std::string Restart()
    {
        const Bytes aFile = ReadFile();
        m_Engine.emplace(0);
        if (!aFile.empty())
            WriteFile(aFile);
        m_Engine->m_Texts.m_i32SystemLanguage = 1;
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        EXPECT_EQ(Pages().m_pLoadingManager->LoadGameFile(), 1);
        Game().RequestLevel(1);
        Game().StartGame();
        return RunFrame();
    }
    std::string RunFrame()
    {
        s_sSeen.clear();
        m_Engine->StepFrame();
        EXPECT_FALSE(m_Box.m_bNoticeShown);
        EXPECT_TRUE(m_Engine->Loop().m_bQuitAllowed);
        return s_sSeen;
    }
    std::string Save(std::deque<Choice> a_Choices = {}, bool a_bQuiet = false)
    {
        Game().m_Choices = std::move(a_Choices);
        Game().m_SavedGames.RequestSave(a_bQuiet);
        return RunFrame();
    }
    std::string Load(std::deque<Choice> a_Choices)
    {
        Game().m_Choices = std::move(a_Choices);
        Game().m_SavedGames.RequestLoad();
        return RunFrame();
    }

    // Progress lies both in the profile and in the level's state.
    static void Play(u32 a_ui32Progress)
    {
        Chest::Get()->m_ui32Coins = a_ui32Progress;
        Game().GetCurrentPlayer()->m_fPlayTime = static_cast<f32>(a_ui32Progress);
    }
    static u32 GetProgress()
    {
        Game().m_LevelStates.Restore();
        EXPECT_EQ(Chest::Get()->m_ui32Coins, static_cast<u32>(Game().GetCurrentPlayer()->m_fPlayTime)); // it runs on
        return Chest::Get()->m_ui32Coins;
    }

    std::filesystem::path GetPath() const
    {
        const CKAppConfig& rConfig = m_Engine->m_Config;
        return m_Engine->m_Documents.m_Path / rConfig.m_szPublisher / rConfig.m_szClassName /
               (rConfig.m_szShortName + ".sav");
    }
    Bytes ReadFile() const
    {
        std::error_code error;
        const std::uintmax_t size = std::filesystem::file_size(GetPath(), error);
        Bytes aBytes(error ? 0 : size);
        std::ifstream(GetPath(), std::ios::binary).read(reinterpret_cast<char*>(aBytes.data()), std::ssize(aBytes));
        return aBytes;
    }
    void WriteFile(const Bytes& a_raBytes) const
    {
        std::filesystem::create_directories(GetPath().parent_path());
        std::ofstream(GetPath(), std::ios::binary)
            .write(reinterpret_cast<const char*>(a_raBytes.data()), std::ssize(a_raBytes));
    }
    template <class T>
    static T Peek(const Bytes& a_raBytes, std::size_t a_Offset)
    {
        T value;
        std::memcpy(&value, &a_raBytes[a_Offset], sizeof(T));
        return value;
    }
    static ScriptedGame& Game() { return static_cast<ScriptedGame&>(*Pages().m_pGameManager); }

    static constexpr std::size_t k_OptionRecord = 12'306 + 16; // behind count, reference, end and language
    static constexpr std::size_t k_SecondProfiles = 6144;      // behind the first, which say the same
    static constexpr std::size_t k_SecondLevelState = 3072;

    const TempFolder m_Data{"SavedGamesTest"};
    ScriptedBox m_Box;
    std::optional<EngineBox> m_Engine;
};

// Runs the function in a process of its own, which is killed as it enters or leaves a system call: at the nth of these
// points. False: it has come to its end before.
template <class Function>
bool KillAt(i32 a_i32Point, Function a_Function)
{
    const pid_t child = fork();
    if (child == 0)
    {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) == 0 && kill(getpid(), SIGSTOP) == 0)
            a_Function();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    for (i32 i = 0; i < a_i32Point && WIFSTOPPED(status); ++i)
    {
        ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
        waitpid(child, &status, 0);
    }
    if (!WIFSTOPPED(status))
        return false;
    kill(child, SIGKILL);
    waitpid(child, &status, 0);
    return true;
}
} // namespace

TEST_F(SavedGamesTest, SlotsSurviveARestart)
{
    EXPECT_EQ(Load({}), "305! =2");
    Play(7);
    EXPECT_EQ(Save({{3}}, true), "save? [ 304? 401 332! ] =0");
    Play(8);
    EXPECT_EQ(Save(), "save? 347? 401 332! =0");
    Play(9);
    EXPECT_EQ(Save({}, true), "save? =0");

    const Bytes aFile = ReadFile();
    ASSERT_EQ(aFile.size(), 384'018u);
    EXPECT_EQ(Peek<CKUniqueId>(aFile, 0), Game().m_SavedGames.m_LastSave.m_FileId);
    EXPECT_EQ(aFile[16], 1);
    EXPECT_EQ(aFile[12'305], 1);
    EXPECT_EQ(Peek<u32>(aFile, 15'378 + 3 * 73'728 + 6144), 3u); // game manager, player and chest

    EXPECT_EQ(Restart(), "405 ");
    Play(1);
    EXPECT_EQ(Save({{0}}), "save? [ 345? 401 332! ] =0");
    EXPECT_EQ(Load({{3}}), "[ ] 346? 402 331! =0");
    EXPECT_EQ(GetProgress(), 9u);
    Load({{0}});
    EXPECT_EQ(GetProgress(), 1u);

    Game().m_bRestartPending = true;
    EXPECT_EQ(Save({}, true), "save? =0");
    Play(Chest::k_ui32TooMany);
    EXPECT_EQ(Save({}, true), "save? 312! =0");
    Load({{0}});
    EXPECT_TRUE(Game().m_LevelStates.Restore());
    EXPECT_EQ(Chest::Get()->m_ui32Coins, 1u) << "the level's last state stays";
    EXPECT_EQ(Game().GetCurrentPlayer()->m_fPlayTime, f32(Chest::k_ui32TooMany)) << "all else is saved";
    Play(1);
    EXPECT_EQ(Save({}, true), "save? =0");

    Game().m_SavedGames.ResetSaveState(); // a new game takes nothing from the old one, not even its slot
    EXPECT_FALSE(Game().m_LevelStates.Restore());
    EXPECT_TRUE(std::ranges::all_of(Game().m_LevelStates.GetBytes(), [](u8 a_ui8) { return a_ui8 == 0; }));
    Play(2);
    EXPECT_EQ(Save({{1}}), "save? [ 345? 401 332! ] =0");
    Load({{0}});
    EXPECT_EQ(GetProgress(), 1u);
}

TEST_F(SavedGamesTest, ThePlayerMayRefuseEraseAndMark)
{
    m_Box.m_Refusals = {"save"};
    EXPECT_EQ(Save(), "save? =1");
    m_Box.m_Refusals = {"304"};
    EXPECT_EQ(Save({{1}}), "save? [ 304? 376? ] =1");
    EXPECT_TRUE(ReadFile().empty());
    m_Box.m_Refusals = {"376"};
    EXPECT_EQ(Save({{}, {1}}), "save? [ 376? ] [ 304? 401 332! ] =0");

    Play(5); // a second try saves this, not what the slot held
    m_Box.m_Refusals = {"347", "376"};
    EXPECT_EQ(Save(), "save? 347? 376? 347? 401 332! =0");
    EXPECT_EQ(Game().GetProfilePlayer(1)->m_fPlayTime, 5.0f);

    EXPECT_EQ(Load({{1, Choice::k_Erase}, {}}), "[ ] 350? 404 333! [ ] 377? =1");
    EXPECT_FALSE(Game().GetProfilePlayer(1)->m_bUsed);
    EXPECT_EQ(Load({{4, Choice::k_Mark}}), "[ ] =0");
    EXPECT_EQ(Save(), "save? 345? 401 332! =0");
    EXPECT_EQ(Game().m_SavedGames.m_LastSave.m_i32Slot, 4);

    Bytes aOther = ReadFile();
    aOther[15] = 1;
    WriteFile(aOther);
    EXPECT_EQ(Save(), "save? 450! [ ] =1"); // and closes the window
    EXPECT_EQ(ReadFile(), aOther);
}

TEST_F(SavedGamesTest, AKilledSaveLeavesTheOldOrTheNewGame)
{
    for (const bool bFirstSave : {true, false})
    {
        const Bytes aOld = ReadFile();
        std::set<u32> found;
        for (i32 i32Point = 0;; ++i32Point)
        {
            if (bFirstSave)
                std::filesystem::remove(GetPath());
            else
                WriteFile(aOld);
            const u32 ui32New = bFirstSave ? 1 : 2;
            Play(ui32New);
            Game().m_LevelStates.Store();
            const bool bKilled = KillAt(i32Point, [] { RunSaveSlot(CKSaveSlotJob::k_Save, 4); });
            if (!bKilled && i32Point == 0)
                GTEST_SKIP() << "processes can't be traced here";

            Play(0);
            Game().m_LevelStates.Store();
            const bool bNoFile = bFirstSave && !std::filesystem::exists(GetPath());
            ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 4), bNoFile ? NoData : Done) << i32Point;
            found.insert(GetProgress());
            if (bKilled)
                continue;
            EXPECT_GT(i32Point, 30);
            EXPECT_EQ(found, (std::set{ui32New - 1, ui32New}));
            break;
        }
    }
}

TEST_F(SavedGamesTest, AFullDiskLeavesTheOldGame)
{
    Save({{4}});
    const Bytes aOld = ReadFile();
    Play(2);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit small = {200'000, limit.rlim_max};
    const auto pHandler = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    const auto expectFailure = [&](const std::string& a_rsSeen, const char* a_szExpected)
    {
        setrlimit(RLIMIT_FSIZE, &limit);
        EXPECT_EQ(a_rsSeen, a_szExpected);
        EXPECT_EQ(ReadFile(), aOld);
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(GetPath().parent_path()), {}), 1);
    };
    expectFailure(Save(), "save? 347? 401 362! 376? =1");

    const auto useDevice = [](std::unique_ptr<CKSaveDevice> a_pDevice)
    {
        a_pDevice->Init(Pages().m_pAppConfig->GetSaveFileName());
        return std::exchange(Pages().m_pFileManager->m_pSaveDevice, std::move(a_pDevice));
    };
    struct FillingDevice : CKSaveDevice // while the new game is written
    {
        bool BeginFileAccess(CKStream&) override
        {
            const rlimit tiny = {5000, RLIM_INFINITY};
            if (!Pages().m_pGameLoop->m_bQuitAllowed)
                setrlimit(RLIMIT_FSIZE, &tiny);
            return true;
        }
    };
    auto pDevice = useDevice(std::make_unique<FillingDevice>());
    expectFailure(Save(), "save? 347? 401 362! 376? =1");
    Game().m_SavedGames.RequestOptionSave(); // so little that it is written when the file is closed
    expectFailure(RunFrame(), "349? 401 362! 376? =1");
    signal(SIGXFSZ, pHandler);

    struct FullDevice : CKSaveDevice
    {
        u32 GetFreeSpace() const override { return 375; }
    };
    useDevice(std::make_unique<FullDevice>());
    EXPECT_EQ(Save({}, true), "save? 301! 376? =5");
    EXPECT_EQ(m_Engine->m_Texts.GetValue(0), 380);
    std::filesystem::remove(GetPath());
    EXPECT_EQ(Restart(), "316! ");
    Pages().m_pFileManager->m_pSaveDevice = std::move(pDevice);
}

TEST_F(SavedGamesTest, CutAndDamagedFilesLeaveTheRunningGame)
{
    Play(1);
    Save({{4}});
    const Bytes aGood = ReadFile();
    Play(2);
    Game().m_LevelStates.Store();

    for (const auto& [size, eResult] : {std::pair{0, NoData}, {15, NoData}, {16, NoData}, {100, Unfinished}})
    {
        WriteFile({aGood.begin(), aGood.begin() + size});
        EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 4), eResult) << size;
        EXPECT_EQ(GetProgress(), 2u);
    }
    for (const auto& [size, szSeen] : {std::pair{5000, "[ ] 346? 402 306! 311! 331! =0"}, // what is whole is there
                                       {12'305, "[ ] 346? 402 306! 311! 331! =0"},
                                       {12'400, "[ ] 346? 402 306! 311! 331! =0"},
                                       {15'378, "[ ] 346? 402 311! 331! =0"},
                                       {384'017, "[ ] 346? 402 331! =0"}})
    {
        WriteFile({aGood.begin(), aGood.begin() + size});
        Play(2);
        EXPECT_EQ(Load({{4}}), szSeen) << size;
        EXPECT_EQ(u32(Game().GetCurrentPlayer()->m_fPlayTime), 1u) << size;
    }
    Play(2);
    Game().m_LevelStates.Store();

    const std::pair<std::size_t, u32> aDamages[] = {
        {17, 0},                    // no profiles
        {17, 0xFFFFFFFF},           // too many
        {21, Chest::k_FullClassId}, // for somebody else
        {25, 0x7FFFFFFF},           // a body beyond the block
        {25, 4},                    // one that ends before it begins
    };
    for (const auto& [offset, ui32Value] : aDamages)
    {
        Bytes aDamaged = aGood;
        for (const std::size_t place : {offset, offset + k_SecondProfiles})
            std::memcpy(&aDamaged[place], &ui32Value, sizeof(ui32Value));
        WriteFile(aDamaged);
        EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 4), Unfinished) << offset;
        EXPECT_EQ(GetProgress(), 2u);
    }
    EXPECT_EQ(Load({}), "307! =9");
    // What this run of the game knows of the file isn't lost with it.
    EXPECT_EQ(Save({{0}}), "save? 309? [ 345? 401 332! ] =0");
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 4), Done);
    EXPECT_EQ(GetProgress(), 1u);
}

// They are the saved ones, or the player is told, and nothing is written over what the file held.
TEST_F(SavedGamesTest, RecordsDontChangeUnnoticed)
{
    constexpr i32 k_i32OptionBlock = 12'306, k_i32Step = 41;
    CKQ4RecordTable& rRecords = Game().GetCurrentPlayer()->m_Records;
    const auto countFiles = [&]
    { return std::distance(std::filesystem::directory_iterator(GetPath().parent_path()), {}); };
    rRecords.SetValue(2, 0, 0, 99.0f);
    Save({{4}});
    const Bytes aGood = ReadFile();
    const auto changeByte = [&](i32 a_i32Place, u8 a_ui8Value)
    {
        Bytes aDamaged = aGood;
        aDamaged[u32(a_i32Place)] = a_ui8Value;
        WriteFile(aDamaged);
        rRecords.SetValue(2, 0, 0, 5.0f);
    };
    changeByte(k_i32OptionBlock - 1, 0); // as if they had never been written
    EXPECT_EQ(Load({{4}}), "[ ] 346? 402 331! =0");
    EXPECT_EQ(rRecords.GetValue(2, 0, 0), 99.0f);
    u32 ui32Told = 0;
    for (i32 i = k_i32OptionBlock; i < k_i32OptionBlock + CKSaveFile::k_i32OptionBlockSize; i += k_i32Step)
    {
        changeByte(i, aGood[u32(i)] ^ 0x21);
        const bool bTold = Load({{4}}).find("306!") != std::string::npos;
        ASSERT_EQ(rRecords.GetValue(2, 0, 0), bTold ? 5.0f : 99.0f) << i;
        ui32Told += bTold;
    }
    EXPECT_GT(ui32Told, 20u);
    ASSERT_EQ(countFiles(), 1);
    Game().m_SavedGames.RequestOptionSave(true);
    RunFrame();
    EXPECT_EQ(countFiles(), 2) << "the damaged one is kept";
}

TEST_F(SavedGamesTest, ANewRecordThatCouldntBeSavedStays)
{
    struct FullDevice : CKSaveDevice
    {
        u32 GetFreeSpace() const override { return 375; }
    };
    Save({{4}});
    auto pFull = std::make_unique<FullDevice>();
    pFull->Init(Pages().m_pAppConfig->GetSaveFileName());
    auto pDevice = std::exchange(Pages().m_pFileManager->m_pSaveDevice, std::move(pFull));
    CKQ4RecordTable& rRecords = Game().GetCurrentPlayer()->m_Records;
    rRecords.SetValue(2, 0, 0, 99.0f);
    Game().m_SavedGames.RequestOptionSave(true);
    EXPECT_EQ(RunFrame(), "301! =5");
    Pages().m_pFileManager->m_pSaveDevice = std::move(pDevice);
    Load({{4}});
    EXPECT_EQ(rRecords.GetValue(2, 0, 0), 99.0f);
    Save({{4}});
    rRecords.SetValue(2, 0, 0, 5.0f);
    Load({{4}});
    EXPECT_EQ(rRecords.GetValue(2, 0, 0), 99.0f) << "now the file has it";
}

TEST_F(SavedGamesTest, DamagedOptionsCostOnlyThemselves)
{
    const auto getJump = [] { return Pages().m_pInput->GetActionMap(k_GameControls)->GetActionControl(2); };
    getJump()->SetOwnKey(platform::Key::X);
    Game().m_Options.m_Current.m_fMusicVolume = 0.25f;
    Play(1);
    Save({{4}});
    const Bytes aGood = ReadFile();
    const struct
    {
        std::size_t m_Offset;
        u32 m_ui32Value;
        bool m_bAll = false; // nothing of them can be read
    } aDamages[] = {
        {k_OptionRecord + 8, 6},                    // speaker mode
        {k_OptionRecord + 12, 0xFFFFFFFF},          // aspect
        {k_OptionRecord + 16, 0x7FC00000},          // a volume that is no number
        {12'306 + 4, CKLevel::k_FullClassId, true}, // for somebody else
        {12'305, 0, true},                          // never written
    };
    for (const auto& rDamage : aDamages)
    {
        Bytes aDamaged = aGood;
        std::memcpy(&aDamaged[rDamage.m_Offset], &rDamage.m_ui32Value, sizeof(u32));
        WriteFile(aDamaged);
        Restart();
        EXPECT_EQ(getJump()->GetActiveBinding() == CKInputBinding(platform::Key::X), !rDamage.m_bAll);
        EXPECT_EQ(Game().m_Options.m_Current.m_fMusicVolume, rDamage.m_bAll ? 0.5f : 0.25f) << rDamage.m_Offset;
        EXPECT_EQ(Game().m_Options.m_Current.m_fEffectsVolume, 0.5f);
        EXPECT_EQ(Game().m_Options.m_i32SavedLanguage, rDamage.m_bAll ? -1 : 0);
        EXPECT_EQ(Load({{4}}), rDamage.m_bAll ? "[ ] 346? 402 306! 331! =0" : "[ ] 346? 402 331! =0");
        EXPECT_EQ(GetProgress(), 1u);
    }
}

// Saved by the game of yesterday, loaded by that of today.
TEST_F(SavedGamesTest, ProgressOutlivesChangesOfTheGame)
{
    const auto erase = [](std::size_t a_Offset, std::size_t a_Second = 0)
    {
        return [=](Bytes& a_raFile)
        {
            for (const std::size_t place : {a_Offset, a_Offset + a_Second})
                std::fill_n(&a_raFile[place], 20, 0);
        };
    };
    const auto leaveUnsealed = [](Bytes& a_raFile)
    {
        const u32 aui32Mark[] = {CKSaveSeal::k_ui32Mark};
        const auto aMark = std::as_bytes(std::span(aui32Mark));
        for (u32 i = 0; i < 2; ++i)
        {
            const auto seal = std::ranges::search(std::as_writable_bytes(std::span(a_raFile)), aMark);
            std::fill(seal.begin(), seal.begin() + 12, std::byte());
        }
    };
    const struct
    {
        const char* m_szWhat;
        std::vector<u32> m_aui32Tasks;
        std::vector<u32> m_aui32Done; // empty: refused
        std::size_t m_Chests = 1;
        std::function<void(Bytes&)> m_Damage = [](Bytes&) {};
        const char* m_szSeen = "[ ] 346? 402 331! =0";
        u32 m_ui32Place = 1;
    } aCases[] = {
        {"nothing", {1, 2, 3}, {1, 3}},
        {"one more", {1, 4, 2, 3}, {1, 3}},
        {"one fewer", {2, 3}, {3}},
        {"two swapped", {2, 1, 3}, {1, 3}},
        {"another level", {1, 2, 3}, {1, 3}, 2},
        {"another place to start from", {1, 2, 3}, {1, 3}, 1, [](Bytes&) {}, "[ ] 346? 402 331! =0", 2},
        {"without a seal", {1, 2, 3}, {1, 3}, 1, leaveUnsealed},
        {"without a seal, one more", {1, 4, 2, 3}, {}, 1, leaveUnsealed, "308! =9"},
        {"without a seal, one fewer", {2, 3}, {}, 1, leaveUnsealed, "308! =9"},
        {"a hole in the profiles", {1, 2, 3}, {1, 3}, 1, erase(100)},
        {"two holes in the profiles", {1, 2, 3}, {}, 1, erase(100, k_SecondProfiles), "307! =9"},
        {"a hole in the level", {1, 2, 3}, {1, 3}, 1, erase(15'378 + 6144 + 10)},
        {"two holes in the level",
         {1, 2, 3},
         {1, 3},
         1,
         erase(15'378 + 6144 + 10, k_SecondLevelState),
         "[ ] 346? 402 311! 331! =0"},
    };
    for (const auto& rCase : aCases)
    {
        SCOPED_TRACE(rCase.m_szWhat);
        std::filesystem::remove(GetPath());
        WriteWorld();
        Restart();
        Play(7);
        for (const u32 ui32Task : {1, 3})
            FindTask(ui32Task)->SetDone(true);
        Save({{0}});
        Bytes aFile = ReadFile();
        rCase.m_Damage(aFile);
        WriteFile(aFile);

        WriteWorld(rCase.m_aui32Tasks, rCase.m_Chests, rCase.m_ui32Place);
        Restart();
        const auto expectLoaded = [&]
        {
            for (const u32 ui32Task : rCase.m_aui32Tasks)
                EXPECT_EQ(FindTask(ui32Task)->IsDone(), std::ranges::count(rCase.m_aui32Done, ui32Task) != 0);
            EXPECT_EQ(*Game().GetCurrentSpawnPoint()->GetUid(), CKUniqueId(rCase.m_ui32Place, 0, 0, 3));
            EXPECT_NEAR(Game().GetCurrentPlayer()->m_fPlayTime, rCase.m_aui32Done.empty() ? 0.0f : 7.0f,
                        0.1f); // it runs on
        };
        EXPECT_EQ(Load({{0}}), rCase.m_szSeen);
        expectLoaded();
        const bool bSameLevel = rCase.m_Chests == 1 && std::string(rCase.m_szWhat) != "two holes in the level";
        EXPECT_EQ(Game().m_LevelStates.Restore(), bSameLevel && !rCase.m_aui32Done.empty());

        // The next save loses nothing.
        Game().m_SavedGames.m_LastSave = {};
        if (rCase.m_aui32Done.empty())
        {
            m_Box.m_Refusals = {"309"};
            EXPECT_EQ(Save({{1}}), "save? 309? =1");
            EXPECT_EQ(ReadFile(), aFile);
            EXPECT_EQ(Save({{1}}), "save? 309? [ 345? 401 332! ] =0");
            std::filesystem::rename(GetPath() += ".old1", GetPath());
            EXPECT_EQ(ReadFile(), aFile);
            continue;
        }
        EXPECT_EQ(Save({{1}}), "save? [ 345? 401 332! ] =0");
        Load({{0}});
        expectLoaded();
    }
}

TEST_F(SavedGamesTest, NoBadByteCostsAGame)
{
    Play(7);
    FindTask(3)->SetDone(true);
    Save({{0}});
    const Bytes aGood = ReadFile();
    for (const auto& [start, count] : {std::pair{17, 900}, {12'305, 130}, {15'378 + 6144, 200}})
        for (i32 i = start; i < start + count; ++i)
        {
            Bytes aDamaged = aGood;
            aDamaged[u32(i)] ^= 0x82;
            WriteFile(aDamaged);
            Play(0);
            FindTask(3)->SetDone(false);
            ASSERT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), Done) << i;
            ASSERT_EQ(GetProgress(), 7u) << i;
            ASSERT_TRUE(FindTask(3)->IsDone()) << i;
        }
}

TEST_F(SavedGamesTest, NoByteOfTheFileIsTrusted)
{
    Save({{0}});
    const Bytes aGood = ReadFile();
    u32 ui32Refused = 0;
    for (const auto& [start, second] :
         {std::pair<std::size_t, std::size_t>{16, k_SecondProfiles}, {12'305, 0}, {15'378 + 6144, k_SecondLevelState}})
        for (std::size_t i = start; i < start + 130; ++i)
        {
            Bytes aDamaged = aGood;
            for (const std::size_t place : {i, i + second})
                aDamaged[place] = u8(aGood[place] ^ (i % 2 ? 0xFF : 0x82));
            WriteFile(aDamaged);
            if (RunSaveSlot(CKSaveSlotJob::k_Load, 0) != Done)
            {
                ++ui32Refused;
                continue;
            }
            Game().m_Options.ApplyCurrent();
            Game().m_LevelStates.Restore();
        }
    RunFrame();
    EXPECT_GT(ui32Refused, 0u);
    WriteFile(aGood);
    EXPECT_EQ(RunSaveSlot(CKSaveSlotJob::k_Load, 0), Done);
}

TEST_F(SavedGamesTest, OwnKeysSurviveARestart)
{
    const auto getJump = [] { return Pages().m_pInput->GetActionMap(k_GameControls)->GetActionControl(2); };
    getJump()->SetOwnKey(platform::Key::X);
    Game().m_SavedGames.RequestOptionSave();
    RunFrame();
    Restart();
    EXPECT_EQ(getJump()->GetActiveBinding(), CKInputBinding(platform::Key::X));
}

TEST_F(SavedGamesTest, OptionsApplyAtOnceAndSurviveARestart)
{
    const auto expectApplied = [this](bool a_bChanged)
    {
        EXPECT_EQ(m_Engine->m_Texts.m_ui16Language, a_bChanged ? 1 : 0);
        EXPECT_EQ(Pages().m_pSoundManager->m_fEffectsVolume, a_bChanged ? 0.25f : 0.5f);
        EXPECT_EQ(Pages().m_pViewManager->m_fGamma, a_bChanged ? 1.25f : 1.0f);
    };
    const auto edit = []
    {
        Game().m_Options.BeginEditing();
        Game().m_Options.m_Edited.m_fEffectsVolume = 0.25f;
        Game().m_Options.m_Edited.m_fGamma = 0.75f;
        Game().m_Options.m_Edited.m_ui32AntiAliasing = 1000;
        Game().m_Options.CycleLanguage(true);
    };
    edit();
    expectApplied(true);
    Game().m_Options.Cancel();
    expectApplied(false);

    Save({{2}});
    Bytes aBefore = ReadFile();
    edit();
    Game().m_Options.Commit();
    Game().m_Options.ToggleSubtitles(); // not committed
    Game().m_SavedGames.RequestOptionSave();
    EXPECT_EQ(RunFrame(), "349? 401 332! =0");
    const Bytes aFile = ReadFile();
    EXPECT_EQ(Peek<u32>(aFile, 12'306 + 8), 16u + 96u);
    EXPECT_EQ(aFile[k_OptionRecord + 4], 1);
    EXPECT_EQ(Peek<f32>(aFile, k_OptionRecord + 44), 0.75f);
    EXPECT_EQ(Peek<u32>(aFile, k_OptionRecord + 60), Pages().m_pGraphic->GetAntiAliasingLevelCount() - 1);
    std::copy_n(&aFile[12'306], 3072, &aBefore[12'306]);
    EXPECT_EQ(aFile, aBefore);

    Restart();
    expectApplied(true);
    EXPECT_EQ(Game().m_Options.m_i32SavedLanguage, 1);

    Bytes aForeign = aFile;
    aForeign[k_OptionRecord] = 77; // a language that this copy of the game lacks
    WriteFile(aForeign);
    const auto expectOtherLanguage = [this]
    {
        Restart();
        EXPECT_EQ(Game().m_Options.m_Current.m_i32Language, 0);
        EXPECT_EQ(m_Engine->m_Texts.GetText(300)->GetText(), std::u16string(u"300"));
    };
    expectOtherLanguage();
    WriteFile(aFile);
    std::filesystem::resize_file(m_Data.m_Path / "01GLOC.KWN", 100);
    expectOtherLanguage();
}

TEST_F(SavedGamesTest, OptionsKeepToWhatTheMachineOffers)
{
    Game().m_Options.BeginEditing();
    Game().m_Options.CycleSpeakerMode(true);
    Game().m_Options.ShiftDisplayX(1);
    EXPECT_EQ(Game().m_Options.m_Edited.m_i32SpeakerMode, 5);
    EXPECT_EQ(Game().m_Options.m_Edited.m_i32ScreenShiftX, 0);
    for (const auto& [i32Width, i32Height, i32Aspect] :
         {std::tuple{800, 600, 0}, {1920, 1080, 1}, {1680, 1050, 2}, {1280, 1024, 3}, {800, 0, 3}})
        EXPECT_EQ(CKOptionsEditor::GetAspectIndex(i32Width, i32Height), i32Aspect);
}

TEST_F(SavedGamesTest, APadThatTheSavedOptionsDontKnowPlaysAllTheSame)
{
    Game().m_SavedGames.RequestOptionSave();
    RunFrame();
    const VirtualPad pad;
    RunFrame();
    Game().StartGame();
    RunFrame();
    EXPECT_TRUE(Pages().m_pInput->GetPad(0).m_bConnected);
    EXPECT_EQ(Game().m_Options.m_Current.m_PadGuid1, Pages().m_pInput->GetPadGuid(0));
}

TEST_F(SavedGamesTest, APadThatIsSwitchedOnAfterTheGameGoesToItsPlayer)
{
    std::optional<VirtualPad> pad(std::in_place);
    RunFrame();
    Game().m_Options.BeginEditing();
    std::swap(Game().m_Options.m_Edited.m_PadGuid1, Game().m_Options.m_Edited.m_PadGuid2);
    Game().m_Options.Commit();
    for (u32 start = 0; start < 2; ++start) // the second time without it
    {
        Game().m_SavedGames.RequestOptionSave();
        RunFrame();
        pad.reset();
        Restart();
    }
    pad.emplace();
    RunFrame();
    EXPECT_FALSE(Pages().m_pInput->GetPad(0).m_bConnected);
    EXPECT_TRUE(Pages().m_pInput->GetPad(1).m_bConnected);
}

TEST_F(SavedGamesTest, PadsAndVibrationAreOptions)
{
    VirtualPad first;
    VirtualPad second;
    RunFrame();
    CKInput& rInput = *Pages().m_pInput;
    const CKPadGuid firstId = rInput.GetPadGuid(0);
    const CKPadGuid secondId = rInput.GetPadGuid(1);
    CKGameOptions& rEdited = Game().m_Options.m_Edited;
    EXPECT_FALSE(rInput.IsVibrationEnabled());
    Game().m_Options.BeginEditing();
    Game().m_Options.ToggleVibration();
    RunFrame();
    EXPECT_EQ(first.m_ui8WeakMotor, 255);

    Game().m_Options.CyclePadAssignment(rEdited.m_PadGuid1, rEdited.m_PadGuid2, false); // past the other player's
    EXPECT_EQ(rEdited.m_PadGuid1, CKPadGuid());
    Game().m_Options.CyclePadAssignment(rEdited.m_PadGuid2, rEdited.m_PadGuid1, true);
    Game().m_Options.CyclePadAssignment(rEdited.m_PadGuid1, rEdited.m_PadGuid2, true);
    Game().m_Options.Commit();
    Game().m_SavedGames.RequestOptionSave();
    RunFrame();

    Game().m_Options.ApplyDefaults(true);
    EXPECT_EQ(rInput.GetPadGuid(0), firstId);
    Game().m_SavedGames.CheckDevice();
    EXPECT_EQ(rInput.GetPadGuid(0), secondId);
    EXPECT_EQ(rInput.GetPadGuid(1), firstId);
    EXPECT_TRUE(rInput.IsVibrationEnabled());
}
