#pragma once

// A model with a skeleton that moves it. Other nodes may hang from its bones.

#include "platform/gfx/Frustum.h"
#include "render/CAnimBlendDriver.h"
#include "render/CNode.h"
#include "render/CNodeMask.h"

#include "platform/gfx/Hierarchy.h"

class CAnimControllerBase;

class CAnimatedNode : public CKClass<CAnimatedNode, CNode, 11, 21>
{
public:
    ~CAnimatedNode() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void SetRunsByItself(bool a_bOn) override {}

    // The animation that plays now, or comes in. Without a clip all of this does nothing, and a clip lasts a second.
    void PlayAnimation(const gfx::Clip* a_pAnimation, u32 a_ui32Mode, f32 a_fFadeDuration, f32 a_fStartTime = 0.0f);
    void SetAnimationNow(const gfx::Clip* a_pAnimation, f32 a_fStartTime = 0.0f);
    void SetBlendedAnimations(const gfx::Clip* a_pAnimationA, const gfx::Clip* a_pAnimationB, f32 a_fStartA,
                              f32 a_fStartB, f32 a_fWeight);
    void SetAnimationTime(f32 a_fTime);
    void AdvanceAnimationTime(f32 a_fTime);
    const gfx::Clip* GetAnimation() const;
    const gfx::Clip* GetEvaluatedAnimation() const; // at the last picture
    f32 GetAnimationDuration() const;
    f32 GetAnimationLocalTime() const;
    bool IsAnimationEnding(f32 a_fWithin) const;
    void SetController(CAnimControllerBase* a_pController) { m_pController = a_pController; }
    CKAnmKeyFrameController* GetActiveController() const;
    CAnimBlendDriver* GetBlendDriver(); // null when a single controller plays

    // A skeleton of its own, for nodes that are made by code.
    void CreateSkeleton(std::span<const gfx::Hierarchy::Node> a_aNodes);
    // One that others share.
    void SetSkeleton(gfx::Hierarchy* a_pHierarchy, CAnimControllerBase* a_pController);
    static void TransferSkeleton(CKBodyIo& a_rIo, std::unique_ptr<gfx::Frame>& a_rpSkeleton);
    const CKMatrix* GetBoneMatrix(u32 a_ui32Bone) const; // in the model's space; null without such a bone
    u32 CountSubtreeBones(u32 a_ui32Bone) const;         // it and all below it
    // The pose of the last picture, to be changed until the next one; then it has to be applied. Null without a
    // skeleton.
    gfx::Interpolator* EditPose();
    void ApplyPose();

    void AttachToBone(u8 a_ui8Bone, CSGLeaf& a_rNode) override;
    void DetachFromBone(CSGLeaf& a_rNode);
    void RemoveChild(CSGLeaf& a_rNode) override;
    // The node's own place while nobody sees the figure: its bones don't move then.
    CKMatrix GetBoneWorldMatrix(u8 a_ui8Bone) const override;
    bool HasPose() const;        // for this picture
    void SetWatched(bool a_bOn); // it stays in the picture when the camera clears its view, with all that it carries
    bool UpdateWorldMatrices(bool a_bForce) override;
    u32 CollectFlaggedChildren(std::span<CSGLeaf*> a_apOut) const override;

    void QueueForRender(const CRenderView& a_rView) override;
    // Moves the animation on, finds out whether the model can be seen, and if so poses it. The children follow.
    gfx::Overlap Animate(const CRenderView& a_rView);
    // In place of it, when another node has posed the skeleton that they share.
    void FollowSkeleton(const CRenderView& a_rView);

    std::unique_ptr<gfx::Frame> m_pSkeletonFrame; // its own skeleton, if it has one
    CSGLeaf* m_pFirstBoneChild = nullptr;         // those of one bone stand together
    gfx::Hierarchy* m_pHierarchy = nullptr;
    CAnimControllerBase* m_pController = nullptr; // the root: it gives the pose
    CAnimBlendDriver m_BlendDriver;
    CNodeMask m_FullNodeMask;
    u32 m_ui32DefaultAnimation = 0xFFFFFFFF; // in the file, as CAnimationManager counts clips
    const gfx::Clip* m_pDefaultAnimation = nullptr;
    f32 m_fSpeed = 1.0f; // of a self-animated node

protected:
    void TransferDefaultAnimation(CKBodyIo& a_rIo);
    void TransferPlayback(CKBodyIo& a_rIo);

private:
    void AdvanceAnimation(const CKTimer& a_rTimer);
    gfx::Overlap TestVisibility(const gfx::Frustum& a_rFrustum);
    bool UpdatePose(bool a_bSeen);
    void QueueCarriedNodes(const CRenderView& a_rView);
    void PlaceBoneChildren();
    void BindGeometries();

    u16 m_ui16PoseStamp = 0; // of the last picture for which the bones were placed
    u16 m_ui16EditStamp = 0; // of the picture whose pose was given out to be changed
};
