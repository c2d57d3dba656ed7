#pragma once

// A constant that scripts compare with or send along with a message: a bool, a number or an object.

#include "core/CKMessage.h"

class CKScriptValue
{
public:
    enum Type : u32
    {
        k_Bool,
        k_Int,
        k_Float,
        k_Object,
    };

    CKScriptValue() = default;
    CKScriptValue(i32 a_i32Value) : m_eType(k_Int), m_Value(a_i32Value) {}
    CKScriptValue(f32 a_fValue) : m_eType(k_Float), m_Value(a_fValue) {}
    CKScriptValue(CKBaseObject* a_pObject) : m_eType(k_Object), m_pObject(a_pObject) {}
    template <std::same_as<bool> T> // no pointer turns into a bool
    CKScriptValue(T a_bValue) : m_Value(a_bValue)
    {
    }

    void TransferBody(CKBodyIo& a_rIo);

    CKMessagePayload GetPayload() const
    {
        return m_eType == k_Object ? CKMessagePayload(m_pObject) : CKMessagePayload(m_Value);
    }

    Type m_eType = k_Bool; // a file may hold others, which have no value
    CKMessageValue m_Value;
    CKBaseObject* m_pObject = nullptr;
};
