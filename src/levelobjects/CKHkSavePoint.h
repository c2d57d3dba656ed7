#pragma once

// Where the heroes gather to save the game.

#include "mechanisms/CKHkMecaBase.h"

class CKHkSavePoint : public CKClass<CKHkSavePoint, CKHkMecaBase, 2, 24>
{
};
