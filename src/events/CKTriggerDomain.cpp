#include "events/CKTriggerDomain.h"

#include "core/CKBits.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKConditionBase.h"
#include "events/CKScriptTree.h"
#include "events/CKTrigger.h"

static const CKClassDescriptor<CKTriggerDomain> s_Descriptor;

void CKTriggerDomain::Unload()
{
    m_apTriggers.clear();
    ReleaseChildren(m_apSubDomains);
    m_pGovernor = nullptr;
}

void CKTriggerDomain::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    if (a_rIo.IsReading())
        ReleaseChildren(m_apSubDomains);
    u32 ui32SubDomains = static_cast<u32>(m_apSubDomains.size());
    u32 ui32Triggers = static_cast<u32>(m_apTriggers.size());
    a_rIo.Fields(m_ui32Flags, ui32SubDomains, ui32Triggers);
    a_rIo.Elements(m_apSubDomains, ui32SubDomains);
    a_rIo.Elements(m_apTriggers, ui32Triggers);
    a_rIo.Fields(m_pGovernor);
    if (!a_rIo.IsReading())
        return;
    ClaimChildren(*this, m_apSubDomains);
    std::erase(m_apTriggers, nullptr);
}

void CKTriggerDomain::CheckLinks()
{
    CutDeepChildren(*this, m_apSubDomains);
}

i32 CKTriggerDomain::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message < k_MsgActivate || a_ui16Message > k_MsgToggle)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    const bool bActive = a_ui16Message == k_MsgToggle ? !IsActive() : a_ui16Message == k_MsgActivate;
    if (bActive != IsActive())
        SetActive(bActive);
    return k_Handled;
}

i32 CKTriggerDomain::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsActive)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKTriggerDomain::IsActive>();
    return 0;
}

void CKTriggerDomain::SetActive(bool a_bActive)
{
    SetBit(m_ui32Flags, 0, a_bActive);
    if (a_bActive)
        NotifyActivated();
}

void CKTriggerDomain::NotifyActivated()
{
    for (CKTriggerDomain* pDomain : m_apSubDomains)
        pDomain->NotifyActivated();
    for (CKTrigger* pTrigger : m_apTriggers)
        if (pTrigger->m_pCondition)
            pTrigger->m_pCondition->OnActivate();
}

// By index: a message may send the sector away to which a list belongs.
void CKTriggerDomain::RunTriggers()
{
    for (std::size_t i = 0; i < m_apSubDomains.size(); ++i)
        if (m_apSubDomains[i]->IsActive())
            m_apSubDomains[i]->RunTriggers();
    for (std::size_t i = 0; i < m_apTriggers.size(); ++i)
        if (m_apTriggers[i]->Run() && m_ui32Flags & k_OneTriggerOnly)
            return;
}

void CKTriggerDomain::StartLevel()
{
    if (!m_pGovernor)
        ResetActive();
    for (CKTriggerDomain* pDomain : m_apSubDomains)
        pDomain->StartLevel();
    ConsumeEvents();
}

void CKTriggerDomain::RestartLevel()
{
    for (CKTriggerDomain* pDomain : m_apSubDomains)
        pDomain->RestartLevel();
    ConsumeEvents();
}

void CKTriggerDomain::ConsumeEvents()
{
    for (CKTrigger* pTrigger : m_apTriggers)
        if (pTrigger->m_pCondition)
            pTrigger->m_pCondition->ConsumeEvents();
}

void CKTriggerDomain::StopLevel()
{
    for (CKTriggerDomain* pDomain : m_apSubDomains)
        pDomain->StopLevel();
    ResetActive();
}

void CKTriggerDomain::ResetActive()
{
    SetBit(m_ui32Flags, 0, m_ui32Flags & k_ActiveAtStart);
}
