// The bales of the practice green, as a player uses them.

#include "core/CKAngles.h"
#include "game/CKQ4GameManager.h"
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

// Also at its edge, and in passing.
TEST_F(BaleField, WhoeverIsBesideABaleIsOfferedIt)
{
    constexpr f32 k_fTouches = 0.9f, k_fPasses = 1.15f;
    const CKHkPushStack& rBale = FindBale({0.5f, 0, 11.5f});
    const CKVector3 vMiddle = rBale.GetFoot() - k_vWorldUp * m_fGround;
    for (const CKVector3& vWay : {CKVector3{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        for (const f32 beside : {-0.45f, 0.0f, 0.45f})
            for (const auto& [away, looks, ahead] :
                 {std::tuple(k_fTouches, -1.0f, 1.0f), {k_fTouches, 0.0f, 1.0f}, {k_fPasses, 1.0f, 0.0f}})
            {
                const CKVector3 vAside = CrossVector3(vWay, k_vWorldUp);
                Begin(vMiddle - vWay * away + vAside * beside, GetLevelWay({}, vWay * ahead + vAside * looks));
                EXPECT_EQ(CKQ4GameManager::Get()->GetHeroClaim(0).m_pObject, &rBale)
                    << vWay.x << ", " << vWay.z << ": " << beside << ", " << away;
            }
}
