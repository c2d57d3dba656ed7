#include "mechanisms/CKHkBar.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkBar> s_Descriptor;
