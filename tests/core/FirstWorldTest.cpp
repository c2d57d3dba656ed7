// Files of a small world that were made by hand: what is read and written here can't share a mistake with them.

#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "core/CKLoadingManager.h"
#include "core/CKWorldWriter.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

namespace
{
class FirstWorldTest : public testing::Test
{
protected:
    FirstWorldTest() { Pages().m_pFileManager->SetDataRoot(TEST_DATA "/first-world"); }

    std::vector<u8> ReadFile(const char* a_szName)
    {
        std::vector<u8> aBytes;
        EXPECT_TRUE(Pages().m_pFileManager->ReadWholeFile(a_szName, aBytes));
        return aBytes;
    }

    EngineBox m_Engine;
    const TempFolder m_Written{"FirstWorldTest"};
    CKLoadingManager& m_rLoader = *Pages().m_pLoadingManager;
};
} // namespace

TEST_F(FirstWorldTest, IsRead)
{
    EXPECT_EQ(1, m_rLoader.LoadGameFile());
    EXPECT_EQ(1, m_rLoader.LoadLocalisation(1, CKLoadContext::GlobalTexts, 0));
    EXPECT_EQ(1, m_rLoader.ImportKLevel(1));
    EXPECT_TRUE(m_rLoader.StreamSector(4, true, [](i32, bool a_bLoaded) { EXPECT_TRUE(a_bLoaded); }));
}
