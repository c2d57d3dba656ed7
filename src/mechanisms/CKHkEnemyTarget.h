#pragma once

// A target for balls and thrown enemies.

#include "mechanisms/CKHkZoneBase.h"

class CKHkEnemyTarget : public CKClass<CKHkEnemyTarget, CKHkZoneBase, 2, 122>
{
};
