#include "engine/CKLoadingManager.h"

#include "authoring/CKWorldWriter.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "core/CKGrowBuffer.h"
#include "core/CKMemoryStream.h"
#include "engine/CKCoreManager.h"
#include "engine/CKServiceLife.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

#include <fstream>
#include <functional>

namespace
{
i32 g_i32Unloaded = 0;
i32 g_i32CancelAfter = -1; // bodies

template <class Self, u32 Category, u32 ClassId>
class CThing : public CKClass<Self, CKBaseObject, Category, ClassId>
{
public:
    CThing() = default;
    explicit CThing(u32 a_ui32Value) : m_ui32Value(a_ui32Value) {}

    void TransferBody(CKBodyIo& a_rIo) override
    {
        a_rIo.Fields(m_ui32Value, m_pFriend);
        a_rIo.template Counted<u32>(m_apParts);
        if (a_rIo.IsReading() && --g_i32CancelAfter == 0)
            Pages().m_pLoadingManager->CancelStreaming();
    }
    void AfterLoad(CKLoadContext) override
    {
        m_bWhole = !m_pFriend || m_pFriend->IsKindOf(CKBaseObject::k_FullClassId);
    }
    void Unload() override
    {
        ++g_i32Unloaded;
        m_bWhole = false;
    }

    u32 m_ui32Value = 0;
    CKBaseObject* m_pFriend = nullptr;
    std::vector<CKBaseObject*> m_apParts;
    bool m_bWhole = false; // AfterLoad has come
};

class CLogic : public CThing<CLogic, 12, 20>
{
public:
    using CThing::CThing;
    const CKUniqueId* GetUid() const override { return &m_Id; }
    void SetUid(const CKUniqueId& a_rId) override { m_Id = a_rId; }

    CKUniqueId m_Id;
};
class CScene : public CThing<CScene, 11, 40>
{
public:
    using CThing::CThing;
    bool IsScenery() const override { return true; }
};
class CShape : public CThing<CShape, 10, 20>
{
public:
    using CThing::CThing;
    bool IsScenery() const override { return true; }
};
class CUnknown : public CThing<CUnknown, 12, 22>
{
public:
    using CThing::CThing;
};
const CKClassDescriptor<CLogic> s_Logic;
const CKClassDescriptor<CScene> s_Scene;
const CKClassDescriptor<CShape> s_Shape;

// Has a body in every file, and two players.
class FiledGame : public CKClass<FiledGame, EmptyGame, 12, 2045>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    class Player : public CThing<Player, 12, 21>
    {
    public:
        static constexpr u8 k_ui8FileOwned = 0;
    };

    void TransferBody(CKBodyIo& a_rIo) override { a_rIo.Fields(m_aui32Bodies[static_cast<u32>(a_rIo.GetContext())]); }
    bool FindObject(u32, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject) override
    {
        const bool bFound = a_ui32ClassId == GetClassIdOf(Player::k_FullClassId) && a_ui32Index < 2;
        if (bFound)
            a_rpObject = &m_aPlayers[a_ui32Index];
        return bFound;
    }

    std::array<u32, 8> m_aui32Bodies = {};
    std::array<Player, 2> m_aPlayers;
};
const CKClassDescriptor<FiledGame> s_Game;

class CKLoadingManagerTest : public testing::Test
{
protected:
    CKLoadingManagerTest()
    {
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        g_i32Unloaded = 0;
        g_i32CancelAfter = -1;
    }

    template <class T>
    T* Get(u32 a_ui32Index)
    {
        return CastTo<T>(
            m_rLoader.GetObjectByIndex(GetCategoryOf(T::k_FullClassId), GetClassIdOf(T::k_FullClassId), a_ui32Index));
    }
    // Sector file 7 holds a scene with two nodes; one shape is its own, one is used elsewhere too.
    void WriteLevelWithSector()
    {
        CLogic logic(1);
        CScene root(10);
        CScene leaf(11);
        CShape own(20);
        CShape shared(21);
        root.m_apParts = {&leaf, &own, &shared};
        leaf.m_pFriend = &root;
        logic.m_apParts = {&leaf, &shared};
        ASSERT_TRUE(m_Writer.WriteLevel(3, {{&logic, Pages().m_pServiceLife}, {{7, {&root}}}}));
        ASSERT_EQ(1, m_rLoader.ImportKLevel(3));
    }
    bool Stream(bool a_bSynchronous)
    {
        bool bLoaded = false;
        const auto onDone = [&](i32 a_i32File, bool a_bLoaded) { bLoaded = a_bLoaded && a_i32File == 7; };
        EXPECT_TRUE(m_rLoader.StreamSector(7, a_bSynchronous, onDone));
        m_rLoader.WaitForStreaming();
        return bLoaded;
    }

    EngineBox m_Engine{FiledGame::k_FullClassId};
    const TempFolder m_Data{"CKLoadingManagerTest"};
    CKWorldWriter m_Writer{m_Data.m_Path};
    CKLoadingManager& m_rLoader = *Pages().m_pLoadingManager;
    FiledGame& m_rGame = static_cast<FiledGame&>(*Pages().m_pGameManager);
};
} // namespace

TEST_F(CKLoadingManagerTest, ObjectsFindEachOtherAcrossFiles)
{
    FiledGame game;
    CLogic gameLogic(5);
    CUnknown gameUnknown(6);
    CUnknown unknown(7);
    game.m_aui32Bodies = {30, 31, 32, 33};
    gameLogic.m_apParts = {&game.m_aPlayers[0], &game.m_aPlayers[1]};
    game.m_aPlayers[1].m_ui32Value = 8;
    ASSERT_TRUE(m_Writer.WriteGame(CKFullClassId(0), {&game, &gameUnknown, &gameLogic}, {9, 8, 7, 6}));
    ASSERT_EQ(1, m_rLoader.LoadGameFile());
    EXPECT_EQ(31u, m_rGame.m_aui32Bodies[1]);
    EXPECT_EQ(8u, m_rGame.m_aPlayers[1].m_ui32Value);
    CLogic* pGameLogic = CastTo<CLogic>(Pages().m_pCoreManager->FindUidObject(gameLogic.m_Id));
    ASSERT_TRUE(pGameLogic);
    EXPECT_EQ(&m_rGame.m_aPlayers[1], pGameLogic->m_apParts[1]);

    CLogic first(1);
    CLogic second(2);
    first.m_apParts = {&second, &gameLogic, &unknown, &game.m_aPlayers[1], &first};
    second.m_Id = {1, 2, 3, 4};
    gameLogic.m_ui32Value = 50; // its body in this level
    ASSERT_TRUE(m_Writer.WriteLevel(3, {{&first, &game, &gameLogic, &game.m_aPlayers[0], &game.m_aPlayers[1]}, {}}));
    ASSERT_EQ(1, m_rLoader.ImportKLevel(3));
    EXPECT_EQ(30u, m_rGame.m_aui32Bodies[0]);
    EXPECT_EQ(50u, pGameLogic->m_ui32Value);
    CLogic* pFirst = Get<CLogic>(0);
    CLogic* pSecond = Get<CLogic>(1);
    const std::vector<CKBaseObject*> apExpected = {pSecond, pGameLogic, nullptr, &m_rGame.m_aPlayers[1], pFirst};
    EXPECT_EQ(apExpected, pFirst->m_apParts);
    EXPECT_EQ(2u, pSecond->m_ui32Value);
    EXPECT_TRUE(pSecond->m_bWhole);
    EXPECT_EQ(pSecond, Pages().m_pCoreManager->FindUidObject({1, 2, 3, 4}));

    ASSERT_TRUE(m_Writer.WriteTexts(2, {&game}));
    ASSERT_TRUE(m_Writer.WriteTexts(2, 3, {&game}));
    EXPECT_EQ(1, m_rLoader.LoadLocalisation(2, CKLoadContext::GlobalTexts, 3));
    EXPECT_EQ(1, m_rLoader.LoadLocalisation(2, CKLoadContext::LevelTexts, 3));
    EXPECT_EQ(CKLoadingManager::k_i32FileNotOpened, m_rLoader.LoadLocalisation(1, CKLoadContext::LevelTexts, 3));
    EXPECT_EQ(33u, m_rGame.m_aui32Bodies[3]);
    EXPECT_EQ(32u, m_rGame.m_aui32Bodies[2]);

    m_rLoader.UnloadAll();
    EXPECT_EQ(nullptr, Pages().m_pCoreManager->FindUidObject({1, 2, 3, 4}));
    EXPECT_EQ(nullptr, Get<CLogic>(0));
}

TEST_F(CKLoadingManagerTest, SectorsComeAndGo)
{
    WriteLevelWithSector();
    CScene* pRoot = Get<CScene>(0);
    EXPECT_EQ(Get<CScene>(1), Get<CLogic>(0)->m_apParts[0]);
    EXPECT_EQ(21u, Get<CShape>(0)->m_ui32Value); // the shared one
    EXPECT_EQ(0u, pRoot->m_ui32Value);
    for (bool bSynchronous : {false, true})
    {
        g_i32Unloaded = 0;
        EXPECT_TRUE(Stream(bSynchronous));
        EXPECT_EQ(CKLoadingManager::SectorState::Loaded, m_rLoader.GetSectorState(7));
        for (i32 i32SectorFile : {-1, 7, 8})
            EXPECT_FALSE(m_rLoader.StreamSector(i32SectorFile, bSynchronous, {}));
        EXPECT_EQ(10u, pRoot->m_ui32Value);
        EXPECT_TRUE(pRoot->m_bWhole);
        EXPECT_EQ((std::vector<CKBaseObject*>{Get<CScene>(1), Get<CShape>(1), Get<CShape>(0)}), pRoot->m_apParts);
        EXPECT_EQ(pRoot, Get<CScene>(1)->m_pFriend);
        m_rLoader.UnloadSector(7);
        EXPECT_EQ(3, g_i32Unloaded);
    }
}

TEST_F(CKLoadingManagerTest, CancelledSectorIsUnloadedAndCanBeReadAgain)
{
    WriteLevelWithSector();
    g_i32CancelAfter = 2;
    EXPECT_FALSE(Stream(false));
    EXPECT_EQ(2, g_i32Unloaded);
    EXPECT_EQ(CKLoadingManager::SectorState::Unloaded, m_rLoader.GetSectorState(7));
    EXPECT_TRUE(Stream(false));
}

TEST_F(CKLoadingManagerTest, MissingFilesChangeNothing)
{
    WriteLevelWithSector();
    EXPECT_EQ(CKLoadingManager::k_i32FileNotOpened, m_rLoader.ImportKLevel(4));
    EXPECT_TRUE(Get<CLogic>(0)->m_bWhole);
    std::filesystem::remove_all(m_Data.m_Path / "LVL003");
    EXPECT_FALSE(Stream(false));
    EXPECT_EQ(0, g_i32Unloaded);
    EXPECT_EQ(CKLoadingManager::SectorState::Unloaded, m_rLoader.GetSectorState(7));
}

TEST_F(CKLoadingManagerTest, FilesThatEndEarlyChangeNothing)
{
    FiledGame game;
    game.m_aui32Bodies = {0, 31, 32, 33};
    ASSERT_TRUE(m_Writer.WriteGame(CKFullClassId(0), {&game}));
    ASSERT_TRUE(m_Writer.WriteTexts(2, {&game}) && m_Writer.WriteTexts(2, 3, {&game}));
    WriteLevelWithSector();
    const std::pair<const char*, std::function<i32()>> aFiles[] = {
        {"GAME.KWN", [&] { return m_rLoader.LoadGameFile(); }},
        {"LVL003/LVL03.KWN", [&] { return m_rLoader.ImportKLevel(3); }},
        {"02GLOC.KWN", [&] { return m_rLoader.LoadLocalisation(2, CKLoadContext::GlobalTexts, 3); }},
        {"LVL003/02LLOC03.KWN", [&] { return m_rLoader.LoadLocalisation(2, CKLoadContext::LevelTexts, 3); }},
    };
    for (const auto& [szName, load] : aFiles)
        for (u32 i = 0; i < 12; ++i)
        {
            std::filesystem::resize_file(m_Data.m_Path / szName,
                                         std::filesystem::file_size(m_Data.m_Path / szName) - 1);
            EXPECT_EQ(CKLoadingManager::k_i32FileNotOpened, load()) << szName << i;
        }
    EXPECT_TRUE(Get<CLogic>(0)->m_bWhole);
    EXPECT_EQ(0, g_i32Unloaded);
    EXPECT_EQ((std::array<u32, 8>()), m_rGame.m_aui32Bodies);
}

TEST_F(CKLoadingManagerTest, SectorThatEndsEarlyIsNotLoaded)
{
    WriteLevelWithSector();
    const std::filesystem::path path = m_Data.m_Path / "LVL003/STR03_07.KWN";
    std::filesystem::resize_file(path, std::filesystem::file_size(path) - 30);
    EXPECT_FALSE(Stream(false));
    EXPECT_EQ(CKLoadingManager::SectorState::Unloaded, m_rLoader.GetSectorState(7));
}

// An object that is gone is passed over; the others get their data.
TEST_F(CKLoadingManagerTest, ReadsSavedData)
{
    WriteLevelWithSector();
    CLogic* pLogic = Get<CLogic>(0);
    CScene gone(7);
    CLogic saved(9);
    std::vector<u8> aBytes(100);
    class Refs : public CKRefWriter
    {
    public:
        u32 GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext) override
        {
            return Pages().m_pLoadingManager->GetObjectRef(a_pObject);
        }
    } refs;
    CKBodyIo io = CKBodyIo::Write(aBytes, &refs, CKLoadContext::LevelState);
    io.Unused<u32>(2);
    for (auto [pObject, pBody] : {std::pair<CKBaseObject*, CKBaseObject*>{&gone, &gone}, {pLogic, &saved}})
    {
        io.Fields(pObject);
        io.Body(*pBody);
    }
    CKGrowBuffer buffer;
    buffer.Init(static_cast<i32>(aBytes.size()), 8);
    CKMemoryStream stream;
    stream.Open(buffer, CKStreamAccess::Update);
    stream.Write(aBytes.data(), static_cast<i32>(aBytes.size()));
    stream.Seek(100);
    EXPECT_EQ(1, m_rLoader.LoadFromStream(stream, CKLoadContext::LevelState, 6144));
    EXPECT_EQ(9u, pLogic->m_ui32Value);
    EXPECT_TRUE(stream.IsEof());
}

TEST_F(CKLoadingManagerTest, WriterRefusesWhatFilesCantHold)
{
    std::vector<CShape> aShapes(0x8001);
    CLogic logic;
    for (CShape& rShape : aShapes)
        logic.m_apParts.push_back(&rShape);
    EXPECT_FALSE(m_Writer.WriteLevel(3, {{&logic}, {}}));
    logic.m_apParts.pop_back();
    ASSERT_TRUE(m_Writer.WriteLevel(3, {{&logic}, {}}));
    ASSERT_EQ(1, m_rLoader.ImportKLevel(3));
    EXPECT_EQ(Get<CShape>(0x7FFF), Get<CLogic>(0)->m_apParts.back());
}

TEST_F(CKLoadingManagerTest, SurvivesAnyBrokenByte)
{
    WriteLevelWithSector();
    for (const char* szName : {"LVL003/LVL03.KWN", "LVL003/STR03_07.KWN"})
    {
        const std::filesystem::path path = m_Data.m_Path / szName;
        std::vector<u8> aBytes;
        ASSERT_TRUE(Pages().m_pFileManager->ReadWholeFile(szName, aBytes));
        for (std::size_t i = 1; i < aBytes.size(); ++i)
        {
            if (aBytes[i] == 0 && aBytes[i - 1] == 0) // long lists of classes that aren't there
                continue;
            const u8 ui8Good = std::exchange(aBytes[i], 0xFF);
            std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(aBytes.data()), aBytes.size());
            m_rLoader.ImportKLevel(3);
            m_rLoader.StreamSector(7, true, {});
            aBytes[i] = ui8Good;
        }
        std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(aBytes.data()), aBytes.size());
    }
}
