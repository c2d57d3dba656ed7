#include "input/CKILError.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKILError> s_Descriptor;

const char* CKILError::GetErrorText(u32 a_ui32Code) const
{
    return "L'erreur n'est pas documentée par le module DEZ";
}
