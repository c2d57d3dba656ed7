#include "authoring/PathMap.h"
#include "core/CKMessage.h"
#include "fx/effects/CKBlastSphere.h"
#include "tests/hero/HeroYard.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

#include <random>

namespace
{
// Run up, jump, and climb if a ledge is caught.
TEST(HeroMovesTest, HeightsAndGapsAreTheSameAtEveryFrameRate)
{
    struct Case
    {
        f32 m_fHeight;
        bool m_bMarked;
        bool m_bJumps;
        f32 m_fEnd; // where he stands then
    };
    const Case k_aCases[] = {
        {0.25f, false, false, 0.25f}, // a kerb
        {0.4f, false, false, 0.0f},   {1.2f, false, true, 1.2f}, {1.7f, false, true, 1.7f},
        {2.4f, false, true, 0.0f},    {1.9f, true, true, 1.9f},  {2.25f, true, true, 2.25f},
        {2.85f, true, true, 2.85f},   {3.2f, true, true, 0.0f},  {-3.0f, false, true, 0.0f}, // a gap of three metres
    };
    static_assert(std::size(k_aCases) == HeroYard::k_ui32Lanes);
    for (const f32 rate : k_afFrameRates)
    {
        HeroYard yard;
        for (u32 i = 0; i < std::size(k_aCases); ++i)
            if (k_aCases[i].m_bMarked)
                yard.AddLedge(i, k_aCases[i].m_fHeight);
            else
                yard.SetGround(i, k_aCases[i].m_fHeight, k_aCases[i].m_fHeight < 0.0f ? 3 : HeroYard::k_ui32Length);
        yard.Open(rate);
        for (u32 i = 0; i < std::size(k_aCases); ++i)
        {
            SCOPED_TRACE(testing::Message() << k_aCases[i].m_fHeight << " m high, " << rate << " frames a second");
            yard.GoToLane(i);
            yard.RunTo(k_aCases[i].m_fHeight < 0.0f ? 5.4f : 4.4f);
            if (k_aCases[i].m_bJumps)
                yard.Jump();
            yard.Wait(0.75f);
            if (yard.GetHero().IsClimbing())
            {
                yard.Run({}, 0.2f);
                yard.Jump();
            }
            yard.Run({}, 0.4f);
            EXPECT_NEAR(yard.GetHero().m_vPosition.y, k_aCases[i].m_fEnd, 0.01f);
            EXPECT_FALSE(yard.GetHero().IsInAir());
        }

        // Along a wall that he leans against, beyond his friends.
        yard.GetHero().PlaceOnGround({6.0f, 0.0f, 0.5f}, k_vAlong);
        yard.Run({0.7071f, 0.0f, -0.7071f}, 1.0f);
        const f32 start = yard.GetHero().m_vPosition.x;
        yard.Wait(2.0f);
        EXPECT_NEAR((yard.GetHero().m_vPosition.x - start) * 0.5f, 3.75f, 0.2f) << rate;
    }
}
// Somebody who strikes.
class Striker : public CKClass<Striker, CKBaseObject, 12, 1000>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        auto* pHit = a_rPayload.GetRecord<CKHitQuery>();
        if (a_ui16Message != k_MsgGetHit || !pHit)
            return k_NotHandled;
        pHit->m_fSpeed = 4.0f;
        pHit->m_fBrakeFactor = 1.0f;
        pHit->m_vSource = m_vPlace;
        return k_Handled;
    }

    CKVector3 m_vPlace;
};

TEST(HeroMovesTest, TheGroundCarriesStopsAndThrowsHim)
{
    HeroYard yard;
    yard.m_Ground.SetRamp({6, 1, 4, 4}, 0.0f, 6.0f); // too steep to stand on
    yard.SetGround(1, -6.0f);
    CNode& rPlatform = *yard.m_Draft.New<CNode>();
    rPlatform.SetPosition({8.0f, 0.5f, 15.0f});
    yard.m_Draft.m_pSceneRoot->AddChild(rPlatform);
    auto& rDeck = *yard.m_Draft.New<CDynamicGround>();
    GroundMap(3, 3, 1.0f, {-1.5f, 0.0f, -1.5f}, GroundMap::Cell::Open).Build(rDeck);
    rDeck.m_pReferenceNode = &rPlatform;
    yard.m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(&rDeck);
    yard.Open(30.0f);
    CKHkQ4Hero& rHero = yard.GetHero();

    yard.GoToLane(0, 9.0f, 4.5f);
    yard.Wait(2.0f);
    EXPECT_EQ(rHero.m_vPosition.y, 0.0f);
    EXPECT_LT(rHero.m_vPosition.x, 6.0f);

    // At a deep drop he stops, and steps back; only who goes on falls.
    yard.GoToLane(1);
    yard.RunTo(5.5f);
    yard.Run(k_vAlong, 0.2f);
    yard.Run({}, 1.0f);
    EXPECT_NEAR(rHero.m_vPosition.x, 5.8f, 0.05f);
    yard.Run(k_vAlong, 2.0f);
    EXPECT_EQ(rHero.m_vPosition.y, -6.0f);

    yard.GoToLane(2, 8.5f, 0.5f);
    CNode& rNode = static_cast<CNode&>(*rHero.m_GroundHit.m_pMesh->m_pReferenceNode);
    for (u32 i = 0; i < 30; ++i)
    {
        rNode.SetPosition(rNode.GetPosition() + CKVector3{0.1f, 0.05f, 0.0f});
        rNode.RotateInPlace(k_vWorldUp, 3.0f);
        rNode.UpdateWorldMatrix();
        yard.Wait(0.03f);
    }
    EXPECT_NEAR(DistanceVector3(rHero.m_vPosition, {11.0f, 2.0f, 14.5f}), 0.0f, 0.01f);
    EXPECT_NEAR(DistanceVector3(rHero.m_vDirection, {0.0f, 0.0f, -1.0f}), 0.0f, 0.01f);

    yard.GoToLane(3);
    Striker striker;
    striker.m_vPlace = rHero.m_vPosition + k_vAlong;
    rHero.QueueHit(&striker);
    yard.Wait(0.03f);
    EXPECT_LT(rHero.m_vPosition.x, 1.9f);
    EXPECT_EQ(rHero.m_vDirection, k_vAlong);
}

// Also while a blast of his own reaches both.
TEST(HeroMovesTest, NobodyRunsIntoAFriendWhoHoldsHisPlace)
{
    for (const f32 rate : k_afFrameRates)
        for (const bool bBlast : {false, true})
        {
            HeroYard yard;
            yard.Open(rate);
            yard.GoToLane(0, 8.0f);
            CKHkQ4Hero &rHero = yard.GetHero(), &rFriend = yard.GetHero(1);
            rFriend.PlaceOnGround(rHero.m_vPosition + k_vAlong * 1.2f, k_vAlong);
            rFriend.SetFollowerHold(true);
            yard.GetHero(2).SetFollowerHold(true);
            CKBlastSphere blast;
            blast.m_pOwner = bBlast ? &rHero : nullptr;
            blast.Start(rHero.m_vPosition, 2.0f, 0);
            yard.Run(k_vAlong, 0.5f);
            EXPECT_GT(rFriend.m_vPosition.x - rHero.m_vPosition.x, 0.5f) << rate << ", " << bBlast;
            blast.Release();
        }
}

// Somebody else moves his model, and lets him go.
TEST(HeroMovesTest, HeFollowsHisModelWhileAnOwnerPlacesIt)
{
    HeroYard yard;
    yard.Open(60.0f);
    CKHkQ4Hero& rHero = yard.GetHero();
    rHero.m_Flags.Set(HeroMode::OwnerPlaces);
    for (u32 i = 1; i <= 5; ++i)
    {
        rHero.m_pNode->SetPosition({3.0f + static_cast<f32>(i) * 0.1f, 0.0f, 4.0f});
        yard.Wait(0.01f);
        EXPECT_NEAR(rHero.m_vPosition.x, rHero.m_pNode->GetPosition().x, 0.001f);
    }
    EXPECT_NEAR(rHero.m_fSpeed, 6.0f, 0.1f);
    rHero.m_pNode->SetPosition({5.0f, 0.0f, 4.0f});
    rHero.m_Flags.Clear(HeroMode::OwnerPlaces);
    rHero.PlaceAtAnchor(nullptr, nullptr);
    EXPECT_EQ(rHero.m_vPosition, (CKVector3{5.0f, 0.0f, 4.0f}));
}

// They slip past each other.
TEST(HeroMovesTest, HeroesPushEachOtherAside)
{
    HeroYard yard;
    yard.Open(60.0f);
    CKHkQ4Hero& rOther = yard.GetHero(1);
    for (CKHkQ4Hero* pHero : {&yard.GetHero(), &rOther})
        Pages().m_pSrvCollision->EnableVolume(pHero->m_apCollisionVolumes[1]);
    rOther.PlaceOnGround({5.0f, 0.0f, 3.1f}, k_vAlong);
    ASSERT_TRUE(rOther.AttachToOwner(yard.GetGroup(), CKHeroAccess::k_AttachAlways));
    rOther.SetMovementOwnerDriven(true); // he doesn't step aside by himself
    yard.GoToLane(0);
    yard.Run(k_vAlong, 1.5f);
    EXPECT_GT(yard.GetHero().m_vPosition.x, 8.0f);
    EXPECT_GT(rOther.m_vPosition.z, 3.3f);
    EXPECT_LT(yard.GetHero().m_vPosition.z, 2.9f);
}

TEST(HeroMovesTest, NoFriendPushesAPlayerOverAnEdge)
{
    constexpr f32 k_fTop = 2.0f, k_fEdge = 16.0f;
    HeroYard yard;
    yard.SetGround(1, k_fTop);
    yard.Open(60.0f);
    CKHkQ4Hero& rFriend = yard.GetHero(1);
    for (CKHkQ4Hero* pHero : {&yard.GetHero(), &rFriend})
        Pages().m_pSrvCollision->EnableVolume(pHero->m_apCollisionVolumes[1]);
    yard.GoToLane(1, k_fEdge - 0.2f, k_fTop);
    rFriend.PlaceOnGround(yard.GetHero().m_vPosition - k_vAlong * 0.1f, k_vAlong);
    yard.Wait(0.5f);
    EXPECT_FLOAT_EQ(yard.GetHero().m_vPosition.y, k_fTop);
}

TEST(HeroMovesTest, FollowersKeepToThePathGraph)
{
    HeroYard yard;
    yard.SetGround(1, 0.3f);
    PathMap paths(yard.m_Draft);
    paths.AddArea({0.0f, 0.0f, 0.0f}, {24.0f, 4.0f, 30.0f});
    paths.AddBlock({8.0f, 0.0f, 3.0f}, 2.0f, 2.0f);
    yard.Open(60.0f);
    CKHkQ4Hero& rHero = yard.GetHero(1);

    // Nobody is put where nobody can stand.
    const CKVector3 vStart = {8.0f, 1.0f, 9.0f};
    EXPECT_TRUE(rHero.PlaceOnGround(vStart, k_vAlong, false, true));
    EXPECT_NEAR(rHero.m_vPosition.y, 0.3f, 0.02f);
    EXPECT_FALSE(rHero.PlaceOnGround({8.0f, 0.0f, 3.0f}, k_vAlong, false, true));
    EXPECT_FALSE(rHero.PlaceOnGround({8.0f, 0.0f, 40.0f}, k_vAlong, false, true));
    EXPECT_EQ(rHero.m_vPosition.z, vStart.z);

    ASSERT_TRUE(rHero.PlaceOnGround({6.3f, 0.0f, 3.0f}, k_vAlong, false, true));
    rHero.m_Flags.Clear(HeroMode::OffPath);
    CKVector3 vMove = {0.5f, 0.0f, 0.2f};
    CKVector3 vWanted = rHero.m_vPosition + vMove;
    rHero.KeepOnPathGraph(vMove, vWanted);
    EXPECT_TRUE(rHero.m_Flags.Has(HeroMode::PutOnPath));
    EXPECT_LT(vWanted.x, 6.8f);
    EXPECT_NEAR(vWanted.z, 3.2f, 0.001f);
}
// Whatever he does, he gets on.
TEST(HeroMovesTest, NobodyGetsStuckOrLeavesTheLand)
{
    HeroYard yard;
    yard.SetGround(0, 1.2f);
    for (const u32 lane : {1, 3})
    {
        yard.AddLedge(lane, 2.4f, 3);
        yard.AddLedge(lane, 3.4f, 3, 9); // right behind it
    }
    yard.SetGround(2, -2.0f, 3);
    yard.m_Ground.SetRamp({6, 25, 4, 4}, 0.0f, 6.0f);
    yard.SetGround(5, -6.0f);
    yard.AddLedge(6, 1.9f, 5);
    yard.Open(30.0f);
    const CKHkQ4Hero& rHero = yard.GetHero();

    std::minstd_rand random(1);
    const auto draw = [&](f32 a_fMost) { return std::uniform_real_distribution<f32>(0.0f, a_fMost)(random); };
    f32 heading = 0.0f;
    u32 still = 0;
    for (u32 i = 0; i < 400; ++i)
    {
        const CKVector3 vBefore = rHero.m_vPosition;
        heading = draw(1.0f) < 0.1f ? draw(k_fTwoPi) : heading + draw(3.0f) - 1.5f;
        yard.Run(draw(1.0f) < 0.85f ? CKVector3{std::cos(heading), 0.0f, std::sin(heading)} : CKVector3(), draw(0.6f));
        if (rHero.IsClimbing() && draw(1.0f) < 0.8f)
            yard.Shuffle(draw(1.0f) < 0.5f, draw(4.0f));
        else if (draw(1.0f) < 0.5f)
            yard.Jump();
        still = DistanceVector3(vBefore, rHero.m_vPosition) < 0.001f ? still + 1 : 0;
        ASSERT_LT(still, 15u) << i;
        ASSERT_TRUE(IsPointInBox({{24.0f, 9.0f, 60.0f}, {0.0f, -6.1f, 0.0f}}, rHero.m_vPosition)) << i;
        if (i % 40 == 39)
            yard.GoToLane(i / 40);
    }
}
} // namespace
