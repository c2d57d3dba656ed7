#pragma once

// Messages between objects. With a message comes a value, an object, or a record that both sides know. The receiver
// asks for what it expects and gets nothing when it is something else: files decide who is sent what.

#include "core/CKBaseObject.h"
#include "core/CKMessageValue.h"

class CKMessagePayload
{
public:
    constexpr CKMessagePayload() = default;
    constexpr CKMessagePayload(CKMessageValue a_Value) : m_Value(a_Value) {}
    template <class T> // numbers and bools
    requires std::constructible_from<CKMessageValue, T>
    constexpr CKMessagePayload(T a_Value) : m_Value(a_Value) {}
    constexpr CKMessagePayload(CKBaseObject* a_pObject) : m_pObject(a_pObject) {}
    template <class Record>
    static CKMessagePayload OfRecord(Record& a_rRecord)
    {
        CKMessagePayload payload;
        payload.m_pRecord = &a_rRecord;
        payload.m_pRecordType = &k_cTypeOf<Record>;
        return payload;
    }

    CKMessageValue GetValue() const { return m_Value; } // 0 without one
    template <class T = CKBaseObject>
    T* GetObject() const
    {
        return CastTo<T>(m_pObject);
    }
    template <class Record>
    Record* GetRecord() const
    {
        return m_pRecordType == &k_cTypeOf<Record> ? static_cast<Record*>(m_pRecord) : nullptr;
    }

private:
    template <class Record>
    static inline const char k_cTypeOf = 0; // its address tells the types apart

    CKMessageValue m_Value;
    CKBaseObject* m_pObject = nullptr;
    void* m_pRecord = nullptr;
    const char* m_pRecordType = nullptr;
};

// What a receiver answers. Zero counts as handled, so it comes first.
enum CKMessageAnswer : i32
{
    k_Handled = 0,
    k_NotHandled = 1,
    k_BadPayload = 2,
    k_Refused = 3,
};

// Of a class and its base: a refusal wins, then a bad payload; one that handled the message is enough.
constexpr i32 CombineMessageResults(i32 a_i32A, i32 a_i32B)
{
    for (const i32 i32Strong : {k_Refused, k_BadPayload})
        if (a_i32A == i32Strong || a_i32B == i32Strong)
            return i32Strong;
    return a_i32A == k_Handled || a_i32B == k_Handled ? k_Handled : k_NotHandled;
}

inline i32 SendMessage(CKRegisteredBase& a_rReceiver, u16 a_ui16Message, const CKMessagePayload& a_rPayload = {})
{
    return a_rReceiver.HandleMessage(a_ui16Message, a_rPayload);
}
template <class Record>
i32 SendRecord(CKRegisteredBase& a_rReceiver, u16 a_ui16Message, Record& a_rRecord)
{
    return a_rReceiver.HandleMessage(a_ui16Message, CKMessagePayload::OfRecord(a_rRecord));
}
