#include "render/CKBoneChainBase.h"

#include "render/CAnimatedNode.h"

gfx::Interpolator* CKBoneChainBase::GetPose(u32 a_ui32JointCount, u32 a_ui32ExtraNode) const
{
    if (!m_pNode || a_ui32JointCount == 0 || !m_pNode->GetBoneMatrix(a_ui32ExtraNode))
        return nullptr;
    for (u32 i = 0; i < a_ui32JointCount; ++i)
        if (!m_pNode->GetBoneMatrix(GetJointNode(i)))
            return nullptr;
    return m_pNode->EditPose();
}

CKMatrix CKBoneChainBase::GetWorldMatrix(u32 a_ui32Node) const
{
    CKMatrix world;
    MultiplyMatrices(world, *m_pNode->GetBoneMatrix(a_ui32Node), m_pNode->GetWorldMatrix());
    return world;
}
