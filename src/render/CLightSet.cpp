#include "render/CLightSet.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CLightSet> s_Descriptor;
