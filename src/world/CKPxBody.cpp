#include "world/CKPxBody.h"

#include "core/CKClass.h"
#include "render/CSGLeaf.h"

static const CKClassDescriptor<CKPxBody> s_Descriptor;

void CKPxBody::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Flags, m_eShape, m_vHalfSizes, m_fMass, m_fFriction, m_fRestitution, m_pNode);
    if (a_rIo.IsReading() && !IsSound())
        a_rIo.MarkDamaged("is a body without a shape, a size or a mass");
}

bool CKPxBody::IsSound() const
{
    const bool bSized =
        m_vHalfSizes.x > 0.0f && (m_eShape == Shape::Ball || (m_vHalfSizes.y > 0.0f && m_vHalfSizes.z > 0.0f));
    return m_eShape <= Shape::Box && bSized && m_fMass >= 0.0f && m_fFriction >= 0.0f && m_fRestitution >= 0.0f &&
           std::isfinite(LengthSquaredVector3(m_vHalfSizes) + m_fMass + m_fFriction + m_fRestitution);
}
