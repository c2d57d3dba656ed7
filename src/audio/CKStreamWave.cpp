#include "audio/CKStreamWave.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKStreamWave> s_Descriptor;
