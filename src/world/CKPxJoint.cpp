#include "world/CKPxJoint.h"

#include "core/CKClass.h"
#include "world/CKPxBody.h"

static const CKClassDescriptor<CKPxJoint> s_Descriptor;

void CKPxJoint::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_eType, m_pBodyA, m_pBodyB, m_vPointOnA, m_vPointOnB, m_vHingeAxis);
    if (a_rIo.IsReading() && !IsSound())
        a_rIo.MarkDamaged("is a joint without bodies, a place or an axis");
}

bool CKPxJoint::IsSound() const
{
    const bool bTurns =
        m_eType == Type::Point || (m_eType == Type::Hinge && std::isnormal(LengthSquaredVector3(m_vHingeAxis)));
    return m_pBodyA && m_pBodyA != m_pBodyB && bTurns &&
           std::isfinite(LengthSquaredVector3(m_vPointOnA) + LengthSquaredVector3(m_vPointOnB));
}
