// Results of the contests: what they are worth, and which of them are remembered.

#include "game/manager/CKContestData.h"

#include <gtest/gtest.h>

TEST(Records, CountWhatIsShownOfAResult)
{
    CKContestData contests;
    for (u32 i = 0; i < contests.m_aui32Weights.size(); ++i)
        contests.m_aui32Weights[i] = i + 1;
    struct Case
    {
        u32 m_ui32Event;
        std::vector<f32> m_afValues;
        std::vector<std::string> m_asShown;
        i32 m_i32Score;
    };
    const Case aCases[] = {
        {0, {1.5f, 2.005f, 0.0f, 2.5f}, {"2", "2.01", "0.00", "2"}, 2 + 4 + 8}, // halves go to the even neighbour
        {1, {0, 0, 0.125f, 0.375f}, {"0", "0", "0.12", "0.38"}, 1 + 3},         // 0.96 and 3.42
        {5, {0, 0.5f}, {"0", "0.50"}, 16},                                      // 15.5
        {8, {3.0f, 0, 0, 0, -1.0f}, {"3", "0.00", "0", "0", "-1"}, 46 * 3 - 50},
        {8, {0, 0, 0, 0, 0, 9.0f, 9.0f, 9.0f, 9.0f}, {}, 0}, // it has five categories
        {9, {7.0f}, {"7"}, 0},
        {3, {std::numeric_limits<f32>::quiet_NaN(), 1e30f, 1e30f, -1e30f}, {}, 100'000'000},
    };
    for (const Case& rCase : aCases)
    {
        for (u32 i = 0; i < rCase.m_asShown.size(); ++i)
            EXPECT_EQ(CKQ4RecordTable::WriteValue(rCase.m_ui32Event, i, rCase.m_afValues[i]), rCase.m_asShown[i]);
        EXPECT_EQ(contests.GetScore(rCase.m_ui32Event, rCase.m_afValues), rCase.m_i32Score) << rCase.m_ui32Event;
    }
}

TEST(Records, PushTheOthersDown)
{
    struct Case
    {
        u32 m_ui32Rank;
        std::u16string m_sHolders; // by the first letters of their names
    };
    for (const Case& rCase : {Case{0, u"ZABCD"}, {2, u"ABZCD"}, {4, u"ABCDZ"}, {5, u"ABCDE"}})
    {
        CKQ4RecordTable records;
        records.Insert(7, rCase.m_ui32Rank, {u"ZOE", 3, {99.0f}});
        std::u16string sHolders;
        for (const auto& raRank : records.m_aRanks)
        {
            sHolders += raRank[7].m_sName[0];
            EXPECT_EQ(raRank[7].m_sName == u"ZOE", raRank[7].m_afValues[0] == 99.0f);
        }
        EXPECT_EQ(sHolders, rCase.m_sHolders);
        EXPECT_EQ(records.m_aRanks[4][6].m_sName, u"EEE") << "another contest's";
    }
}
