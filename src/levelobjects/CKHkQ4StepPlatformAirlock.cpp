#include "levelobjects/CKHkQ4StepPlatformAirlock.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkQ4StepPlatformAirlock> s_Descriptor;
