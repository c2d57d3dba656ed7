#include "fx/CKImpulsionCpnt.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKImpulsionCpnt> s_Descriptor;

void CKImpulsionCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_aui32Values, m_ui8Switch);
}
