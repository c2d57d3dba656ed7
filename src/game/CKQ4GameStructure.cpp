#include "game/CKQ4GameStructure.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4GameStructure> s_Descriptor;
