#include "game/CKQ4Player.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4Player> s_Descriptor;
