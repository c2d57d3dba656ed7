#include "game/menus/options/CKQ4MenuOptionSoundInGame.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuOptionSoundInGame> s_Descriptor;

CKQ4MenuOptionSoundInGame::CKQ4MenuOptionSoundInGame() : CKClass({.m_ui8Screen = Screen::k_OptionSoundInGame}) {}
