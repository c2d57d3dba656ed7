#include "showcase/CKHkShowSwing.h"

#include "core/CKClass.h"
#include "render/CSGLeaf.h"
#include "world/CKPxBody.h"
#include "world/CKPxJoint.h"
#include "world/CKSrvPhysics.h"

static const CKClassDescriptor<CKHkShowSwing> s_Descriptor;

void CKHkShowSwing::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBody, m_pJoint, m_Start);
}

void CKHkShowSwing::Begin()
{
    CKSrvPhysics* pPhysics = Pages().m_pSrvPhysics;
    if (!pPhysics || !m_pBody || !m_pBody->m_pNode || !m_pJoint)
        return;
    pPhysics->RemoveBody(*m_pBody);
    m_pBody->m_pNode->SetModellingMatrix(m_Start);
    m_pBody->m_pNode->UpdateWorldMatrix();
    m_pBody->m_ui32Flags |= CKPxBody::k_Active;
    pPhysics->AddBody(*m_pBody);
    pPhysics->AddJoint(*m_pJoint);
}
