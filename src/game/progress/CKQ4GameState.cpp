#include "game/progress/CKQ4GameState.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4GameState> s_Descriptor;
