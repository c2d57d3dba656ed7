// Cages between the trees of the orchard. Nobody remembers them: they are full again whenever somebody comes back.

#include "authoring/Scripts.h"
#include "game/CKGameMessages.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "sample/levels/LarkCages.h"
#include "sample/levels/grounds/Grounds.h"

void AddOrchardLarks(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fAside = 2.7f, k_fAlong = -6.3f, k_fRound = 8.0f;
    constexpr u32 k_ui32Larks = 3;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    LarkCages larks(a_rShop);
    const Place stack = a_rMiddle.At(-k_fAside, k_fAlong), crook = a_rMiddle.At(k_fAside, k_fAlong);
    const std::vector<CKVector3> avFlight =
        LarkCages::FlyRound({stack.ToWorld({0, 4, 0}), crook.ToWorld({0, 6, 0})}, a_rMiddle.At(0, 0, 180), k_fRound);
    larks.AddZone({.m_aCages = {larks.PutStack(stack, k_ui32Larks)}, .m_avFlight = avFlight});
    larks.AddZone({.m_aCages = {larks.PutCrook(crook)}, .m_avFlight = avFlight, .m_ui32Look = 1});
    AddCompass(a_rShop, larks.m_rGroup);
    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rLevel.m_pGameManager->m_StartEvents)
        .Send(*rLevel.m_pGameManager, k_MsgTeachFirstMove);
}
