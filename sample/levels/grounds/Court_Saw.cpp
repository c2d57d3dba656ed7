// A bay of the court with a saw across its lane.

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "mechanisms/CKHkPushKillObject.h"
#include "sample/levels/grounds/Court.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"
#include "sample/props/Saw.h"

// The lever draws it in for a while.
void AddSawBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fAway = 10.0f, k_fStack = 1.2f, k_fHigh = 2.4f, k_fLong = 3.0f, k_fZ = -0.8f;
    Model stacks;
    for (const f32 side : {-1.0f, 1.0f})
        stacks.Add(
            MakeBlock({side * 0.5f * (k_fSawLane + k_fStack), 0, k_fZ}, {k_fStack, k_fHigh, k_fLong}, 0, k_Boards),
            a_rBay);
    a_rShop.m_Stage.Put(stacks);
    a_rShop.m_Stage.Put(MakeBench(), a_rBay.At(0, -3.3f));

    CKHkPushKillObject& rSaw = AddSlotSaw(a_rShop, a_rBay.At(0, k_fZ));
    CKHkHeroActivator& rLever =
        AddLever(a_rShop, a_rBay.At(2.2f, 2.2f), {u"#$3# Stop the saw", u"#$3# Arrêter la scie"});
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rAway = scripts.AddTimer(k_fAway);
    scripts.AddTrigger(rDomain)
        .When(rLever.m_ActivateEvents)
        .Send(rSaw, k_MsgSwitchOff)
        .Send(rAway, CKCounterBase::k_MsgRun);
    scripts.AddTrigger(rDomain)
        .When(rAway.m_EndEvents)
        .Send(rSaw, k_MsgSwitchOn)
        .Send(rAway, CKCounterBase::k_MsgStopReset);
}
