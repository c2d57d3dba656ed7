#include "render/CKGLError.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKGLError> s_Descriptor;

const char* CKGLError::GetErrorText(u32 a_ui32Code) const
{
    return "L'erreur n'est pas documentée par le module DAZ";
}
