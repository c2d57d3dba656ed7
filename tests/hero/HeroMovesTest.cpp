#include "authoring/PathMap.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "render/CViewManager.h"
#include "tests/hero/HeroBox.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

#include <random>

namespace
{
constexpr CKVector3 k_vAhead = {1.0f, 0.0f, 0.0f};
constexpr std::array<f32, 4> k_afFrameRates = {15.0f, 30.0f, 60.0f, 144.0f};

// Lanes lead along x, six metres apart. Something may lie in the way on each, from x = 6 on.
class HeroYard : public HeroBox
{
public:
    static constexpr u32 k_ui32Lanes = 10;
    static constexpr u32 k_ui32Width = 6;
    static constexpr u32 k_ui32Length = 10;

    void SetGround(u32 a_ui32Lane, f32 a_fHeight, u32 a_ui32Length = k_ui32Length)
    {
        m_Ground.SetBlock(GetPlot(a_ui32Lane, a_ui32Length), a_fHeight);
    }
    // Whose top can be caught.
    CCollisionMeshBase& AddLedge(u32 a_ui32Lane, f32 a_fHeight, u32 a_ui32Length = k_ui32Length, u32 a_ui32First = 6)
    {
        const GroundMap::Area plot = GetPlot(a_ui32Lane, a_ui32Length, a_ui32First);
        m_Ground.SetKind(plot, GroundMap::Cell::Open);
        auto& rMesh = *m_Draft.New<CCollisionMeshBase>();
        GroundMap(plot.m_ui32Columns, plot.m_ui32Rows, 1.0f,
                  {static_cast<f32>(plot.m_ui32Column), a_fHeight, static_cast<f32>(plot.m_ui32Row)},
                  GroundMap::Cell::Open)
            .Build(rMesh);
        for (CCollisionMeshBase::Edge& rEdge : rMesh.m_aEdges)
            rEdge.m_fExtentA = rEdge.m_fExtentB = -a_fHeight;
        rMesh.m_ui16StateFlags = CCollisionMeshBase::k_MarkedLedge;
        m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(&rMesh);
        return rMesh;
    }
    void Open(f32 a_fFrameRate)
    {
        AddGround(m_Ground);
        Start();
        Pages().m_pClock->m_fTimeScale = 0.5f; // a frame takes 10 ms at least
        Pages().m_pSrvCamera->SetCamera(GetHero().m_pNode, 0.0f, true);
        m_fFrame = 1.0 / a_fFrameRate;
    }

    void GoToLane(u32 a_ui32Lane, f32 a_fX = 2.0f, f32 a_fHeight = 0.0f)
    {
        m_vWay = {};
        const f32 z = static_cast<f32>(a_ui32Lane * k_ui32Width) + 3.0f;
        GetHero().PlaceOnGround({a_fX, a_fHeight, z}, k_vAhead);
        GetHero().m_vWantedDirection = k_vAhead;
        Wait(0.2f);
    }
    // Along the ledge that he hangs from, round all corners.
    void Shuffle(bool a_bToRight, f32 a_fSeconds)
    {
        for (const f32 end = CKHkHeroBase::GetNow() + a_fSeconds; CKHkHeroBase::GetNow() < end;)
        {
            const CKVector3 vFacing = GetHero().m_vHangFacing;
            m_vWay = CKVector3{-vFacing.z, 0.0f, vFacing.x} * (a_bToRight ? 1.0f : -1.0f);
            Step();
        }
        Run({}, 0.2f);
    }
    void RunTo(f32 a_fX)
    {
        for (m_vWay = k_vAhead; GetHero().m_vPosition.x < a_fX;)
            Step();
    }
    void Run(const CKVector3& a_vWay, f32 a_fSeconds)
    {
        m_vWay = a_vWay;
        Wait(a_fSeconds);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 end = CKHkHeroBase::GetNow() + a_fSeconds; CKHkHeroBase::GetNow() < end - m_fFrame * 0.5;)
            Step();
    }
    void Jump()
    {
        m_bJumps = true;
        Step();
    }

    GroundMap m_Ground{24, k_ui32Lanes* k_ui32Width};

private:
    static GroundMap::Area GetPlot(u32 a_ui32Lane, u32 a_ui32Length, u32 a_ui32First = 6)
    {
        return {a_ui32First, a_ui32Lane * k_ui32Width + 1, a_ui32Length, k_ui32Width - 2};
    }

    // As if a player had done it.
    void Step()
    {
        CKHkQ4Hero& rHero = GetHero();
        const bool bGoes = m_vWay != CKVector3();
        rHero.m_Flags.Set(HeroMode::JumpPressed, m_bJumps);
        rHero.m_vInputDirection = m_vWay;
        if (bGoes)
            rHero.m_vWantedDirection = m_vWay;
        rHero.m_ui8InputSpeedLevel = bGoes ? 2 : 0;
        rHero.m_Move.m_fWantedSpeed = bGoes ? 5.5f : 0.0f;
        rHero.m_vStick = GetStick();
        rHero.m_Flags.Set(HeroSystem::InputRead);
        StepFrame(m_fFrame * 2.0);
        rHero.m_Flags.Clear(HeroMode::JumpPressed);
        m_bJumps = false;
    }
    // Of a player who sees where the ledge leads, however the camera has found room.
    CKVector3 GetStick()
    {
        const CKVector3 vPoint = GetHero().m_vHangPoint;
        const CKVector3 vFacing = GetHero().m_vHangFacing;
        const CKVector3 vRight = {-vFacing.z, 0.0f, vFacing.x};
        CKVector2 vHere;
        CKVector2 vThere;
        Pages().m_pViewManager->ProjectToScreen(vPoint, vHere, true);
        Pages().m_pViewManager->ProjectToScreen(vPoint + vRight * 0.1f, vThere, true);
        CKVector3 vAlong = {vThere.x - vHere.x, 0.0f, vThere.y - vHere.y};
        NormalizeVector3(vAlong);
        return CKVector3{vAlong.z, 0.0f, -vAlong.x} * DotVector3(m_vWay, vFacing) - vAlong * DotVector3(m_vWay, vRight);
    }

    f64 m_fFrame = k_fFrameTime;
    CKVector3 m_vWay;
    bool m_bJumps = false;
};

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

        // Along a wall that he leans against.
        yard.GetHero().PlaceOnGround({2.0f, 0.0f, 0.5f}, k_vAhead);
        yard.Run({0.7071f, 0.0f, -0.7071f}, 1.0f);
        const f32 start = yard.GetHero().m_vPosition.x;
        yard.Wait(2.0f);
        EXPECT_NEAR((yard.GetHero().m_vPosition.x - start) * 0.5f, 3.75f, 0.2f) << rate;
    }
}
TEST(HeroMovesTest, ALedgeLeadsOnInAllDirections)
{
    for (const f32 rate : k_afFrameRates)
    {
        SCOPED_TRACE(testing::Message() << rate << " frames a second");
        HeroYard yard;
        yard.AddLedge(0, 2.4f, 3);
        yard.AddLedge(1, 2.4f, 3);
        yard.AddLedge(1, 2.4f, 3, 12);
        yard.Open(rate);
        CKHkQ4Hero& rHero = yard.GetHero();

        // Round the block, which is 14 m long.
        for (const bool bToRight : {true, false})
        {
            yard.GoToLane(0);
            yard.RunTo(4.4f);
            yard.Jump();
            yard.Wait(0.8f);
            ASSERT_TRUE(rHero.IsClimbing());
            yard.Shuffle(bToRight, 5.0f);
            EXPECT_EQ(rHero.m_vHangFacing, (CKVector3{-1.0f, 0.0f, 0.0f})) << bToRight;
            EXPECT_NEAR(rHero.m_vPosition.y, 0.95f, 0.001f);
        }
        yard.Jump();
        yard.Wait(0.2f);
        EXPECT_NEAR(rHero.m_vPosition.y, 2.4f, 0.001f);

        // Off the edge again, down onto it, and let go.
        yard.Run(k_vAhead, 1.0f);
        yard.Run({}, 0.2f);
        EXPECT_TRUE(rHero.IsClimbing());
        EXPECT_EQ(rHero.m_vHangFacing, (CKVector3{-1.0f, 0.0f, 0.0f}));
        rHero.m_Flags.Set(HeroAction::GrabPressed);
        yard.Wait(0.1f);
        rHero.m_Flags.Clear(HeroAction::GrabPressed);
        yard.Wait(0.5f);
        EXPECT_EQ(rHero.m_vPosition.y, 0.0f);

        // From one wall to the other.
        yard.GoToLane(1, 10.5f);
        yard.Run(k_vAhead, 0.1f);
        yard.Jump();
        yard.Wait(0.8f);
        ASSERT_TRUE(rHero.IsClimbing());
        yard.Run(-k_vAhead, 0.1f);
        yard.Jump();
        yard.Wait(1.0f);
        EXPECT_TRUE(rHero.IsClimbing());
        EXPECT_NEAR(rHero.m_vPosition.x, 9.4f, 0.01f);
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
    yard.Run(k_vAhead, 0.2f);
    yard.Run({}, 1.0f);
    EXPECT_NEAR(rHero.m_vPosition.x, 5.8f, 0.05f);
    yard.Run(k_vAhead, 2.0f);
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
    striker.m_vPlace = rHero.m_vPosition + k_vAhead;
    rHero.QueueHit(&striker);
    yard.Wait(0.03f);
    EXPECT_LT(rHero.m_vPosition.x, 1.9f);
    EXPECT_EQ(rHero.m_vDirection, k_vAhead);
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
    rOther.PlaceOnGround({5.0f, 0.0f, 3.1f}, k_vAhead);
    ASSERT_TRUE(rOther.AttachToOwner(yard.GetGroup(), CKHeroAccess::k_AttachAlways));
    rOther.SetMovementOwnerDriven(true); // he doesn't step aside by himself
    yard.GoToLane(0);
    yard.Run(k_vAhead, 1.5f);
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
    rFriend.PlaceOnGround(yard.GetHero().m_vPosition - k_vAhead * 0.1f, k_vAhead);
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
    EXPECT_TRUE(rHero.PlaceOnGround(vStart, k_vAhead, false, true));
    EXPECT_NEAR(rHero.m_vPosition.y, 0.3f, 0.02f);
    EXPECT_FALSE(rHero.PlaceOnGround({8.0f, 0.0f, 3.0f}, k_vAhead, false, true));
    EXPECT_FALSE(rHero.PlaceOnGround({8.0f, 0.0f, 40.0f}, k_vAhead, false, true));
    EXPECT_EQ(rHero.m_vPosition.z, vStart.z);

    ASSERT_TRUE(rHero.PlaceOnGround({6.3f, 0.0f, 3.0f}, k_vAhead, false, true));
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
