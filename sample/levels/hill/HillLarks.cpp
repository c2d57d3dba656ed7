// Four places on the way up where larks sit in baskets.

#include "game/progress/CKQ4GameBirdCluster.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "sample/levels/LarkCages.h"
#include "sample/levels/hill/Hill.h"

void AddHillLarks(Workshop& a_rShop)
{
    struct Stack // saved games know it by its name
    {
        const char* m_szName;
        u32 m_ui32Larks;
        Place m_Place;
    };
    const Stack aStacks[] = {{"toll house larks", 1, {{-33.5f, 0, -31.0f}, 180}},
                             {"hay yard larks", 3, {{31.0f, 0, -4.4f}, 90}},
                             {"gap larks", 1, {{-6.5f, 0, 41.4f}, 180}},
                             {"chapel larks", 3, {{-31.0f, 0, 22.4f}, -90}}};
    constexpr f32 k_fOver = 5.0f, k_fRound = 7.0f;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    LarkCages larks(a_rShop);
    CKQ4GameBirdCluster& rAll = larks.AddCluster("hill larks", {u"The hill sings as well", u"La colline chante aussi"});
    for (const Stack& rStack : aStacks)
    {
        const Place foot = rLand.Drop(rStack.m_Place);
        const Place away = {foot.m_vPoint, Place{}.Facing(FlattenXZ(foot.m_vPoint)).m_fHeading};
        larks.AddZone({.m_szName = rStack.m_szName,
                       .m_pCluster = &rAll,
                       .m_aCages = {larks.PutStack(foot, rStack.m_ui32Larks)},
                       .m_avFlight = LarkCages::FlyRound({foot.ToWorld({0, k_fOver, 0})}, away, k_fRound),
                       .m_vEarshot = {8.0f, 5.0f, 8.0f}});
    }
    AddCompass(a_rShop, larks.m_rGroup);
}
