#include "render/CAnimatedClone.h"

#include "core/CKClass.h"
#include "render/CAnimControllerBase.h"
#include "render/CRenderList.h"

static const CKClassDescriptor<CAnimatedClone> s_Descriptor;

void CAnimatedClone::Unload()
{
    if (m_pHierarchy)
        m_pHierarchy->m_Own.SetClip(nullptr); // the skeleton stays when a sector takes node and clip away
    Super::Unload();
}

void CAnimatedClone::TransferBody(CKBodyIo& a_rIo)
{
    CNode::TransferBody(a_rIo);
    TransferDefaultAnimation(a_rIo);
    a_rIo.Fields(m_pFirstBoneChild, m_Binding.m_ui32CloneValue, m_pController, m_FullNodeMask);
    TransferPlayback(a_rIo);
}

void CAnimatedClone::AfterLoad(CKLoadContext a_eContext)
{
    TakeSkeleton();
    Super::AfterLoad(a_eContext);
    m_Binding.HangInstance(*this);
}

void CAnimatedClone::TakeSkeleton()
{
    gfx::Hierarchy* pHierarchy = m_Binding.m_pInstance ? m_Binding.m_pInstance->m_pFrame->m_pHierarchy.get() : nullptr;
    if (!pHierarchy)
        return;
    m_pHierarchy = pHierarchy; // the geometries get it in AfterLoad: until then their list may be a ring
    m_FullNodeMask = CNodeMask::Range(0, pHierarchy->GetNodeCount());
}

void CAnimatedClone::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden())
        return;
    gfx::Overlap eSeen = Animate(a_rView);
    if (m_Binding.m_pInstance && !(m_pController && m_pController->GetBoundingSphere())) // no clip tells its size
    {
        m_WorldSphere = TransformSphere(m_Binding.m_pInstance->m_Sphere);
        eSeen = a_rView.m_Frustum.Test(m_WorldSphere);
    }
    if (m_Binding.Show(*this, eSeen))
        Stamp();
}
