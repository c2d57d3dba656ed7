#include "script/CKComparedData.h"

#include "core/CKClass.h"
#include "script/CKTrigger.h"

static const CKClassDescriptor<CKComparedData> s_Descriptor;

void CKComparedData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Flags);
    if (GetSource() == k_Event)
    {
        u8 ui8EventFlags = static_cast<u8>(m_bStaysFired << 1);
        a_rIo.Fields(ui8EventFlags, m_pTrigger);
        m_bStaysFired = ui8EventFlags & 2;
    }
}

void CKComparedData::AfterLoad(CKLoadContext)
{
    m_bFired = false;
}
