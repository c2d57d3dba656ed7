#include "render/CKAACylinder.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKAACylinder> s_Descriptor;

void CKAACylinder::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_fCylinderRadius, m_fHalfHeight);
}
