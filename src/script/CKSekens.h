#pragma once

// A run of spoken lines.

#include "core/CKBaseObject.h"
#include "core/CKBits.h"

class CKSekens : public CKClass<CKSekens, CKBaseObject, 12, 61>
{
public:
    void SetPlayed(bool a_bPlayed) { SetBit(m_ui32Flags, 8, a_bPlayed); }

    u32 m_ui32Flags = 0;
};
