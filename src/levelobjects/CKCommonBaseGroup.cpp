#include "levelobjects/CKCommonBaseGroup.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKCommonBaseGroup> s_Descriptor;
