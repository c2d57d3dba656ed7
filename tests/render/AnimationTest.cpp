#include "authoring/CKWorldWriter.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "core/CKTimer.h"
#include "engine/CKLoadingManager.h"
#include "platform/gfx/Camera.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CAnimationManager.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "render/CSectorAnimation.h"
#include "render/CSkinGeometry.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{
using Driver = CAnimBlendDriver;

constexpr u32 k_ui32Nodes = 3;

// All nodes of a skeleton move up, one metre a second, from this height on.
gfx::Clip MakeClip(f32 a_fHeight, f32 a_fDuration = 2.0f)
{
    gfx::Clip clip;
    clip.m_fDuration = a_fDuration;
    clip.m_aTracks.assign(k_ui32Nodes,
                          {{0.0f, {{}, {0, a_fHeight, 0}}}, {a_fDuration, {{}, {0, a_fHeight + a_fDuration, 0}}}});
    clip.m_fRadius = 1.0f;
    clip.m_vCentre = {0, a_fHeight, 0};
    return clip;
}

struct Controller : CKAnmKeyFrameController
{
    Controller()
    {
        m_ui8NodeCount = k_ui32Nodes;
        m_aNodeMask = CNodeMask::Range(0, k_ui32Nodes);
        AfterLoad(CKLoadContext::Level);
    }
    // Moves these nodes only.
    void SetNodes(u8 a_ui8First, u8 a_ui8Count)
    {
        m_ui8FirstNode = a_ui8First;
        m_ui8NodeCount = a_ui8Count;
        m_aNodeMask = CNodeMask::Range(a_ui8First, a_ui8Count);
        AfterLoad(CKLoadContext::Level);
    }
    CAnimPose ComputePose() override
    {
        ++m_ui32Computed;
        return CKAnmKeyFrameController::ComputePose();
    }

    u32 m_ui32Computed = 0;
};

// A node whose three bones stand in a row from its root on, and a blender of two clips.
class AnimationTest : public testing::Test
{
protected:
    AnimationTest()
    {
        m_Camera.m_pFrame = &m_Eye;
        m_Root.AddChild(m_Node);
        m_Node.SetPosition({0, 0, 10});
        m_Node.CreateSkeleton(
            std::array<gfx::Hierarchy::Node, k_ui32Nodes>{{{0, false, true}, {1, true, true}, {2, true, false}}});
        m_Node.m_ui32Flags = CAnimatedNode::k_BlendDriver;
        m_Node.m_pController = &m_Blender;
        m_Node.m_BlendDriver.Init(&m_Blender);
        m_Blender.m_pOwner = &m_Node;
        m_Blender.m_pChildA = &m_A;
        m_Blender.m_pChildB = &m_B;
        m_Blender.m_ui8NodeCount = k_ui32Nodes;
        m_Blender.m_aNodeMask = m_Node.m_FullNodeMask;
        m_Blender.AfterLoad(CKLoadContext::Level);
    }
    // Draws a picture after so much time.
    void Walk(f32 a_fTime = 0.0f)
    {
        CKTimer timer;
        timer.m_i32Mode = CKTimer::k_Running;
        timer.m_afFrameTime[CKTimer::k_GameTime] = a_fTime;
        m_Root.m_Frame.UpdateHierarchy();
        CKGraphic::AdvanceFrameStamp();
        m_Root.QueueForRender({m_Renderer.m_aRenderLists, timer, m_Camera});
    }
    f32 GetHeight(u32 a_ui32Bone = 0) const { return m_Node.GetBoneMatrix(a_ui32Bone)->position.y; }

    CRenderer m_Renderer;
    gfx::Frame m_Eye;
    gfx::Camera m_Camera;
    CSGRootNode m_Root;
    Controller m_A;
    Controller m_B;
    CKBlenderController m_Blender;
    CAnimatedNode m_Node;
    const gfx::Clip m_Low = MakeClip(0);
    const gfx::Clip m_High = MakeClip(10);
};
} // namespace

TEST_F(AnimationTest, ClipsRepeat)
{
    m_Node.SetAnimationNow(&m_Low);
    struct Case
    {
        f32 m_fTime;
        f32 m_fHeight;
        bool m_bEnding; // within half a second
    };
    const Case aCases[] = {{0, 0, false}, {1, 1, false}, {1.5f, 1.5f, true},
                           {2, 2, false}, {5, 1, false}, {5.5f, 1.5f, true}};
    for (const Case& rCase : aCases)
    {
        m_Node.SetAnimationTime(rCase.m_fTime);
        Walk();
        EXPECT_FLOAT_EQ(GetHeight(), rCase.m_fHeight) << rCase.m_fTime;
        EXPECT_FLOAT_EQ(m_Node.GetAnimationLocalTime(), rCase.m_fHeight) << rCase.m_fTime;
        EXPECT_EQ(m_Node.IsAnimationEnding(0.5f), rCase.m_bEnding) << rCase.m_fTime;
    }
    EXPECT_EQ(m_Node.GetEvaluatedAnimation(), &m_Low);
    m_Node.SetAnimationNow(nullptr);
    EXPECT_EQ(m_Node.GetAnimationDuration(), 1.0f);
    EXPECT_FALSE(m_Node.IsAnimationEnding(5.0f));
}

TEST_F(AnimationTest, CrossFades)
{
    struct Case
    {
        const char* m_szWhat;
        std::function<void()> m_Do;     // while the low clip is seen at height 1
        std::array<f32, 4> m_afHeights; // after 0, 0.25, 0.5 and 0.75 seconds
    };
    const auto play = [this](const gfx::Clip& a_rClip, u32 a_ui32Mode, f32 a_fDuration, f32 a_fStart = 0.0f)
    { m_Node.PlayAnimation(&a_rClip, a_ui32Mode, a_fDuration, a_fStart); };
    const Case aCases[] = {
        {"no fade", [&] { play(m_High, Driver::k_FromFrozenPose, 0.0f); }, {10, 10, 10, 10}},
        {"from a frozen pose", [&] { play(m_High, Driver::k_FromFrozenPose, 0.5f); }, {1, 5.5f, 10, 10}},
        {"from the running clip", [&] { play(m_High, Driver::k_FromRunningClip, 0.5f); }, {1, 5.625f, 10, 10}},
        {"any other mode", [&] { play(m_High, 0, 0.5f); }, {1, 5.625f, 10, 10}},
        {"twice in a frame",
         [&]
         {
             play(m_Low, Driver::k_FromFrozenPose, 0.5f);
             play(m_High, Driver::k_FromFrozenPose, 0.5f, 1.0f);
         },
         {1, 6, 11, 11}},
        {"out of a fade",
         [&]
         {
             play(m_High, Driver::k_FromRunningClip, 0.5f);
             Walk(0.25f); // 5.625
             play(m_Low, Driver::k_FromRunningClip, 0.5f);
         },
         {5.625f, 2.8125f, 0, 0}},
        {"set at once",
         [&]
         {
             play(m_Low, 1, 0.5f);
             m_Node.SetAnimationNow(&m_High, 0.5f);
         },
         {10.5f, 10.5f, 10.5f, 10.5f}},
        {"both", [&] { m_Node.SetBlendedAnimations(&m_Low, &m_High, 1.0f, 0.0f, 0.5f); }, {5.5f, 5.5f, 5.5f, 5.5f}},
    };
    for (const Case& rCase : aCases)
        for (u32 side : {0, 1})
        {
            m_Node.m_BlendDriver.SetActiveIndex(side);
            m_Node.SetAnimationNow(&m_Low, 1.0f);
            Walk();
            rCase.m_Do();
            for (u32 i = 0; i < rCase.m_afHeights.size(); ++i)
            {
                Walk(i == 0 ? 0.0f : 0.25f);
                EXPECT_NEAR(GetHeight(), rCase.m_afHeights[i], 1e-4f) << rCase.m_szWhat << " " << i << " " << side;
            }
        }
}

TEST_F(AnimationTest, BlendersMixWhatTheirChildrenMove)
{
    struct Case
    {
        const char* m_szWhat;
        std::array<u8, 2> m_aui8NodesA; // first and count
        std::array<u8, 2> m_aui8NodesB;
        u32 m_ui32Overlay; // 0: none, 1: A, 2: B
        f32 m_fBlend;
        std::array<f32, k_ui32Nodes> m_afHeights; // A alone gives 1, B 11, nobody 99
    };
    const Case aCases[] = {
        {"all, A", {0, 3}, {0, 3}, 0, 0.0f, {1, 1, 1}},
        {"all, mixed", {0, 3}, {0, 3}, 0, 0.5f, {6, 6, 6}},
        {"all, nearly B", {0, 3}, {0, 3}, 0, 0.995f, {11, 11, 11}},
        {"two halves", {0, 1}, {1, 2}, 0, 0.5f, {1, 11, 11}},
        {"overlapping", {0, 2}, {1, 2}, 0, 0.5f, {1, 6, 11}},
        {"with a gap", {0, 1}, {2, 1}, 0, 0.5f, {1, 99, 11}},
        {"overlay, off", {0, 3}, {2, 1}, 2, 0.0f, {1, 1, 1}},
        {"overlay, half", {0, 3}, {2, 1}, 2, 0.5f, {1, 1, 6}},
        {"overlay, on", {0, 3}, {2, 1}, 2, 1.0f, {1, 1, 11}},
        {"overlay below", {0, 1}, {0, 3}, 1, 0.0f, {1, 11, 11}},
    };
    m_Node.SetBlendedAnimations(&m_Low, &m_High, 1.0f, 1.0f, 0.0f);
    for (const Case& rCase : aCases)
    {
        m_A.SetNodes(rCase.m_aui8NodesA[0], rCase.m_aui8NodesA[1]);
        m_B.SetNodes(rCase.m_aui8NodesB[0], rCase.m_aui8NodesB[1]);
        m_A.SetFlag(CAnimControllerBase::k_Overlay, rCase.m_ui32Overlay == 1);
        m_B.SetFlag(CAnimControllerBase::k_Overlay, rCase.m_ui32Overlay == 2);
        m_Blender.m_fBlend = rCase.m_fBlend;
        m_Blender.AfterLoad(CKLoadContext::Level);
        for (u32 i = 0; i < k_ui32Nodes; ++i)
            m_Node.m_pHierarchy->m_Own.m_aPose[i].translation.y = 99;
        CKGraphic::AdvanceFrameStamp();
        const CAnimPose pose = m_Blender.Evaluate();
        ASSERT_TRUE(pose.m_pInterpolator) << rCase.m_szWhat;
        for (u32 i = 0; i < k_ui32Nodes; ++i)
        {
            const gfx::KeyFrame* pNode = pose.FindNode(i);
            EXPECT_NEAR(pNode ? pNode->translation.y : 99, rCase.m_afHeights[i], 1e-4f) << rCase.m_szWhat << " " << i;
        }
    }
}

TEST_F(AnimationTest, OnlySeenFiguresArePosed)
{
    CAnimatedNode second;
    m_Root.AddChild(second);
    second.SetPosition({1, 0, 10});
    second.CreateSkeleton(m_Node.m_pHierarchy->GetNodes());
    for (CAnimatedNode* pNode : {&m_Node, &second})
    {
        pNode->m_ui32Flags = CAnimatedNode::k_SingleController | CAnimatedNode::k_SelfAnimated;
        pNode->SetController(&m_A);
    }
    m_A.SetAnimation(&m_Low);
    CSGHotSpot spot;
    spot.m_pOwner = &m_Node;
    spot.m_ui8Bone = 1;
    CNode sword;
    sword.SetPosition({0, 0, 1});
    m_Node.AttachToBone(1, sword);
    CNode jewel;
    sword.AddChild(jewel);

    struct Case
    {
        const char* m_szWhat;
        f32 m_fZ;
        u32 m_ui32Flags;
        u32 m_ui32Computed;
        f32 m_fBone; // its second one stands twice as high
    };
    const Case aCases[] = {{"seen", 10, 0, 1, 0.5f},
                           {"paused", 10, CSGLeaf::k_AnimationPaused, 1, 0.5f},
                           {"behind", -10, 0, 0, 0.0f},
                           {"behind, always animated", -10, CSGLeaf::k_AlwaysAnimated, 1, 1.5f}};
    for (const Case& rCase : aCases)
    {
        for (CAnimatedNode* pNode : {&m_Node, &second})
        {
            pNode->SetPosition({0, 0, rCase.m_fZ});
            pNode->m_ui32Flags = CAnimatedNode::k_SingleController | CAnimatedNode::k_SelfAnimated | rCase.m_ui32Flags;
        }
        m_A.m_ui32Computed = 0;
        Walk(0.5f);
        EXPECT_EQ(m_A.m_ui32Computed, rCase.m_ui32Computed) << rCase.m_szWhat;
        const f32 height = 2.0f * rCase.m_fBone;
        EXPECT_EQ(sword.GetWorldPosition(), (CKVector3{0, height, rCase.m_fZ + 1})) << rCase.m_szWhat;
        EXPECT_EQ(jewel.GetWorldPosition(), sword.GetWorldPosition()) << rCase.m_szWhat;
        CKVector3 vSpot;
        EXPECT_TRUE(spot.GetWorldPosition(vSpot));
        EXPECT_EQ(vSpot, (CKVector3{0, height, rCase.m_fZ})) << rCase.m_szWhat;
        sword.UpdateWorldMatrix();
        EXPECT_EQ(sword.GetWorldPosition(), (CKVector3{0, height, rCase.m_fZ + 1})) << rCase.m_szWhat;
    }

    CKGraphic::AdvanceFrameStamp(); // a film hides the world
    CKVector3 vSpot;
    EXPECT_TRUE(spot.GetWorldPosition(vSpot));
    EXPECT_EQ(vSpot, CKVector3(0, 3, -10)) << "always animated";

    m_Node.m_ui32Flags = CAnimatedNode::k_SingleController | CSGLeaf::k_Hidden;
    Walk(0.5f);
    EXPECT_TRUE(spot.GetWorldPosition(vSpot));
    EXPECT_EQ(vSpot, m_Node.GetWorldPosition()) << "hidden: its last pose doesn't count any more";
}

TEST_F(AnimationTest, PosesAreNeverMadeOfNothing)
{
    // A restored controller has no pose to freeze.
    m_Node.SetAnimationNow(&m_High);
    Walk();
    m_A.AfterLoad(CKLoadContext::Game);
    m_Node.PlayAnimation(&m_High, Driver::k_FromFrozenPose, 1.0f);
    Walk();
    EXPECT_EQ(GetHeight(), 10.0f);

    // Chains get the clip's pose of a figure that nobody sees, and the last one without a controller.
    m_Node.SetPosition({0, 0, -100});
    m_Node.SetAnimationTime(1.0f);
    Walk();
    EXPECT_EQ(m_Node.EditPose()->m_aPose[0].translation.y, 11.0f);
    m_Node.SetPosition({0, -10, 10});
    Walk();
    m_Node.SetController(nullptr);
    EXPECT_EQ(m_Node.EditPose()->m_aPose[0].translation.y, 11.0f);
}

// Written into a level's file and read again, a figure plays its default animation.
TEST(AnimationBodies, AFigureComesToLife)
{
    EngineBox box;
    const TempFolder data("AnimationBodies");
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    {
        CSectorAnimation first, bank;
        for (f32 height : {0.0f, 10.0f, 20.0f})
            bank.m_apAnimations.push_back(std::make_unique<gfx::Clip>(MakeClip(height)));
        CAnimationManager& rManager = *Pages().m_pAnimationManager;
        rManager.m_apDictionaries = {&first, &bank};

        CAnimationDictionary dictionary;
        dictionary.m_ui32Rows = 3;
        dictionary.m_ui32Columns = 2;
        dictionary.m_aui32References.assign(6, CAnimationManager::k_ui32NoAnimation);
        dictionary.m_aui32References[4] = CAnimationManager::MakeReference(1, 2);
        dictionary.m_aui32References[5] = CAnimationManager::MakeReference(1, 3); // there are three

        CSGRootNode root;
        CAnimatedNode node;
        CNode sword;
        CSkinGeometry skin;
        CKBlenderController blender;
        CKAnmKeyFrameController a, b;
        for (CAnimControllerBase* pController : std::initializer_list<CAnimControllerBase*>{&blender, &a, &b})
        {
            pController->m_pOwner = &node;
            pController->m_aNodeMask = CNodeMask::Range(0, k_ui32Nodes);
            pController->m_ui8NodeCount = k_ui32Nodes;
        }
        blender.m_pChildA = &a;
        blender.m_pChildB = &b;
        node.m_ui32Flags = CAnimatedNode::k_BlendDriver | CAnimatedNode::k_SelfAnimated;
        node.CreateSkeleton(std::array<gfx::Hierarchy::Node, k_ui32Nodes>());
        node.m_pController = &blender;
        node.m_BlendDriver.Init(&blender);
        node.m_ui32DefaultAnimation = CAnimationManager::MakeReference(1, 1);
        node.m_fSpeed = 4.0f;
        skin.m_pAtomic = std::make_unique<gfx::Atomic>();
        skin.m_pAtomic->m_pMesh = gfx::Mesh::Create();
        node.m_pFirstGeometry = &skin;
        root.AddChild(node);
        node.AttachToBone(2, sword);
        Pages().m_pGraphic->m_pRenderer->m_pSceneRoot = &root;
        CKWorldWriter writer(data.m_Path);
        ASSERT_TRUE(writer.WriteLevel(1, {{Pages().m_pGraphic, &rManager, &dictionary}}));
        Pages().m_pGraphic->m_pRenderer->Unload();
        rManager.Unload();
    }
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    ASSERT_EQ(rLoading.ImportKLevel(1), 1);
    auto& rNode = static_cast<CAnimatedNode&>(*rLoading.GetObjectByIndex(11, 21, 0));
    auto& rDictionary = static_cast<CAnimationDictionary&>(*rLoading.GetObjectByIndex(9, 1, 0));
    const auto& rBank = static_cast<CSectorAnimation&>(*rLoading.GetObjectByIndex(13, 55, 1));
    ASSERT_TRUE(rDictionary.GetAnimation(1, 1));
    EXPECT_EQ(rDictionary.GetAnimation(1, 1), rBank.m_apAnimations[2].get());
    EXPECT_EQ(rDictionary.GetAnimation(2, 1), nullptr);
    EXPECT_EQ(rDictionary.GetAnimation(0, 0), nullptr);

    EXPECT_EQ(rNode.GetAnimation(), rBank.m_apAnimations[1].get());
    EXPECT_EQ(rNode.m_pFirstGeometry->m_pAtomic->m_pHierarchy, rNode.m_pHierarchy);
    EXPECT_EQ(rNode.CountSubtreeBones(0), 3u);
    CSGMovable& rCamera = *Pages().m_pViewManager->m_pCameraNode;
    rCamera.SetPosition({0, 10, -20});
    Pages().m_pClock->Start();
    box.StepFrame();
    ASSERT_TRUE(rNode.m_pFirstBoneChild);
    EXPECT_GT(rNode.m_pFirstBoneChild->GetWorldPosition().y, 30.0f) << "the clip has moved on";
}
