#include "levelobjects/CKBonusSpitterCpnt.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKBonusSpitterCpnt> s_Descriptor;

void CKBonusSpitterCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aui32Settings, m_aui32MoreSettings, m_ui8Setting);
    a_rIo.Counted<u32>(m_aPairs);
}
