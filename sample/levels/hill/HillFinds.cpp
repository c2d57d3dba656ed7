// Three sacks that somebody has buried on the way up, and a rack of apples before the second fight.

#include "sample/levels/AppleRack.h"
#include "sample/levels/BuriedSacks.h"
#include "sample/levels/hill/Hill.h"

void AddHillFinds(Workshop& a_rShop)
{
    const BuriedSacks sacks(a_rShop);
    sacks.Put({{34.2f, 0, -22.6f}, 30}, BuriedSacks::k_Pennies);  // beyond the first fight
    sacks.Put({{-8.8f, 0, 38.2f}, 80}, BuriedSacks::k_Doubtful);  // in the gap
    sacks.Put({{-31.4f, 0, 1.8f}, 140}, BuriedSacks::k_Doubtful); // behind the chapel
    AddAppleRack(a_rShop, {{30.3f, 0, 7.0f}, 90});
}
