#include "authoring/Beacons.h"
#include "authoring/Copies.h"
#include "authoring/Curves.h"
#include "authoring/GroundMap.h"
#include "authoring/PathMap.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKSector.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSpline4.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKCinematicGateBase.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKCinematicSceneData.h"
#include "script/cinematics/CKFlaggedPathCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowGait.h"
#include "tests/fuzz/HostileWorld.h"

namespace
{
constexpr f32 k_fTwoFrames = 0.07f;
constexpr f32 k_fGround = 0.5f;
constexpr CKVector3 k_vScale = {1.0f, 2.0f, 1.5f}; // right, up, at

// An actor on a field of 20 x 20 m. Each step leads to an end door, which tells that the flow goes on.
class ActorBlocTest : public HostileWorld
{
protected:
    ActorBlocTest()
    {
        GroundMap ground(20, 20);
        ground.SetBlock({0, 0, 20, 20}, k_fGround);
        ground.Build(*m_rFirst.NewGround(*m_rFirst.m_pLevel->GetSector(0)));

        gfx::Clip clip;
        clip.m_aTracks = {{{}}};
        auto* pClips = m_rFirst.New<CAnimationDictionary>();
        pClips->m_aui32References = {AddLoneClip(m_rFirst, clip)};
        auto* pFigure = AddNode<CAnimatedNode>();
        pFigure->CreateSkeleton(std::vector<gfx::Hierarchy::Node>(1));
        pFigure->SetFlags(CAnimatedNode::k_SingleController, true);
        pFigure->m_pController = NewClipPlayer(m_rFirst, 1);
        pFigure->m_pController->m_pOwner = pFigure;
        pFigure->SetScale(k_vScale.x, k_vScale.y, k_vScale.z);
        pFigure->SetPosition({2.5f, k_fGround, 2.5f});
        auto* pActor = m_rFirst.AddActor<CKHkShowGait>();
        pActor->m_pNode = pFigure;

        auto* pData = m_rFirst.New<CKCinematicSceneData>();
        pData->m_pObject = pActor;
        pData->m_pAnimations = pClips;
        m_rScene.m_apActors = {pData};
        m_rScene.m_apLinks = {m_rFirst.New<CKEndDoor>()};
        m_rScene.m_apLinks[0]->m_pScene = &m_rScene;
    }

    template <class Bloc>
    Bloc& AddBloc()
    {
        Bloc& rBloc = *Add<Bloc>();
        rBloc.m_pScene = &m_rScene;
        rBloc.m_pActor = m_rScene.m_apActors[0];
        rBloc.m_ui32Flags = CKCinematicNodeBase::k_Ticked | CKCinematicNodeBase::k_FiresLinks;
        rBloc.m_ui16FirstStart = 0;
        rBloc.m_ui16LinkCount = 1;
        return rBloc;
    }

    // How long it lasts.
    template <class Bloc>
    f32 Play(f32 a_fFrameTime = 1.0f / 30.0f)
    {
        Bloc& rBloc = *Get<Bloc>();
        Get<CKEndDoor>()->Abort();
        rBloc.m_pScene->m_ui16State |= CKCinematicScene::k_Playing;
        rBloc.Start();
        f32 time = 0.0f;
        for (; rBloc.IsActive() && time < 100.0f; time += a_fFrameTime)
            Tick(rBloc, a_fFrameTime);
        EXPECT_TRUE(Get<CKEndDoor>()->IsActive());
        return time;
    }
    static void Tick(CKCinematicNodeBase& a_rBloc, f32 a_fFrameTime)
    {
        CKTimer timer;
        timer.m_i32Mode = CKTimer::k_Running;
        timer.m_afFrameTime.fill(a_fFrameTime);
        a_rBloc.Update(timer);
    }

    static CKHkShowGait& GetActor() { return *Get<CKHkShowGait>(); }
    static CNode& GetNode() { return *GetActor().m_pNode; }
    // He still has his size, and stands upright.
    static void ExpectAt(const CKVector3& a_vPlace, f32 a_fHeading, f32 a_fNear = 0.02f)
    {
        const CKMatrix& rPlace = GetNode().m_Frame.m_Modelling;
        EXPECT_LT(DistanceVector3(rPlace.position, a_vPlace), a_fNear)
            << rPlace.position.x << " " << rPlace.position.y << " " << rPlace.position.z;
        EXPECT_NEAR(HeadingAngleFromZ(rPlace.at) * k_fRadiansToDegrees, a_fHeading, 1.5f);
        EXPECT_NEAR(LengthVector3(rPlace.right), k_vScale.x, 0.01f);
        EXPECT_NEAR(LengthVector3(rPlace.up), k_vScale.y, 0.01f);
        EXPECT_NEAR(LengthVector3(rPlace.at), k_vScale.z, 0.01f);
    }

    CKCinematicScene& m_rScene = *Add<CKCinematicScene>();
};

class WalkBlocTest : public ActorBlocTest
{
protected:
    WalkBlocTest() { m_Map.AddArea({0, 0, 0}, {20, 4, 20}); }

    CKPathFindingCinematicBloc& AddWalk(const CKVector3& a_vGoal)
    {
        auto& rWalk = AddBloc<CKPathFindingCinematicBloc>();
        rWalk.m_Beacon = AddBeacon(m_rFirst, a_vGoal, 90.0f);
        rWalk.m_fWalkSpeed = 2.0f;
        rWalk.m_fTurnSpeed = 4.0f;
        rWalk.m_ui8Options = CKPathFindingCinematicBloc::k_TurnsAtEnd;
        return rWalk;
    }

    PathMap m_Map{m_rFirst};
};

TEST_F(WalkBlocTest, ArrivesAtEveryFrameRate)
{
    constexpr CKVector3 k_vGoal = {2.5f, k_fGround, 12.5f};
    m_Map.AddBlock({3.0f, 0.0f, 7.0f}, 6.0f, 2.0f);
    AddWalk(k_vGoal);
    Start();
    for (const f32 rate : {15.0f, 30.0f, 60.0f})
    {
        GetNode().SetPosition({2.5f, k_fGround, 2.5f});
        const f32 time = Play<CKPathFindingCinematicBloc>(1.0f / rate);
        EXPECT_GT(time, 6.5f) << "through the wall";
        EXPECT_LT(time, 9.0f) << "at " << rate;
        ExpectAt(k_vGoal, 90.0f, 0.06f);
    }
    // From a place beside the goal he doesn't circle around it.
    GetNode().SetPosition(k_vGoal + CKVector3{-0.4f, 0.0f, 0.0f});
    GetNode().SetRotation(k_vWorldUp, -90.0f);
    EXPECT_LT(Play<CKPathFindingCinematicBloc>(), 2.5f);
}

TEST_F(WalkBlocTest, EndsWhenHeCannotGetThere)
{
    constexpr CKVector3 k_vGoal = {12.5f, k_fGround, 12.5f};
    m_Map.AddBlock({10.0f, 0.0f, 6.0f}, 20.0f, 2.0f);
    AddWalk(k_vGoal);
    Start();
    EXPECT_NEAR(Play<CKPathFindingCinematicBloc>(), 3.0f, 0.1f);
    ExpectAt(k_vGoal, 90.0f);

    auto& rWalk = *Get<CKPathFindingCinematicBloc>();
    GetNode().SetPosition(k_vGoal + CKVector3{0.0f, 0.0f, 2.0f});
    rWalk.m_fTurnSpeed = 0.0f;
    EXPECT_NEAR(Play<CKPathFindingCinematicBloc>(), 3.0f, 0.1f);
    ExpectAt(k_vGoal, 90.0f);
    rWalk.m_Beacon.Clear();
    EXPECT_EQ(Play<CKPathFindingCinematicBloc>(), 0.0f);
}

TEST_F(ActorBlocTest, TeleportsOntoFirmGround)
{
    auto& rTeleport = AddBloc<CKTeleportCinematicBloc>();
    rTeleport.m_Beacon = AddBeacon(m_rFirst, {7.0f, 1.5f, 8.0f}, 90.0f);
    rTeleport.m_fDelay = 0.5f;
    Start();
    EXPECT_NEAR(Play<CKTeleportCinematicBloc>(), 0.5f, k_fTwoFrames);
    ExpectAt({7.0f, 1.5f, 8.0f}, 90.0f);
    auto& rCopy = *Get<CKTeleportCinematicBloc>();
    rCopy.m_ui32Flags |= CKTeleportCinematicBloc::k_OntoGround;
    rCopy.m_fDelay = 0.0f;
    Play<CKTeleportCinematicBloc>();
    ExpectAt({7.0f, k_fGround, 8.0f}, 90.0f);
}

class PathBlocTest : public ActorBlocTest
{
protected:
    using Bloc = CKFlaggedPathCinematicBloc;

    // 12 m along x, one of which goes straight up.
    PathBlocTest()
    {
        const auto line = [](const CKVector3& a_vFrom, const CKVector3& a_vTo) {
            return std::array{a_vFrom, MixVector3(a_vFrom, a_vTo, 1 / 3.0f), MixVector3(a_vFrom, a_vTo, 2 / 3.0f),
                              a_vTo};
        };
        std::vector<CKVector3> points;
        for (const auto& segment :
             {line({2, 1, 5}, {8, 1, 5}), line({8, 1, 5}, {8, 2, 5}), line({8, 2, 5}, {13, 2, 5})})
            points.insert(points.end(), segment.begin(), segment.end());
        auto* pCurve = m_rFirst.New<CKSpline4>();
        MakeCurve(*pCurve, points);
        m_rWalk.m_pPath = m_rFirst.New<CKFlaggedPath>();
        m_rWalk.m_pPath->m_pCurve = pCurve;
        m_rWalk.m_fTravelSpeed = 3.0f;
        m_rWalk.m_fTurnSpeed = 10.0f;
        m_rWalk.m_fWaitTime = 1.0f;
        m_rWalk.m_afSpeeds = {0.0f, 4.0f, 0.0f};
        m_rWalk.m_afAccelerations = {0.0f, 0.0f, 100.0f};
        m_rWalk.m_ui32Flags |= Bloc::k_FacesAhead;
    }

    Bloc& m_rWalk = AddBloc<Bloc>();
};

TEST_F(PathBlocTest, FollowsThePathAtEveryFrameRate)
{
    Start();
    for (const f32 rate : {15.0f, 30.0f, 60.0f})
    {
        EXPECT_NEAR(Play<Bloc>(1.0f / rate), 4.0f, 0.15f) << rate;
        ExpectAt({13.0f, 2.0f, 5.0f}, 90.0f);
    }
    auto& rWalk = *Get<Bloc>();
    rWalk.m_bOnGround = true;
    rWalk.m_ui32Flags |= Bloc::k_Turned;
    rWalk.m_fYaw = 45.0f;
    Play<Bloc>();
    ExpectAt({13.0f, k_fGround, 5.0f}, 135.0f);
}

TEST_F(PathBlocTest, ObeysScripts)
{
    Start();
    auto& rWalk = *Get<Bloc>();
    const auto walk = [&](f32 a_fSeconds)
    {
        const f32 before = GetNode().GetPosition().x;
        for (f32 time = 0.0f; time < a_fSeconds - 0.01f; time += 1.0f / 32.0f)
            Tick(rWalk, 1.0f / 32.0f);
        return GetNode().GetPosition().x - before;
    };
    rWalk.Start();
    walk(1 / 32.0f);
    SendMessage(rWalk, Bloc::k_MessageState, Bloc::k_Waiting);
    EXPECT_NEAR(walk(0.9f), 0.0f, 0.001f);
    walk(0.2f); // he travels again
    EXPECT_NEAR(walk(0.5f), 1.5f, 0.01f);
    SendMessage(rWalk, Bloc::k_MessageSpeed, 1);
    SendMessage(rWalk, Bloc::k_MessageAcceleration, 2);
    EXPECT_NEAR(walk(0.5f), 2.0f, 0.01f);
    for (const u16 message : {Bloc::k_MessageState, Bloc::k_MessageSpeed, Bloc::k_MessageAcceleration})
        SendMessage(rWalk, message, 3);
    EXPECT_NEAR(walk(0.125f), 0.5f, 0.01f) << "there are no such numbers";
}

TEST_F(ActorBlocTest, PlaysAnimationsForATimeOrToTheirEnd)
{
    struct Case
    {
        u8 m_ui8Mode;
        f32 m_fDuration;
        f32 m_fExpected;
    };
    auto& rAnim = AddBloc<CKPlayAnimCinematicBloc>();
    rAnim.m_i32Animation = 0; // it lasts 1 s
    rAnim.m_fRangeStart = 0.25f;
    rAnim.m_fRangeEnd = 0.75f;
    Start();
    auto& rCopy = *Get<CKPlayAnimCinematicBloc>();
    using Bloc = CKPlayAnimCinematicBloc;
    for (const Case& rCase : {Case{0, 1.5f, 1.5f}, Case{0, 0.0f, 0.0f}, Case{Bloc::k_ToEnd, 0.1f, 1.0f},
                              Case{Bloc::k_Range | Bloc::k_Loop, 0.1f, 0.5f}})
        for (const f32 blend : {0.0f, 0.2f})
        {
            rCopy.m_ui8Mode = rCase.m_ui8Mode;
            rCopy.m_fDuration = rCase.m_fDuration;
            rCopy.m_fBlendTime = blend;
            EXPECT_NEAR(Play<Bloc>(), rCase.m_fExpected, k_fTwoFrames)
                << u32{rCase.m_ui8Mode} << " " << rCase.m_fDuration;
        }
    rCopy.m_ui8Mode = Bloc::k_ToEnd;
    rCopy.m_i32Animation = 7;
    EXPECT_EQ(Play<Bloc>(), 0.0f) << "there is no such animation";
}

class MissingActorTest : public PathBlocTest
{
protected:
    MissingActorTest()
    {
        AddBloc<CKPathFindingCinematicBloc>().m_Beacon = AddBeacon(m_rFirst, {9, 0, 9}, 0.0f);
        AddBloc<CKTeleportCinematicBloc>().m_fDelay = 1.0f;
        auto& rAnim = AddBloc<CKPlayAnimCinematicBloc>();
        rAnim.m_ui8Mode = CKPlayAnimCinematicBloc::k_Loop;
        rAnim.m_i32Animation = 0;
        AddBloc<CKManageCameraCinematicBloc>();
        AddBloc<CKAttachObjectsCinematicBloc>().m_pNode = AddNode();
    }

    template <class Bloc>
    void ExpectEnd()
    {
        Bloc& rBloc = *Get<Bloc>();
        CKHkShowGait& rActor = GetActor();
        EXPECT_EQ(Play<Bloc>(), 0.0f) << "at the start";
        rActor.m_ui32Flags &= ~CKSectorObjectBase::k_Dormant;
        rBloc.Start();
        Tick(rBloc, 0.1f);
        EXPECT_TRUE(rBloc.IsActive());
        rActor.m_ui32Flags |= CKSectorObjectBase::k_Dormant;
        Tick(rBloc, 0.1f);
        EXPECT_FALSE(rBloc.IsActive());
    }
};

TEST_F(MissingActorTest, EndsEveryStep)
{
    Start();
    GetActor().m_ui32Flags |= CKSectorObjectBase::k_Dormant;
    ExpectEnd<CKFlaggedPathCinematicBloc>();
    ExpectEnd<CKPathFindingCinematicBloc>();
    ExpectEnd<CKTeleportCinematicBloc>();
    ExpectEnd<CKPlayAnimCinematicBloc>();
    ExpectEnd<CKManageCameraCinematicBloc>();
    ExpectEnd<CKAttachObjectsCinematicBloc>();
}
} // namespace
