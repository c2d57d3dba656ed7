#pragma once

// A message that a trigger sends.

#include "core/CKMessage.h"

struct CKTriggerAction
{
    CKMessagePayload m_Payload;
    CKBaseObject* m_pTarget = nullptr;
    u16 m_ui16Message = 0;
};
