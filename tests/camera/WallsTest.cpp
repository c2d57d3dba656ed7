// The following camera on recorded ways among walls.

#include "authoring/Curves.h"
#include "camera/CKCamera.h"
#include "camera/CKCameraBoom.h"
#include "camera/CKCameraFollow.h"
#include "camera/CKCameraSector.h"
#include "render/CKSpline4.h"
#include "tests/camera/CameraBox.h"
#include "world/CCollisionMeshBase.h"

#include <string_view>

namespace
{
// Cells of a metre; the first line is z = 0.
constexpr std::string_view k_asMaze[] = {
    "..............................", //
    "..............................", //
    "..............................", //
    "..............................", //
    "..............................", //
    "..............................", //
    "......................#.......", //
    "..............................", //
    "####..######..................", //
    "####..######..................", //
    "####..######.......#.....#....", //
    "####..######..................", //
    "####..######..................", //
    "####..######..................", //
    "####..........................", //
    "####..........................", //
    "############......######......", //
    "############......######......", //
    "############......######......", //
    "############..................", //
    "############..................", //
    "############..................", //
};
constexpr u32 k_ui32Columns = k_asMaze[0].size();
constexpr u32 k_ui32Rows = std::size(k_asMaze);

bool IsInWall(const CKVector3& a_v)
{
    return a_v.x < 0 || a_v.z < 0 || a_v.x >= k_ui32Columns || a_v.z >= k_ui32Rows || a_v.y < 0 ||
           k_asMaze[u32(a_v.z)][u32(a_v.x)] == '#';
}

bool IsHidden(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    for (f32 share = 0.0f; share <= 1.0f; share += 1.0f / 128.0f)
        if (IsInWall(MixVector3(a_vFrom, a_vTo, share)))
            return true;
    return false;
}

struct Way
{
    CKVector3 GetPlace(f32 a_fTime) const
    {
        f32 left = a_fTime * m_fSpeed;
        for (std::size_t i = 1; i < m_aCorners.size(); ++i)
        {
            const CKVector3 vFrom = {m_aCorners[i - 1].x, 0, m_aCorners[i - 1].y};
            const CKVector3 vTo = {m_aCorners[i].x, 0, m_aCorners[i].y};
            const f32 length = DistanceVector3(vFrom, vTo);
            if (left < length)
                return MixVector3(vFrom, vTo, left / length);
            left -= length;
        }
        return {m_aCorners.back().x, 0, m_aCorners.back().y};
    }

    const char* m_szName;
    f32 m_fSpeed;
    std::vector<CKVector2> m_aCorners;
    u32 m_ui32Cuts = 0; // at the most
};

void PrintTo(const Way& a_rWay, std::ostream* a_pOut)
{
    *a_pOut << a_rWay.m_szName;
}

const Way k_aWays[] = {
    {"Alley", 5, {{15, 3}, {7, 4}, {5, 7}, {5, 14}, {6, 15}, {16, 15}}},
    {"AlleyBackwards", 7, {{16, 12}, {13, 15}, {6, 15}, {5, 14}, {5, 5}, {12, 3}}},
    {"AlongTheWall", 6, {{13, 2}, {12.4f, 7}, {12.4f, 21}}},
    {"BackToTheWall", 6, {{15, 7}, {15, 0.4f}, {25, 0.4f}, {29.6f, 0.4f}, {29.6f, 8}}},
    {"Pillars", 5, {{16, 7}, {18, 12}, {27, 12}, {27, 8}, {17, 8}}},
    {"AroundTheHouse", 6, {{17, 10}, {17, 20}, {25, 20}, {25, 15}, {15, 15}}, 1},
    {"HuggingTheHouse", 8, {{17.6f, 10}, {17.6f, 19.4f}, {24.4f, 19.4f}, {24.4f, 15.6f}, {15, 15.6f}}, 2},
    {"PastTheFixedCamera", 4, {{20, 13}, {27, 13.5f}, {27, 20}, {27.5f, 13}, {21, 13}}},
};

class WallsTest : public testing::TestWithParam<Way>
{
protected:
    static constexpr f32 k_fSeconds = 7.0f;
    static constexpr f32 k_fSampleTime = 0.1f;

    WallsTest()
    {
        GroundMap map(k_ui32Columns, k_ui32Rows);
        for (u32 row = 0; row < k_ui32Rows; ++row)
            for (u32 column = 0; column < k_ui32Columns; ++column)
                if (k_asMaze[row][column] == '#')
                    map.SetKind({column, row}, GroundMap::Cell::Solid);
        m_Box.AddGround(map);
        AddFixedCamera(m_Box.m_Draft, {29, 4, 21}, {26, -1, 15}, {30, 3, 22});
        m_Box.Start();
    }

    // The eye's places at the sample times. The frames add up to one sample time.
    std::vector<CKVector3> Drive(const std::vector<f32>& a_afFrames)
    {
        const Way& rWay = GetParam();
        CKSrvCamera& rService = m_Box.m_rService;
        m_Box.m_Target.ResetMatrix();
        m_Box.m_Target.SetPosition(rWay.GetPlace(0.0f));
        rService.OnLevelRestart();
        m_Box.Update(0.01f);

        constexpr f32 k_fArm = 5.7f;
        constexpr f32 k_fTurn =
            (CKCameraFollow::k_fSwingSpeed + CKCameraFollow::k_fDodgeSpeed + CKCameraFollow::k_fYieldSpeed) *
            k_fDegreesToRadians;
        const f32 topSpeed = rWay.m_fSpeed + std::hypot(CKCameraBoom::k_fTopSpeed, k_fTurn * k_fArm);
        std::vector<CKVector3> aSamples;
        u32 ui32Cuts = 0;
        for (f32 time = 0.0f; time < k_fSeconds - 0.001f; aSamples.push_back(rService.m_vEye))
            for (const f32 frame : a_afFrames)
            {
                time += frame;
                const CKVector3 vBefore = rService.m_vEye;
                m_Box.MoveTarget(rWay.GetPlace(time) - m_Box.m_Target.GetPosition());
                m_Box.Update(frame);
                const CKVector3 vHead = m_Box.m_Target.GetPosition() + k_vWorldUp * CKCameraFollow::k_fLookHeight;
                EXPECT_FALSE(IsHidden(vHead, rService.m_vEye)) << time;
                EXPECT_EQ(rService.TestSphereInFrustum({vHead, 0.0f}), CKSrvCamera::k_Inside) << time;
                ui32Cuts += rService.m_bCut;
                EXPECT_TRUE(rService.m_bCut || DistanceVector3(vBefore, rService.m_vEye) <= topSpeed * frame) << time;
            }
        EXPECT_LE(ui32Cuts, rWay.m_ui32Cuts);
        return aSamples;
    }

    CameraBox m_Box;
};
} // namespace

TEST_P(WallsTest, TheEyeSeesTheTargetAndKeepsItsLimitsAtEveryFrameRate)
{
    const std::vector<CKVector3> aAt100 = Drive(std::vector(10, k_fSampleTime / 10));
    for (const std::vector<f32>& rafFrames : {std::vector(3, k_fSampleTime / 3), {0.011f, 0.052f, 0.013f, 0.024f}})
    {
        const std::vector<CKVector3> aSamples = Drive(rafFrames);
        f32 offset = 0.0f; // on average
        for (std::size_t i = 0; i < aSamples.size(); ++i)
            offset += DistanceVector3(aSamples[i], aAt100[i]) / f32(aSamples.size());
        EXPECT_LT(offset, 0.3f);
    }
}

INSTANTIATE_TEST_SUITE_P(Ways, WallsTest, testing::ValuesIn(k_aWays));

// A hill behind, a low roof ahead, and a player who turns the view into both.
TEST(CameraGround, TheEyeStaysAboveSlopesAndBelowCeilings)
{
    CameraBox box;
    GroundMap ground(30, 20);
    ground.SetRamp({0, 0, 10, 20}, 10.0f, 0.0f);
    box.AddGround(ground);
    box.AddGround(GroundMap(10, 20, 1.0f, {20, 2, 0}, GroundMap::Cell::Open));
    box.Start({11, 0, 10});
    const CKVector3& rvEye = box.m_rService.m_vEye;
    for (u32 frame = 0; frame < 450; ++frame)
    {
        const bool bWalks = frame >= 150 && frame < 300;
        static_cast<StickGame*>(Pages().m_pGameManager)->m_vStick = bWalks ? CKVector2() : CKVector2{1, 0.2f};
        box.Play(0.02f, {bWalks ? 4.5f : 0.0f, 0, 0});
        EXPECT_GT(rvEye.y, std::max(10.0f - rvEye.x, 0.0f) + 0.1f) << frame;
        EXPECT_TRUE(rvEye.x < 20.0f || rvEye.y < 1.9f) << frame;
        EXPECT_FALSE(box.m_rService.m_bCut) << frame;
    }
    EXPECT_TRUE(box.m_rService.IsPointOccluded({25, 3, 10}));
    EXPECT_FALSE(box.m_rService.IsPointOccluded({25, 1, 10}));
}

TEST(CameraGround, TwoPlayersAreLookedDownOnWhereTheEyeHasNoRoom)
{
    CameraBox box;
    GroundMap ground(30, 30);
    ground.SetBlock({0, 0, 30, 8}, 3.0f);
    box.AddGround(ground);
    box.Start({15, 0, 11});
    CNode friendsNode;
    friendsNode.SetPosition({17, 0, 18});
    box.m_rService.SetFocusNode(&friendsNode);
    box.Play(3.0f);
    EXPECT_GT(box.m_rService.m_vEye.y, 3.0f);
    EXPECT_LT(box.m_rService.m_vEye.z, 6.0f);
    EXPECT_NEAR(HeadingAngleFromZ(box.m_rService.m_vAt), 0.0f, 0.2f);
    for (const CKVector3& vHero : {CKVector3{15, 1.3f, 11}, CKVector3{17, 1.3f, 18}})
        EXPECT_FALSE(box.m_rService.IsPointOccluded(vHero));
}

// One goes on round the bend below a hill that no eye looks over.
TEST(CameraGround, AFriendWhoStaysBehindAtABendIsSeenAsWellAsWhoRunsOn)
{
    CameraBox box;
    GroundMap ground(40, 40);
    ground.SetBlock({14, 0, 26, 16}, 25.0f);
    box.AddGround(ground);
    box.Start({11, 0, 13});
    CNode friendsNode;
    friendsNode.SetPosition({11, 0, 12});
    box.m_rService.SetFocusNode(&friendsNode);
    for (const f32 frame : {1.0f / 15.0f, 1.0f / 144.0f})
    {
        box.m_Target.SetPosition({11, 0, 13});
        box.m_Target.AlignAtAxisWithRight({0, 0, 1}, k_vWorldUp);
        box.m_rService.OnLevelRestart();
        box.m_rService.SetFocusNode(&friendsNode);
        box.Play(1.0f, {}, frame);
        f32 hidden = 0.0f;
        for (const CKVector3& vVelocity : {CKVector3{0, 0, 5}, {5, 0, 0}, {}})
            for (f32 time = 0.0f; time < 1.6f; time += frame)
            {
                box.Play(frame, vVelocity, frame);
                for (const CNode* pHero : {&box.m_Target, &friendsNode})
                    hidden += box.m_rService.IsPointOccluded(pHero->GetPosition() + k_vWorldUp) ? frame : 0.0f;
            }
        EXPECT_LT(hidden, 0.2f) << frame;
    }
}

TEST(CameraGround, AFriendRoundACornerIsSeenFromItsOtherSideBeforeLong)
{
    CameraBox box;
    GroundMap ground(40, 40);
    for (const u32 house : {0u, 20u}) // a lane between them, and a square before both
        ground.SetBlock({house, 16, house == 0 ? 16u : 20u, 24}, 25.0f);
    box.AddGround(ground);
    box.Start({18, 0, 14});
    CNode friendsNode;
    friendsNode.SetPosition({18, 0, 17.5f});
    for (const f32 frame : {1.0f / 15.0f, 1.0f / 144.0f})
    {
        box.m_Target.SetPosition({18, 0, 14});
        box.m_Target.AlignAtAxisWithRight({0, 0, -1}, k_vWorldUp);
        box.m_rService.OnLevelRestart();
        box.m_rService.SetFocusNode(&friendsNode);
        box.Play(1.0f, {}, frame);
        box.Play(1.4f, {5, 0, 0}, frame);
        box.Play(2.5f, {}, frame);
        for (const CNode* pHero : {&box.m_Target, &friendsNode})
            EXPECT_FALSE(box.m_rService.IsPointOccluded(pHero->GetPosition() + k_vWorldUp)) << frame;
    }
}

// He rests where the way turns off, and his friend stands beside a house.
TEST(CameraGround, TheWayOnIsShownUnlessThatLosesAFriend)
{
    CameraBox box;
    GroundMap ground(40, 40);
    ground.SetBlock({5, 17, 11, 13}, 25.0f);
    box.AddGround(ground);
    const CKVector3 avWay[] = {{18, 0, 2}, {18, 0, 12}, {20, 0, 15}, {36, 0, 15}};
    CKSpline4 curve;
    MakeCurveThrough(curve, avWay);
    AddCameraWay(box.m_Draft, curve, 2.0f);
    box.Start({18, 0, 9});
    CNode friendsNode;
    for (const f32 friends : {13.0f, 21.0f})
    {
        box.m_Target.SetPosition({18, 0, 9});
        box.m_Target.AlignAtAxisWithRight({0, 0, 1}, k_vWorldUp);
        friendsNode.SetPosition({18, 0, friends});
        box.m_rService.OnLevelRestart();
        box.m_rService.SetFocusNode(&friendsNode);
        box.Play(1.0f, {0, 0, 5});
        box.Play(1.0f);
        box.m_rService.ShowWayOn();
        box.Play(3.5f);
        EXPECT_EQ(box.m_rService.m_vAt.x > 0.5f, friends < 17.0f);
        for (const CNode* pHero : {&box.m_Target, &friendsNode})
            EXPECT_FALSE(box.m_rService.IsPointOccluded(pHero->GetPosition() + k_vWorldUp)) << friends;
    }
}

TEST(CameraGround, PostsDontMoveTheEye)
{
    CameraBox box;
    GroundMap ground(10, 10);
    ground.SetKind({5, 3}, GroundMap::Cell::Solid);
    box.AddGround(ground);
    CCollisionMeshBase& rMesh = *box.m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.front();
    rMesh.m_ui16Flags |= CCollisionMeshBase::k_Slender;
    box.Start({5.5f, 0, 7});
    EXPECT_TRUE(IsNear(box.m_rService.m_vEye, {5.5f, 2.4f, 1.5f}));
    EXPECT_FALSE(box.m_rService.IsPointOccluded({5.5f, 1.3f, 7}));
}

TEST(CameraGround, ATargetThatLeavesALedgeStaysInThePictureWithoutACut)
{
    constexpr f32 k_fLedge = 12.0f; // its height, and the z at which it ends
    CameraBox box;
    GroundMap ground(10, 40);
    ground.SetBlock({0, 0, 10, u32(k_fLedge)}, k_fLedge);
    box.AddGround(ground);
    box.Start();
    CKSrvCamera& rService = box.m_rService;
    for (const f32 frame : {0.01f, 1.0f / 30.0f})
        for (CKVector3 vVelocity : {CKVector3{0, 0, 2}, {0, 0, 6}, {0, 22, 6}}) // a step, a run, a springboard
        {
            SCOPED_TRACE(testing::Message() << frame << " s, " << vVelocity.y << " up, " << vVelocity.z << " on");
            box.m_Target.SetPosition({5, k_fLedge, k_fLedge + 0.4f - vVelocity.z * 0.5f});
            rService.OnLevelRestart();
            box.Update(frame);
            box.Play(0.5f, {0, 0, vVelocity.z}, frame);
            rService.StartJumpTracking();
            while (box.m_Target.GetPosition().y > 0.0f)
            {
                vVelocity.y = std::max(vVelocity.y - 25.0f * frame, -box.m_Target.GetPosition().y / frame - 0.01f);
                box.Play(frame, vVelocity, frame);
                const CKVector3 vHead = box.m_Target.GetPosition() + k_vWorldUp * CKCameraFollow::k_fLookHeight;
                ASSERT_FALSE(rService.m_bCut) << vHead.y;
                ASSERT_FALSE(rService.IsPointOccluded(vHead)) << vHead.y;
                ASSERT_EQ(rService.TestSphereInFrustum({vHead, 0.0f}), CKSrvCamera::k_Inside) << vHead.y;
            }
        }
}
