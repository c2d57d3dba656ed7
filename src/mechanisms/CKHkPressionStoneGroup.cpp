#include "mechanisms/CKHkPressionStoneGroup.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkPressionStoneGroup> s_Descriptor;
