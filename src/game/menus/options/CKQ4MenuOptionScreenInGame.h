#pragma once

// Options of the picture's place for a page over the game. It has nothing of its own: its buttons do what their data
// say.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuOptionScreenInGame : public CKClass<CKQ4MenuOptionScreenInGame, CKMenuInterfaceBase, 12, 472>
{
public:
    CKQ4MenuOptionScreenInGame();
};
