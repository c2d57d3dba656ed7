// What lies on the way, and where one rests.

#include "core/CKShapes.h"
#include "levelobjects/CKHkSavePoint.h"
#include "render/CSGHotSpot.h"
#include "tests/sample/hill/HillStation.h"
#include "tests/support/Speaking.h"

TEST_F(HillStation, WhoeverRunsToTheCourtsGateGetsPastTheApples)
{
    constexpr f32 k_fChest = -5.0f;
    Build(
        [](Workshop& a_rShop)
        {
            AddCastle(a_rShop);
            AddHillLift(a_rShop.m_rWorld, a_rShop);
            AddHillBonuses(a_rShop);
            AddHillFinds(a_rShop);
        });
    m_bDraws = false;
    const Land land(GetLieOfHill);
    for (const auto& [vFrom, turn] :
         {std::pair(CKVector3{-34.5f, 0, -2.0f}, 135.0f), {{-35.2f, 0, 0}, 135.0f}, {{-33.0f, 0, -8.0f}, 45.0f}})
    {
        Begin(land.Drop(vFrom), GetBearing(turn));
        Go(GetBearing(turn), 4.0f);
        EXPECT_GT((k_fChest - GetPlace().z) * (vFrom.z - k_fChest), 1.0f) << vFrom.x << ", " << vFrom.z;
    }
}

TEST_F(HillStation, WhoeverFindsHoneyOrRestsHearsWhatForOnce)
{
    constexpr CKVector3 k_vHoney = {30.2f, 0, -12.6f};
    Build(
        [](Workshop& a_rShop)
        {
            AddHillLamps(a_rShop);
            AddHillBonuses(a_rShop);
        });
    const Land land(GetLieOfHill);
    CKVector3 vSeat;
    Get<CKHkSavePoint>().m_apSeats[0]->GetWorldPosition(vSeat);
    for (const auto& [vPlace, sWords] :
         {std::pair(land.Drop(k_vHoney), u"More honey"), {vSeat + k_vWorldUp * 0.1f, u"A rest!"}})
        for (const bool bFirst : {true, false})
        {
            Begin(land.Drop(GetHillWay(20.0f)).m_vPoint, {0, 0, 1});
            Go(k_vStay, 4.0f); // until all has been said
            Begin(vPlace, {0, 0, 1});
            bool bSaid = false;
            for (u32 i = 0; i < 40; ++i, bSaid |= IsSaid(sWords))
                Go(k_vStay, 0.1f);
            EXPECT_EQ(bSaid, bFirst) << vPlace.x;
        }
}
