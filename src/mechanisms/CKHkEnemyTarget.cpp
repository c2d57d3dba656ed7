#include "mechanisms/CKHkEnemyTarget.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkEnemyTarget> s_Descriptor;
