#include "mechanisms/CKHkOrientableMirror.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkOrientableMirror> s_Descriptor;
