#pragma once

// Switches domains of triggers together with something else: a level's sectors, or what the player has done.

#include "core/CKBaseObject.h"

#include <vector>

class CKTriggerDomain;

class CKTriggerSynchroEntry
{
public:
    void TransferBody(CKBodyIo& a_rIo);
    void SetDomainsActive(bool a_bActive);

    std::vector<CKTriggerDomain*> m_apDomains;
    u32 m_ui32Key = 0;
    bool m_bActive = false; // as last set
};

class CKTriggerSynchro : public CKClass<CKTriggerSynchro, CKBaseObject, 12, 347>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override { m_aEntries.clear(); }

    CKTriggerSynchroEntry* FindEntry(u32 a_ui32Key); // null when there is none

    std::vector<CKTriggerSynchroEntry> m_aEntries;
    CKBaseObject* m_pSource = nullptr; // the progress that switches it; null for the level's own
};
