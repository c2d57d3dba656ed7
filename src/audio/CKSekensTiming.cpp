#include "audio/CKSekensTiming.h"

#include "core/CKBodyIo.h"

#include <cmath>

void CKSekensTiming::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Count, m_bHasAudio);
    a_rIo.Elements(m_afDurations, m_ui8Count);
    a_rIo.Elements(m_afVolumes, m_ui8Count);
    a_rIo.Elements(m_aui8Clips, m_ui8Count);
    if (a_rIo.IsReading())
        for (std::vector<f32>* pafValues : {&m_afDurations, &m_afVolumes})
            for (f32& rfValue : *pafValues)
                rfValue = std::isfinite(rfValue) ? std::max(rfValue, 0.0f) : 0.0f;
}

void CKSekensTiming::Free()
{
    *this = {};
}
