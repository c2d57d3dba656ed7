#pragma once

#include "core/CKErrorBase.h"

// Codes from 0x20000.
class CKCoreError : public CKClass<CKCoreError, CKErrorBase, 14, 2>
{
public:
    const char* GetErrorText(u32 a_ui32Code) const override;
};
