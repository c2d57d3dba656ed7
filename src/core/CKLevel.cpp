#include "core/CKLevel.h"

#include "core/CKClass.h"
#include "script/CKTriggerSynchro.h"

static const CKClassDescriptor<CKLevel> s_Descriptor;

void CKLevel::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pTriggerSynchro);
    a_rIo.Counted<u32>(m_apSectors);
    a_rIo.Fields(m_i32StartSector, m_ui8SectorFileBase);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_Uid);
}
