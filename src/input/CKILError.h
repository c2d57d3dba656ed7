#pragma once

#include "core/CKErrorBase.h"

// Codes from 0x30000.
class CKILError : public CKClass<CKILError, CKErrorBase, 14, 3>
{
public:
    const char* GetErrorText(u32 a_ui32Code) const override;
};
