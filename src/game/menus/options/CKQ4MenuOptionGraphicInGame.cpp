#include "game/menus/options/CKQ4MenuOptionGraphicInGame.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuOptionGraphicInGame> s_Descriptor;

CKQ4MenuOptionGraphicInGame::CKQ4MenuOptionGraphicInGame() : CKClass({.m_ui8Screen = Screen::k_OptionGraphicInGame}) {}
