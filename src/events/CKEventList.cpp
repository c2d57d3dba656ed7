#include "events/CKEventList.h"

#include "core/CKBodyIo.h"
#include "core/CKYellowPages.h"
#include "events/CKComparedData.h"
#include "events/CKSrvTrigger.h"
#include "events/CKTrigger.h"

void CKEventList::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apEvents);
    if (a_rIo.IsCollecting() && Pages().m_pSrvTrigger)
        Pages().m_pSrvTrigger->m_ui32CollectedEvents += static_cast<u32>(m_apEvents.size());
}

void CKEventList::Send(const CKBaseObject*) const
{
    for (std::size_t i = m_apEvents.size(); i-- > 0;)
    {
        CKComparedData* pEvent = m_apEvents[i];
        if (!pEvent)
            continue;
        pEvent->m_bFired = true;
        if (pEvent->m_pTrigger)
            pEvent->m_pTrigger->m_bDirty = true;
        if (!pEvent->m_bStaysFired)
            Pages().m_pSrvTrigger->QueueEvent(pEvent);
    }
}
