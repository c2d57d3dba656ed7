#include "showcase/CKHkShowAvoided.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkShowAvoided> s_Descriptor;

void CKHkShowAvoided::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Avoider);
}

void CKHkShowAvoided::Activate()
{
    m_Avoider.m_pNode = m_pNode;
    Pages().m_pSrvAvoidance->AddAvoider(&m_Avoider);
}

void CKHkShowAvoided::Deactivate()
{
    Pages().m_pSrvAvoidance->RemoveAvoider(&m_Avoider);
}
