#include "game/menus/options/CKQ4MenuOptionScreenInGame.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuOptionScreenInGame> s_Descriptor;

CKQ4MenuOptionScreenInGame::CKQ4MenuOptionScreenInGame() : CKClass({.m_ui8Screen = Screen::k_OptionScreenInGame}) {}
