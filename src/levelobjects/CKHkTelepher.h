#pragma once

// A cable car for one hero.

#include "mechanisms/CKHkZoneBase.h"

class CKHkTelepher : public CKClass<CKHkTelepher, CKHkZoneBase, 2, 158>
{
};
