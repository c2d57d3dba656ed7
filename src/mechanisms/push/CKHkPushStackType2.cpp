#include "mechanisms/push/CKHkPushStackType2.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkPushStackType2> s_Descriptor;
