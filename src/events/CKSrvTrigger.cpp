#include "events/CKSrvTrigger.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKUpdateOrder.h"
#include "events/CKComparedData.h"
#include "events/CKTriggerAction.h"
#include "events/CKTriggerDomain.h"

#include <algorithm>

static const CKClassDescriptor<CKSrvTrigger> s_Descriptor;

CKSrvTrigger::CKSrvTrigger()
{
    m_ui32Priority = k_ServiceTriggers;
    Pages().m_pSrvTrigger = this;
}

CKSrvTrigger::~CKSrvTrigger()
{
    Pages().m_pSrvTrigger = nullptr;
}

void CKSrvTrigger::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 ui32Actions = m_ui32CollectedActions;
    u32 ui32Events = m_ui32CollectedEvents;
    a_rIo.Fields(m_pRootDomain, ui32Actions, ui32Events);
    if (a_rIo.IsReading())
    {
        // The numbers only save allocations, so a damaged file gets no more than a large level needs.
        constexpr std::size_t k_LargestReserve = 1 << 20;
        m_Pool.Reserve(std::min(k_LargestReserve, ui32Actions * sizeof(CKTriggerAction) + ui32Events * sizeof(void*)));
    }
    else if (a_rIo.IsWriting())
        m_ui32CollectedActions = m_ui32CollectedEvents = 0;
}

void CKSrvTrigger::Unload()
{
    m_apQueue.clear();
    m_pRootDomain = nullptr;
    m_Pool.Clear();
}

void CKSrvTrigger::OnLevelStart()
{
    if (m_pRootDomain)
        m_pRootDomain->StartLevel();
    m_apQueue.clear();
}

void CKSrvTrigger::OnLevelRestart()
{
    if (m_pRootDomain)
        m_pRootDomain->RestartLevel();
    m_apQueue.clear();
}

void CKSrvTrigger::OnLevelStop()
{
    if (m_pRootDomain)
        m_pRootDomain->StopLevel();
    m_apQueue.clear();
}

void CKSrvTrigger::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    if (m_pRootDomain && m_pRootDomain->IsActive())
        m_pRootDomain->RunTriggers();
    for (CKComparedData* pEvent : m_apQueue)
        pEvent->m_bFired = false;
    m_apQueue.clear();
}
