#include "levelobjects/CKHkLinkedBeacon.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkLinkedBeacon> s_Descriptor;
