#pragma once

// The first page of the options on a console.

#include "game/menus/options/CKQ4MenuOptionOutGame.h"

class CKQ4MenuOptionOutGamePS2 : public CKClass<CKQ4MenuOptionOutGamePS2, CKQ4MenuOptionOutGame, 12, 502>
{
public:
    CKQ4MenuOptionOutGamePS2();
};
