#pragma once

// Values at given times, with straight lines between them.

#include "core/CKBodyIo.h"

class CKKeyArray
{
public:
    struct Key
    {
        f32 m_fTime = 0.0f;
        f32 m_fValue = 0.0f;
    };

    void TransferBody(CKBodyIo& a_rIo);
    f32 Evaluate(f32 a_fTime) const;       // the first value before its time, the last one after it; 0 without any
    f32 EvaluateWithin(f32 a_fTime) const; // the last value also before the first one's time

    std::vector<Key> m_aKeys; // ascending
};

template <>
inline constexpr bool k_bPlainInFile<CKKeyArray::Key> = true;
