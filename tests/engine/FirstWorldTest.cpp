// Files of a small world that were made by hand: what is read and written here can't share a mistake with them.

#include "authoring/CKWorldWriter.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGroupRoot.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSas.h"
#include "engine/CKSector.h"
#include "engine/CKServiceManager.h"
#include "engine/CLocManager.h"
#include "game/CKQ4GameManager.h"
#include "render/CSGSectorRoot.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Folders.h"

#include <gtest/gtest.h>

namespace
{
class FirstWorldTest : public testing::Test
{
protected:
    FirstWorldTest()
    {
        Pages().m_pFileManager->SetDataRoot(GetTestData("first-world"));
        EXPECT_EQ(1, m_rLoader.LoadGameFile());
    }

    CKBaseObject* FindGameObject(u32 a_ui32Number)
    {
        return Pages().m_pCoreManager->FindUidObject({a_ui32Number, 0, 0, 7});
    }
    // The writer notes in its flags that a matrix is the identity; the hand didn't.
    void ExpectSameFile(const char* a_szName, std::initializer_list<std::size_t> a_aIdentityFlags = {})
    {
        std::vector<u8> aWritten;
        std::vector<u8> aGiven;
        Pages().m_pFileManager->ReadWholeFile(a_szName, aGiven);
        Pages().m_pFileManager->SetDataRoot(m_Written.m_Path.string());
        Pages().m_pFileManager->ReadWholeFile(a_szName, aWritten);
        Pages().m_pFileManager->SetDataRoot(GetTestData("first-world"));
        for (const std::size_t position : a_aIdentityFlags)
            aGiven.at(position + 2) |= CKMatrix::k_ui32Identity >> 16;
        EXPECT_TRUE(aGiven == aWritten) << a_szName << " differs from byte "
                                        << std::ranges::mismatch(aGiven, aWritten).in1 - aGiven.begin();
    }

    EngineBox m_Engine{CKFullClassId(0)};
    const TempFolder m_Written{"FirstWorldTest"};
    CKWorldWriter m_Writer{m_Written.m_Path};
    CKLoadingManager& m_rLoader = *Pages().m_pLoadingManager;
};
} // namespace

TEST_F(FirstWorldTest, GameAndTexts)
{
    EXPECT_EQ(1, m_rLoader.LoadLocalisation(1, CKLoadContext::GlobalTexts, 0));
    EXPECT_EQ(u"x", m_Engine.m_Texts.GetText(300)->m_sText);
    EXPECT_TRUE(m_Writer.WriteGame(CKQ4GameManager::k_FullClassId,
                                   {&m_Engine.m_Texts, FindGameObject(1), FindGameObject(2)}, {999, 0, 0, 7}));
    ExpectSameFile("GAME.KWN");
    EXPECT_TRUE(m_Writer.WriteTexts(1, {&m_Engine.m_Texts}));
    ExpectSameFile("01GLOC.KWN");
}

TEST_F(FirstWorldTest, LevelAndSector)
{
    ASSERT_EQ(1, m_rLoader.ImportKLevel(1));
    CKLevel& rLevel = *Pages().m_pLevel;
    ASSERT_EQ(2u, rLevel.m_apSectors.size());
    rLevel.StartAtSector(1);
    EXPECT_EQ(CKLoadingManager::SectorState::Loaded, m_rLoader.GetSectorState(4));
    EXPECT_EQ((CKUniqueId{900, 0, 0, 7}), rLevel.m_Uid);
    EXPECT_EQ(9.0f, rLevel.GetSector(1)->m_Bounds.maximum.x);
    EXPECT_EQ(1, rLevel.GetSector(0)->m_apAirlocks.at(0)->m_i32SectorB);
    CSGSectorRoot* pRoot = rLevel.GetSector(1)->m_pSceneRoot;
    EXPECT_EQ(1, pRoot->m_i32SectorNumber);
    CKWorldWriter::Objects apSector = m_rLoader.GetObjectsOfFile(CNode::k_FullClassId, CKLevelFile::Sector);
    ASSERT_EQ(2u, apSector.size());
    EXPECT_EQ(pRoot, static_cast<CNode*>(apSector[1])->m_pParent);
    apSector.push_back(pRoot);

    // What the objects have noted since they were read.
    rLevel.GetSector(0)->SetCurrent(false);
    Pages().m_pCoreManager->m_pRootGroup->m_ui32Flags &= ~CKGroupRoot::k_Dormant;
    const CKWorldWriter::Objects apLevel = {Pages().m_pServiceManager, Pages().m_pCoreManager, &rLevel};
    EXPECT_TRUE(m_Writer.WriteLevel(1, {apLevel, {{4, apSector}}, {998, 0, 0, 7}, 4096}));
    ExpectSameFile("LVL001/LVL01.KWN", {0x1CB});
    ExpectSameFile("LVL001/STR01_04.KWN", {0xB4, 0x11F, 0x17C});
}
