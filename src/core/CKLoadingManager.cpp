#include "core/CKLoadingManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKLoadingManager> s_Descriptor;
