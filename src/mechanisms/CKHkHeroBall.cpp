#include "mechanisms/CKHkHeroBall.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkHeroBall> s_Descriptor;
