#include "levelobjects/CKHkSavePoint.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkSavePoint> s_Descriptor;
