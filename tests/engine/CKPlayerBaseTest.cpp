#include "engine/CKPlayerBase.h"

#include "engine/CKGameState.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

TEST(CKPlayerBase, StoresAndCopiesWhatWasPlayed)
{
    CKDefaultPlayer player;
    player.m_ui32StoredLevels = 5;
    player.m_bUsed = true;
    player.m_fPlayTime = 60.0f;
    ObjectFile file({&player}, CKLoadContext::Profile);
    EXPECT_EQ(file.m_aBytes.size(), 4u + 9u); // the position of its end, then the three values
    ASSERT_TRUE(file.Read());
    EXPECT_TRUE(file.GetCopy(player).m_bUsed);

    CKDefaultPlayer other;
    other.CopyFrom(file.GetCopy(player));
    EXPECT_EQ(other.m_ui32StoredLevels, 5u);
    EXPECT_EQ(other.m_fPlayTime, 60.0f);
    EXPECT_FALSE(other.m_bUsed);
}
