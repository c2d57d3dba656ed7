// The everlasting lamp of the chapel. Its light goes out to a mirror before the door, across to one by the way, back up
// to one on the gallery, and to the lock over the door that closes the way.

#include "authoring/Scripts.h"
#include "game/progress/CKQ4GameModule.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkFixedMirror.h"
#include "mechanisms/CKHkLightReceptacle.h"
#include "mechanisms/CKHkOrientableMirror.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Furniture.h"
#include "sample/props/HayBales.h"
#include "sample/props/Layout.h"
#include "sample/props/LightPuzzle.h"
#include "sample/props/PlankDoor.h"
#include "sample/props/Ruins.h"

namespace
{
constexpr f32 k_fGallery = 3.4f; // above the ground

// From the castle's wall to the fence. Nobody jumps over it from the gallery.
Place PutDoorway(Stage& a_rStage)
{
    constexpr f32 k_fX = -39.6f, k_fZ = 5.0f, k_fFrame = 0.5f * k_fPlankDoorWidth + 1.0f, k_fHigh = 6.8f, k_fLow = 3.6f;
    Dice dice(113);
    const auto put = [&](f32 a_fFrom, f32 a_fTo, f32 a_fHeight)
    {
        a_rStage.Put(
            GiveWay(MakeRampart({a_fFrom, Hill::k_fChapel, k_fZ}, {a_fTo, Hill::k_fChapel, k_fZ}, a_fHeight, dice)));
    };
    put(-0.5f - Hill::k_fInner, k_fX + k_fFrame - 0.2f, k_fHigh);
    put(k_fX - k_fFrame + 0.2f, 0.4f - Hill::k_fOuter, k_fLow);
    for (const f32 way : {-5.5f, 5.5f})
        PutFootpath(a_rStage, {k_fX, 0, k_fZ}, {-Hill::k_fWay, 0, k_fZ + way});
    return a_rStage.m_Land.Drop(Place{{k_fX, 0, k_fZ}});
}

// Over the altar. Answers where its light comes from.
CKVector3 PutLamp(Stage& a_rStage, const CKVector3& a_vTo)
{
    constexpr f32 k_fHeight = 3.3f, k_fArm = 1.0f, k_fTop = 0.48f; // of the lantern above its light
    const CKVector3 vLamp = a_rStage.m_Land.Drop(CKVector3{-30.6f, 0, 14.0f}) + k_vUpwards * k_fHeight;
    const CKVector3 vHook = vLamp + k_vUpwards * 0.9f, vWay = GetUnit(a_vTo - vLamp);
    const CKVector3 vGlass = vLamp + vWay * 0.5f;
    Model lamp;
    lamp.AddBeam(k_Timber, vHook, vHook + CKVector3{k_fArm, 0, 0}, 0.12f);
    lamp.AddBeam(k_Iron, vHook, vLamp + k_vUpwards * k_fTop, 0.04f);
    lamp.AddBeam(k_Iron, vLamp + k_vUpwards * k_fTop, vGlass + k_vUpwards * 0.36f, 0.05f);
    lamp.Add(MakeLantern(k_Candlelight), Place{vLamp + k_vUpwards * k_fTop});
    CKMatrix glass;
    MakeFrameFromUp(glass, vWay, {1, 0, 0});
    ScaleMatrixAxes(glass, 0.6f);
    glass.position = vGlass;
    lamp.Add(MakeBurningGlass(), glass);
    a_rStage.Put(std::move(lamp));
    return vGlass;
}
} // namespace

void AddChapelLight(World& a_rWorld, Workshop& a_rShop, HayBales& a_rBales)
{
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    CKQ4GameModule& rTask = *a_rWorld.AddTask(rLevel, "castle hill chapel");

    // Between the first mirror and the fixed one, a block of stone stands in the light.
    const Place first = rStage.m_Land.Drop(Place{{-35.4f, 0, 16.6f}, 165.0f});
    // At first it sends the light onto the wall beside the door: whoever turns it sees where it goes.
    Place gallery = rStage.m_Land.Drop(Place{{-32.2f, 0, 8.7f}, -135.0f});
    gallery.m_vPoint.y += k_fGallery;
    LightPuzzle light(a_rShop, 2);
    const CKVector3 vFirst = first.ToWorld({0, k_fLightHeight, 0});
    light.AddSun(PutLamp(rStage, vFirst), vFirst);
    // The lamp, all mirrors, the stone and the lock, along the way.
    CKCameraSector& rView = AddStraightView(
        a_rShop, {-40.5f, Hill::k_fChapel + 5.3f, 24.5f}, {-35.5f, Hill::k_fChapel + 1.3f, 11.0f},
        {{-Hill::k_fInner, Hill::k_fChapel + 9.0f, 21.0f}, {-Hill::k_fOuter, Hill::k_fChapel - 2.0f, 5.6f}});
    CKHkOrientableMirror& rFirst = light.AddTurningMirror(first);
    rFirst.m_fTiltRange = 12.0f; // up to the lock, the short way, but not to the gallery
    // Nobody who runs back through the door runs against it.
    CKHkFixedMirror& rFixed = light.AddFixedMirror(rStage.m_Land.Drop(Place{{-41.3f, 0, 9.0f}, 48.0f}));
    rFixed.m_pTarget = &light.AddTurningMirror(gallery, {5.0f, 3.6f, -6.7f});

    CKHkPushStack& rStone = a_rBales.AddStone(rStage.m_Land.Drop(Place{{-38.5f, 0, 12.5f}}));
    rStone.m_v3SolvedPosition.x -= 3.0f;
    a_rShop.m_aWhenBuilt.push_back(
        [&rStage] {
            AddPushField(rStage, {{-34.0f, Hill::k_fChapel, 16.0f}, {-43.0f, Hill::k_fChapel, 10.0f}});
        });

    const Place gate = PutDoorway(rStage);
    CKHkDoor& rDoor = AddPlankDoor(a_rShop, gate);
    CKHkLightReceptacle& rLock = light.AddLock({gate.ToWorld({0, k_fPlankDoorHeight + 0.85f, 0.1f}), gate.m_fHeading});
    std::vector<const CNode*>& rapOverDoor = rStage.m_aDoorways.back().m_apOverIt;
    rapOverDoor = {rLock.m_pNode, rLock.m_pLitNode};
    for (const CKHkLightReceptacle::Segment& r : rLock.m_aSegments)
        rapOverDoor.push_back(r.m_pNode);
    for (CKBaseObject* pObject :
         {static_cast<CKBaseObject*>(&rDoor), static_cast<CKBaseObject*>(&rLock), static_cast<CKBaseObject*>(&rStone)})
        rTask.m_aChanges.push_back({pObject, k_ui32Enabled, 0, 1});

    Scripts scripts(rLevel);
    ShowUntilDone(a_rShop, rView, rTask);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    constexpr f32 k_fNear = 6.0f, k_fPuzzled = 8.0f;
    CKEventList& rComes = scripts.AddZone(CKSphere{first.m_vPoint, k_fNear}).m_EnteredEvents;
    AddYardHint(a_rShop, rToDo, rComes, rDoor,
                {u"The lock over the door needs light:\\nturn the mirror towards it!",
                 u"Il faut de la lumière sur la serrure :\\ntournons le miroir vers la porte !"});
    CKTimeCounter& rPuzzled = scripts.AddTimer(k_fPuzzled, 0); // where to turn the first one
    scripts.AddTrigger(rToDo).When(rFirst.m_GrabEvents).Send(rPuzzled, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rToDo).When(rFixed.m_OnEvents).Send(rPuzzled, CKCounterBase::k_MsgStopReset);
    AddHillHint(a_rShop, rToDo, rPuzzled.m_PeriodEvents,
                {k_Orla,
                 {u"Tilt it up, straight at the lock:\\nthe dark disc over the door!",
                  u"Plus haut, droit sur la serrure :\\nle disque sombre au-dessus de la porte !"}})
        .If(rDoor, CKHkDoor::k_ui32IsClosed);
    scripts.AddTrigger(rToDo)
        .When(rLock.m_OnEvents)
        .Send(rDoor, CKHkDoor::k_MsgOpen)
        .Send(*rLevel.m_Speech.Add({{{k_Pell,
                                      {u"It shines on the lock!\\nAnd there, the door is open.",
                                       u"La serrure brille !\\nEt voilà, la porte est ouverte."}}}}),
              CKSekens::k_MessagePlay)
        .Send(rTask, CKGameModule::k_SetDone, true);
}
