// The bales of the practice green, as a player uses them.

#include "sample/levels/grounds/Grounds.h"
#include "tests/sample/BalePusher.h"
#include "tests/sample/LonePlace.h"

namespace
{
class BaleField : public BalePusher
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, MakeGreen(0.0f),
                       [](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes({{0, 0, 17.0f}, 180.0f});
                           AddBaleField(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
                           a_rShop.Finish();
                       });
        Start();
    }
};
} // namespace

TEST_F(BaleField, BalesFromTheTerraceMakeAStair)
{
    const CKHkPushStack &rFirst = FindBale({3.5f, 0, 2.5f}), &rSecond = FindBale({3.5f, 0, 4.5f});
    Push(rFirst, {-1, 0, 0}, 2);
    EXPECT_NEAR(rFirst.GetFoot().y, m_fGround, 0.02f);
    Push(rSecond, {0, 0, -1}, 2);
    Push(rSecond, {-1, 0, 0}, 2);
    EXPECT_EQ(rSecond.GetBelow(), &rFirst);
}
