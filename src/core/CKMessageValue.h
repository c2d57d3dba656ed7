#pragma once

// A single value behind the payload pointer of a message. Scripts send all their messages this way.

#include "core/CKBaseObject.h"

#include <concepts>

union CKMessageValue
{
    constexpr CKMessageValue() : m_ui64All(0) {}
    constexpr CKMessageValue(u32 a_ui32Value) : m_ui64All(a_ui32Value) {}
    constexpr CKMessageValue(i32 a_i32Value) : m_ui64All(static_cast<u32>(a_i32Value)) {}
    constexpr CKMessageValue(f32 a_fValue) : m_ui64All(std::bit_cast<u32>(a_fValue)) {}
    template <std::same_as<bool> T> // no pointer turns into a bool
    constexpr CKMessageValue(T a_bValue) : m_ui64All(a_bValue ? 0x01010101 : 0)
    {
    }
    constexpr CKMessageValue(CKBaseObject* a_pObject) : m_pObject(a_pObject) {}

    u64 m_ui64All;
    u32 m_ui32;
    i32 m_i32;
    f32 m_f32;
    CKBaseObject* m_pObject;
};
static_assert(sizeof(CKMessageValue) == 8);

// 0 when the object has handled the message.
inline i32 SendMessage(CKRegisteredBase& a_rReceiver, u16 a_ui16Message, CKMessageValue a_Value = {})
{
    return a_rReceiver.HandleMessage(a_ui16Message, &a_Value);
}

// The value of a message whose payload is one; 0 for a message without payload.
inline CKMessageValue GetMessageValue(const void* a_pPayload)
{
    return a_pPayload ? *static_cast<const CKMessageValue*>(a_pPayload) : CKMessageValue();
}
