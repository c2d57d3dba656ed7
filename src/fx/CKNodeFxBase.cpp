#include "fx/CKNodeFxBase.h"

#include "core/CKClass.h"
#include "render/CNode.h"

void CKNodeFxBase::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pNode);
}

void CKNodeFxBase::Show()
{
    if (m_pNode)
        m_pNode->SetHidden(false);
}

void CKNodeFxBase::Hide()
{
    if (m_pNode)
        m_pNode->SetHidden(true);
}
