#pragma once

// A message that a trigger sends.

#include "core/CKMessageValue.h"

struct CKTriggerAction
{
    CKMessageValue m_Parameter;
    CKBaseObject* m_pTarget = nullptr;
    u16 m_ui16Message = 0;
};
