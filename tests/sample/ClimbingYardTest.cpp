// The yard of the proving grounds, climbed with keys.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "engine/CKCoreManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CSGHotSpot.h"
#include "sample/levels/grounds/Grounds.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"
#include "world/CDynamicGround.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;

// Seen from above, as the yard is laid out.
constexpr CKVector3 k_vIn = {0, 0, -1}, k_vOut = {0, 0, 1}, k_vRight = {1, 0, 0}, k_vLeft = {-1, 0, 0};
constexpr CKVector3 k_vStay = {};

class ClimbingYard : public Climber
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, MakeGreen(0.0f),
                       [](Workshop& a_rShop)
                       {
                           AddClimbingYard(a_rShop, {});
                           a_rShop.AddHeroes({{0, 0, 12.0f}, 180.0f});
                           a_rShop.Finish();
                       });
        Start();
    }
};

struct Move
{
    CKVector3 m_vWay;
    f32 m_fSeconds;
    std::optional<Key> m_Tap = {}; // as he sets out
};
constexpr Key k_Jump = Key::Space, k_LetGo = Key::E;
} // namespace

TEST_F(ClimbingYard, IsClimbedAtEveryFrameRate)
{
    struct Case
    {
        const char* m_szName;
        CKVector3 m_vFrom;
        std::vector<Move> m_aMoves; // the first one tells where he looks
        CKVector3 m_vEnd;
        f32 m_fHighest;
        f32 m_fNear = 0.5f; // along the ground
    };
    const Case k_aCases[] = {
        {"kerb", {0, 0, 9}, {{k_vIn, 1.0f}, {k_vStay, 0.5f}}, {0, 0, 3.6f}, 0.25f},
        {"block", {4.2f, 0, 8}, {{k_vIn, 0.3f}, {k_vIn, 0.35f, k_Jump}, {k_vStay, 0.6f}}, {4.2f, 1.2f, 4.2f}, 1.51f},
        {"drum",
         {8.2f, 0, 9},
         {{k_vIn, 0.3f}, {k_vIn, 0.35f, k_Jump}, {k_vStay, 1.5f}, {k_vRight, 1.5f}},
         {15, 0, 5},
         3.28f,
         2.0f},
        {"ledge",
         {-8.2f, 0, 9},
         {{k_vIn, 0.3f}, {k_vIn, 0.7f, k_Jump}, {k_vStay, 0.4f}, {k_vStay, 0.9f, k_Jump}},
         {-8.2f, 2.4f, 5.7f},
         2.4f},
        {"down again",
         {-8.2f, 2.4f, 5.7f},
         {{k_vIn, 0.35f}, {k_vStay, 1.0f}, {k_vStay, 0.6f, k_LetGo}},
         {-8.2f, 0, 4.7f},
         2.4f},
        {"high ledge, with a jump in the air",
         {-8.2f, 0, 4.4f},
         {{k_vIn, 0.1f}, {k_vIn, 0.3f, k_Jump}, {k_vIn, 0.7f, k_Jump}, {k_vStay, 0.4f}, {k_vStay, 0.9f, k_Jump}},
         {-8.2f, 3.6f, 2.5f},
         3.6f},
        {"two storeys",
         {-8.2f, 0, 1},
         {{k_vIn, 0.1f},
          {k_vIn, 0.7f, k_Jump},
          {k_vStay, 0.4f},
          {k_vStay, 0.5f, k_Jump},
          {k_vStay, 0.9f, k_Jump},
          {k_vStay, 0.9f, k_Jump}},
         {-8.2f, 3.2f, -1.4f},
         3.2f},
        {"from wall to wall",
         {-1.8f, 0, -0.4f},
         {{k_vRight, 0.05f},
          {k_vRight, 0.3f, k_Jump},
          {k_vRight, 0.7f, k_Jump},
          {k_vStay, 0.3f},
          {k_vLeft, 0.1f},
          {k_vLeft, 0.9f, k_Jump},
          {k_vStay, 0.3f},
          {k_vStay, 0.9f, k_Jump}},
         {-3.45f, 3.4f, -0.4f},
         3.4f},
        {"over the pit",
         {-9.8f, 2.4f, -7.9f},
         {{k_vRight, 0.45f}, {k_vRight, 0.6f, k_Jump}, {k_vStay, 0.5f}},
         {-3.8f, 2.4f, -7.9f},
         3.91f},
        {"slide", {4.1f, 2.4f, -7.9f}, {{k_vRight, 0.5f}, {k_vStay, 2.0f}}, {8.8f, 0, -7.9f}, 2.4f},
    };
    for (const f32 rate : {15.0f, 30.0f, 60.0f, 144.0f})
    {
        SetFrameRate(rate);
        for (const Case& rCase : k_aCases)
        {
            SCOPED_TRACE(testing::Message() << rCase.m_szName << ", " << rate << " frames a second");
            Begin(rCase.m_vFrom, rCase.m_aMoves.front().m_vWay);
            for (const Move& rMove : rCase.m_aMoves)
            {
                if (rMove.m_Tap)
                    TapKey(*rMove.m_Tap);
                Go(rMove.m_vWay, rMove.m_fSeconds);
            }
            EXPECT_NEAR(GetPlace().y, rCase.m_vEnd.y, 0.01f);
            EXPECT_LT(DistanceXZ(GetPlace(), rCase.m_vEnd), rCase.m_fNear) << GetPlace().x << ", " << GetPlace().z;
            EXPECT_NEAR(m_fHighest, rCase.m_fHighest, 0.02f);
        }
    }
}

// Along each wall of an L and of a block, round all corners.
TEST_F(ClimbingYard, LedgesLeadAllTheWayRound)
{
    for (const f32 rate : {15.0f, 30.0f, 60.0f, 144.0f})
        for (const auto& [vFrom, seconds] : {std::pair(CKVector3{3.5f, 0, 0}, 11.2f), {CKVector3{8.7f, 0, 2.6f}, 5.2f}})
            for (const f32 side : {1.0f, -1.0f})
            {
                SCOPED_TRACE(testing::Message() << "from " << vFrom.x << " to " << side << ", " << rate << " a second");
                SetFrameRate(rate);
                Begin(vFrom, k_vIn);
                TapKey(k_Jump);
                Go(k_vIn, 0.8f);
                Go(k_vStay, 0.3f);
                ASSERT_TRUE(GetHero().IsClimbing());
                const CKVector3 vStart = GetPlace();
                f32 time = 0.0f;
                for (f32 farthest = 0.0f; time < 15.0f && !(farthest > 1.0f && DistanceXZ(vStart, GetPlace()) < 0.1f);
                     time += m_fFrame)
                {
                    Shuffle(side);
                    farthest = std::max(farthest, DistanceXZ(vStart, GetPlace()));
                }
                EXPECT_NEAR(time, seconds, 0.5f);
            }
}

TEST_F(ClimbingYard, FollowersJumpOntoBlocksAndDownAgain)
{
    for (const u32 i : {1u, 2u})
        GetHero(i).SetFollowerHold(false);
    for (const CKVector3& vPlace : {CKVector3{4.2f, 1.2f, 4.3f}, {4.2f, 0, 9}, {4.1f, 2.4f, -7.9f}, {1.5f, 0, -4.5f}})
    {
        Begin(vPlace, k_vIn);
        Go(k_vStay, 5.0f);
        for (const u32 i : {1u, 2u})
        {
            EXPECT_NEAR(GetHero(i).GetPosition().y, GetHero().GetPosition().y, 0.05f) << i;
            EXPECT_LT(DistanceXZ(GetHero(i).GetPosition(), GetHero().GetPosition()), 3.0f) << i;
        }
    }
}

TEST_F(ClimbingYard, AFerryCarriesHimOver)
{
    m_bDraws = true;
    const auto isAboard = [&] { return IsA<CDynamicGround>(GetHero().GetStandingObject()); };
    Begin({-3.4f, 2.4f, -7.9f}, k_vRight);
    for (u32 i = 0; i < 40 && !isAboard(); ++i)
        Go(k_vRight, 0.05f);
    Go(k_vRight, 0.1f);
    ASSERT_TRUE(isAboard());
    Go(k_vStay, 9.0f); // and not back again
    ASSERT_TRUE(isAboard());
    EXPECT_GT(GetPlace().x, 1.0f);
    TapKey(k_Jump);
    Go(k_vRight, 0.4f);
    Go(k_vStay, 0.5f);
    EXPECT_NEAR(GetPlace().y, 2.4f, 0.01f);
    EXPECT_GT(GetPlace().x, 2.85f);
    EXPECT_FALSE(isAboard());
}

// At a walk and at a run. While a foot is down, it stays where it is.
TEST_F(ClimbingYard, FeetLandWhenTheyAreHeard)
{
    m_bDraws = true; // bones move with the picture
    VirtualPad pad;
    Begin({14, 0, 14}, k_vIn);
    const CKHkHeroBase& rHero = GetHero().Self();
    const CKSound& rStep = *GetListItem(rHero.m_pSoundList, 0);
    for (const f32 amount : {0.5f, 1.0f})
    {
        pad.Move(platform::PadAxis::LeftY, -amount);
        Go(k_vStay, 0.8f);
        std::array<CKVector3, 2> avBefore;
        u32 ui32Steps = 0;
        for (u32 i = 0; i < 72; ++i)
        {
            Go(k_vStay, m_fFrame);
            for (const u32 right : {0u, 1u})
            {
                CKVector3 vFoot;
                rHero.FindAnchor(right ? HeroAnchor::RightFoot : HeroAnchor::LeftFoot)->GetWorldPosition(vFoot);
                const f32 height = vFoot.y - rHero.m_vPosition.y;
                if (rHero.m_Flags.Has(right ? HeroState::RightStep : HeroState::LeftStep))
                {
                    ++ui32Steps;
                    EXPECT_LT(height, 0.05f);
                    EXPECT_TRUE(rStep.IsPlaying());
                }
                const f32 slid = i > 0 && height < 0.005f ? DistanceXZ(vFoot, avBefore[right]) : 0.0f;
                EXPECT_LT(slid, 0.5f * m_fFrame);
                avBefore[right] = vFoot;
            }
        }
        EXPECT_GE(ui32Steps, 3u);
    }
}

// Halfway up a ledge.
TEST_F(ClimbingYard, WhoeverClimbsIsFreedByAScene)
{
    Begin({8.7f, 0, 2.6f}, k_vIn);
    TapKey(k_Jump);
    Go(k_vIn, 0.8f);
    Go(k_vStay, 0.3f);
    TapKey(k_Jump);
    Go(k_vStay, 0.3f);
    ASSERT_TRUE(GetHero().IsClimbing());
    Pages().m_pCoreManager->SetObjectHeld(GetHero(), &GetHero(), true);
    EXPECT_FALSE(GetHero().IsClimbing());
    EXPECT_FALSE(Pages().m_pSrvCamera->m_ui32Flags & CKSrvCamera::k_HeroHangs);
    Go(k_vStay, 0.5f);
    Pages().m_pCoreManager->SetObjectHeld(GetHero(), &GetHero(), false);
    Go(k_vStay, 0.3f);
    EXPECT_NEAR(GetPlace().y, 2.4f, 0.01f);
    EXPECT_TRUE(GetHero().GetStandingObject());
    TapKey(k_Jump);
    Go(k_vStay, 0.1f);
    EXPECT_TRUE(GetHero().IsInAir());
}
