#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/app/CKAppConfig.h"
#include "platform/gfx/Camera.h"
#include "render/CGeometry.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGBkgRootNode.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"
#include "render/CViewManager.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{
void ExpectNear(const CKVector3& a_vActual, const CKVector3& a_vExpected, const char* a_szWhat)
{
    EXPECT_LT(DistanceVector3(a_vActual, a_vExpected), 1e-4f)
        << a_szWhat << ": " << a_vActual.x << " " << a_vActual.y << " " << a_vActual.z;
}

// A ball of radius 1 that notes when it is queued, and how far away it may be.
class Ball : public CGeometry
{
public:
    explicit Ball(CNode& a_rNode, const CKVector3& a_vCentre = {})
    {
        m_pAtomic = std::make_unique<gfx::Atomic>();
        m_pAtomic->m_Sphere = {a_vCentre, 1.0f};
        m_pAtomic->Attach(&a_rNode.m_Frame);
        m_pNextGeometry = std::exchange(a_rNode.m_pFirstGeometry, this);
    }
    void QueueForRender(const CRenderView&, f32 a_fMaxDistanceSq) override
    {
        ++m_ui32Queued;
        m_fMaxDistanceSq = a_fMaxDistanceSq;
    }

    u32 m_ui32Queued = 0;
    f32 m_fMaxDistanceSq = 0.0f;
};

// Seen from the origin along z, 90 degrees wide and high.
class SceneWalkTest : public testing::Test
{
protected:
    SceneWalkTest()
    {
        m_Camera.m_pFrame = &m_Eye;
        m_Root.AddChild(m_Node);
    }
    void Walk()
    {
        m_Root.m_Frame.UpdateHierarchy();
        CKGraphic::AdvanceFrameStamp();
        m_Root.QueueForRender({m_Renderer.m_aRenderLists, m_Timer, m_Camera});
    }
    // How often the ball is queued while the node stands there.
    u32 WalkAt(const CKVector3& a_vPosition, Ball& a_rBall)
    {
        u32 before = a_rBall.m_ui32Queued;
        m_Node.SetPosition(a_vPosition);
        Walk();
        return a_rBall.m_ui32Queued - before;
    }

    CRenderer m_Renderer;
    CKTimer m_Timer;
    gfx::Frame m_Eye;
    gfx::Camera m_Camera;
    CSGRootNode m_Root;
    CNode m_Node;
};

constexpr CKVector3 k_vInView = {0, 0, 10};
constexpr CKVector3 k_vBehind = {0, 0, -10};
} // namespace

TEST(SceneNode, Transforms)
{
    const CKVector3 vUp = {0, 1, 0};
    struct Case
    {
        const char* m_szWhat;
        std::function<void(CSGMovable&)> m_Change; // of a node at (1, 2, 3), turned by 90 degrees: x to -z, z to x
        CKVector3 m_vPosition;
        CKVector3 m_vPoint; // where (1, 2, 4) of the node's own space goes, from its position
    };
    const Case aCases[] = {
        {"nothing", [&](CSGMovable& r) {}, {1, 2, 3}, {4, 2, -1}},
        {"position",
         [&](CSGMovable& r) {
             r.SetPosition({5, 5, 5});
         },
         {5, 5, 5},
         {4, 2, -1}},
        {"reset", [&](CSGMovable& r) { r.ResetMatrix(); }, {0, 0, 0}, {1, 2, 4}},
        {"rotation", [&](CSGMovable& r) { r.SetRotation(vUp, 180); }, {1, 2, 3}, {-1, 2, -4}},
        {"in place", [&](CSGMovable& r) { r.RotateInPlace(vUp, 90); }, {1, 2, 3}, {-1, 2, -4}},
        {"about a point",
         [&](CSGMovable& r) {
             r.RotateAboutPoint(vUp, 90, {1, 0, 0});
         },
         {4, 2, 0},
         {-1, 2, -4}},
        {"scale", [&](CSGMovable& r) { r.SetScale(1, 2, 3); }, {1, 2, 3}, {1, 4, 12}},
        {"uniform scale", [&](CSGMovable& r) { r.SetUniformScale(2); }, {1, 2, 3}, {2, 4, 8}},
        {"local scale", [&](CSGMovable& r) { r.ScaleLocalXYZ(1, 1, 2); }, {1, 2, 3}, {8, 2, -1}},
        {"look",
         [&](CSGMovable& r) {
             r.LookAt({1, 2, -7}, vUp);
         },
         {1, 2, 3},
         {-1, 2, -4}},
        {"look at itself",
         [&](CSGMovable& r) {
             r.LookAt({1, 2, 3}, vUp);
         },
         {1, 2, 3},
         {4, 2, -1}},
        {"look straight up",
         [&](CSGMovable& r) {
             r.LookAt({1, 9, 3}, vUp);
         },
         {1, 2, 3},
         {4, 2, -1}},
        {"at",
         [&](CSGMovable& r) {
             EXPECT_TRUE(r.AlignAtAxisWithRight({0, 0, 1}, vUp));
         },
         {1, 2, 3},
         {1, 2, 4}},
        {"up",
         [&](CSGMovable& r) {
             EXPECT_TRUE(r.AlignUpAxisWithRight(vUp, {0, 0, 1}));
         },
         {1, 2, 3},
         {1, 2, 4}},
        {"parallel", [&](CSGMovable& r) { EXPECT_FALSE(r.AlignAtAxisWithUp(vUp, vUp)); }, {1, 2, 3}, {4, 2, -1}},
    };
    for (const Case& rCase : aCases)
    {
        CSGMovable node;
        node.SetRotation(vUp, 90);
        node.SetPosition({1, 2, 3});
        rCase.m_Change(node);
        node.UpdateWorldMatrix();
        ExpectNear(node.GetWorldPosition(), rCase.m_vPosition, rCase.m_szWhat);
        ExpectNear(TransformVector(node.GetWorldMatrix(), {1, 2, 4}), rCase.m_vPoint, rCase.m_szWhat);
    }
}

TEST(SceneNode, SphereOfAScaledNodeCoversItsShape)
{
    CSGMovable node;
    node.SetScale(1, 3, 2);
    node.SetPosition({5, 0, 0});
    node.UpdateWorldMatrix();
    CKSphere sphere = node.TransformSphere({{1, 1, 1}, 2});
    EXPECT_EQ(sphere.centre, CKVector3(6, 3, 2));
    EXPECT_EQ(sphere.radius, 6.0f);
}

TEST(SceneNode, ChildrenFollowTheirParent)
{
    CSGRootNode root;
    CSGSectorRoot sector;
    CNode arm;
    CSGLeaf hand;
    sector.m_i32SectorNumber = 7;
    root.AddChild(sector);
    sector.AddChild(arm);
    arm.AddChild(hand);
    EXPECT_EQ(hand.GetSectorNumber(), 7);
    EXPECT_EQ(root.GetSectorNumber(), 0);
    hand.SetPosition({0, 0, 1});
    arm.SetRotation({0, 1, 0}, 90);
    sector.SetPosition({10, 0, 0});
    hand.UpdateWorldMatrix();
    ExpectNear(hand.GetWorldPosition(), {11, 0, 0}, "asked for at once");
    root.m_Frame.UpdateHierarchy();
    ExpectNear(hand.GetWorldPosition(), {11, 0, 0}, "with the frame");
    sector.SetPosition({20, 0, 0});
    root.UpdateWorldMatrices(false);
    ExpectNear(hand.GetWorldPosition(), {21, 0, 0}, "through the nodes");

    // Changes hands where it is, though its new parent has only just moved there.
    CNode other;
    root.AddChild(other);
    other.SetPosition({0, 5, 0});
    other.SetUniformScale(2);
    other.AddChildKeepWorld(hand);
    EXPECT_EQ(arm.m_pFirstChild, nullptr);
    root.m_Frame.UpdateHierarchy();
    ExpectNear(hand.GetWorldPosition(), {21, 0, 0}, "keeps its place");
    EXPECT_EQ(hand.GetSectorNumber(), 0);

    arm.RemoveChild(hand); // not its child: it is free all the same
    EXPECT_EQ(hand.m_pParent, nullptr);
    EXPECT_EQ(other.m_pFirstChild, nullptr);
    EXPECT_EQ(hand.GetSectorNumber(), CSGLeaf::k_i32NoSector);
}

TEST(SceneNode, WhoGoesFirstLeavesNoLinkBehind)
{
    CNode parent;
    CNode childAlone;
    {
        CNode parentOfOne;
        parentOfOne.AddChild(childAlone);
        CNode first;
        CNode second;
        parent.AddChild(first);
        parent.AddChild(second);
        EXPECT_EQ(parent.m_pFirstChild, &second) << "new ones come first";
        first.Unload();
        EXPECT_EQ(second.m_pNextSibling, nullptr);
    }
    EXPECT_EQ(parent.m_pFirstChild, nullptr);
    EXPECT_EQ(parent.m_Frame.m_pFirstChild, nullptr);
    EXPECT_EQ(childAlone.m_pParent, nullptr);
    EXPECT_EQ(childAlone.m_Frame.m_pParent, nullptr);
}

TEST_F(SceneWalkTest, CullModes)
{
    struct Case
    {
        u32 m_ui32Flags;
        u32 m_ui32InView;
        u32 m_ui32Behind; // afterwards
    };
    const Case aCases[] = {{CNode::k_CullEach, 1, 0},
                           {CNode::k_CullStatic, 1, 1}, // where it was first seen
                           {CNode::k_DrawAlways, 1, 1},
                           {CNode::k_DrawNever, 0, 0},
                           {CNode::k_Hidden, 0, 0}};
    for (const Case& rCase : aCases)
    {
        CNode child;
        m_Node.m_pFirstGeometry = nullptr;
        m_Node.AddChild(child);
        Ball ball(m_Node);
        m_Node.m_ui32Flags = rCase.m_ui32Flags;
        m_Node.m_ui16FrameStamp = 0;
        EXPECT_EQ(WalkAt(k_vInView, ball), rCase.m_ui32InView) << rCase.m_ui32Flags;
        EXPECT_EQ(m_Node.IsInPicture(), rCase.m_ui32InView == 1) << rCase.m_ui32Flags;
        EXPECT_EQ(WalkAt(k_vBehind, ball), rCase.m_ui32Behind) << rCase.m_ui32Flags;
        EXPECT_EQ(m_Node.IsInPicture(), rCase.m_ui32Behind == 1) << rCase.m_ui32Flags;
    }
    m_Node.m_pFirstGeometry = nullptr;
}

TEST_F(SceneWalkTest, GeometriesAreCulledOneByOne)
{
    Ball left(m_Node, {-30, 0, 0});
    Ball middle(m_Node);
    Ball right(m_Node, {30, 0, 0});
    EXPECT_EQ(WalkAt(k_vInView, middle), 1u);
    EXPECT_EQ(left.m_ui32Queued + right.m_ui32Queued, 0u);
    EXPECT_EQ(WalkAt({28, 0, 10}, left), 1u);
    EXPECT_EQ(WalkAt({0, 0, 50}, right), 1u);
    EXPECT_EQ(left.m_ui32Queued, 2u);
    EXPECT_EQ(middle.m_ui32Queued, 2u);
    // A shape that grows counts without the node being told.
    m_Node.SetPosition({0, 0, -2});
    Walk();
    middle.m_pAtomic->SetSphere({{}, 5.0f});
    EXPECT_EQ(WalkAt({0, 0, -2}, middle), 1u);
    m_Node.m_pFirstGeometry = nullptr;
}

TEST_F(SceneWalkTest, DistanceLimit)
{
    Ball ball(m_Node);
    m_Node.m_ui32Flags = CSGLeaf::k_DistanceGiven | CSGLeaf::k_DistanceUsed | CNode::k_CullStatic;
    m_Node.m_fDrawDistanceSq = 400.0f;
    WalkAt(k_vInView, ball);
    EXPECT_EQ(ball.m_fMaxDistanceSq, 400.0f);
    m_Node.SetAlwaysDrawn(true);
    WalkAt(k_vInView, ball);
    EXPECT_EQ(ball.m_fMaxDistanceSq, CGeometry::k_fAnyDistance);
    EXPECT_EQ(m_Node.m_fDrawDistanceSq, 1.0f);
    m_Node.SetDistanceLimit(true);
    EXPECT_FALSE(m_Node.IsDistanceLimited()) << "no distance is given any more";
    m_Node.m_pFirstGeometry = nullptr;
}

TEST_F(SceneWalkTest, TheBackgroundHasItsOwnCamera)
{
    CKAppConfig config;
    CViewManager views(config);
    views.m_pBackgroundCamera->m_pFrame = &m_Eye;
    views.m_pBackgroundCamera->m_fFar = 2000.0f;
    CSGBkgRootNode background;
    m_Root.AddChild(background);
    background.AddChild(m_Node);
    Ball ball(m_Node);
    EXPECT_EQ(WalkAt({0, 0, 1000}, ball), 1u);
    m_Root.AddChild(m_Node);
    EXPECT_EQ(WalkAt({0, 0, 1000}, ball), 0u);
    m_Node.m_pFirstGeometry = nullptr;
}

TEST_F(SceneWalkTest, MovingSpheresKnowHowFarTheyCame)
{
    CKDynBSphereProjectile sphere;
    m_Node.AddChild(sphere);
    m_Node.SetPosition({1, 0, 0});
    Walk();
    sphere.ResetMotion();
    m_Node.SetPosition({3, 0, 0});
    Walk();
    EXPECT_EQ(sphere.m_vCurrentPosition, CKVector3(1, 0, 0)) << "not marked as moving";
    sphere.m_ui8VolumeFlags = CKBoundingVolumeBase::k_Moving;
    sphere.SetHidden(true);
    Walk();
    EXPECT_EQ(sphere.m_vMotion, CKVector3(2, 0, 0));
    EXPECT_EQ(sphere.m_vPreviousPosition, CKVector3(1, 0, 0));
}

TEST(SceneNode, BodiesAndTheWayTheyAreTiedTogether)
{
    CSGRootNode root;
    CSGSectorRoot sector;
    CNode node;
    CSGLeaf first;
    CSGLeaf second;
    Ball ball(node);
    root.AddChild(sector);
    sector.AddChild(node);
    node.AddChild(second);
    node.AddChild(first);
    sector.m_i32SectorNumber = 3;
    sector.SetPosition({1, 0, 0});
    node.SetPosition({0, 2, 0});
    node.m_ui32Flags = CNode::k_CullStatic;
    node.m_fDrawDistanceSq = 25.0f;
    second.SetPosition({0, 0, 3});

    ObjectFile file({&ball, &root, &sector, &node, &first, &second});
    for (const char* szVisit : {"first visit", "second visit"})
    {
        ASSERT_TRUE(file.Read()) << szVisit;
        CSGRootNode& rRoot = file.GetCopy(root);
        CNode& rNode = file.GetCopy(node);
        CSGLeaf& rSecond = file.GetCopy(second);
        EXPECT_EQ(rNode.m_pFirstChild, &file.GetCopy(first));
        EXPECT_EQ(rNode.m_pFirstChild->m_pNextSibling, &rSecond);
        EXPECT_EQ(rNode.m_pFirstGeometry, &file.GetCopy<CGeometry>(ball));
        EXPECT_EQ(rNode.m_ui32Flags, node.m_ui32Flags);
        EXPECT_EQ(rNode.m_fDrawDistanceSq, 25.0f);
        EXPECT_EQ(rSecond.GetSectorNumber(), 3);
        rRoot.m_Frame.UpdateHierarchy();
        EXPECT_EQ(rSecond.GetWorldPosition(), CKVector3(1, 2, 3)) << szVisit;

        for (CSGMovable* pCopy : std::initializer_list<CSGMovable*>{&rRoot, &file.GetCopy(sector), &rNode, &rSecond})
            pCopy->Unload();
        EXPECT_EQ(rNode.m_pFirstChild, nullptr);
        EXPECT_EQ(rNode.m_Frame.m_pParent, nullptr);
    }
    node.m_pFirstGeometry = nullptr;
}

TEST(SceneNode, NoFileMakesATreeTooDeepToWalk)
{
    std::vector<CSGBranch> aNodes(1000);
    std::vector<CKBaseObject*> apNodes = {&aNodes[0]};
    for (std::size_t i = 1; i < aNodes.size(); ++i)
    {
        aNodes[i - 1].AddChild(aNodes[i]);
        apNodes.push_back(&aNodes[i]);
    }
    ObjectFile file(apNodes);
    file.Read();
    u32 ui32Depth = 0;
    for (CSGLeaf* pNode = &file.GetCopy(aNodes[0]); pNode; pNode = static_cast<CSGBranch*>(pNode)->m_pFirstChild)
        ++ui32Depth;
    EXPECT_EQ(ui32Depth, 201u);
}

TEST(SceneNode, DamagedFilesDontLeadInCircles)
{
    for (const u8 ui8Bone : {CSGLeaf::k_ui8NoBone, u8(3)})
    {
        CKDynBSphereProjectile sphere; // asks for its place before the others have looked at their links
        CNode a;
        CNode b;
        sphere.m_pParent = &a;
        sphere.m_ui8BoneIndex = ui8Bone;
        a.SetParent(&b, ui8Bone); // each hangs from the other
        b.SetParent(&a, ui8Bone);
        a.m_pFirstChild = &b;
        b.m_pFirstChild = &a;
        a.m_pNextSibling = &a;
        ObjectFile file({&sphere, &a, &b});
        EXPECT_TRUE(file.Read());
        for (CNode* pNode : {&a, &b})
        {
            file.GetCopy(*pNode).UpdateWorldMatrices(true);
            EXPECT_EQ(file.GetCopy(*pNode).GetSectorNumber(), CSGLeaf::k_i32NoSector);
            pNode->m_pParent = nullptr, pNode->m_pFirstChild = nullptr, pNode->m_pNextSibling = nullptr;
        }
        sphere.m_pParent = nullptr;
    }
}
