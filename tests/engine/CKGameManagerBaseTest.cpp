// A small world on disk: two levels, each with a spawn point, things to do and something that remembers.

#include "authoring/CKWorldWriter.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "core/CKMessage.h"
#include "core/CKStateRecord.h"
#include "core/CKThread.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSavingManager.h"
#include "events/CKTriggerSynchro.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameLevel.h"
#include "game/progress/CKQ4GameModule.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "game/progress/CKQ4GameState.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

namespace
{
// An object of a level that stores a value for its next visit.
class Memory : public CKClass<Memory, CKBaseObject, 12, 1105>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override { a_rIo.Fields(m_ui32Value); }
    i32 ApplyState(const CKStateRecord& a_rState) override
    {
        m_ui32State = a_rState.m_ui32Value;
        return 0;
    }

    u32 m_ui32Value = 0;
    u32 m_ui32State = 0;
};
const CKClassDescriptor<Memory> s_Memory;

std::string s_sHeard;

void Hear(const char* a_szWhat)
{
    s_sHeard += a_szWhat;
}

class HeardSpawnPoint : public CKClass<HeardSpawnPoint, CKQ4GameSpawnPoint, 12, 1106>
{
public:
    bool Trigger() override
    {
        Hear("arrive ");
        return Super::Trigger();
    }
};
const CKClassDescriptor<HeardSpawnPoint> s_SpawnPoint;

class HeardGame : public CKClass<HeardGame, CKQ4GameManager, 12, 1104>
{
public:
    void Notify(u32 a_ui32Kind) override { Hear(a_ui32Kind == 0 ? "enter " : "again "); }
    void OnLevelStart() override { Hear("start "), Super::OnLevelStart(); }
    void OnLevelRestart() override { Hear("restart "), Super::OnLevelRestart(); }
    void OnLevelStop() override { Hear("stop "), Super::OnLevelStop(); }
    void Freeze() override { Hear("freeze "), Super::Freeze(); }
    void Unfreeze() override { Hear("unfreeze "), Super::Unfreeze(); }
    void OnFirstFrame() override { Hear("first "), Super::OnFirstFrame(); }
    void RegisterForSave(CKLoadContext a_eSave) override
    {
        Super::RegisterForSave(a_eSave);
        Pages().m_pSavingManager->AddObject(GetMemory());
    }

    static Memory* GetMemory() { return CastTo<Memory>(Pages().m_pLoadingManager->GetObjectByIndex(12, 1105, 0)); }
};
const CKClassDescriptor<HeardGame> s_Game;

class CKGameManagerBaseTest : public testing::Test
{
protected:
    struct Level
    {
        CKQ4GameLevel m_Entry;
        HeardSpawnPoint m_SpawnPoint;
        CKQ4GameModule m_Module;
        CKQ4GameState m_Start;
    };

    CKGameManagerBaseTest()
    {
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        m_Authored.Init();
        CKGameStructureBase& rStructure = *m_Authored.m_pGameStructure;
        for (i32 i = 0; i < 2; ++i)
        {
            Level& rLevel = m_aLevels[static_cast<u32>(i)];
            for (CKGameDataBase* pObject : std::initializer_list<CKGameDataBase*>{&rLevel.m_Entry, &rLevel.m_SpawnPoint,
                                                                                  &rLevel.m_Module, &rLevel.m_Start})
                pObject->m_ui32Flags = CKGameDataBase::k_Resident;
            rLevel.m_Entry.m_pOwner = &rStructure;
            rLevel.m_Entry.m_i32LevelNumber = i + 1;
            rLevel.m_Entry.m_LevelUid = GetLevelUid(i + 1);
            rLevel.m_Entry.m_Modules = {&rLevel.m_Module};
            rLevel.m_Entry.m_SpawnPoints = {&rLevel.m_SpawnPoint};
            rLevel.m_SpawnPoint.m_pOwner = &rLevel.m_Entry;
            rLevel.m_Module.m_pOwner = &rLevel.m_Entry;
            rLevel.m_Start.m_pOwner = &rStructure;
            rLevel.m_Start.m_pSpawnPoint = &rLevel.m_SpawnPoint;
            rStructure.m_Levels.push_back(&rLevel.m_Entry);
            rStructure.m_GameStates.push_back(&rLevel.m_Start);
        }
        rStructure.m_pDefaultGameState = &m_aLevels[0].m_Start;
        WriteGame();
        EXPECT_TRUE(m_Writer.WriteTexts(0, {&m_Texts}));
        WriteLevel(1);
        WriteLevel(2);
    }
    ~CKGameManagerBaseTest() override { m_Authored.Shutdown(); }

    void WriteGame()
    {
        EXPECT_TRUE(m_Writer.WriteGame(HeardGame::k_FullClassId, {&m_Authored, m_Authored.m_pGameStructure, &m_Texts}));
    }
    static CKUniqueId GetLevelUid(i32 a_i32Level) { return {1, 2, 3, static_cast<u32>(a_i32Level)}; }
    void WriteLevel(i32 a_i32Level)
    {
        CKLevel level;
        level.m_Uid = GetLevelUid(a_i32Level);
        Memory memory;
        CKQ4GameModule task; // a thing to do that only this level knows
        task.m_aChanges = {{&memory, 1, 10, 20}, {&memory, 1, 11, 21}};
        CKQ4GameLevel& rEntry = m_aLevels[a_i32Level == 1 ? 0 : 1].m_Entry;
        task.m_pOwner = &rEntry;
        rEntry.m_Modules.push_back(&task);

        CKWorldWriter::Objects apObjects = {&level, &memory, &rEntry, &m_Authored, m_Authored.m_pGameStructure};
        apObjects.insert(apObjects.end(), m_Authored.m_apPlayers.begin(), m_Authored.m_apPlayers.end());
        EXPECT_TRUE(m_Writer.WriteLevel(a_i32Level, {apObjects}));
        EXPECT_TRUE(m_Writer.WriteTexts(0, a_i32Level, {}));
        rEntry.m_Modules.pop_back();
    }
    void StartGame()
    {
        s_sHeard.clear();
        ASSERT_EQ(Pages().m_pLoadingManager->LoadGameFile(), 1);
        Game().StartGame();
    }

    static HeardGame& Game() { return static_cast<HeardGame&>(*Pages().m_pGameManager); }
    // What the game has heard since the last question.
    std::string RunFrame()
    {
        EXPECT_TRUE(m_Engine.StepFrame());
        return std::exchange(s_sHeard, "");
    }

    EngineBox m_Engine{0};
    const TempFolder m_Data{"CKGameManagerBaseTest"};
    CKWorldWriter m_Writer{m_Data.m_Path};
    HeardGame m_Authored;
    CLocManager m_Texts;
    std::array<Level, 2> m_aLevels;
};
} // namespace

TEST_F(CKGameManagerBaseTest, ChangesLevels)
{
    StartGame();
    EXPECT_EQ(Game().m_i32NumCurrentLevel, 1);
    EXPECT_EQ(RunFrame(), "enter start first arrive ");
    EXPECT_EQ(RunFrame(), "");

    for (const i32 i32Level : {2, 2, 1})
    {
        Game().RequestLevel(i32Level);
        const bool bHasSpawnPoint = i32Level == 1; // where the game goes on
        EXPECT_EQ(RunFrame(), bHasSpawnPoint ? "stop enter start first arrive " : "stop enter start first ");
        EXPECT_EQ(Game().m_i32NumCurrentLevel, i32Level);
        EXPECT_EQ(RunFrame(), "");
    }
}

TEST_F(CKGameManagerBaseTest, RunsWithoutALevel)
{
    m_Authored.m_pGameStructure->m_pDefaultGameState = nullptr;
    WriteGame();
    StartGame();
    EXPECT_FALSE(AreThreadsRunning()); // such as the loading screen's
    EXPECT_EQ(RunFrame(), "");
    Game().RequestLevel(1);
    EXPECT_EQ(RunFrame(), "enter start first ");
}

TEST_F(CKGameManagerBaseTest, StartsWhereTheCommandLineSays)
{
    m_Engine.m_Config.m_i32GameStateIndex = 1;
    StartGame();
    EXPECT_EQ(Game().m_i32NumCurrentLevel, 2);
    EXPECT_EQ(Game().GetCurrentSpawnPoint()->GetLevel()->m_i32LevelNumber, 2);
}

TEST_F(CKGameManagerBaseTest, StartsInTheLanguageOfTheSystem)
{
    m_Engine.m_Texts.m_i32SystemLanguage = 2;
    m_Texts.m_ai32LanguageCodes = {1, 2};
    EXPECT_TRUE(m_Writer.WriteTexts(0, {&m_Texts}));
    StartGame();
    EXPECT_EQ(m_Engine.m_Texts.m_ui16Language, 0); // its texts are missing
    EXPECT_TRUE(m_Writer.WriteTexts(1, {&m_Texts}));
    Game().StartGame();
    EXPECT_EQ(m_Engine.m_Texts.m_ui16Language, 1);
}

TEST_F(CKGameManagerBaseTest, RestartsFreezesAndPauses)
{
    StartGame();
    RunFrame();
    Game().m_bRestartPending = true;
    EXPECT_EQ(RunFrame(), "again restart first arrive ");

    Game().FreezeWorld();
    Game().PauseWorld(); // only a running world
    Game().m_bRestartPending = true;
    EXPECT_EQ(RunFrame(), "freeze ");
    Game().UnfreezeWorld();
    EXPECT_EQ(RunFrame(), "unfreeze again restart first arrive ");

    Game().FreezeWorld();
    Game().RequestLevel(2);
    EXPECT_EQ(RunFrame(), "freeze unfreeze stop enter start first ");
}

TEST_F(CKGameManagerBaseTest, WaitsForMissingLevelAndCanEndMeanwhile)
{
    StartGame();
    RunFrame();
    Game().RequestLevel(3);
    EXPECT_EQ(RunFrame(), "stop ");
    EXPECT_EQ(RunFrame(), "");
    WriteLevel(3);
    EXPECT_EQ(RunFrame(), "enter start first ");
    EXPECT_EQ(Game().m_i32NumCurrentLevel, 3);

    const std::filesystem::path damaged = m_Data.m_Path / "LVL002/LVL02.KWN";
    std::filesystem::resize_file(damaged, std::filesystem::file_size(damaged) - 10);
    Game().RequestLevel(2);
    EXPECT_EQ(RunFrame(), ""); // there is no going there
    EXPECT_EQ(Game().m_i32NumCurrentLevel, 3);
    EXPECT_EQ(Game().m_i32NumNextLevel, CKGameManagerBase::k_i32NoLevel);

    Game().RequestLevel(4);
    RunFrame();
    Game().RequestQuit();
    EXPECT_FALSE(m_Engine.StepFrame());
}

TEST_F(CKGameManagerBaseTest, MissingLevelLeavesNoLevelCurrentAndTheProcessorIdle)
{
    StartGame();
    Game().RequestLevel(3); // before the first level's first frame
    EXPECT_EQ(RunFrame(), "enter start stop first ");
    EXPECT_EQ(Game().GetCurrentLevelNumber(), CKGameManagerBase::k_i32NoLevel);
    const i64 i64Before = m_Engine.m_Time.GetNanoseconds();
    m_Engine.StepFrame(0.0);
    EXPECT_GE(m_Engine.m_Time.GetNanoseconds() - i64Before, 10'000'000);
}

TEST_F(CKGameManagerBaseTest, EndsWithThePausedWorld)
{
    StartGame();
    RunFrame();
    Game().FreezeWorld();
    Game().RequestQuit();
    EXPECT_FALSE(m_Engine.StepFrame());
    EXPECT_EQ(s_sHeard, "freeze unfreeze stop ");
}

TEST_F(CKGameManagerBaseTest, LevelsBringTheirOwnThingsToDo)
{
    StartGame();
    const CKGameStructureBase& rStructure = *Game().m_pGameStructure;
    CKGameLevel& rFirst = *rStructure.m_Levels[0];
    CKGameLevel& rSecond = *rStructure.m_Levels[1];
    EXPECT_EQ(rFirst.m_Modules.size(), 2u);
    EXPECT_EQ(rSecond.m_Modules.size(), 1u);
    EXPECT_EQ(HeardGame::GetMemory()->m_ui32State, 11u);
    EXPECT_EQ(SendMessage(*rFirst.m_Modules[1], CKGameModule::k_SetDone, true), 0);
    rFirst.ApplyData();
    EXPECT_EQ(HeardGame::GetMemory()->m_ui32State, 21u);

    rSecond.m_SpawnPoints[0]->m_i32Sector = 5;
    EXPECT_EQ(SendMessage(*rSecond.m_SpawnPoints[0], CKGameSpawnPoint::k_GoThere), 0);
    EXPECT_EQ(std::exchange(Game().m_i32StartTarget, 0), 5);
    RunFrame();
    EXPECT_EQ(Game().GetCurrentLevelNumber(), 2);
    EXPECT_EQ(rFirst.m_Modules.size(), 1u);
    EXPECT_EQ(rSecond.m_Modules.size(), 2u);
    EXPECT_EQ(HeardGame::GetMemory()->m_ui32State, 11u);
}

// The module is the game file's, and the level only refers to it.
TEST_F(CKGameManagerBaseTest, ModulesSwitchTheScriptsOfTheLoadedLevel)
{
    CKTriggerSynchro authored;
    authored.m_aEntries = {{{}, 0}, {{}, 1}};
    authored.m_pSource = &m_aLevels[0].m_Module;
    m_Authored.m_pGameStructure->m_Synchros = {&authored};
    WriteLevel(1);
    StartGame();
    CKGameModule& rModule = *Game().m_pGameStructure->m_Levels[0]->m_Modules[0];
    const auto& raEntries = Game().m_pGameStructure->m_Synchros.at(0)->m_aEntries;
    EXPECT_TRUE(raEntries[0].m_bActive);
    for (const bool bDone : {true, false})
    {
        SendMessage(rModule, CKGameModule::k_SetDone, bDone);
        EXPECT_EQ(raEntries[0].m_bActive, !bDone);
        EXPECT_EQ(raEntries[1].m_bActive, bDone);
    }

    Game().RequestLevel(2);
    RunFrame();
    EXPECT_EQ(SendMessage(rModule, CKGameModule::k_SetDone, true), 0); // the scripts are gone
}

TEST_F(CKGameManagerBaseTest, SpawnPointsBecomeCurrentAndAskForASave)
{
    StartGame();
    for (const u16 ui16Message : {CKGameSpawnPoint::k_MakeCurrent, CKGameSpawnPoint::k_MakeCurrentAndSave})
    {
        const bool bSaves = ui16Message == CKGameSpawnPoint::k_MakeCurrentAndSave;
        CKGameSpawnPoint* pSpawnPoint = Game().m_pGameStructure->m_Levels[bSaves ? 0 : 1]->m_SpawnPoints[0];
        EXPECT_EQ(SendMessage(*pSpawnPoint, ui16Message), 0);
        EXPECT_EQ(Game().GetCurrentSpawnPoint(), pSpawnPoint);
        EXPECT_EQ(Game().HasPendingRequest(), bSaves);
        EXPECT_EQ(Game().m_i32NumNextLevel, CKGameManagerBase::k_i32NoLevel);
    }
}

TEST_F(CKGameManagerBaseTest, LevelsRememberTheirState)
{
    StartGame();
    RunFrame();
    HeardGame::GetMemory()->m_ui32Value = 7;
    EXPECT_TRUE(Game().m_LevelStates.Store());
    Game().RequestLevel(2);
    RunFrame();
    EXPECT_EQ(HeardGame::GetMemory()->m_ui32Value, 0u); // has nothing stored
    Game().RequestLevel(1);
    RunFrame();
    EXPECT_EQ(HeardGame::GetMemory()->m_ui32Value, 7u);
}
