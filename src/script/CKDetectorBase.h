#pragma once

// Watches a zone of a level for the heroes.

#include "core/CKBaseObject.h"

class CKDetectorBase : public CKClass<CKDetectorBase, CKBaseObject, 12, 156>
{
public:
    enum Flag : u32
    {
        k_Entered = 1 << 1,
        k_Inside = 1 << 2,
        k_Exited = 1 << 3,
        k_Results = k_Entered | k_Inside | k_Exited,
    };

    void ClearResults() { m_ui32Flags &= ~k_Results; }

    u32 m_ui32Flags = 0;
};
