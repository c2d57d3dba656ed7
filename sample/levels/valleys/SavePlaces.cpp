// Where the game is saved, in each valley.

#include "sample/levels/SaveBench.h"
#include "sample/levels/valleys/Valleys.h"

void AddSavePlaces(World& a_rWorld, Workshop& a_rShop)
{
    const auto add =
        [&](Valley a_eValley, f32 a_fX, f32 a_fAside, const char* a_szName, u32 a_ui32Start, const Words& a_raTitle)
    {
        AddSaveBench(a_rWorld, a_rShop, GetRoad().Beside(GetRoad().FindAlong(a_eValley, a_fX), a_fAside), a_szName,
                     a_ui32Start, a_raTitle);
    };
    add(k_Village, -14.0f, 4.6f, "village bench", 2, {u"By the village road", u"Au bord du village"});
    add(k_Fields, 4.0f, 4.8f, "fields bench", 3, {u"The fields", u"Les champs"});
    add(k_Lakeside, -16.0f, 5.0f, "lakeside bench", 4, {u"The lakeside", u"Au bord du lac"});
}
