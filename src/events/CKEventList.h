#pragma once

// The events that an object fires on one occasion. Held by value; a field like any other in a body.

#include "events/CKTriggerArray.h"

class CKBaseObject;
class CKBodyIo;
class CKComparedData;

class CKEventList
{
public:
    void TransferBody(CKBodyIo& a_rIo); // only level and sector files hold event lists

    // Fires the events, last one first, and wakes their triggers. The sender is the object that holds the list.
    void Send(const CKBaseObject* a_pSender) const;

    CKTriggerArray<CKComparedData*> m_apEvents;
};
