#pragma once

// Fires events and sends messages when its condition holds.

#include "events/CKEventList.h"
#include "events/CKTriggerAction.h"

class CKConditionBase;

class CKTrigger : public CKClass<CKTrigger, CKBaseObject, 12, 142>
{
public:
    void Unload() override { m_pCondition = nullptr; } // while its sector is away, it does nothing
    void TransferBody(CKBodyIo& a_rIo) override;

    // Asks the condition if there is a reason to, and acts when it holds. True: it has acted.
    bool Run();

    CKEventList m_Events;
    CKConditionBase* m_pCondition = nullptr;
    CKTriggerArray<CKTriggerAction> m_aActions;
    bool m_bAlways = false; // its condition is asked in every frame
    bool m_bDirty = false;  // one of its events was fired: its condition is asked again
};
