#include "levelobjects/CKHkQ4DDR.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkQ4DDR> s_Descriptor;
