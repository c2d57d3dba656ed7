#pragma once

// Colours at given times, with even changes between them.

#include "core/CKBodyIo.h"

class CKColorGradient
{
public:
    struct Key
    {
        f32 m_fTime = 0.0f;
        CKColour m_Color;
    };

    void TransferBody(CKBodyIo& a_rIo);
    CKColour Evaluate(f32 a_fTime) const; // the first colour before its time, the last one after it; black without any

    std::vector<Key> m_aKeys; // ascending
};

template <>
inline constexpr bool k_bPlainInFile<CKColorGradient::Key> = true;
