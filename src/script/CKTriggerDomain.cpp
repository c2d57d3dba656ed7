#include "script/CKTriggerDomain.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKTriggerDomain> s_Descriptor;
