#pragma once

// A block that heroes push and pull over the ground, cell by cell. Blocks can stand on each other.

#include "mechanisms/CKHkMecaBase.h"

class CKHkPushStack : public CKClass<CKHkPushStack, CKHkMecaBase, 2, 12>
{
};
