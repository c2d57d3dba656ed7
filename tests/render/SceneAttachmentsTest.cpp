#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKHkBase.h"
#include "platform/gfx/Camera.h"
#include "render/CKGraphic.h"
#include "render/CLightComponent.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSGAnchor.h"
#include "render/CSGHotSpot.h"
#include "render/CSGLight.h"
#include "render/CSGRootNode.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
class Listener : public CKClass<Listener, CKHkBase, 2, 1001>
{
public:
    void OnAnchorShown(const CKTimer&) override { ++m_ui32Shown; }
    u32 m_ui32Shown = 0;
};
static const CKClassDescriptor<Listener> s_Descriptor;

// Bone 3 is two up from its model.
struct Figure : CNode
{
    void AttachToBone(u8 a_ui8Bone, CSGLeaf& a_rNode) override
    {
        AddChild(a_rNode);
        a_rNode.m_ui8BoneIndex = a_ui8Bone;
    }
    CKMatrix GetBoneWorldMatrix(u8 a_ui8Bone) const override
    {
        CKMatrix matrix = GetWorldMatrix();
        if (a_ui8Bone == 3)
            matrix.position += matrix.up * 2.0f;
        return matrix;
    }
};

class SceneAttachmentsTest : public testing::Test
{
protected:
    void Walk()
    {
        m_Root.m_Frame.UpdateHierarchy();
        CKGraphic::AdvanceFrameStamp();
        m_Root.QueueForRender({m_Renderer.m_aRenderLists, CKTimer(), gfx::Camera()});
    }

    CRenderer m_Renderer;
    CSGRootNode m_Root;
};
} // namespace

TEST_F(SceneAttachmentsTest, AnAnchoredObjectHearsThatItIsShown)
{
    Listener listener;
    CSGAnchor anchor;
    anchor.m_pAnchored = &listener;
    m_Root.AddChild(anchor);
    Walk();
    EXPECT_EQ(listener.m_ui32Shown, 1u);
    anchor.SetHidden(true);
    Walk();
    EXPECT_EQ(listener.m_ui32Shown, 1u);
}

TEST_F(SceneAttachmentsTest, LightsKnowWhereTheyReach)
{
    CSGLight light;
    light.m_LocalBox = {{3, 1, 1}, {1, -1, -1}};
    light.SetPosition({10, 0, 0});
    m_Root.AddChild(light);
    struct Case
    {
        const char* m_szWhat;
        u32 m_ui32Flags;
        f32 m_fX;
        f32 m_fMinimum;
    };
    const Case aCases[] = {
        {"hidden", CSGLeaf::k_Hidden, 20, CKBox().minimum.x}, {"first seen", 0, 20, 21}, {"static", 0, 30, 21},
        {"moving", CSGLeaf::k_MovingLight, 30, 29}, // its box is around it now
        {"moving on", CSGLeaf::k_MovingLight, 40, 39},
    };
    for (const Case& rCase : aCases)
    {
        light.m_ui32Flags = rCase.m_ui32Flags;
        light.SetPosition({rCase.m_fX, 0, 0});
        Walk();
        EXPECT_EQ(light.m_WorldBox.minimum.x, rCase.m_fMinimum) << rCase.m_szWhat;
    }
}

TEST_F(SceneAttachmentsTest, HotSpotsHoldThings)
{
    Figure figure;
    figure.SetPosition({1, 0, 0});
    m_Root.AddChild(figure);
    CSGHotSpot spot;
    CNode sword;
    CKVector3 vPosition;
    EXPECT_FALSE(spot.AttachNode(sword));
    EXPECT_FALSE(spot.GetWorldPosition(vPosition));

    spot.m_pOwner = &figure;
    spot.m_ui8Bone = 3;
    spot.m_vPosition = {0, 0, 1};
    spot.m_qRotation = {0, 1, 0, 0}; // half a turn about the vertical
    Walk();
    ASSERT_TRUE(spot.GetWorldPosition(vPosition));
    EXPECT_EQ(vPosition, CKVector3(1, 2, 1));

    ASSERT_TRUE(spot.AttachNode(sword));
    sword.UpdateWorldMatrix();
    EXPECT_EQ(sword.GetWorldPosition(), CKVector3(1, 2, 1));
    EXPECT_EQ(sword.GetWorldMatrix().at, CKVector3(0, 0, -1));
    EXPECT_EQ(sword.m_ui8BoneIndex, 3);
    ASSERT_TRUE(spot.DetachNode(sword));
    EXPECT_EQ(sword.m_pParent, nullptr);
    sword.SetPosition({5, 5, 5});
    ASSERT_TRUE(spot.AttachNodeKeepWorld(sword));
    EXPECT_EQ(sword.GetPosition(), CKVector3(4, 3, 5));
}

TEST(SceneAttachments, Bodies)
{
    CNode node;
    Listener object;
    CSGAnchor anchor;
    CSGHotSpot spot;
    CSGLight light;
    CLightComponent component;
    anchor.m_pAnchored = &object;
    spot.m_pOwner = &node;
    spot.m_vPosition = {1, 2, 3};
    spot.m_qRotation = {0, 1, 0, 0};
    light.m_apComponents = {&component};
    light.m_LocalBox = {{1, 1, 1}, {0, 0, 0}};
    light.m_ui32Priority = 4;
    ObjectFile file({&node, &object, &anchor, &spot, &light, &component});
    ASSERT_TRUE(file.Read());
    EXPECT_EQ(file.GetCopy(anchor).m_pAnchored, &file.GetCopy(object));
    EXPECT_EQ(file.GetCopy(spot).m_pOwner, &file.GetCopy(node));
    EXPECT_EQ(file.GetCopy(spot).m_ui8Bone, CSGLeaf::k_ui8NoBone);
    EXPECT_EQ(file.GetCopy(spot).m_qRotation, spot.m_qRotation);
    EXPECT_EQ(file.GetCopy(light).m_ui32Priority, 4u);
    EXPECT_EQ(file.GetCopy(component).m_pFrame, &file.GetCopy(light).m_Frame);

    light.m_ui32Priority = CSGLight::k_ui32PriorityCount;
    EXPECT_FALSE(ObjectFile({&light}).Read());
}
