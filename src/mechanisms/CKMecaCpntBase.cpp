#include "mechanisms/CKMecaCpntBase.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKMecaCpnt> s_Descriptor;

void CKMecaCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pObject);
}
