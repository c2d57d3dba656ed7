#pragma once

// Base of the groups that put things where beacons are, while somebody is near.

#include "engine/CKGrpBase.h"

class CKGrpQ4CollectibleBase : public CKClass<CKGrpQ4CollectibleBase, CKGrpTreeBase, 4, 101>
{
};
