#include "game/hud/CKQ4InGameActivatorInterface.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4InGameActivatorInterface> s_Descriptor;
