#pragma once

// An operand of a condition: a constant, a value of some object, or an event, which is true once it has been fired.

#include "events/CKCallbackDescriptor.h"
#include "events/CKScriptValue.h"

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

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    Source GetSource() const { return static_cast<Source>(m_ui32Flags >> 2 & 3); }
    CKScriptValue::Type GetType() const { return static_cast<CKScriptValue::Type>(m_ui32Flags & 3); }
    void SetKind(Source a_eSource, CKScriptValue::Type a_eType) { m_ui32Flags = a_eSource << 2 | a_eType; }

    // 0 while there is nothing to ask: objects of a sector that is away have no values.
    CKMessageValue GetValue() const;
    u8 GetBool() const { return static_cast<u8>(GetValue().m_ui32); }
    i32 GetInt() const { return GetValue().m_i32; }
    f32 GetFloat() const { return GetValue().m_f32; }

    u32 m_ui32Flags = k_Event << 2; // bits 0-1 the type of value, bits 2-3 the source

    // Value of an object
    CKBaseObject* m_pObject = nullptr;
    u32 m_ui32Argument = 0;
    u32 m_ui32ValueNumber = 0; // as its BindAction knows it

    // Constant
    CKScriptValue m_Constant;

    // Event
    CKTrigger* m_pTrigger = nullptr; // woken when the event is fired
    bool m_bFired = false;
    bool m_bStaysFired = false; // after the triggers have been asked, until one of them acts on it

private:
    CKCallbackDescriptor::Callback m_pCallback = nullptr;
};
