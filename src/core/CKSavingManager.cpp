#include "core/CKSavingManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSavingManager> s_Descriptor;
