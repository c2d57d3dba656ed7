#include "audio/CKSekensTiming.h"

#include "core/CKBodyIo.h"

void CKSekensTiming::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Count, m_bHasAudio);
    a_rIo.Elements(m_afDurations, m_ui8Count);
    a_rIo.Elements(m_afVolumes, m_ui8Count);
    a_rIo.Elements(m_aui8Clips, m_ui8Count);
}

void CKSekensTiming::Free()
{
    *this = {};
}
