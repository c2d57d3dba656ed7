#include "render/CKDynamicAABB.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKDynamicAABB> s_Descriptor;

void CKDynamicAABB::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_vExtra);
}
