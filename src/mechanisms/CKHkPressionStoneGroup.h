#pragma once

// Pressure stones that count together. It may send followers onto those that are free.

#include "mechanisms/CKHkMecaBase.h"

class CKHkPressionStoneGroup : public CKClass<CKHkPressionStoneGroup, CKHkMecaBase, 2, 13>
{
};
