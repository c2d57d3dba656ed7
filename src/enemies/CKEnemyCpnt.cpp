#include "enemies/CKEnemyCpnt.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKEnemyCpnt> s_Descriptor;

void CKEnemyCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Spare, m_Move);
}
