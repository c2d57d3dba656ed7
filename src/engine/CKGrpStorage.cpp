#include "engine/CKGrpStorage.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKGrpStorage> s_Descriptor;
