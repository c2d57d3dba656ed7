#include "enemies/CKGrpQ4Enemy.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKGrpQ4Enemy> s_Descriptor;
