#include "levelobjects/CKHkQ4SoundActivator.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkQ4SoundActivator> s_Descriptor;
