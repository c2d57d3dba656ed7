#include "mechanisms/push/CKHkPushObstacle.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkPushObstacle> s_Descriptor;
