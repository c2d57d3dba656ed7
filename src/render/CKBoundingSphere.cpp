#include "render/CKBoundingSphere.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKBoundingSphere> s_Descriptor;
