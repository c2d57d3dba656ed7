#include "levelobjects/CKHkBonusDistributor.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkBonusDistributor> s_Descriptor;
