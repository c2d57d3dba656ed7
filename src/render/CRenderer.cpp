#include "render/CRenderer.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CRenderer> s_Descriptor;
