#include "mechanisms/CKHkPushStack.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkPushStack> s_Descriptor;
