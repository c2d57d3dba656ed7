#include "game/menus/options/CKQ4MenuOptionOutGamePS2.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuOptionOutGamePS2> s_Descriptor;

CKQ4MenuOptionOutGamePS2::CKQ4MenuOptionOutGamePS2() : CKClass(Screen::k_OptionOutGamePS2) {}
