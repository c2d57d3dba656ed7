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

TEST_F(BaleField, WhoeverRunsAgainstABaleIsOfferedIt)
{
    constexpr f32 k_fAway = 1.6f;
    const CKHkPushStack& rBale = FindBale({0.5f, 0, 11.5f});
    const CKVector3 vMiddle = rBale.GetFoot() - k_vWorldUp * m_fGround;
    for (const CKVector3& vWay : {CKVector3{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        for (const auto& [beside, slant] :
             {std::pair(-0.4f, 0.0f), {0.0f, 0.0f}, {0.4f, 0.0f}, {0.0f, 0.4f}, {-1.0f, 0.6f}, {-1.0f, 1.0f}})
        {
            const CKVector3 vAside = CrossVector3(vWay, k_vWorldUp), vRun = GetUnit(vWay + vAside * slant);
            Begin(vMiddle - vWay * k_fAway + vAside * beside, vRun);
            Go(vRun, 0.5f);
            EXPECT_EQ(CKQ4GameManager::Get()->GetHeroClaim(0).m_pObject, &rBale)
                << vWay.x << ", " << vWay.z << ": " << beside << ", " << slant;
        }
}
