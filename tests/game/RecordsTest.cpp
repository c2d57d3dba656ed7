// Results of the contests: what they are worth, and which of them are remembered.

#include "game/manager/CKContestData.h"

#include "engine/CKSaveSeal.h"
#include "game/progress/CKQ4Player.h"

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
        {3, {0, 0, 1.0f, -3.0f}, {}, 19 - 3 * 20},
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

// As another version of the game saved them.
TEST(Records, OutliveEventsThatGetOtherValues)
{
    constexpr u32 k_ui32Changed = 2, k_ui32Seal = sizeof(u32) + CKQ4RecordTable::k_ui32EventCount + sizeof(u32);
    const auto read = [](std::vector<u8>& a_raBytes)
    {
        CKQ4Player player;
        CKBodyIo io = CKBodyIo::Read(a_raBytes, nullptr, CKLoadContext::Options);
        player.TransferBody(io);
        EXPECT_FALSE(io.IsDamaged());
        return player.m_Records;
    };
    CKQ4Player saved;
    for (u32 event = 0; event < CKQ4RecordTable::k_ui32EventCount; ++event)
        saved.m_Records.SetValue(event, 0, 0, 99.0f);
    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Options);
    saved.TransferBody(io);

    std::vector<u8> aFirst(aBytes.begin(), aBytes.end() - k_ui32Seal);
    EXPECT_EQ(read(aFirst).GetValue(k_ui32Changed, 0, 0), 99.0f) << "the first versions sealed nothing";

    // This event had one value more. In front of a rank's values stand nine names of three letters and their heroes.
    constexpr u32 k_ui32Names = (sizeof(u32) + 3 * sizeof(char16_t) + 1) * CKQ4RecordTable::k_ui32EventCount;
    CKQ4RecordTable::CategoryCounts aui8Counts = CKQ4RecordTable::k_aui8CategoryCounts;
    ++aui8Counts[k_ui32Changed];
    std::size_t place = aFirst.size();
    u32 ui32Behind = 0;
    for (u32 event = k_ui32Changed + 1; event < CKQ4RecordTable::k_ui32EventCount; ++event)
        ui32Behind += sizeof(f32) * aui8Counts[event];
    u32 ui32Values = ui32Behind;
    for (u32 event = 0; event <= k_ui32Changed; ++event)
        ui32Values += sizeof(f32) * CKQ4RecordTable::k_aui8CategoryCounts[event];
    for (u32 rank = 0; rank < CKQ4RecordTable::k_ui32RankCount; ++rank) // the best one stands last
    {
        aFirst.insert(aFirst.begin() + std::ptrdiff_t(place - ui32Behind), sizeof(f32), u8(0));
        place -= ui32Values + k_ui32Names;
    }
    std::vector<u8> aOther = aFirst;
    CKBodyIo end = CKBodyIo::Write(aOther, nullptr, CKLoadContext::Options);
    end.Unused(u32(0x53434552));
    end.Fields(aui8Counts);
    end.Unused(GetChecksum(aOther));
    const CKQ4RecordTable records = read(aOther);
    for (u32 event = 0; event < CKQ4RecordTable::k_ui32EventCount; ++event)
        EXPECT_EQ(records.GetValue(event, 0, 0), event == k_ui32Changed ? 50.0f : 99.0f) << event;
}

TEST(RecordsTest, ADamagedFileChangesNothing)
{
    CKQ4Player saved;
    saved.m_ui16EventsUnlocked = 0x1FF;
    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Options);
    saved.TransferBody(io);
    aBytes[aBytes.size() / 2] ^= 1;

    CKQ4Player player;
    player.m_ui16EventsUnlocked = 1;
    CKBodyIo damaged = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Options);
    player.TransferBody(damaged);
    EXPECT_TRUE(damaged.IsDamaged());
    EXPECT_EQ(player.m_ui16EventsUnlocked, 1);
}
