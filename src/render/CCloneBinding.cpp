#include "render/CCloneBinding.h"

#include "core/CKYellowPages.h"
#include "render/CAnimatedClone.h"
#include "render/CClone.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"

CCloneBinding* CCloneBinding::Find(CNode* a_pNode)
{
    if (CClone* pClone = CastTo<CClone>(a_pNode))
        return &pClone->m_Binding;
    CAnimatedClone* pAnimated = CastTo<CAnimatedClone>(a_pNode);
    return pAnimated ? &pAnimated->m_Binding : nullptr;
}

void CCloneBinding::HangInstance(CNode& a_rNode) const
{
    if (!m_pInstance)
        return;
    CRenderLock lock;
    a_rNode.m_Frame.AddChild(*m_pInstance->m_pFrame);
}

bool CCloneBinding::Show(const CNode& a_rNode, gfx::Overlap a_eSeen) const
{
    if (!m_pInstance || a_eSeen == gfx::Overlap::Outside)
        return false;
    if (a_rNode.IsDistanceLimited())
    {
        const CKVector3& vCamera = Pages().m_pViewManager->m_pCameraNode->GetWorldPosition();
        if (LengthSquaredVector3(a_rNode.m_WorldSphere.centre - vCamera) > a_rNode.m_fDrawDistanceSq)
            return false;
    }
    m_pInstance->m_ui32Stamp = CKGraphic::GetFrameStamp();
    using enum gfx::InstanceSet::Instance::Flag;
    m_pInstance->m_ui32Flags =
        (m_ui32CloneValue & (k_GivesWay | k_AsAWhole)) | (a_eSeen == gfx::Overlap::Crossing ? u32(k_CrossesView) : 0u);
    return true;
}
