#include "game/menus/options/CKQ4MenuOptionOutGamePC.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuOptionOutGamePC> s_Descriptor;

CKQ4MenuOptionOutGamePC::CKQ4MenuOptionOutGamePC() : CKClass(Screen::k_OptionOutGamePC) {}
