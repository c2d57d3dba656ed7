#include "mechanisms/CKHkPressionStone.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkPressionStone> s_Descriptor;
