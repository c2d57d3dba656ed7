#include "levelobjects/CKGrpQ4BirdCage.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKGrpQ4BirdCage> s_Descriptor;

void CKGrpQ4BirdCage::ApplyFreedCages(u32) {}
