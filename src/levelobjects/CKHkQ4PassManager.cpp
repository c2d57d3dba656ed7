#include "levelobjects/CKHkQ4PassManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkQ4PassManager> s_Descriptor;
