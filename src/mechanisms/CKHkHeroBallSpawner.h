#pragma once

// A machine that makes balls for heroes.

#include "mechanisms/CKHkMecaBase.h"

class CKHkHeroBallSpawner : public CKClass<CKHkHeroBallSpawner, CKHkMecaBase, 2, 91>
{
};
