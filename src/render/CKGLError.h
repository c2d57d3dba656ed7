#pragma once

#include "core/CKErrorBase.h"

// Codes from 0x10000.
class CKGLError : public CKClass<CKGLError, CKErrorBase, 14, 1>
{
public:
    const char* GetErrorText(u32 a_ui32Code) const override;
};
