#pragma once

// A stone in the floor that sinks under whoever stands on it.

#include "mechanisms/CKHkMecaBase.h"

class CKHkPressionStone : public CKClass<CKHkPressionStone, CKHkMecaBase, 2, 21>
{
};
