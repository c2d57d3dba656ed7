#include "world/CKPxJoint.h"

#include "core/CKClass.h"
#include "world/CKPxBody.h"

static const CKClassDescriptor<CKPxJoint> s_Descriptor;

void CKPxJoint::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_eType, m_pBodyA, m_pBodyB, m_vPointOnA, m_vPointOnB, m_vHingeAxis);
}
