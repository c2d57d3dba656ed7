#pragma once

// Turns the error codes of a module into texts.

#include "core/CKBaseObject.h"

class CKErrorBase : public CKClass<CKErrorBase, CKRegisteredBase, k_ui32AbstractCategory, 31>
{
public:
    virtual const char* GetErrorText(u32 a_ui32Code) const = 0;
};
