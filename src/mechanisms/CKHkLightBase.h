#pragma once

// Base of what a beam of light meets.

#include "mechanisms/CKHkMecaBase.h"

class CKHkLightBase : public CKClass<CKHkLightBase, CKHkMecaBase, 2, 2>
{
};
