#include "render/CAnimationManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CAnimationManager> s_Descriptor;
