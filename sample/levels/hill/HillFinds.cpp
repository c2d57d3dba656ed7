// Three sacks that somebody has buried on the way up, chests with apples before the first fight and the last one, and a
// rack of them before the second one.

#include "sample/levels/AppleRack.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/BuriedSacks.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Furniture.h"

// For whoever has lost hearts on the way there. One sees what is left in it.
static void PutAppleChest(Stage& a_rStage, const Place& a_rPlace)
{
    constexpr f32 k_fBefore = 0.08f, k_fApart = 0.36f, k_fAbove = 0.15f;
    const Place chest = a_rStage.Put(MakeOpenChest(), a_rPlace);
    std::vector<CKVector3> avApples;
    for (const f32 side : {-k_fApart, 0.0f, k_fApart})
        avApples.push_back(chest.At(side, k_fBefore).m_vPoint + k_vUpwards * k_fAbove);
    PutBonuses(a_rStage, CKQ4GameManager::k_HealthPoint, avApples);
}

void AddHillFinds(Workshop& a_rShop)
{
    PutAppleChest(a_rShop.m_Stage, {{29.2f, 0, -41.6f}});
    PutAppleChest(a_rShop.m_Stage, {{-33.0f, 0, -5.0f}, -30}); // askew, so that whoever runs to the gate slides past
    const BuriedSacks sacks(a_rShop);                          // some have never dug one up before: no traps
    for (const Place& rPlace : {Place{{35.0f, 0, -25.0f}, 30}, // beyond the first fight
                                {{-25.5f, 0, 40.8f}, 80},      // behind the saw
                                {{-32.0f, 0, -2.4f}, 140}})    // behind the chapel
    {
        sacks.Put(rPlace, BuriedSacks::k_Pennies);
        sacks.ShowKeys(rPlace);
    }
    AddAppleRack(a_rShop, {{29.5f, 0, 7.2f}, 90}); // so far beside the way that it hides nobody, and none gets behind
}
