#include "core/CKLevel.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKLevel> s_Descriptor;
