// Steps that carry things, make light and dust, free actors and run others.

#include "authoring/Beacons.h"
#include "authoring/Effects.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "render/CAnimatedNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKGroupBlocCinematicBloc.h"
#include "script/cinematics/CKLightningCinematicBloc.h"
#include "script/cinematics/CKLockUnlockCinematicBloc.h"
#include "script/cinematics/CKParticleCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "tests/script/SceneBox.h"

namespace
{
class StageBlocTest : public SceneBox
{
protected:
    void Play()
    {
        Start();
        GetScene().Start();
    }

    SceneDraft m_Scene{m_rFirst};
    CKHkDynamicObject& m_rActor = *m_rFirst.AddActor<CKHkDynamicObject>();
};
} // namespace

TEST_F(StageBlocTest, EventsFollowAPause)
{
    auto& rPause = m_Scene.Add<CKPauseCinematicBloc>();
    rPause.m_fDuration = 0.25f;
    auto& rEvent = m_Scene.Add<CKStartEventCinematicBloc>();
    m_Scene.Begin({rPause});
    m_Scene.Then(rPause, {rEvent});
    auto* pListener = Add<Listener>();
    m_Scripts.AddTrigger(m_Scripts.AddDomain()).When(rEvent.m_Events).Send(*pListener, 7);
    Play();
    for (u32 run = 0; run < 2; ++run)
    {
        Run(8);
        EXPECT_TRUE(Get<Listener>()->TakeHeard().empty());
        Run(5);
        EXPECT_EQ(Get<Listener>()->TakeHeard().size(), 1u);
        GetScene().Start();
    }
}

// --- Things that are carried

namespace
{
class CarryTest : public StageBlocTest
{
protected:
    CarryTest()
    {
        m_rTable.SetPosition({5, 0, 0});
        m_rTable.AddChild(m_rLantern);
        m_rLantern.SetRotation(k_vWorldUp, 30.0f);
        m_rLantern.SetPosition({0, 1, 0});
        m_rHand.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(3));
    }

    CKAttachObjectsCinematicBloc& AddCarry(CSGBranch* a_pTarget) { return AddCarry(m_Scene, a_pTarget); }
    CKAttachObjectsCinematicBloc& AddCarry(SceneDraft& a_rScene, CSGBranch* a_pTarget)
    {
        auto& rCarry = a_rScene.Add<CKAttachObjectsCinematicBloc>();
        m_rFirst.m_Contents.m_apObjects.push_back(&rCarry);
        rCarry.m_pNode = &m_rLantern;
        rCarry.m_pTarget = a_pTarget;
        rCarry.m_bRestoresPlace = true;
        return rCarry;
    }
    // Of the level that is played.
    static const CNode& GetLantern() { return *CastTo<CNode>(Get<CKAttachObjectsCinematicBloc>()->m_pNode); }
    static void ExpectAtHome()
    {
        EXPECT_EQ(GetLantern().m_pParent, Get<CKAttachObjectsCinematicBloc>(1)->m_pTarget);
        EXPECT_EQ(GetLantern().GetPosition(), (CKVector3{0, 1, 0}));
        EXPECT_NEAR(GetLantern().m_Frame.m_Modelling.at.x, 0.5f, 1e-5f);
    }

    CNode& m_rTable = *AddNode();
    CNode& m_rLantern = *m_rFirst.New<CNode>();
    CAnimatedNode& m_rHand = *AddNode<CAnimatedNode>();
};
} // namespace

TEST_F(CarryTest, AThingGoesIntoAHandAndBack)
{
    m_rActor.m_pNode = &m_rHand;
    auto& rWait = AddStep(m_Scene, 'a', 0.2f);
    auto& rCarry = AddCarry(nullptr);
    AddCarry(&m_rTable); // tells where home is
    rCarry.m_pActor = &m_Scene.AddActor(m_rActor);
    m_Scene.Begin({rCarry, rWait});
    m_Scene.Stop(rWait, {rCarry});
    auto* pGrip = m_rFirst.New<CSGHotSpot>();
    pGrip->m_pOwner = &m_rHand;
    pGrip->m_ui8Bone = 2;
    pGrip->m_vPosition = {0, 3, 0};
    rCarry.m_pHotSpot = pGrip;
    SetMatrixPosition(rCarry.m_BonePlace, {0, 2, 0});
    rCarry.m_ui32Bone = 1;
    rCarry.m_vPosition = {0, 4, 0};
    Start();
    auto& rPlayed = *Get<CKAttachObjectsCinematicBloc>();
    struct Way
    {
        bool m_bToHotSpot, m_bToBone;
        u8 m_ui8Bone;
        f32 m_fHeight;
    };
    for (const Way& way : {Way{true, true, 2, 3}, Way{false, true, 1, 2}, Way{false, false, CSGLeaf::k_ui8NoBone, 4}})
    {
        rPlayed.m_bToHotSpot = way.m_bToHotSpot;
        rPlayed.m_bToBone = way.m_bToBone;
        GetScene().Start();
        EXPECT_EQ(GetLantern().m_pParent, Get<CAnimatedNode>());
        EXPECT_EQ(GetLantern().m_ui8BoneIndex, way.m_ui8Bone);
        EXPECT_EQ(GetLantern().GetPosition().y, way.m_fHeight);
        Run(12);
        ExpectAtHome();
        EXPECT_FALSE(GetScene().IsPlaying());
    }
}

// A new step begins before the one that it follows is stopped.
TEST_F(CarryTest, AThingFindsHomeFromHandToHand)
{
    auto &rA = AddStep(m_Scene, 'a', 0.1f), &rB = AddStep(m_Scene, 'b', 0.1f);
    auto& rFirst = AddCarry(&m_rHand);
    AddCarry(&m_rTable);
    auto& rSecond = AddCarry(AddNode());
    m_Scene.Begin({rFirst, rA});
    m_Scene.Then(rA, {rSecond, rB});
    m_Scene.Stop(rA, {rFirst});
    m_Scene.Stop(rB, {rSecond});
    Play();
    Run(5);
    EXPECT_EQ(GetLantern().m_pParent, Get<CKAttachObjectsCinematicBloc>(2)->m_pTarget);
    Run(10);
    ExpectAtHome();
}

TEST_F(CarryTest, AThingFindsHomeFromSceneToScene)
{
    SceneDraft other(m_rFirst);
    auto &rA = AddStep(m_Scene, 'a', 0.1f), &rB = AddStep(other, 'b', 0.5f);
    m_Scene.Begin({AddCarry(&m_rHand), rA});
    m_Scene.End(rA);
    AddCarry(&m_rTable);
    other.Begin({AddCarry(other, AddNode()), rB});
    other.End(rB);
    Play();
    GetScene(1).Start();
    Run(8);
    EXPECT_FALSE(GetScene(0).IsPlaying());
    EXPECT_EQ(GetLantern().m_pParent, Get<CKAttachObjectsCinematicBloc>(2)->m_pTarget);
    EXPECT_TRUE(RunUntil([] { return !GetScene(1).IsPlaying(); }));
    ExpectAtHome();
}

TEST_F(CarryTest, NothingHangsFromItself)
{
    auto& rCarry = AddCarry(m_rFirst.New<CNode>());
    m_rLantern.AddChild(*rCarry.m_pTarget);
    AddCarry(&m_rTable);
    auto& rNext = AddStep(m_Scene, 'b', 0.0f);
    m_Scene.Begin({rCarry});
    m_Scene.Then(rCarry, {rNext});
    Play();
    ExpectAtHome();
    EXPECT_EQ(ToyStep::TakeDiary(), "bB");
}

TEST_F(CarryTest, AThingIsBackBeforeItsSectorGoes)
{
    CKSector& rSector = *m_rFirst.NewSector();
    rSector.m_pSceneRoot->AddChild(m_rTable);
    auto& rCarry = AddCarry(&m_rHand);
    AddCarry(&m_rTable);
    m_Scene.Begin({rCarry});
    Start();
    Pages().m_pLevel->RequestSector(1, true);
    Run(5);
    GetScene().Start();
    EXPECT_EQ(GetLantern().m_pParent, Get<CAnimatedNode>());
    Service().OnSectorUnloaded(1);
    ExpectAtHome();
}

// --- Steps in groups, and actors

TEST_F(StageBlocTest, AGroupEndsAsOne)
{
    auto& rGroup = m_Scene.Add<CKGroupBlocCinematicBloc>();
    auto &rA = AddStep(m_Scene, 'a', 0.1f), &rB = AddStep(m_Scene, 'b', -1.0f), &rC = AddStep(m_Scene, 'c', 0.0f),
         &rAfter = AddStep(m_Scene, 'd', 0.0f), &rTimer = AddStep(m_Scene, 'e', 0.2f);
    auto& rInner = *m_rFirst.New<CKLogicalOr>();
    auto& rLast = *m_rFirst.New<CKEndDoor>();
    for (CKCinematicNodeBase* pNode :
         {static_cast<CKCinematicNodeBase*>(&rInner), static_cast<CKCinematicNodeBase*>(&rLast)})
    {
        pNode->m_pScene = &m_Scene.m_rScene;
        pNode->m_ui32Flags = CKCinematicNodeBase::k_Ticked;
    }
    rGroup.m_apMembers = {&rInner, &rA, &rB, &rC};
    rGroup.m_pFirst = &rInner;
    rGroup.m_pLast = &rLast;
    m_Scene.Begin({rGroup, rTimer});
    m_Scene.Then(rInner, {rA, rB});
    m_Scene.Then(rA, {rLast});
    m_Scene.Then(rB, {rC});
    m_Scene.Then(rGroup, {rAfter});
    Play();
    Run(5);
    EXPECT_EQ(ToyStep::TakeDiary(), "abeAB!dD") << "it has reached its last step";
    Run(10);
    ToyStep::TakeDiary();

    auto& rPlayed = *Get<CKGroupBlocCinematicBloc>();
    GetScene().Start();
    Run(1);
    rPlayed.Stop();
    EXPECT_EQ(ToyStep::TakeDiary(), "abeABdD") << "and what is stopped with it leads nowhere";
    EXPECT_TRUE(rPlayed.m_apMembers[1]->HasFlag(CKCinematicNodeBase::k_FiresLinks));
    GetScene().Stop(true);

    rPlayed.m_pFirst = rPlayed.m_pLast = nullptr;
    ToyStep::TakeDiary();
    GetScene().Start();
    Run(3);
    EXPECT_EQ(ToyStep::TakeDiary(), "edD") << "it has nothing to do";
}

TEST_F(StageBlocTest, AnActorIsFreeForAWhile)
{
    CKCinematicSceneData& rGuard = m_Scene.AddActor(m_rActor);
    auto &rFree = m_Scene.Add<CKLockUnlockCinematicBloc>(&rGuard),
         &rTake = m_Scene.Add<CKLockUnlockCinematicBloc>(&rGuard);
    auto &rMove = AddStep(m_Scene, 'a', -1.0f, &rGuard), &rWait = AddStep(m_Scene, 'b', 0.2f),
         &rEnd = AddStep(m_Scene, 'c', 0.2f);
    m_Scene.Begin({rMove, rFree});
    m_Scene.Then(rFree, {rWait});
    m_Scene.Then(rWait, {rTake, rEnd});
    Start();
    const auto& rActor = *Get<CKHkDynamicObject>();
    GetScene().Start();
    EXPECT_TRUE(rActor.IsHeld());
    Run(2);
    EXPECT_EQ(ToyStep::TakeDiary(), "aAb");
    EXPECT_FALSE(rActor.IsHeld());
    Run(7);
    EXPECT_TRUE(rActor.IsHeld());
    Run(7);
    EXPECT_FALSE(GetScene().IsPlaying());
    EXPECT_FALSE(rActor.IsHeld());
}

// --- Particles and lightning

TEST_F(StageBlocTest, ParticlesStopWithTheirStep)
{
    auto& rParticles = m_Scene.Add<CKParticleCinematicBloc>();
    rParticles.m_fDuration = 0.2f;
    rParticles.m_apParticles = {
        AddParticlesNode(m_rFirst, *m_rFirst.m_pSceneRoot, {}, std::make_unique<gfx::Emitter>(4), nullptr)};
    auto& rWait = AddStep(m_Scene, 'a', 0.5f);
    m_Scene.Begin({rParticles, rWait});
    m_Scene.End(rWait);
    Start();
    auto& rPlayed = *Get<CKParticleCinematicBloc>();
    struct Case
    {
        u32 m_ui32Flags;
        const char* m_szEmits; // after the start, in the middle and after the scene
    };
    for (const Case& c :
         {Case{CKParticleCinematicBloc::k_Timed, "100"}, Case{0, "110"}, Case{CKParticleCinematicBloc::k_Burst, "000"},
          Case{CKParticleCinematicBloc::k_StaysOn, "111"}})
    {
        rPlayed.m_ui32Flags = CKCinematicNodeBase::k_Ticked | c.m_ui32Flags;
        std::string sEmits;
        GetScene().Start();
        for (const u32 frames : {2, 8, 10})
        {
            Run(frames);
            sEmits += rPlayed.m_apParticles[0]->IsEmitting() ? '1' : '0';
        }
        EXPECT_EQ(sEmits, c.m_szEmits);
        rPlayed.m_apParticles[0]->SetEmitting(false);
    }
}

TEST_F(StageBlocTest, LightningIsGivenBack)
{
    auto& rLightning = m_Scene.Add<CKLightningCinematicBloc>();
    rLightning.m_Looks.m_fDuration = 0.1f;
    rLightning.m_fRepeatTime = 0.5f;
    rLightning.m_From = AddBeacon(m_rFirst, {0, 9, 5}, 0.0f);
    rLightning.m_To = AddBeacon(m_rFirst, {0, 1, 5}, 0.0f);
    for (auto* pPlayer : AddFxPool<CKLightningObjectNodeFx>(m_rFirst, rLightning.m_Looks, 1))
    {
        pPlayer->m_pNode = AddNode<CAnimatedNode>();
        pPlayer->m_pNode->SetHidden(true);
    }
    auto& rNext = AddStep(m_Scene, 'b', 0.0f);
    m_Scene.Begin({rLightning});
    m_Scene.Then(rLightning, {rNext});
    Start();
    auto& rPlayed = *Get<CKLightningCinematicBloc>();
    const CKLightningObjectNodeFx& rBolt = *Get<CKLightningObjectNodeFx>();
    const auto strike = [&](bool a_bRepeats, u32 a_ui32Frames)
    {
        rPlayed.m_ui32Flags = CKCinematicNodeBase::k_Ticked | CKCinematicNodeBase::k_FiresLinks |
                              (a_bRepeats ? u32(CKLightningCinematicBloc::k_Repeats) : 0);
        GetScene().Start();
        EXPECT_FALSE(rBolt.IsIdle());
        EXPECT_EQ(rBolt.m_pNode->GetPosition(), (CKVector3{0, 5, 5}));
        Run(a_ui32Frames);
    };
    strike(false, 6);
    EXPECT_TRUE(rBolt.IsFree());
    EXPECT_EQ(ToyStep::TakeDiary(), "bB");
    strike(true, 14);
    EXPECT_FALSE(rBolt.IsIdle()) << "the third one";
    Run(6);
    EXPECT_TRUE(rBolt.IsFree());
    EXPECT_EQ(ToyStep::TakeDiary(), "bB");
    strike(true, 2);
    rPlayed.Stop();
    EXPECT_TRUE(rBolt.IsFree());
    Run(2);
    strike(true, 2);
    GetScene().Stop(true);
    Run(6);
    EXPECT_TRUE(rBolt.IsFree());
    ToyStep::TakeDiary();
    rPlayed.m_To.Clear();
    GetScene().Start();
    EXPECT_EQ(ToyStep::TakeDiary(), "bB") << "without a beacon the flow goes on";
}
