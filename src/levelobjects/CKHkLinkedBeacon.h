#pragma once

// A place that takes one hero over for a while, moves him there and lets him act.

#include "mechanisms/CKHkMecaBase.h"

class CKHkLinkedBeacon : public CKClass<CKHkLinkedBeacon, CKHkMecaBase, 2, 64>
{
};
