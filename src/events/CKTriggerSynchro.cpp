#include "events/CKTriggerSynchro.h"

#include "core/CKClass.h"
#include "events/CKTriggerDomain.h"

#include <algorithm>

static const CKClassDescriptor<CKTriggerSynchro> s_Descriptor;

void CKTriggerSynchroEntry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Counted<u32>(m_apDomains);
    a_rIo.Fields(m_ui32Key);
}

void CKTriggerSynchroEntry::SetDomainsActive(bool a_bActive)
{
    m_bActive = a_bActive;
    for (CKTriggerDomain* pDomain : m_apDomains)
        if (pDomain)
            pDomain->SetActive(a_bActive);
}

void CKTriggerSynchro::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_aEntries);
    a_rIo.Fields(m_pSource);
}

CKTriggerSynchroEntry* CKTriggerSynchro::FindEntry(u32 a_ui32Key)
{
    const auto entry = std::ranges::find(m_aEntries, a_ui32Key, &CKTriggerSynchroEntry::m_ui32Key);
    return entry != m_aEntries.end() ? &*entry : nullptr;
}
