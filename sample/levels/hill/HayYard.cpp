// The hay yard on the toll road. What is too high for a jump is reached from a bale, and what is higher still from one
// that a friend has helped to lift. Up there, levers open the doors.

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/HayBales.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"
#include "sample/props/PlankDoor.h"
#include "sample/props/Ruins.h"

namespace
{
constexpr f32 k_fNear = -21.0f, k_fMiddle = -14.5f, k_fFar = -8.5f; // z of its border and of the two walls

// A door in a wall across the terrace.
CKHkDoor& PutWall(Workshop& a_rShop, f32 a_fZ, u32 a_ui32Seed)
{
    constexpr f32 k_fWall = 4.2f, k_fFrame = 0.5f * k_fPlankDoorWidth + 1.0f;
    Dice dice(a_ui32Seed);
    const Place gate = {{Hill::k_fWay, 0, a_fZ}, 180.0f};
    for (const auto& [from, to] : {std::pair(Hill::k_fInner - 0.5f, gate.m_vPoint.x - k_fFrame),
                                   {gate.m_vPoint.x + k_fFrame, Hill::k_fOuter - 0.4f}})
        a_rShop.m_Stage.Put(MakeRampart({from, Hill::k_fYards, a_fZ}, {to, Hill::k_fYards, a_fZ}, k_fWall, dice));
    return AddPlankDoor(a_rShop, gate);
}
} // namespace

void AddHayYard(Workshop& a_rShop, HayBales& a_rBales)
{
    constexpr f32 k_fLow = 3.2f, k_fStep = 1.0f, k_fHigh = 5.4f;
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    const auto put = [&](const Model& a_rModel, f32 a_fX, f32 a_fZ) { rStage.Put(a_rModel, Place{{a_fX, 0, a_fZ}}); };
    const auto addLever = [&](f32 a_fX, f32 a_fHeight, f32 a_fZ, const Words& a_raWords) -> CKHkHeroActivator& {
        return AddLever(a_rShop, {{a_fX, Hill::k_fYards + a_fHeight, a_fZ}, 180.0f}, a_raWords);
    };
    const Words open = {u"#$3# Open the door", u"#$3# Ouvrir la porte"};
    const Words home = {u"#$3# Fetch the bales", u"#$3# Ranger les bottes"};

    CKHkDoor &rFirst = PutWall(a_rShop, k_fMiddle, 111), &rSecond = PutWall(a_rShop, k_fFar, 112);
    put(MakeLedge({}, {3.0f, k_fLow, 2.0f}), 41.5f, -17.0f);
    put(MakeBlock({}, {2.0f, k_fStep, 3.0f}), 39.0f, -11.5f);
    put(MakeLedge({}, {3.0f, k_fHigh, 3.0f}), 41.5f, -11.5f);
    CKHkHeroActivator& rFirstLever = addLever(42.0f, k_fLow, -16.7f, open);
    CKHkHeroActivator& rSecondLever = addLever(42.0f, k_fHigh, -11.0f, open);

    CKHkPushStack* const apBales[] = {&a_rBales.Add(Place{{37.5f, Hill::k_fYards, -19.5f}}),
                                      &a_rBales.AddTall(Place{{32.5f, Hill::k_fYards, -11.5f}})};
    a_rBales.BringHome(addLever(39.2f, 0.0f, -15.6f, home), apBales);
    a_rBales.BringHome(addLever(30.2f, 0.0f, -9.7f, home), apBales);

    CKQ4GameModule& rTask = *a_rShop.m_rWorld.AddTask(rLevel, "castle hill loft");
    for (CKHkDoor* pDoor : {&rFirst, &rSecond})
        rTask.m_aChanges.push_back({pDoor, k_ui32Enabled, 0, 1});
    for (CKHkHeroActivator* pLever : {&rFirstLever, &rSecondLever})
        EndWith(rTask, *pLever);
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    const auto addZone = [&](f32 a_fFrom, f32 a_fTo) -> CKEventList& // who has got over the wall lets his friends in
    {
        const CKVector3 corners[] = {{Hill::k_fInner, Hill::k_fYards - 1.0f, a_fFrom},
                                     {Hill::k_fOuter, Hill::k_fYards + 2.0f, a_fTo}};
        CKBox zone;
        GrowBoxByPoints(zone, corners, 2);
        return scripts.AddZone(zone).m_EnteredEvents;
    };
    scripts.AddTrigger(rDomain)
        .When(rFirstLever.m_ActivateEvents)
        .When(addZone(k_fMiddle + 0.8f, k_fFar - 0.8f))
        .Send(rFirst, CKHkDoor::k_MsgOpen)
        .Send(rFirstLever, k_MsgSwitchOff);
    scripts.AddTrigger(rDomain)
        .When(rSecondLever.m_ActivateEvents)
        .When(addZone(k_fFar + 0.8f, k_fFar + 3.0f))
        .Send(rSecond, CKHkDoor::k_MsgOpen)
        .Send(rSecondLever, k_MsgSwitchOff)
        .Send(rTask, CKGameModule::k_SetDone, true);

    a_rShop.m_aWhenBuilt.push_back(
        [&rStage]
        {
            for (const auto& [from, to] : {std::pair(k_fNear, k_fMiddle - 0.5f), {k_fMiddle + 0.5f, k_fFar - 0.5f}})
            {
                const CKVector3 corners[] = {{Hill::k_fInner + Hill::k_fMargin, Hill::k_fYards, from},
                                             {Hill::k_fOuter - Hill::k_fMargin, Hill::k_fYards, to}};
                CKBox field;
                GrowBoxByPoints(field, corners, 2);
                AddPushField(rStage, field);
            }
        });
}
