#include "game/CKQ4GameLevel.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4GameLevel> s_Descriptor;
