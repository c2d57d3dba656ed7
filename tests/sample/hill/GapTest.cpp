// The gap with its planks and its bridge.

#include "game/CKQ4GameManager.h"
#include "mechanisms/CKHkButterflyBridge.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "tests/sample/hill/HillStation.h"

TEST_F(HillStation, ThePlanksHoldWhoeverRuns)
{
    constexpr f32 k_fOnTop = Hill::k_fChapel + 3.2f, k_fZ = 41.4f;
    constexpr CKVector3 k_vOn = {-1, 0, 0};
    Build(AddGap);
    Begin({-0.5f, k_fOnTop, k_fZ}, k_vOn);
    Go(k_vOn, 1.0f);
    Go(k_vStay, 3.0f);
    EXPECT_LT(GetPlace().y, Hill::k_fChapel);
    const auto& rBridge = Get<CKHkButterflyBridge>();
    EXPECT_EQ(rBridge.GetState(), CKHkBridgeBase::k_Retracted);
    Go(k_vStay, 6.0f);
    for (u32 plank = 0; plank < 3; ++plank)
        EXPECT_TRUE(Get<CKHkCrumblyZone>(plank).IsWhole()) << plank;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    Go(k_vStay, 0.3f);
    GetHero(1).PlaceAt({-6.0f, Hill::k_fChapel - Hill::k_fGapDepth, 40.0f}, k_vOn);
    Begin({-0.5f, k_fOnTop, k_fZ}, k_vOn);
    Go(k_vOn, 1.9f);
    EXPECT_NEAR(GetPlace().y, k_fOnTop, 0.2f);
    Go(k_vStay, 7.0f);
    EXPECT_TRUE(rBridge.IsExtended());
    EXPECT_NEAR(GetHero(1).GetPosition().y, Hill::k_fChapel, 0.1f) << "who has fallen is lifted";
    for (const f32 x : {-3.5f, -6.5f, -9.8f})
    {
        Begin({x, k_fOnTop, 39.2f}, {0, 0, -1});
        Go({0, 0, -1}, 1.2f);
        EXPECT_NEAR(GetPlace().y, Hill::k_fChapel, 0.1f) << "beside the bridge nobody falls, " << x;
        EXPECT_LT(GetPlace().z, 37.0f) << x;
    }

    // Whoever falls from now on gets up on the far side as well.
    Begin({-5.5f, Hill::k_fChapel - Hill::k_fGapDepth, 31.2f}, k_vOn);
    Go(k_vOn, 2.0f);
    EXPECT_NEAR(GetPlace().y, Hill::k_fChapel, 0.4f) << GetPlace().x;

    // His friend's player stays behind, farther away than one picture shows.
    GetHero(1).PlaceAt({8.0f, Hill::k_fChapel, Hill::k_fWay}, k_vOn);
    Begin({-0.5f, k_fOnTop, k_fZ}, k_vOn);
    Go(k_vOn, 1.9f);
    EXPECT_NEAR(GetPlace().y, k_fOnTop, 0.2f);
    EXPECT_TRUE(GetHero(1).IsControlled());
}

TEST_F(HillStation, WhoeverHasFallenIntoTheGapGetsOut)
{
    constexpr CKVector3 k_vBack = {1, 0, 0};
    Build(
        [](Workshop& a_rShop)
        {
            AddGap(a_rShop);
            AddWalledUpVault(a_rShop);
        });
    const f32 floor = Hill::k_fChapel - Hill::k_fGapDepth;
    for (const f32 z : {38.7f, 33.8f, 41.4f})
    {
        Begin({-5.5f, floor, z}, k_vBack);
        Go(k_vBack, 1.5f);
        const CKVector3 vCorner = GetPlace();
        Go(k_vBack * -1.0f, 1.0f);
        EXPECT_LT(GetPlace().x, vCorner.x - 2.0f)
            << "caught at " << vCorner.x << ", " << vCorner.y << ", " << vCorner.z;
    }
    Go({0, 0, -1}, 2.5f); // along the wall
    Go(k_vBack, 2.5f);
    EXPECT_GT(GetPlace().y, Hill::k_fChapel - 1.0f) << GetPlace().x << ", " << GetPlace().z;

    // A cracked wall gives way to blows, and there is something behind it.
    Begin({-6.0f, floor, Hill::k_fWay}, k_vBack);
    for (u32 blow = 0; blow < 6; ++blow)
    {
        TapKey(Key::F);
        Go(k_vStay, 0.5f);
    }
    Go(k_vBack, 1.0f);
    EXPECT_GT(GetPlace().x, -4.2f);
    for (u32 jump = 0; jump < 4; ++jump)
    {
        TapKey(Key::Space);
        Go({1, 0, -1}, 0.4f);
    }
    Go(k_vBack * -1.0f, 1.0f);
    EXPECT_LT(GetPlace().x, -5.0f) << "he has jumped into the bank";
}
