#include "world/CKPxBody.h"

#include "core/CKClass.h"
#include "render/CSGLeaf.h"

static const CKClassDescriptor<CKPxBody> s_Descriptor;

void CKPxBody::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Flags, m_eShape, m_vHalfSizes, m_fMass, m_fFriction, m_fRestitution, m_pNode);
}
