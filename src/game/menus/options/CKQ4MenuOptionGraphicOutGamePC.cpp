#include "game/menus/options/CKQ4MenuOptionGraphicOutGamePC.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuOptionGraphicOutGamePC> s_Descriptor;

CKQ4MenuOptionGraphicOutGamePC::CKQ4MenuOptionGraphicOutGamePC() : CKClass(Screen::k_OptionGraphicOutGamePC) {}
