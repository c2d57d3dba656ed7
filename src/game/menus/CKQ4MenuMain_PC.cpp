#include "game/menus/CKQ4MenuMain_PC.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuMain_PC> s_Descriptor;

CKQ4MenuMain_PC::CKQ4MenuMain_PC() : CKClass(Screen::k_Main_PC) {}
