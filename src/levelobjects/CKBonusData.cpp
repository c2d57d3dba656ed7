#include "levelobjects/CKBonusData.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKBonusData> s_Descriptor;
