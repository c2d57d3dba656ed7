#pragma once

// Two platforms that heroes push down by jumping together.

#include "mechanisms/CKHkMecaBase.h"

class CKHkQ4StepPlatformAirlock : public CKClass<CKHkQ4StepPlatformAirlock, CKHkMecaBase, 2, 118>
{
};
