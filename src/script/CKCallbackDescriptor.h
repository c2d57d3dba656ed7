#pragma once

// A numbered value that scripts ask of an object. Its BindAction answers with one of the object's operations:
//     case 1: a_rDescriptor.SetCallback<&CKTriggerDomain::IsActive>(); return 0;

#include "core/CKMessageValue.h"

#include <type_traits>

class CKCallbackDescriptor
{
public:
    enum Kind : u32
    {
        k_Bool,
        k_Int,
        k_Float,
    };
    using Callback = CKMessageValue (*)(CKBaseObject& a_rObject, u32 a_ui32Argument);

    explicit CKCallbackDescriptor(u32 a_ui32Number) : m_ui32Number(a_ui32Number) {}

    // The operation answers a bool, a number or an f32, and may take the script's argument, a u32.
    template <auto Operation>
    void SetCallback()
    {
        SetCallbackOfKind(Call<Operation>, GetKind(Operation));
    }
    void SetCallbackOfKind(Callback a_pCallback, Kind a_eKind)
    {
        m_pCallback = a_pCallback;
        m_eKind = a_eKind;
    }

    u32 m_ui32Number; // which value is asked for
    Callback m_pCallback = nullptr;
    Kind m_eKind = k_Bool;

private:
    template <class Class, class Result, class... Arguments>
    static constexpr Kind GetKind(Result (Class::*)(Arguments...) const)
    {
        return std::is_same_v<Result, bool> ? k_Bool : std::is_same_v<Result, f32> ? k_Float : k_Int;
    }

    template <class Class, class Result>
    static CKMessageValue Invoke(CKBaseObject& a_rObject, u32, Result (Class::*a_pOperation)() const)
    {
        return (static_cast<const Class&>(a_rObject).*a_pOperation)();
    }
    template <class Class, class Result>
    static CKMessageValue Invoke(CKBaseObject& a_rObject, u32 a_ui32Argument, Result (Class::*a_pOperation)(u32) const)
    {
        return (static_cast<const Class&>(a_rObject).*a_pOperation)(a_ui32Argument);
    }

    template <auto Operation>
    static CKMessageValue Call(CKBaseObject& a_rObject, u32 a_ui32Argument)
    {
        return Invoke(a_rObject, a_ui32Argument, Operation);
    }
};
