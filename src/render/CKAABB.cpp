#include "render/CKAABB.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKAABB> s_Descriptor;
