#include "levelobjects/CKHkTelepher.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkTelepher> s_Descriptor;
