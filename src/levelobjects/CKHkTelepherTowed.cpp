#include "levelobjects/CKHkTelepherTowed.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkTelepherTowed> s_Descriptor;
