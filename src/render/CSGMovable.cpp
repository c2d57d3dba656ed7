#include "render/CSGMovable.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CSGMovable> s_Descriptor;
