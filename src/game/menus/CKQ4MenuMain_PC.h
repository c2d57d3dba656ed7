#pragma once

// The main menu.

#include "game/menus/CKQ4MenuMain.h"

class CKQ4MenuMain_PC : public CKClass<CKQ4MenuMain_PC, CKQ4MenuMain, 12, 516>
{
public:
    CKQ4MenuMain_PC();
};
