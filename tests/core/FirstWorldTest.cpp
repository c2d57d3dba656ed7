// Files of a small world that were made by hand: what is read and written here can't share a mistake with them.

#include "core/CKClass.h"
#include "core/CKCoreManager.h"
#include "core/CKFileManager.h"
#include "core/CKLoadingManager.h"
#include "core/CKWorldWriter.h"
#include "core/CLocManager.h"
#include "game/CKQ4GameManager.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

namespace
{
class FirstWorldTest : public testing::Test
{
protected:
    FirstWorldTest()
    {
        Pages().m_pFileManager->SetDataRoot(TEST_DATA "/first-world");
        EXPECT_EQ(1, m_rLoader.LoadGameFile());
    }

    // Of the loaded level, by their order in the file.
    CKWorldWriter::Objects GetAll(const std::vector<std::pair<CKFullClassId, u32>>& a_raClasses)
    {
        CKWorldWriter::Objects apObjects;
        for (const auto& [classId, ui32Count] : a_raClasses)
            for (u32 i = 0; i < ui32Count; ++i)
                apObjects.push_back(m_rLoader.GetObjectByIndex(GetCategoryOf(classId), GetClassIdOf(classId), i));
        return apObjects;
    }
    CKBaseObject* FindGameObject(u32 a_ui32Number)
    {
        return Pages().m_pCoreManager->FindUidObject({a_ui32Number, 0, 0, 7});
    }
    void ExpectSameFile(const char* a_szName)
    {
        std::vector<u8> aWritten;
        std::vector<u8> aGiven;
        Pages().m_pFileManager->ReadWholeFile(a_szName, aGiven);
        Pages().m_pFileManager->SetDataRoot(m_Written.m_Path.string());
        Pages().m_pFileManager->ReadWholeFile(a_szName, aWritten);
        Pages().m_pFileManager->SetDataRoot(TEST_DATA "/first-world");
        EXPECT_EQ(aGiven, aWritten) << a_szName;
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
