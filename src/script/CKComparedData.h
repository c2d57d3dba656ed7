#pragma once

// An operand of a condition: a constant, a value of some object, or an event, which is true once it has been fired.

#include "core/CKBaseObject.h"

class CKTrigger;

class CKComparedData : public CKClass<CKComparedData, CKBaseObject, 12, 141>
{
public:
    enum Source : u32
    {
        k_ObjectValue,
        k_Constant,
        k_Event,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    Source GetSource() const { return static_cast<Source>(m_ui32Flags >> 2 & 3); }

    u32 m_ui32Flags = k_Event << 2; // bits 0-1 the type of value, bits 2-3 the source

    // Event
    CKTrigger* m_pTrigger = nullptr; // woken when the event is fired
    bool m_bFired = false;
    bool m_bStaysFired = false; // after the triggers have been asked, until one of them acts on it
};
