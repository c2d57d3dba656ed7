#pragma once

// Options of the sound for a page over the game. It has nothing of its own: its buttons do what their data say.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuOptionSoundInGame : public CKClass<CKQ4MenuOptionSoundInGame, CKMenuInterfaceBase, 12, 471>
{
public:
    CKQ4MenuOptionSoundInGame();
};
