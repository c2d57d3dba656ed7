#include "levelobjects/CKBonusData.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKBonusData> s_Descriptor;

void CKBonusData::Entry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui32Kind, m_ui32Minimum, m_ui32Maximum, m_ui32Layout);
}

void CKBonusData::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Counted<u8>(m_aEntries);
    a_rIo.Fields(m_fDelay, m_ui8Flags);
}
