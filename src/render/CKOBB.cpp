#include "render/CKOBB.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKOBB> s_Descriptor;
