#include "camera/CKSrvCamera.h"
#include "authoring/Curves.h"
#include "camera/CKCamera.h"
#include "camera/CKCameraBeacon.h"
#include "camera/CKCameraPath.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTaskWay.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKAngles.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "engine/CKGameModule.h"
#include "engine/CKMessages.h"
#include "platform/gfx/Camera.h"
#include "render/CKSpline4.h"
#include "render/CViewManager.h"
#include "tests/camera/CameraBox.h"

namespace
{
constexpr CKVector3 k_vBehind = {0.0f, 2.4f, -5.5f};
constexpr CKVector3 k_vHead = {0.0f, 1.3f, 0.0f};

class Holder : public CKClass<Holder, CKHkBase, 2, 2001>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload&) override
    {
        m_ui32Releases += a_ui16Message == 0xC46;
        return 0;
    }

    u32 m_ui32Releases = 0;
};

class CKSrvCameraTest : public testing::Test, public CameraBox
{
protected:
    ~CKSrvCameraTest() override { m_rService.m_Holders.Set(m_Holder, false); }

    void Hold(CKCameraTrackBase& a_rCamera, f32 a_fSeconds)
    {
        m_rService.m_Holders.Set(m_Holder, true);
        m_rService.RequestCamera(&a_rCamera, a_fSeconds);
        Update(0.02f);
    }
    void RunAhead(f32 a_fSpeed, f32 a_fSeconds) // as the picture has it
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += 0.02f)
            Play(0.02f, GetHeadingVector(HeadingAngleFromZ(m_rService.m_vAt)) * a_fSpeed);
    }

    const CKVector3& m_rvEye = m_rService.m_vEye;
    Holder m_Holder;
};
} // namespace

TEST_F(CKSrvCameraTest, StartsWithACutBehindTheTargetAndFillsThePicture)
{
    EXPECT_EQ(m_rService.GetBackgroundFogDensity(), 100.0f);
    Start({10, 0, 20});
    EXPECT_TRUE(IsNear(m_rvEye, CKVector3{10, 0, 20} + k_vBehind));
    EXPECT_EQ(m_rService.GetFogDensity(), 0.002f);

    // The planes are the edges of what the renderer draws: left, right, bottom, top.
    const CKVector2 avEdges[] = {{0.0f, 0.5f}, {1.0f, 0.5f}, {0.5f, 1.0f}, {0.5f, 0.0f}};
    for (u32 i = 0; i < 4; ++i)
    {
        const CKRay ray = Pages().m_pViewManager->ScreenPointToRay(
            {avEdges[i].x * f32(m_Config.m_i32Width), avEdges[i].y * f32(m_Config.m_i32Height)});
        const CKVector3 vEdge = ray.m_vOrigin + ray.m_vDirection * 0.02f;
        const CKVector3& vOut = m_rService.m_aPlanes[1 + i].m_vNormal;
        EXPECT_EQ(m_rService.GetFrustumPlaneMask({vEdge, 0.1f}), 2u << i);
        EXPECT_EQ(m_rService.TestSphereInFrustum({vEdge, 0.1f}), CKSrvCamera::k_Crossing);
        EXPECT_EQ(m_rService.TestSphereInFrustum({vEdge + vOut * 0.2f, 0.1f}), CKSrvCamera::k_Outside);
        EXPECT_EQ(m_rService.TestSphereInFrustum({vEdge + vOut * 0.2f, 0.1f}, i), CKSrvCamera::k_Inside);
    }

    m_Target.SetPosition({50, 0, 0});
    Pages().m_pGameManager->FreezeWorld();
    StepFrame();
    EXPECT_TRUE(IsNear(m_rvEye, CKVector3{10, 0, 20} + k_vBehind));
    Pages().m_pGameManager->UnfreezeWorld();
    StepFrame();
    EXPECT_TRUE(m_rService.m_bCut);
    EXPECT_TRUE(IsNear(m_rvEye, CKVector3{50, 0, 0} + k_vBehind));
}

TEST_F(CKSrvCameraTest, SwingsBehindARunnerUnlessHeComesTowardsItOrHangs)
{
    Start();
    Play(2.0f, {0, 0, -5});
    EXPECT_NEAR(m_rService.m_vAt.x, 0.0f, 0.001f);
    m_rService.m_ui32Flags |= CKSrvCamera::k_HeroHangs;
    Play(1.0f, {5, 0, 0});
    EXPECT_NEAR(m_rService.m_vAt.x, 0.0f, 0.001f);
    m_rService.m_ui32Flags &= ~CKSrvCamera::k_HeroHangs;
    Play(12.0f, {5, 0, 0});
    EXPECT_TRUE(IsNear(m_rvEye - m_Target.GetPosition(), {-5.5f, 2.4f, 0}, 0.1f));
}

// Whichever way he faces, the view comes after him by the short way.
TEST_F(CKSrvCameraTest, FollowsARunnerRoundAndRoundWithoutAJump)
{
    constexpr f32 k_fFrame = 0.02f;
    Start();
    for (const f32 side : {1.0f, -1.0f})
    {
        f32 fastest = 0.0f;
        f32 turned = 0.0f;
        for (f32 time = 0.0f; time < 80.0f; time += k_fFrame)
        {
            const CKVector3 vBefore = m_rService.m_vAt;
            Play(k_fFrame, {5.0f * std::sin(side * time * 0.25f), 0.0f, 5.0f * std::cos(time * 0.25f)}, k_fFrame);
            const f32 turn = GetHeadingDelta(vBefore, m_rService.m_vAt);
            fastest = std::max(fastest, std::abs(WrapAngleSigned(turn)));
            turned += WrapAngleSigned(turn);
        }
        EXPECT_LT(fastest, 3.0f * k_fFrame);
        EXPECT_GT(std::abs(turned), 2.0f * k_fTwoPi);
    }
}

// Their sticks turn with the view.
TEST_F(CKSrvCameraTest, HardlyTurnsForStepsHitherAndThither)
{
    Start();
    CNode second;
    for (const bool bTwo : {false, true})
    {
        m_rService.SetFocusNode(bTwo ? &second : nullptr);
        m_Target.ResetMatrix();
        m_rService.OnLevelRestart();
        Update(0.02f);
        f32 farthest = 0.0f;
        for (u32 step = 0; step < 12; ++step)
            for (u32 frame = 0; frame < 30; ++frame)
            {
                const f32 way = step % 2 == 0 ? 0.1f : -0.1f;
                second.SetPosition(second.GetPosition() + CKVector3{0, 0, way});
                Play(0.02f, {way * 50.0f, 0, 0});
                farthest = std::max(farthest, std::abs(m_rService.m_vAt.x));
            }
        EXPECT_LT(farthest, std::sin((bTwo ? 3.0f : 8.0f) * k_fDegreesToRadians)) << bTwo;
    }
    m_rService.SetFocusNode(nullptr);
}

TEST_F(CKSrvCameraTest, ThePlayerTurnsTheView)
{
    Start();
    CKVector2& rvStick = static_cast<StickGame*>(Pages().m_pGameManager)->m_vStick;
    rvStick = {1, 0};
    Play(0.75f, {}, 0.025f);
    EXPECT_TRUE(IsNear(m_rvEye, {5.5f, 2.4f, 0})); // -x is to the right
    rvStick = {0, -1};
    Play(2.0f);
    EXPECT_NEAR(std::asin(-m_rService.m_vAt.y) * k_fRadiansToDegrees, 60.0f, 0.1f);

    const CKVector3 vAt = m_rService.m_vAt;
    m_rService.m_ui32Flags &= ~CKSrvCamera::k_StickTurnsView;
    rvStick = {1, 1};
    Play(1.0f, {0, 0, 5});
    EXPECT_TRUE(IsNear(m_rService.m_vAt, vAt));
    Play(12.0f, {0, 0, 5});
    EXPECT_TRUE(IsNear(m_rvEye - m_Target.GetPosition(), k_vBehind, 0.1f));
}

TEST_F(CKSrvCameraTest, StaysLevelInAJumpOfUpToTwoMetres)
{
    Start();
    m_rService.StartJumpTracking();
    Play(0.5f, {0, 3.2f, 0});
    EXPECT_TRUE(IsNear(m_rvEye, k_vBehind));
    Play(0.5f, {0, 2.8f, 0});
    Play(1.0f);
    EXPECT_NEAR(m_rvEye.y, 3.4f, 0.05f);
    m_rService.ClearJumpTracking();
    Play(1.0f);
    EXPECT_NEAR(m_rvEye.y, 5.4f, 0.01f);

    m_rService.StartJumpTracking();
    CNode other;
    m_rService.SwitchCamera(&other, 0.0f, true);
    EXPECT_FALSE(m_rService.m_ui32Flags & CKSrvCamera::k_JumpTracking) << "the old one won't report his landing";
    m_rService.SetCamera(nullptr, 0.0f, false);
}

TEST_F(CKSrvCameraTest, TakesInASecondPlayerOrElseTheNearestBeacon)
{
    CKGrpStorage* pGroup = m_Draft.NewGroup<CKGrpStorage>();
    for (const f32 x : {8.0f, -4.0f})
    {
        auto* pBeacon = m_Draft.New<CKCameraBeacon>();
        pBeacon->m_fRadius = 10.0f;
        pBeacon->m_pNode = m_Draft.New<CNode>();
        pBeacon->m_pNode->SetPosition({x, 0, 0});
        m_Draft.m_pSceneRoot->AddChild(*pBeacon->m_pNode);
        pGroup->AddMember(pBeacon);
    }
    Start();
    for (CKCameraBeacon* pBeacon : m_rService.m_apBeacons)
        EXPECT_EQ(SendMessage(*pBeacon, 0x996), 0);
    CNode second;
    second.SetPosition({6, 0, 0});
    m_rService.SetFocusNode(&second);
    Play(4.0f);
    EXPECT_TRUE(m_rService.m_ui32Flags & CKSrvCamera::k_FramesTwo);
    EXPECT_TRUE(IsNear(m_rService.m_vTargetPoint, {3, 1.3f, 0}));
    for (const CKVector3& vFeet : {m_Target.GetPosition(), second.GetPosition()})
        EXPECT_EQ(m_rService.GetFrustumPlaneMask({vFeet + k_vWorldUp * 0.85f, 1.7f}), 0u);

    m_rService.SetFocusNode(&m_Target);
    Play(4.0f);
    EXPECT_FALSE(m_rService.m_ui32Flags & CKSrvCamera::k_FramesTwo);
    EXPECT_TRUE(IsNear(m_rService.m_vTargetPoint, {-1.4f, 1.3f, 0}));
    m_rService.m_pCurrentBeacon->SetActive(false);
    Play(4.0f);
    EXPECT_TRUE(IsNear(m_rService.m_vTargetPoint, {2.8f, 1.3f, 0}));
}

TEST_F(CKSrvCameraTest, SectorsComeBeforeSetsAndHoldersBeforeBoth)
{
    AddFixedCamera(m_Draft, {1, 5, 9}, {-5, -1, -5}, {5, 3, 5});
    AddFixedCamera(m_Draft, {2, 5, 9}, {-5, -1, -5}, {5, 3, 5})->m_ui8Priority = 1;
    CKCameraSector* pUnloaded = AddFixedCamera(m_Draft, {3, 5, 9}, {-5, -1, -5}, {5, 3, 5});
    pUnloaded->m_ui8Priority = 2;
    pUnloaded->m_ui32Sector = 3;
    Start();
    EXPECT_TRUE(IsNear(m_rvEye, {2, 5, 9}));
    EXPECT_TRUE(IsNear(m_rService.m_vTargetPoint, k_vHead));
    SendMessage(*m_rService.m_pCurrentSector, 0x997);
    Play(1.1f);
    EXPECT_TRUE(IsNear(m_rvEye, {1, 5, 9}));

    CKCamera driven;
    driven.m_v3Eye = {0, 9, 1};
    Hold(driven, 0.0f);
    m_rService.m_pCurrentSector->SetActive(false);
    m_rService.SelectCamera(CKSrvCamera::k_AlertSet);
    for (const u32 ui32Missing : {1u, 7u})
        m_rService.SelectCamera(ui32Missing);
    Play(1.0f);
    EXPECT_TRUE(IsNear(m_rvEye, {0, 9, 1}));

    m_Holder.m_ui32Sector = 2;
    m_rService.OnSectorUnloaded(1);
    EXPECT_EQ(m_Holder.m_ui32Releases, 0u);
    m_rService.OnSectorUnloaded(2);
    EXPECT_EQ(m_Holder.m_ui32Releases, 1u);
    Update(0.02f);
    EXPECT_TRUE(IsNear(m_rvEye, {0, 4, -8}));
}

TEST_F(CKSrvCameraTest, ASectorsCameraMayWaitUntilNobodyHoldsHisKeys)
{
    for (const CKVector3& vEye : {CKVector3{0, 4, -12}, {12, 4, 0}}) // the second one would turn the view by a quarter
    {
        const CKVector3 vSpot = {vEye.x * 10.0f, 0, 20};
        AddFixedCamera(m_Draft, vSpot + vEye, vSpot - CKVector3{5, 1, 5}, vSpot + CKVector3{5, 3, 5})
            ->m_apCameras.front()
            ->m_ui32Flags |= CKCameraTrackBase::k_WaitsForKeys;
    }
    Start();
    for (const f32 x : {0.0f, 120.0f})
    {
        m_Target.SetPosition({x, 0, 0});
        m_rService.m_ui32Flags |= CKSrvCamera::k_PlayersSteer;
        Play(3.6f, {0, 0, 5});
        EXPECT_EQ(m_rService.m_pCurrentSector != nullptr, x == 0.0f);
        EXPECT_GT(m_rService.m_vAt.z, 0.8f);
        m_rService.m_ui32Flags &= ~CKSrvCamera::k_PlayersSteer;
        Play(0.1f);
        EXPECT_TRUE(m_rService.m_pCurrentSector);
    }
}

TEST_F(CKSrvCameraTest, AFixedCameraShowsBothPlayersWhoeverIsInItsSector)
{
    AddFixedCamera(m_Draft, {0, 4, -9}, {-2, -1, -2}, {2, 5, 2});
    Start({-6, 0, -4});
    CNode second;
    second.SetPosition({0, 2, 0});
    m_rService.SetFocusNode(&second);
    for (const CKVector3& vTarget : {CKVector3{-6, 0, -4}, {1, 0, -11}, {0, 0, 1}, {12, 0, 3}})
    {
        m_Target.SetPosition(vTarget);
        Play(4.0f);
        EXPECT_TRUE(m_rService.m_pCurrentSector);
        for (const CKVector3& vFeet : {vTarget, second.GetPosition()})
            EXPECT_EQ(m_rService.TestSphereInFrustum({vFeet + k_vHead, 0.4f}), CKSrvCamera::k_Inside) << vTarget.x;
        EXPECT_LT(Pages().m_pViewManager->m_pMainCamera->m_fClearing, 4.0f) << vTarget.x; // all else stays in sight
    }
    m_Target.SetPosition({0, 0, -30}); // too far behind it
    Play(4.0f);
    EXPECT_FALSE(m_rService.m_pCurrentSector);
}

TEST_F(CKSrvCameraTest, TwoPlayersTurnTheViewTogether)
{
    Start();
    CNode second;
    second.SetPosition({0, 0, 2});
    m_rService.SetFocusNode(&second);
    Play(1.0f);
    const CKVector3 vAt = m_rService.m_vAt;
    Play(1.5f, {4, 0, 0});
    EXPECT_GT(DotVector3(m_rService.m_vAt, vAt), 0.99f);
    for (u32 frame = 0; frame < 300; ++frame)
    {
        second.SetPosition(second.GetPosition() + CKVector3{0.08f, 0, 0});
        Play(0.02f, {4, 0, 0});
    }
    EXPECT_GT(m_rService.m_vAt.x, 0.8f);
}

// Beside a way that leads the same way, too.
TEST_F(CKSrvCameraTest, AStickThatIsHeldAcrossLeadsNearlyStraight)
{
    const CKVector3 avWay[] = {{-60, 0, 0}, {-30, 0, 0}, {0, 0, 0}, {30, 0, 0}, {60, 0, 0}};
    CKSpline4 curve;
    MakeCurveThrough(curve, avWay);
    AddCameraWay(m_Draft, curve, 3.0f);
    Start();
    CNode second;
    for (const bool bTwo : {false, true})
        for (const f32 frame : {1.0f / 15.0f, 1.0f / 144.0f})
        {
            m_Target.ResetMatrix();
            second.SetPosition({2, 0, 0});
            m_rService.SetFocusNode(bTwo ? &second : nullptr);
            m_rService.OnLevelRestart();
            Update(0.02f);
            for (f32 time = 0.0f; time < 4.0f; time += frame)
            {
                const CKVector3 vVelocity = m_rService.m_vRight * (bTwo ? 6.0f : -6.0f);
                second.SetPosition(second.GetPosition() + vVelocity * frame);
                Play(frame, vVelocity, frame);
            }
            EXPECT_LT(std::abs(m_rService.m_vAt.x), std::sin(20.0f * k_fDegreesToRadians)) << bTwo << frame;
        }
    m_rService.SetFocusNode(nullptr);
}

TEST_F(CKSrvCameraTest, TheViewLooksOverTheNearerOneOfTwo)
{
    Start();
    CNode second;
    m_rService.SetFocusNode(&second);
    const auto getHeight = [&](const CKVector3& a_vPlace)
    {
        second.SetPosition(a_vPlace);
        Play(4.0f);
        return m_rvEye.y;
    };
    const f32 beside = getHeight({1.6f, 0, 0});
    EXPECT_GT(getHeight({0, 0, -1.6f}), beside + 1.0f);
    EXPECT_GT(getHeight({0, 0, 1.6f}), beside + 1.0f);
    EXPECT_GT(getHeight({0, 0, 0.8f}), beside + 2.0f) << "at his heels";
}

TEST_F(CKSrvCameraTest, WhoeverRunsAheadHardlyDrawsTheEyeAwayFromTheOther)
{
    Start();
    CNode second;
    m_rService.SetFocusNode(&second);
    second.SetPosition({1.6f, 0, 0});
    Play(4.0f);
    const f32 beside = DistanceXZ(m_rvEye, m_Target.GetPosition());
    const CKVector3 vAhead = FlattenXZ(m_rService.m_vAt);
    for (const f32 side : {1.0f, -1.0f})
    {
        second.SetPosition(vAhead * (side * 11.0f));
        Play(4.0f);
        const CKVector3 vNearer = side > 0.0f ? m_Target.GetPosition() : second.GetPosition();
        EXPECT_LT(DistanceXZ(m_rvEye, vNearer), beside + 1.8f) << side;
        for (const CNode* pNode : {&m_Target, &second})
            EXPECT_EQ(m_rService.TestSphereInFrustum({pNode->GetPosition() + k_vWorldUp * 0.9f, 0.9f}),
                      CKSrvCamera::k_Inside)
                << side;
    }
}

TEST_F(CKSrvCameraTest, APlayerWhoHoldsTheStickGetsOutOfAFixedCamerasSector)
{
    AddFixedCamera(m_Draft, {0, 4, -12}, {-5, -1, -5}, {5, 3, 5});
    AddFixedCamera(m_Draft, {50, 2.3f, -6}, {42, -1, -8}, {58, 3, 8}); // within reach
    Start();
    for (const f32 x : {0.0f, 50.0f})
    {
        m_Target.SetPosition({x, 0, 0});
        m_rService.OnLevelRestart();
        for (u32 frame = 0; frame < 200; ++frame) // towards the camera, wherever that is
        {
            Play(0.02f, GetHeadingVector(HeadingAngleFromZ(m_rService.m_vAt)) * -5.0f);
            EXPECT_GT(DistanceVector3(m_rvEye, m_Target.GetPosition() + k_vHead), 1.8f) << frame;
        }
        EXPECT_TRUE(IsNear(m_Target.GetPosition(), {x, 0, -20}, 0.5f));
    }
}

TEST_F(CKSrvCameraTest, ALandscapesCameraTurnsBeforeTheTargetLeavesThePicture)
{
    CKCameraSector* pSector = AddFixedCamera(m_Draft, {-15, 3, 0}, {-5, -1, -10}, {5, 3, 10});
    auto* pCamera = static_cast<CKCamera*>(pSector->m_apCameras.front());
    pCamera->m_ui32Flags = CKCamera::k_KeepsTarget;
    pCamera->m_v3TargetPoint = {20, 3, 0};
    Start({0, 0, -20});
    for (u32 frame = 0; frame < 400; ++frame)
    {
        Play(0.02f, {0, 0, 5});
        EXPECT_EQ(m_rService.TestSphereInFrustum({m_Target.GetPosition() + k_vHead, 0.0f}), CKSrvCamera::k_Inside)
            << frame;
        EXPECT_FALSE(m_rService.m_bCut);
        EXPECT_TRUE(std::abs(m_Target.GetPosition().z) > 1.0f || IsNear(m_rService.m_vTargetPoint, {20, 3, 0}));
    }
}

TEST_F(CKSrvCameraTest, BlendsPoseLensAndFogFromWhatIsShown)
{
    Start();
    CKCamera driven;
    driven.m_v3Eye = k_vBehind + CKVector3{8, 0, 0};
    driven.m_Lens.m_fFieldOfView = 40.0f;
    driven.m_Lens.m_Fog.m_fDensity = 0.102f;
    driven.m_Lens.m_Fog.m_Color.r = 28;
    driven.m_fBlendTime = 2.0f;
    m_rService.m_ui32Flags |= CKSrvCamera::k_SwitchLocked;
    Hold(driven, 0.0f); // a time that doesn't count now
    m_rService.m_ui32Flags &= ~CKSrvCamera::k_SwitchLocked;
    EXPECT_TRUE(IsNear(m_rvEye, k_vBehind));
    Play(0.5f);
    EXPECT_NEAR(m_rvEye.x, 1.25f, 0.01f);
    Play(0.5f);
    EXPECT_NEAR(Pages().m_pViewManager->m_fFieldOfView, 50.0f, 0.01f);
    EXPECT_NEAR(m_rService.GetFogDensity(), 0.052f, 0.0001f);
    EXPECT_EQ(m_rService.GetFogColor().r, 128);

    // Halfway there, back again; the way in which a cinematic asks.
    m_rService.m_pNextCamera = m_rService.m_apCameras[0];
    m_rService.m_fPendingBlendTime = 1.0f;
    m_rService.m_bPendingBlendLinear = true;
    Update(0.0f);
    EXPECT_NEAR(m_rvEye.x, 4.0f, 0.01f);
    Play(0.2f);
    EXPECT_NEAR(m_rvEye.x, 3.2f, 0.01f);
    EXPECT_GT(Pages().m_pViewManager->m_pMainCamera->m_fClearing, 0.0f) << "it may pass through an awning";

    CNode other;
    other.SetPosition({-20, 0, 0});
    m_rService.SwitchCamera(&other, 1.0f, true);
    Update(0.02f);
    EXPECT_NEAR(m_rvEye.x, 3.2f, 0.01f);
    Play(1.1f);
    EXPECT_TRUE(IsNear(m_rvEye, other.GetPosition() + k_vBehind));
}

TEST_F(CKSrvCameraTest, NoBlendLeadsOverTheTargetsHead)
{
    Start();
    CKCamera face; // as in a scene
    face.m_v3Eye = {0.5f, 1.5f, 4.0f};
    Hold(face, 1.0f);
    EXPECT_TRUE(IsNear(m_rvEye, face.m_v3Eye));
    m_rService.m_Holders.Set(m_Holder, false);
    Update(0.02f);
    EXPECT_TRUE(IsNear(m_rvEye, k_vBehind));
}

TEST_F(CKSrvCameraTest, ADrivenCameraLagsTheSameAtEveryFrameRate)
{
    Start();
    CKCamera driven;
    driven.m_ui32Flags = CKCamera::k_SmoothEye;
    Hold(driven, 0.0f);
    for (u32 i = 0; i < 100; ++i)
    {
        const f32 frame = i % 3 == 0 ? 0.06f : 0.01f;
        driven.m_v3Eye.x += 10.0f * frame;
        driven.m_v3TargetPoint = driven.m_v3Eye + CKVector3{0, 0, 5};
        Update(frame);
        EXPECT_TRUE(i < 70 || IsNear(m_rvEye, driven.m_v3Eye - CKVector3{2, 0, 0}, 0.001f));
        EXPECT_EQ(m_rService.m_vTargetPoint, driven.m_v3TargetPoint);
    }

    driven.m_ui32Flags = 0;
    driven.m_fRoll = 200.0f;
    Update(0.02f);
    EXPECT_NEAR(m_rService.m_vUp.y, std::cos(80.0f * k_fDegreesToRadians), 0.001f);
    driven.m_v3TargetPoint = driven.m_v3Eye - k_vWorldUp;
    Update(0.02f);
    EXPECT_TRUE(IsNear(CrossVector3(m_rService.m_vRight, m_rService.m_vUp), -k_vWorldUp));
}

TEST_F(CKSrvCameraTest, APathEndsWithItsCurve)
{
    auto* pCurve = m_Draft.New<CKSpline4>();
    MakeCurve(*pCurve, std::array<CKVector3, 4>{{{0, 3, 9}, {2, 3, 9}, {4, 3, 9}, {6, 3, 9}}});
    auto* pPath = m_Draft.New<CKCameraPath>();
    pPath->m_pCurve = pCurve;
    pPath->m_fSpeed = 4.0f;
    m_Draft.m_Contents.m_apObjects.push_back(pPath);
    Start();
    CKCameraPath& rPath = GetLoaded<CKCameraPath>();
    Hold(rPath, 0.0f);
    Play(2.0f);
    EXPECT_TRUE(IsNear(m_rvEye, {4, 3, 9}));
    EXPECT_FALSE(rPath.IsTrackFinished());
    Play(2.0f);
    EXPECT_TRUE(IsNear(m_rvEye, {6, 3, 9}));
    EXPECT_TRUE(rPath.IsTrackFinished());
    rPath.RestartTrack();
    Update(0.0f);
    EXPECT_TRUE(IsNear(m_rvEye, {0, 3, 9}));
}

TEST_F(CKSrvCameraTest, AQuakeShakesAboutTheEyeAndLeavesNothingBehind)
{
    m_Draft.m_Contents.m_apObjects.push_back(MakeJolt(m_Draft, 0.5f, 1.0f));
    const CKVector3 vFarAway = {500, 0, 500};
    Start(vFarAway);
    const CKVector3 vAt = m_rService.m_vAt;
    GetLoaded<CKQuakeCameraLauncher>().Launch();
    Update(0.03f);
    EXPECT_FALSE(IsNear(m_rService.m_vAt, vAt));
    EXPECT_FALSE(IsNear(m_rvEye, vFarAway + k_vBehind));
    EXPECT_TRUE(IsNear(m_rvEye, vFarAway + k_vBehind, 0.1f));
    Play(0.5f);
    EXPECT_TRUE(IsNear(m_rService.m_vAt, vAt, 0.0001f));
}

// And back again, though not while he comes towards the camera: then it waits until he rests.
TEST_F(CKSrvCameraTest, WhoeverHoldsTheStickAheadIsLedRoundABend)
{
    const CKVector3 avWay[] = {{0, 0, 0}, {0, 0, 15}, {12, 0, 25}, {30, 0, 25}};
    CKSpline4 curve;
    MakeCurveThrough(curve, avWay);
    AddCameraWay(m_Draft, curve, 2.0f);
    Start();
    RunAhead(6.0f, 7.8f);
    EXPECT_TRUE(IsNear(m_Target.GetPosition(), avWay[3], 5.0f));
    const CKVector3 vAt = m_rService.m_vAt;
    RunAhead(-6.0f, 1.0f);
    EXPECT_TRUE(IsNear(m_rService.m_vAt, vAt, 0.1f));
    Play(4.0f);
    EXPECT_TRUE(IsNear(m_rService.m_vAt, vAt, 0.1f)) << "a few steps don't turn it";
    RunAhead(-6.0f, 1.8f); // long enough, with those
    EXPECT_GT(DotVector3(m_rService.m_vAt, vAt), 0.9f);
    Play(5.0f);
    EXPECT_LT(DotVector3(m_rService.m_vAt, vAt), -0.3f) << "now he sees where he was going";
}

TEST_F(CKSrvCameraTest, WhoeverHasRunTowardsTheCameraIsTurnedToHisGoalOnlyWhileHeRests)
{
    const CKVector3 avWay[] = {{0, 0, 60}, {0, 0, 40}, {0, 0, 20}, {0, 0, 0}};
    CKSpline4 curve;
    MakeCurveThrough(curve, avWay);
    AddCameraTaskWay(m_Draft, curve, 2.0f);
    Start({0, 0, 40});
    CKGameModule task;
    GetLoaded<CKCameraTaskWay>().m_pTask = &task;
    RunAhead(-6.0f, 3.5f);
    RunAhead(6.0f, 3.0f);
    EXPECT_GT(m_rService.m_vAt.z, 0.9f) << "he turns round";
    RunAhead(-6.0f, 3.5f);
    Play(1.0f);
    EXPECT_GT(m_rService.m_vAt.z, 0.9f) << "a short rest";
    Play(2.0f);
    const CKVector3 vAt = m_rService.m_vAt;
    EXPECT_LT(vAt.z, 0.8f);
    RunAhead(6.0f, 0.5f);
    EXPECT_GT(DotVector3(m_rService.m_vAt, vAt), 0.95f) << "he goes on";
}

TEST_F(CKSrvCameraTest, WhereWaysPartOneLeadsToATaskUntilItIsDone)
{
    const CKVector3 avWay[] = {{0, 0, 0}, {0, 0, 20}, {0, 0, 40}, {0, 0, 60}};
    const CKVector3 avToTask[] = {{0, 0, 5}, {0, 0, 12}, {4, 0, 18}, {20, 0, 24}};
    CKSpline4 way, toTask;
    MakeCurveThrough(way, avWay);
    AddCameraWay(m_Draft, way, 2.0f);
    MakeCurveThrough(toTask, avToTask);
    AddCameraTaskWay(m_Draft, toTask, 2.0f);
    Start();
    CKGameModule task;
    GetLoaded<CKCameraTaskWay>().m_pTask = &task;
    for (const bool bDone : {true, false})
    {
        task.SetDone(bDone);
        m_Target.ResetMatrix();
        m_rService.OnLevelRestart();
        RunAhead(6.0f, 4.0f);
        EXPECT_EQ(m_Target.GetPosition().x < 1.0f, bDone) << m_Target.GetPosition().x;
    }
}

// They came from its first point, and ran on at the bend.
TEST_F(CKSrvCameraTest, WhoeverRestsOnceSomethingIsOverSoonSeesWhereTheWayGoesOn)
{
    const CKVector3 avWay[] = {{0, 0, 0}, {0, 0, 20}, {3, 0, 23}, {6, 0, 20}, {6, 0, 0}};
    CKSpline4 curve;
    MakeCurveThrough(curve, avWay);
    AddCameraWay(m_Draft, curve, 2.0f);
    Start();
    struct Case
    {
        const char* m_szName;
        bool m_bOver;
        CKVector3 m_vRuns; // for a moment, before he rests
        f32 m_fSeconds;
        bool m_bTurns;
    };
    const Case aCases[] = {{"rests", true, {}, 0.0f, true},
                           {"picks something up first", true, {-2, 0, 0}, 0.7f, true},
                           {"goes back by himself", true, {0, 0, -2}, 2.0f, false},
                           {"waits", false, {}, 0.0f, false}};
    for (const f32 frame : {1.0f / 15.0f, 1.0f / 144.0f})
        for (const Case& rCase : aCases)
        {
            m_Target.ResetMatrix();
            m_rService.OnLevelRestart();
            Play(3.5f, {0, 0, 6}, frame);
            Play(1.0f, {}, frame);
            if (rCase.m_bOver)
                m_rService.ShowWayOn();
            Play(rCase.m_fSeconds, rCase.m_vRuns, frame);
            const CKVector3 vBefore = m_rService.m_vAt;
            for (const f32 seconds : {3.5f, 4.0f})
            {
                Play(seconds, {}, frame);
                EXPECT_EQ(rCase.m_bTurns, DotVector3(m_rService.m_vAt, vBefore) < 0.95f) << rCase.m_szName << frame;
            }
        }
}

TEST_F(CKSrvCameraTest, WhoeverGoesOnIsShownTheWayNoLonger)
{
    const CKVector3 avWay[] = {{0, 0, 0}, {0, 0, 20}, {3, 0, 23}, {6, 0, 20}, {6, 0, 0}};
    CKSpline4 curve;
    MakeCurveThrough(curve, avWay);
    AddCameraWay(m_Draft, curve, 2.0f);
    Start();
    for (const f32 frame : {1.0f / 15.0f, 1.0f / 144.0f})
    {
        m_Target.ResetMatrix();
        m_rService.OnLevelRestart();
        Play(3.5f, {0, 0, 6}, frame);
        Play(1.0f, {}, frame);
        m_rService.ShowWayOn();
        Play(1.0f, {}, frame);
        Play(1.0f, {-3, 0, 0}, frame);
        const CKVector3 vAt = m_rService.m_vAt;
        Play(3.0f, {}, frame);
        EXPECT_GT(DotVector3(m_rService.m_vAt, vAt), 0.99f) << frame;
    }
}
