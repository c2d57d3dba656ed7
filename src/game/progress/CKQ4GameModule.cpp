#include "game/progress/CKQ4GameModule.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4GameModule> s_Descriptor;
