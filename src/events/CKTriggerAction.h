#pragma once

// A message that a trigger sends.

#include "events/CKScriptValue.h"

class CKTriggerAction
{
public:
    void TransferBody(CKBodyIo& a_rIo);
    void Send() const;

    CKBaseObject* m_pTarget = nullptr;
    CKScriptValue m_Parameter;
    u16 m_ui16Message = 0;
};
