#include "audio/CKSoundManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSoundManager> s_Descriptor;
