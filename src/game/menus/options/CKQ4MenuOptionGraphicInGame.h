#pragma once

// Options of the picture for a page over the game. It has nothing of its own: its buttons do what their data say.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuOptionGraphicInGame : public CKClass<CKQ4MenuOptionGraphicInGame, CKMenuInterfaceBase, 12, 473>
{
public:
    CKQ4MenuOptionGraphicInGame();
};
