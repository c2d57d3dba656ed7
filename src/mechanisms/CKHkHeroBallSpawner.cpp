#include "mechanisms/CKHkHeroBallSpawner.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkHeroBallSpawner> s_Descriptor;
