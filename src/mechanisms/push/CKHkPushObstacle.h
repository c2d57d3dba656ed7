#pragma once

// A block so heavy that a whole team has to push it.

#include "mechanisms/CKHkMecaBase.h"

class CKHkPushObstacle : public CKClass<CKHkPushObstacle, CKHkMecaBase, 2, 33>
{
};
