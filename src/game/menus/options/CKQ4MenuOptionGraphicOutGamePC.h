#pragma once

// The options of the picture on a computer.

#include "game/menus/options/CKQ4MenuOptionGraphicOutGame.h"

class CKQ4MenuOptionGraphicOutGamePC
    : public CKClass<CKQ4MenuOptionGraphicOutGamePC, CKQ4MenuOptionGraphicOutGame, 12, 503>
{
public:
    CKQ4MenuOptionGraphicOutGamePC();
};
