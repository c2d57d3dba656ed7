#include "events/CKTrigger.h"

#include "core/CKClass.h"
#include "events/CKConditionBase.h"
#include "events/CKSrvTrigger.h"

#include <utility>

static const CKClassDescriptor<CKTrigger> s_Descriptor;

void CKTriggerAction::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pTarget, m_ui16Message, m_Parameter);
}

void CKTriggerAction::Send() const
{
    if (m_pTarget)
        SendMessage(*m_pTarget, m_ui16Message, m_Parameter.GetPayload());
}

void CKTrigger::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Events, m_pCondition);
    a_rIo.Counted<u32>(m_aActions);
    a_rIo.Fields(m_bAlways);
    if (a_rIo.IsReading())
        m_bDirty = false;
    else if (a_rIo.IsCollecting() && Pages().m_pSrvTrigger)
        Pages().m_pSrvTrigger->m_ui32CollectedActions += static_cast<u32>(m_aActions.size());
}

bool CKTrigger::Run()
{
    if (!std::exchange(m_bDirty, false) && !m_bAlways)
        return false;
    if (!m_pCondition || !m_pCondition->Evaluate())
        return false;
    m_Events.Send(this);
    for (std::size_t i = 0; i < m_aActions.size(); ++i)
        m_aActions[i].Send();
    if (m_pCondition) // a message may have sent its sector away
        m_pCondition->ConsumeEvents();
    return true;
}
