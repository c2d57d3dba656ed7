#include "camera/CKCameraBeacon.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "mechanisms/CKHkHeroBall.h"
#include "tests/mechanisms/MecaMeadow.h"

TEST(EnemyTarget, IsWholeAfterARestartWhileItsSectorWasAway)
{
    constexpr CKVector3 k_vBefore = {5, 0, 10};
    constexpr i32 k_i32Whole = 4;
    MecaMeadow box;
    box.Add<CKHkHeroBall>({0, 0, 0});
    box.Add<CKHkEnemyTarget>({5, 1, 5}); // nothing watches its field
    box.Open();
    auto& rTarget = box.Get<CKHkEnemyTarget>();
    EXPECT_EQ(rTarget.TestPoint(nullptr, k_vBefore), k_i32Whole);
    for (u32 i = 0; i < rTarget.m_ui8MaxHitPoints; ++i)
    {
        rTarget.Hit(box.Get<CKHkHeroBall>());
        box.Wait(0.1f);
    }
    EXPECT_TRUE(rTarget.IsBeaten());
    box.Leave();
    box.Loop().Notify(1);
    box.Loop().OnLevelRestart();
    box.Return();
    EXPECT_EQ(rTarget.TestPoint(nullptr, k_vBefore), k_i32Whole);
}

TEST(EnemyTarget, TheViewForgetsItWithARestart)
{
    MecaMeadow box;
    box.Add<CKHkHeroBall>({0, 0, 0});
    auto& rDraft = *box.m_Draft.New<CKCameraBeacon>();
    rDraft.m_pNode = &box.AddNode({5, 1, 5});
    box.Add<CKHkEnemyTarget>({5, 1, 5}).m_pCameraBeacon = &rDraft;
    box.Open();
    const auto& rBeacon = *box.Get<CKHkEnemyTarget>().m_pCameraBeacon;
    box.Get<CKHkHeroBall>().m_ui32Flags |= CKHkHeroBall::k_Dribbled;
    box.Wait(0.1f);
    EXPECT_TRUE(rBeacon.m_ui8BeaconFlags & CKCameraBeacon::k_Active);
    box.Loop().OnLevelRestart();
    box.Wait(0.5f);
    EXPECT_FALSE(rBeacon.m_ui8BeaconFlags & CKCameraBeacon::k_Active);
}
