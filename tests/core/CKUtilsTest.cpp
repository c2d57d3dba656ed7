#include "core/CKUtils.h"
#include "core/CKBits.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

TEST(CKUtils, BitsAndFields)
{
    u8 byte = 0x81;
    SetBitInByte(byte, 7, false);
    SetBitInByte(byte, 1, true);
    EXPECT_EQ(byte, 0x03);
    u32 dword = 0xFFFFFFFF;
    SetBitInDword(dword, 31, false);
    EXPECT_EQ(dword, 0x7FFFFFFFu);
    SetBits(dword, 0x15, 8, 4);
    EXPECT_EQ(dword, 0x7FFFF5FFu);
    SetBits(dword, 0x12345678, 0, 32);
    EXPECT_EQ(dword, 0x12345678u);
}

TEST(CKUtils, RandomNumbersCoverTheirRangeOnEveryThread)
{
    SeedRand(1);
    std::vector<u32> counts(8);
    std::vector<i32> drawn(8000);
    for (i32& value : drawn)
    {
        value = RandInt();
        ASSERT_TRUE(value >= 0 && value <= k_i32RandMax);
        ++counts[value * 8 >> 15];
    }
    for (u32 count : counts)
    {
        EXPECT_NEAR(count, 1000, 150);
    }
    std::thread([&] { EXPECT_EQ(RandInt(), drawn[0]); }).join();
}

TEST(CKUtils, ListItemsPastTheEndAreNull)
{
    int item = 0;
    const std::vector<int*> list = {&item};
    EXPECT_EQ(GetListItem(list, 0), &item);
    EXPECT_EQ(GetListItem(list, 1), nullptr);
}
