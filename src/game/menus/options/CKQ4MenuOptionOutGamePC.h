#pragma once

// The first page of the options on a computer.

#include "game/menus/options/CKQ4MenuOptionOutGame.h"

class CKQ4MenuOptionOutGamePC : public CKClass<CKQ4MenuOptionOutGamePC, CKQ4MenuOptionOutGame, 12, 501>
{
public:
    CKQ4MenuOptionOutGamePC();
};
