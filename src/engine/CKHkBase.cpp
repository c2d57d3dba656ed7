#include "engine/CKHkBase.h"

#include "core/CKBodyIo.h"
#include "render/CAnimatedNode.h"

void CKHkBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.ReferenceAs<CKHkBase>(m_pNextSibling);
    a_rIo.Fields(m_pOwner, m_pNode);
}

void CKHkBase::RegisterForSave(CKLoadContext a_eSave)
{
    if (!IsSaveContext(a_eSave) && m_pNode)
        m_pNode->RegisterForSave(a_eSave);
}

CAnimBlendDriver* CKHkBase::GetNodeTransform()
{
    CAnimatedNode* pNode = CastTo<CAnimatedNode>(m_pNode);
    return pNode ? pNode->GetBlendDriver() : nullptr;
}
