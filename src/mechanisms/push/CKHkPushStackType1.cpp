#include "mechanisms/push/CKHkPushStackType1.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkPushStackType1> s_Descriptor;
