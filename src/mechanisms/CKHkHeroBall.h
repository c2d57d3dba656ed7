#pragma once

// A ball that heroes dribble, kick, pass and ride.

#include "mechanisms/CKHkMecaBase.h"

class CKHkHeroBall : public CKClass<CKHkHeroBall, CKHkMecaBase, 2, 88>
{
};
