#pragma once

// A rack of apples that sells them to whoever strikes it. Keep it away from fights, where any blow would buy, and put
// its back to a slope or a hedge: they come out before it.

#include "sample/levels/Workshop.h"

class CKHkBonusDistributor;

CKHkBonusDistributor& AddAppleRack(Workshop& a_rShop, const Place& a_rPlace); // faces along its z
