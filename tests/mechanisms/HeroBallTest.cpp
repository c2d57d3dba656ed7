// A ball on its way, at any frame rate.

#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/CKHkPlatform.h"
#include "render/CKDynamicBoundingSphere.h"
#include "tests/mechanisms/MecaMeadow.h"
#include "world/CKVolumeMask.h"

#include <array>

namespace
{
using platform::Key;
using Ball = CKHkHeroBall;
constexpr std::array k_afFrameRates = {15.0f, 30.0f, 60.0f, 144.0f};

class BallBox : public MecaMeadow
{
public:
    Ball& AddBall(const CKVector3& a_vPlace)
    {
        auto& rBall = Add<Ball>(a_vPlace);
        rBall.m_v3SpawnPoint = a_vPlace;
        rBall.m_ui32Flags |= Ball::k_Rolls | Ball::k_InPlayAtFirst;
        auto* pVolume = m_Draft.New<CKDynamicBoundingSphere>();
        pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Moving | CKBoundingVolumeBase::k_Swept;
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        pVolume->m_ui16VolumeMask = VolumeMask::k_Solid;
        pVolume->m_pOwner = &rBall;
        rBall.m_pNode->AddChild(*pVolume);
        rBall.m_pVolume = pVolume;
        Count(rBall.m_evSunk);
        Count(rBall.m_evPopped);
        return rBall;
    }
    // Its top rises by so much along z; its sides are walls.
    CDynamicGround& AddBlock(const CKVector3& a_vFoot, const CKVector3& a_vSize, f32 a_fRise = 0.0f)
    {
        CDynamicGround& rBlock = AddTop(AddNode(a_vFoot), 1.0f, a_vSize.y);
        const f32 x = a_vSize.x * 0.5f, z = a_vSize.z * 0.5f, low = a_vSize.y, high = low + a_fRise;
        rBlock.m_aVertices = {{-x, low, -z}, {x, low, -z}, {x, high, z}, {-x, high, z}};
        rBlock.m_aEdges = {{0, 1, -low, -low}, {1, 2, -low, -high}, {2, 3, -high, -high}, {3, 0, -high, -low}};
        rBlock.BuildIndex();
        return rBlock;
    }
    Ball& FindBall(f32 a_fX) // by where it begins
    {
        u32 i = 0;
        while (std::abs(Get<Ball>(i).m_v3SpawnPoint.x - a_fX) > 0.1f)
            ++i;
        return Get<Ball>(i);
    }
};

TEST(HeroBall, ComesToTheSamePlaceAtAnyFrameRate)
{
    constexpr f32 k_fStart = -12.0f;
    struct Lane // along z
    {
        const char* m_szName;
        CKVector3 m_vVelocity;
        void (*m_pBuild)(BallBox&, f32 a_fX);
        CKVector3 m_vEnd; // from its start
        bool m_bSinks = false;
    };
    const Lane k_aLanes[] = {
        {"free", {0, 0, 6}, [](BallBox&, f32) {}, {0, 0, 7.2f}},
        {"kerb",
         {0, 0, 6},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -8}, {3, 0.2f, 1});
         },
         {0, 0, 8.0f}},
        {"block",
         {0, 0, 6},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -8}, {3, 1.0f, 1});
         },
         {0, 0, 1.1f}},
        {"corner",
         {1.5f, 0, 5},
         [](BallBox& b, f32 x)
         {
             b.AddBlock({x, 0, -8}, {3, 1.0f, 1});
             b.AddBlock({x + 1.5f, 0, -11}, {0.4f, 1.0f, 5});
         },
         {0.4f, 0, 1.8f}},
        {"ramp",
         {0, 0, 5},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -7}, {3, 0.001f, 6}, 2.0f);
         },
         {0, 0, -0.4f}},
        {"shot",
         {0, 6, 8},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -4}, {3, 1.0f, 1});
         },
         {0, 0, 0.5f}},
        {"platform",
         {},
         [](BallBox& b, f32 x)
         {
             auto& rPlatform = b.Add<CKHkPlatform>({x, 0, k_fStart});
             rPlatform.m_apMeshes = {&b.AddTop(*rPlatform.m_pNode, 2.0f, 0.5f)};
             rPlatform.m_vStart = {x, 0, k_fStart};
             rPlatform.m_vTravel = {0, 0, 6};
             rPlatform.m_fLength = 6.0f;
             rPlatform.SetModes(CKHkPlatform::Mode::ToEnd, CKHkPlatform::Mode::ToEnd);
         },
         {0, 0, 6.0f}},
        {"water",
         {0, 0, 6},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -8}, {3, 0.001f, 3}).m_ui16Flags |= CCollisionMeshBase::k_Water;
         },
         {},
         true},
        {"pit",
         {0, 0, 6},
         [](BallBox& b, f32 x) {
             b.AddBlock({x, 0, -8}, {3, 0.001f, 3}).m_ui16StateFlags |= CCollisionMeshBase::k_Bottomless;
         },
         {},
         true},
    };
    for (const f32 rate : k_afFrameRates)
    {
        BallBox box;
        const auto getX = [&](u32 a_ui32Lane) { return -15.0f + 4.0f * f32(a_ui32Lane); };
        for (u32 i = 0; i < std::size(k_aLanes); ++i)
        {
            box.AddBall({getX(i), 0.0f, k_fStart});
            k_aLanes[i].m_pBuild(box, getX(i));
        }
        box.Open(rate);
        box.GetHero().PlaceAt({0, 0, 18}, {0, 0, 1});
        for (u32 i = 0; i < std::size(k_aLanes); ++i)
            if (k_aLanes[i].m_vVelocity != CKVector3())
                box.FindBall(getX(i)).AddImpulse(k_aLanes[i].m_vVelocity);
        box.Wait(0.5f);
        EXPECT_EQ(box.CountAllocations(), 0u);
        box.Wait(7.5f);
        for (u32 i = 0; i < std::size(k_aLanes); ++i)
        {
            const Ball& rBall = box.FindBall(getX(i));
            EXPECT_EQ(rBall.IsInPlay(), !k_aLanes[i].m_bSinks) << k_aLanes[i].m_szName;
            for (const u32 event : {2 * i, 2 * i + 1}) // sunk, popped
                EXPECT_EQ(box.CountEvents(event), k_aLanes[i].m_bSinks ? 1 : 0) << k_aLanes[i].m_szName;
            if (k_aLanes[i].m_bSinks)
                continue;
            const CKVector3 v = rBall.GetPosition() - CKVector3{getX(i), 0, k_fStart};
            EXPECT_LT(DistanceXZ(v, k_aLanes[i].m_vEnd), 0.35f)
                << k_aLanes[i].m_szName << " at " << rate << ": " << v.x << ", " << v.z;
            if (k_aLanes[i].m_vVelocity == CKVector3()) // it is carried, and doesn't roll
            {
                EXPECT_NEAR(rBall.m_pNode->GetWorldMatrix().up.y, rBall.GetRadius(), 0.01f);
            }
        }
    }
}

class HeroWithBall : public testing::TestWithParam<f32>
{
protected:
    void Open()
    {
        Ball& rBall = m_Box.AddBall({0, 0, 0});
        rBall.m_ui32Flags |= Ball::k_HandsControlOver | Ball::k_PassesUntouched;
        rBall.m_fControlAngle = 180.0f;
        rBall.m_fFollowFactor = 12.0f;
        rBall.m_fPassLead = 0.6f;
        m_Box.Open(GetParam());
        m_Box.LeaveFriends();
        TakeBall();
    }
    void TakeBall()
    {
        m_Box.GetHero(1).PlaceAt({12, 0, -12}, {0, 0, 1});
        m_Box.GetHero(2).PlaceAt({14, 0, -12}, {0, 0, 1});
        m_Box.GetHero().PlaceAt({0, 0, -1}, {0, 0, 1});
        const CKVector3 vSpot = {0, 0.45f, 0};
        GetBall().Respawn(&vSpot);
        m_Box.Wait(0.4f); // until he is seen
        ASSERT_EQ(GetBall().GetHolder(), &m_Box.GetHero());
        ASSERT_FALSE(HasButton());
    }
    Ball& GetBall() { return m_Box.FindBall(0.0f); }
    bool HasButton()
    {
        return !m_Box.GetHero().m_Flags.Has(HeroSystem::HitBlocked) &&
               !m_Box.GetHero().m_Flags.Has(HeroAux::ActionsDisabled);
    }

    BallBox m_Box;
};
INSTANTIATE_TEST_SUITE_P(FrameRates, HeroWithBall, testing::Values(15.0f, 30.0f, 144.0f));

TEST_P(HeroWithBall, KeepsItWhereverHeTurns)
{
    constexpr f32 k_fAhead = 1.06f;
    Open();
    for (const Key key : {Key::W, Key::D, Key::S, Key::W, Key::A, Key::D, Key::S})
    {
        PressKey(key);
        m_Box.Wait(0.8f);
        const CKVector3 vOffset = GetBall().GetPosition() - m_Box.GetHero().GetPosition();
        EXPECT_TRUE(GetBall().GetHolder());
        const f32 behind = m_Box.GetHero().GetSpeed() / GetParam(); // he moves after it
        EXPECT_NEAR(DotVector3(vOffset, m_Box.GetHero().GetDirection()), k_fAhead - behind, 0.15f);
        ReleaseKey(key);
        m_Box.Wait(0.1f);
    }
    m_Box.Wait(0.5f);
    TapKey(Key::Space);
    m_Box.Wait(0.3f);
    EXPECT_GT(GetBall().GetPosition().y, 0.8f); // it hops as well
    m_Box.Wait(1.5f);
    EXPECT_EQ(GetBall().GetHolder(), &m_Box.GetHero());
}

TEST_P(HeroWithBall, RunsPastALooseOne)
{
    constexpr f32 k_fLoose = 6.0f;
    m_Box.AddBall({k_fLoose, 0, 6});
    Open();
    const CKHkQ4Hero& rHero = m_Box.GetHero();
    PressKey(Key::W);
    m_Box.Wait(0.4f);
    const CKVector3 vAhead = rHero.GetDirection();
    const CKVector3 vSpot = rHero.GetPosition() + vAhead * 3.0f + CrossVector3(k_vWorldUp, vAhead) * 1.3f +
                            k_vWorldUp * GetBall().GetRadius();
    Ball& rLoose = m_Box.FindBall(k_fLoose);
    rLoose.Respawn(&vSpot);
    m_Box.Wait(1.2f);
    ReleaseKey(Key::W);
    EXPECT_GT(DotVector3(rHero.GetPosition() - vSpot, vAhead), 1.0f);
    EXPECT_LT(DistanceXZ(rLoose.GetPosition(), vSpot), 0.1f);
    EXPECT_EQ(GetBall().GetHolder(), &rHero);
    EXPECT_FALSE(HasButton());
}

TEST_P(HeroWithBall, KicksItAsFarAsHePressesLong)
{
    Open();
    for (const auto& [seconds, far] : {std::pair(0.05f, 9.0f), {0.5f, 18.0f}})
    {
        PressKey(Key::F);
        m_Box.Wait(seconds);
        ReleaseKey(Key::F);
        m_Box.Wait(8.0f);
        EXPECT_NEAR(GetBall().GetPosition().z, far, 1.5f);
        EXPECT_TRUE(HasButton());
        TakeBall();
    }
}

TEST_P(HeroWithBall, PassesToAFriendWhomThePlayerDrivesFromThenOn)
{
    Open();
    const CKVector3 vFriend = {1.5f, 0, 7};
    m_Box.GetHero(1).PlaceAt(vFriend, {0, 0, -1});
    m_Box.Wait(0.5f);
    TapKey(Key::F);
    m_Box.Wait(1.4f);
    EXPECT_LT(DistanceXZ(GetBall().GetPosition(), vFriend), 1.6f);
    EXPECT_EQ(GetBall().GetHolder(), &m_Box.GetHero(1));
    EXPECT_TRUE(m_Box.GetHero(1).IsControlled());
    EXPECT_TRUE(HasButton());
}

TEST_P(HeroWithBall, CanStrikeAgainHoweverHeLosesIt)
{
    Open();
    const std::pair<const char*, std::function<void()>> k_aWays[] = {
        {"popped", [&] { GetBall().Pop(); }},
        {"carried away", [&] { GetBall().SetCarried(true); }},
        {"hit",
         [&] {
             m_Box.GetHero().ApplyKnockBack({4, 3, 1}, {0, 0, 3}, CKHitQuery::Facing::AsHeStands, false);
         }},
        {"put elsewhere",
         [&] {
             m_Box.GetHero().PlaceAt({-9, 0, -9}, {0, 0, 1});
         }},
        {"switched",
         [&]
         {
             m_Box.GetGroup().SwitchControl(0, 1, {.m_bAtOnce = true});
             m_Box.Wait(0.2f);
             EXPECT_TRUE(HasButton());
             m_Box.GetGroup().SwitchControl(1, 0, {.m_bAtOnce = true});
             GetBall().SetHidden(true);
         }},
        {"left with its sector",
         [&]
         {
             m_Box.Leave();
             EXPECT_TRUE(HasButton());
             m_Box.Return();
             GetBall().SetHidden(true);
         }},
    };
    for (const auto& [szName, lose] : k_aWays)
    {
        SCOPED_TRACE(szName);
        lose();
        m_Box.Wait(0.2f);
        EXPECT_TRUE(HasButton());
        TakeBall();
    }
}
} // namespace
