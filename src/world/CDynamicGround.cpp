#include "world/CDynamicGround.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CDynamicGround> s_Descriptor;
