#pragma once

// A numbered value that scripts ask of an object. Its BindAction answers with one of the object's operations:
//     case 1: a_rDescriptor.SetBoolCallback<&CKTriggerDomain::IsActive>(); return 0;

#include "core/CKMessageValue.h"

class CKBaseObject;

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

    // The operation is a const one, and may take the script's argument, a u32.
    template <auto Operation>
    void SetBoolCallback()
    {
        SetCallbackOfKind(Call<bool, Operation>, k_Bool);
    }
    template <auto Operation>
    void SetIntCallback()
    {
        SetCallbackOfKind(Call<i32, Operation>, k_Int);
    }
    template <auto Operation>
    void SetFloatCallback()
    {
        SetCallbackOfKind(Call<f32, Operation>, k_Float);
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
    template <class Class, class Result>
    static Result Invoke(CKBaseObject& a_rObject, u32, Result (Class::*a_pOperation)() const)
    {
        return (static_cast<const Class&>(a_rObject).*a_pOperation)();
    }
    template <class Class, class Result>
    static Result Invoke(CKBaseObject& a_rObject, u32 a_ui32Argument, Result (Class::*a_pOperation)(u32) const)
    {
        return (static_cast<const Class&>(a_rObject).*a_pOperation)(a_ui32Argument);
    }

    template <class Value, auto Operation>
    static CKMessageValue Call(CKBaseObject& a_rObject, u32 a_ui32Argument)
    {
        return static_cast<Value>(Invoke(a_rObject, a_ui32Argument, Operation));
    }
};
