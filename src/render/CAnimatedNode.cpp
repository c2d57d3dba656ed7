#include "render/CAnimatedNode.h"

#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "core/CKTimer.h"
#include "render/CAnimationManager.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSkinGeometry.h"
#include "render/HierarchyIo.h"
#include "render/NodeLinks.h"

#include <utility>

static const CKClassDescriptor<CAnimatedNode> s_Descriptor;

CAnimatedNode::~CAnimatedNode()
{
    ReleaseNodes(m_pFirstBoneChild);
}

void CAnimatedNode::Unload()
{
    ReleaseNodes(m_pFirstBoneChild);
    {
        CRenderLock lock;
        SetSkeleton(nullptr, nullptr);
        m_pSkeletonFrame.reset();
    }
    m_BlendDriver.Clear();
    m_pDefaultAnimation = nullptr;
    Super::Unload();
}

void CAnimatedNode::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pFirstBoneChild);
    TransferDefaultAnimation(a_rIo);
    TransferSkeleton(a_rIo, m_pSkeletonFrame);
    if (a_rIo.IsReading())
        m_pHierarchy = m_pSkeletonFrame ? m_pSkeletonFrame->m_pHierarchy.get() : nullptr;
    a_rIo.Fields(m_FullNodeMask, m_pController);
    TransferPlayback(a_rIo);
}

void CAnimatedNode::TransferDefaultAnimation(CKBodyIo& a_rIo)
{
    if (m_ui32Flags & k_SelfAnimated)
        a_rIo.Fields(m_ui32DefaultAnimation);
    else if (a_rIo.IsReading())
        m_ui32DefaultAnimation = CAnimationManager::k_ui32NoAnimation;
}

void CAnimatedNode::TransferPlayback(CKBodyIo& a_rIo)
{
    if ((m_ui32Flags & k_ControllerKind) == k_BlendDriver)
        a_rIo.Fields(m_BlendDriver);
    a_rIo.Fields(m_fSpeed);
}

void CAnimatedNode::TransferSkeleton(CKBodyIo& a_rIo, std::unique_ptr<gfx::Frame>& a_rpSkeleton)
{
    i32 i32Count = a_rpSkeleton ? 1 : 0;
    a_rIo.Fields(i32Count);
    if (i32Count > 0)
        a_rIo.Fields(a_rpSkeleton);
    else
        a_rpSkeleton.reset();
}

void CAnimatedNode::CheckLinks()
{
    Super::CheckLinks();
    CutRing(m_pFirstBoneChild, &CSGLeaf::m_pNextSibling);
}

void CAnimatedNode::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    DropForeignNodes(m_pFirstBoneChild, true);
    BindGeometries();
    if (!(m_ui32Flags & k_SelfAnimated))
        return;
    m_pDefaultAnimation = Pages().m_pAnimationManager->GetAnimation(m_ui32DefaultAnimation);
    if (CKAnmKeyFrameController* pActive = GetActiveController())
        pActive->SetAnimation(m_pDefaultAnimation);
}

void CAnimatedNode::BindGeometries()
{
    for (CGeometry* pGeometry = m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        if (CSkinGeometry* pSkin = CastTo<CSkinGeometry>(pGeometry))
            pSkin->SetHierarchy(m_pHierarchy);
}

void CAnimatedNode::CreateSkeleton(std::span<const gfx::Hierarchy::Node> a_aNodes)
{
    std::unique_ptr<gfx::Frame> pFrame = gfx::Hierarchy::CreateFrame(a_aNodes);
    SetSkeleton(pFrame->m_pHierarchy.get(), m_pController);
    m_pSkeletonFrame = std::move(pFrame);
    m_FullNodeMask = CNodeMask::Range(0, u32(a_aNodes.size()));
}

void CAnimatedNode::SetSkeleton(gfx::Hierarchy* a_pHierarchy, CAnimControllerBase* a_pController)
{
    m_pController = a_pController;
    if (a_pHierarchy == m_pHierarchy)
        return;
    m_pHierarchy = a_pHierarchy;
    m_ui16PoseStamp = 0;
    BindGeometries();
}

const CKMatrix* CAnimatedNode::GetBoneMatrix(u32 a_ui32Bone) const
{
    return m_pHierarchy && a_ui32Bone < m_pHierarchy->GetNodeCount() ? &m_pHierarchy->m_aMatrices[a_ui32Bone] : nullptr;
}

u32 CAnimatedNode::CountSubtreeBones(u32 a_ui32Bone) const
{
    if (!GetBoneMatrix(a_ui32Bone))
        return 0;
    if (a_ui32Bone == 0) // with any other root that the skeleton has
        return m_pHierarchy->GetNodeCount();
    u32 ui32End = a_ui32Bone + 1;
    while (ui32End < m_pHierarchy->GetNodeCount() && m_pHierarchy->GetParent(ui32End) >= i32(a_ui32Bone))
        ++ui32End;
    return ui32End - a_ui32Bone;
}

gfx::Interpolator* CAnimatedNode::EditPose()
{
    if (!m_pHierarchy)
        return nullptr;
    gfx::Interpolator* pOwn = &m_pHierarchy->m_Own;
    if (m_pController && m_pController->Has(CAnimControllerBase::k_FullOutput) &&
        m_ui16EditStamp != CKGraphic::GetFrameStamp())
    {
        // The controller's own may belong to others as well. For a figure that nobody saw, it is computed now.
        m_ui16EditStamp = CKGraphic::GetFrameStamp();
        const CAnimPose pose = m_pController->Evaluate();
        if (pose.m_pInterpolator != pOwn)
            for (u32 i = 0; i < m_pHierarchy->GetNodeCount(); ++i)
                if (const gfx::KeyFrame* pShown = pose.FindNode(i))
                    pOwn->m_aPose[i] = *pShown;
    }
    return pOwn;
}

void CAnimatedNode::ApplyPose()
{
    m_pHierarchy->UpdateMatrices();
    PlaceBoneChildren();
}

void CAnimatedNode::AttachToBone(u8 a_ui8Bone, CSGLeaf& a_rNode)
{
    if (a_ui8Bone == k_ui8NoBone)
        return AddChild(a_rNode);
    if (IsOrHangsFrom(this, &a_rNode))
        return;
    if (a_rNode.m_pParent)
        a_rNode.m_pParent->RemoveChild(a_rNode);
    CSGLeaf** ppLink = &m_pFirstBoneChild;
    for (CSGLeaf* pNode = m_pFirstBoneChild; pNode; pNode = pNode->m_pNextSibling)
        if (pNode->m_ui8BoneIndex == a_ui8Bone)
        {
            ppLink = &pNode->m_pNextSibling;
            break;
        }
    a_rNode.m_pNextSibling = *ppLink;
    *ppLink = &a_rNode;
    a_rNode.SetParent(this, a_ui8Bone);
}

void CAnimatedNode::DetachFromBone(CSGLeaf& a_rNode)
{
    UnlinkFrom(m_pFirstBoneChild, &CSGLeaf::m_pNextSibling, &a_rNode);
    a_rNode.SetParent(nullptr, k_ui8NoBone);
    a_rNode.m_Frame.m_Bearer.reset();
}

void CAnimatedNode::RemoveChild(CSGLeaf& a_rNode)
{
    if (a_rNode.m_pParent == this && a_rNode.m_ui8BoneIndex != k_ui8NoBone)
        DetachFromBone(a_rNode);
    else
        Super::RemoveChild(a_rNode);
}

void CAnimatedNode::SetWatched(bool a_bOn)
{
    if (m_pHierarchy)
        m_pHierarchy->m_bWatched = a_bOn;
}

bool CAnimatedNode::HasPose() const
{
    return m_ui16PoseStamp == CKGraphic::GetFrameStamp();
}

CKMatrix CAnimatedNode::GetBoneWorldMatrix(u8 a_ui8Bone) const
{
    const bool bPosed = HasPose() || m_ui32Flags & k_AlwaysAnimated; // with the last pose while a film hides the world
    const CKMatrix* pBone = bPosed ? GetBoneMatrix(a_ui8Bone) : nullptr;
    if (!pBone)
        return GetWorldMatrix();
    CKMatrix matrix;
    MultiplyMatrices(matrix, *pBone, GetWorldMatrix());
    return matrix;
}

bool CAnimatedNode::UpdateWorldMatrices(bool a_bForce)
{
    const bool moved = Super::UpdateWorldMatrices(a_bForce);
    for (CSGLeaf* pChild = m_pFirstBoneChild; pChild; pChild = pChild->m_pNextSibling)
        pChild->UpdateWorldMatrices(true);
    return moved;
}

u32 CAnimatedNode::CollectFlaggedChildren(std::span<CSGLeaf*> a_apOut) const
{
    const u32 ui32Count = Super::CollectFlaggedChildren(a_apOut);
    return ui32Count + CollectFlaggedNodes(m_pFirstBoneChild, a_apOut.subspan(ui32Count));
}

void CAnimatedNode::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden() || Animate(a_rView) == gfx::Overlap::Outside)
        return;
    // All parts are culled and sorted as one.
    for (CGeometry* pGeometry = m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        if (pGeometry->m_pAtomic)
            pGeometry->m_pAtomic->m_WorldSphere = m_WorldSphere;
    m_Frame.m_bObjectsDirty = false;
    if (DrawGeometries(a_rView))
        Stamp();
}

gfx::Overlap CAnimatedNode::Animate(const CRenderView& a_rView)
{
    AdvanceAnimation(a_rView.m_rTimer);
    const gfx::Overlap eSeen = TestVisibility(a_rView.m_Frustum);
    if (UpdatePose(eSeen != gfx::Overlap::Outside || (m_ui32Flags & k_AlwaysAnimated)))
        m_ui16PoseStamp = CKGraphic::GetFrameStamp();
    QueueCarriedNodes(a_rView);
    return eSeen;
}

void CAnimatedNode::FollowSkeleton(const CRenderView& a_rView)
{
    TestVisibility(a_rView.m_Frustum);
    m_ui16PoseStamp = CKGraphic::GetFrameStamp();
    QueueCarriedNodes(a_rView);
}

void CAnimatedNode::QueueCarriedNodes(const CRenderView& a_rView)
{
    PlaceBoneChildren();
    for (CSGLeaf* pChild = m_pFirstBoneChild; pChild; pChild = pChild->m_pNextSibling)
        pChild->QueueForRender(a_rView);
    QueueChildren(a_rView);
}

void CAnimatedNode::AdvanceAnimation(const CKTimer& a_rTimer)
{
    CKAnmKeyFrameController* pActive = GetActiveController();
    // Nodes that share a controller move its time on together.
    if ((m_ui32Flags & (k_SelfAnimated | k_AnimationPaused)) == k_SelfAnimated && a_rTimer.IsRunning() && pActive &&
        pActive->m_ui16TimeStamp != CKGraphic::GetFrameStamp())
    {
        pActive->m_ui16TimeStamp = CKGraphic::GetFrameStamp();
        pActive->m_fTime += a_rTimer.FrameTime() * m_fSpeed;
    }
    if (CAnimBlendDriver* pDriver = GetBlendDriver())
        pDriver->Update(a_rTimer.FrameTime());
}

gfx::Overlap CAnimatedNode::TestVisibility(const gfx::Frustum& a_rFrustum)
{
    if (const CKSphere* pSphere = m_pController ? m_pController->GetBoundingSphere() : nullptr)
        m_WorldSphere = TransformSphere(*pSphere);
    else if (!m_pFirstGeometry)
        m_WorldSphere = {GetWorldPosition(), 0.0f};
    else if (m_Frame.m_bObjectsDirty)
        UpdateSpheres();
    return a_rFrustum.Test(m_WorldSphere);
}

// Answers whether the bones stand as the animation asks now.
bool CAnimatedNode::UpdatePose(bool a_bSeen)
{
    if (!m_pController)
        return false;
    m_pController->RefreshFlags();
    if (!a_bSeen || !m_pController->Has(CAnimControllerBase::k_FullOutput))
    {
        m_pController->UpdateTime();
        return false;
    }
    const CAnimPose pose = m_pController->Evaluate();
    if (!pose.m_pInterpolator || !m_pHierarchy)
        return false;
    m_pHierarchy->UpdateMatrices(*pose.m_pInterpolator);
    return true;
}

void CAnimatedNode::PlaceBoneChildren()
{
    u8 ui8Bone = k_ui8NoBone;
    CKMatrix place = GetWorldMatrix();
    for (CSGLeaf* pChild = m_pFirstBoneChild; pChild; pChild = pChild->m_pNextSibling)
    {
        if (pChild->IsHidden())
            continue;
        if (pChild->m_ui8BoneIndex != ui8Bone)
        {
            ui8Bone = pChild->m_ui8BoneIndex;
            place = GetBoneWorldMatrix(ui8Bone);
        }
        gfx::Frame& rFrame = pChild->m_Frame;
        MultiplyMatrices(rFrame.m_World, rFrame.m_Modelling, place);
        rFrame.m_Bearer = {GetWorldMatrix().position, m_pHierarchy && m_pHierarchy->m_bWatched};
        rFrame.m_bObjectsDirty = true;
        rFrame.UpdateDescendants();
    }
}

CKAnmKeyFrameController* CAnimatedNode::GetActiveController() const
{
    if ((m_ui32Flags & k_ControllerKind) == k_SingleController || !m_BlendDriver.m_pBlender)
        return CastTo<CKAnmKeyFrameController>(m_pController);
    return m_BlendDriver.GetActiveController();
}

CAnimBlendDriver* CAnimatedNode::GetBlendDriver()
{
    return (m_ui32Flags & k_ControllerKind) == k_BlendDriver ? &m_BlendDriver : nullptr;
}

void CAnimatedNode::PlayAnimation(const gfx::Clip* a_pAnimation, u32 a_ui32Mode, f32 a_fFadeDuration, f32 a_fStartTime)
{
    if (!GetBlendDriver())
        return SetAnimationNow(a_pAnimation, a_fStartTime);
    const bool frozen = a_ui32Mode == CAnimBlendDriver::k_FromFrozenPose;
    m_BlendDriver.CrossFadeTo(a_pAnimation,
                              frozen ? CAnimBlendDriver::k_FromFrozenPose : CAnimBlendDriver::k_FromRunningClip,
                              a_fFadeDuration, a_fStartTime);
}

void CAnimatedNode::SetAnimationNow(const gfx::Clip* a_pAnimation, f32 a_fStartTime)
{
    if (CAnimBlendDriver* pDriver = GetBlendDriver())
        pDriver->StopFade();
    if (CKAnmKeyFrameController* pActive = GetActiveController())
        pActive->SetAnimation(a_pAnimation, a_fStartTime);
}

void CAnimatedNode::SetBlendedAnimations(const gfx::Clip* a_pAnimationA, const gfx::Clip* a_pAnimationB, f32 a_fStartA,
                                         f32 a_fStartB, f32 a_fWeight)
{
    m_BlendDriver.SetBoth(a_pAnimationA, a_pAnimationB, a_fStartA, a_fStartB, a_fWeight);
}

void CAnimatedNode::SetAnimationTime(f32 a_fTime)
{
    if (CKAnmKeyFrameController* pActive = GetActiveController())
        pActive->m_fTime = a_fTime;
}

void CAnimatedNode::AdvanceAnimationTime(f32 a_fTime)
{
    if (CKAnmKeyFrameController* pActive = GetActiveController())
        pActive->m_fTime += a_fTime;
}

const gfx::Clip* CAnimatedNode::GetAnimation() const
{
    const CKAnmKeyFrameController* pActive = GetActiveController();
    return pActive ? pActive->m_pAnimation : nullptr;
}

const gfx::Clip* CAnimatedNode::GetEvaluatedAnimation() const
{
    const CKAnmKeyFrameController* pActive = GetActiveController();
    return pActive ? pActive->m_pCurrentAnimation : nullptr;
}

f32 CAnimatedNode::GetAnimationDuration() const
{
    const CKAnmKeyFrameController* pActive = GetActiveController();
    return pActive ? pActive->GetDuration() : 1.0f;
}

f32 CAnimatedNode::GetAnimationLocalTime() const
{
    const CKAnmKeyFrameController* pActive = GetActiveController();
    return pActive ? pActive->m_fWrappedTime : 0.0f;
}

bool CAnimatedNode::IsAnimationEnding(f32 a_fWithin) const
{
    const CKAnmKeyFrameController* pActive = GetActiveController();
    return pActive && pActive->IsEnding(a_fWithin);
}
