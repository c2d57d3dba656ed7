#include "script/CKTrigger.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKTrigger> s_Descriptor;
