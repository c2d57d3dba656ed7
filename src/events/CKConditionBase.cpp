#include "events/CKConditionBase.h"

#include "core/CKBodyIo.h"

void CKConditionBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Flags);
}
