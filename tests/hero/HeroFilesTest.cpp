#include "core/CKClass.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
template <class Record>
std::size_t GetFileSize()
{
    std::vector<u8> bytes;
    CKBodyIo io = CKBodyIo::Write(bytes, nullptr, CKLoadContext::Level);
    Record record;
    io.Fields(record);
    return bytes.size();
}

TEST(HeroFilesTest, RecordsHaveTheSizesOfTheFormat)
{
    EXPECT_EQ(GetFileSize<CKHeroStartRecord>(), 28u);
    EXPECT_EQ(GetFileSize<CKHeroOptions>(), 24u);
    EXPECT_EQ(GetFileSize<CKHeroSpeedRow>(), 37u);
    EXPECT_EQ(GetFileSize<CKHeroJumpRow>(), 5u);
    EXPECT_EQ(GetFileSize<CKHeroTuning>(), 3 * 12u + 82 * 4 + 7 * 2 + 15);
    EXPECT_EQ(GetFileSize<CKHeroAttack>(), 14u);
    EXPECT_EQ(GetFileSize<CKHeroFightTuning>(), 4 * 12u + 31 * 4 + 9 * 2 + 6);
}

// Heroes are read before their group, and the rows of each go by his slot and the group's mode.
TEST(HeroFilesTest, ATeamIsReadAsItWasWritten)
{
    for (const u8 mode : {0, 1})
    {
        CKGrpQ4Hero group;
        CKHkQ4Hero first;
        CKHkQ4Hero third;
        group.m_ui8Mode = mode;
        group.m_apHeroes = {&first, nullptr, &third};
        first.m_pHeroGroup = third.m_pHeroGroup = &group;
        third.m_ui8HeroIndex = 2;
        third.m_eHeroKind = HeroKind::Companion;
        third.m_StartRecord.m_bHoldsPosition = true;
        third.m_Tuning.m_ui8FollowerSpeedPercent = 99;
        third.m_FightTuning.m_ui8StreakStep = 77;

        ObjectFile file({&first, &third, &group});
        ASSERT_TRUE(file.Read());
        const CKHkQ4Hero& rThird = file.GetCopy(third);
        EXPECT_EQ(rThird.m_aSpeedRows.size(), mode == 1 ? 6u : 4u);
        EXPECT_TRUE(rThird.m_StartRecord.m_bHoldsPosition);
        EXPECT_EQ(rThird.m_Tuning.m_ui8FollowerSpeedPercent, 99);
        EXPECT_EQ(rThird.m_FightTuning.m_ui8StreakStep, 77);
        const CKGrpQ4Hero& rGroup = file.GetCopy(group);
        EXPECT_EQ(rGroup.GetHero(2), &rThird);
        EXPECT_EQ(rGroup.m_apHeroes.size(), mode == 1 ? 12u : 3u);
    }
}
} // namespace
