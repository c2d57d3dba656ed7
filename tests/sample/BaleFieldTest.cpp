// The bales of the practice green, as a player uses them.

#include "engine/CKLoadingManager.h"
#include "mechanisms/push/CKGrpPushStack.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "render/CNode.h"
#include "sample/levels/grounds/Grounds.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"

#include <algorithm>

namespace
{
constexpr CKVector3 k_vStay = {};

class BaleField : public Climber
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
    CKHkPushStack& FindBale(const CKVector3& a_vHome)
    {
        const auto apBales = Get<CKGrpPushStack>().GetStacks();
        return **std::ranges::min_element(
            apBales, {}, [&](const CKHkPushStack* a_pBale) { return DistanceXZ(a_pBale->m_v3HomePosition, a_vHome); });
    }
    // Takes hold and goes so many cells that way.
    void Push(const CKHkPushStack& a_rBale, const CKVector3& a_vFacing, const CKVector3& a_vWay, u32 a_ui32Cells)
    {
        Begin(a_rBale.GetFoot() - k_vWorldUp * m_fGround - a_vFacing * 0.9f, a_vFacing);
        PressKey(Key::F);
        Go(k_vStay, 0.8f);
        ASSERT_TRUE(a_rBale.IsHeld());
        Go(a_vWay, 0.5f + 0.8f * f32(a_ui32Cells - 1));
        Go(k_vStay, 0.6f);
        ReleaseKey(Key::F);
        Go(k_vStay, 1.5f);
        ASSERT_FALSE(a_rBale.IsHeld());
    }
};
} // namespace

TEST_F(BaleField, ABaleHelpsUpToWhereNoJumpLeads)
{
    const CKHkPushStack& rBale = FindBale({-2.5f, 0, 9.5f});
    const CKVector3 vHome = rBale.GetFoot();
    Push(rBale, {0, 0, -1}, {0, 0, -1}, 3);
    Push(rBale, {-1, 0, 0}, {-1, 0, 0}, 2);
    EXPECT_LT(DistanceXZ(rBale.GetFoot(), vHome + CKVector3{-2, 0, -3}), 0.01f);
}

TEST_F(BaleField, BalesFromTheTerraceMakeAStair)
{
    const CKHkPushStack &rFirst = FindBale({3.5f, 0, 2.5f}), &rSecond = FindBale({3.5f, 0, 4.5f});
    Push(rFirst, {-1, 0, 0}, {-1, 0, 0}, 2);
    EXPECT_NEAR(rFirst.GetFoot().y, m_fGround, 0.02f);
    Push(rSecond, {0, 0, -1}, {0, 0, -1}, 2);
    Push(rSecond, {-1, 0, 0}, {-1, 0, 0}, 2);
    EXPECT_EQ(rSecond.GetBelow(), &rFirst);
}
