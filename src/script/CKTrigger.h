#pragma once

// Fires events and sends messages when its condition holds.

#include "core/CKBaseObject.h"

class CKTrigger : public CKClass<CKTrigger, CKBaseObject, 12, 142>
{
public:
    bool m_bDirty = false; // one of its events was fired: its condition is asked again
};
