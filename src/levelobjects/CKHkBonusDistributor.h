#pragma once

// A dispenser: whoever hits it buys what it holds.

#include "mechanisms/CKHkMecaBase.h"

class CKHkBonusDistributor : public CKClass<CKHkBonusDistributor, CKHkMecaBase, 2, 131>
{
};
