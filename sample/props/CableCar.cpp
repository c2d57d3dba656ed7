#include "sample/props/CableCar.h"

#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraFollow.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "levelobjects/CKTelepherTowedCpnt.h"
#include "render/CKOBB.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "sample/props/Signs.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"
#include "sample/sound/People.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "showcase/CKHkShowTowRope.h"
#include "world/CDynamicGround.h"
#include "world/CKVolumeMask.h"

namespace
{
// All of one stuff, so that each part is drawn in one go.
constexpr Finish k_Hemp = {Stuff::Wood, Rgb(0xE8D8B0)}, k_Wicker = {Stuff::Wood, Rgb(0xC88C48)};
constexpr Finish k_Cloth = {Stuff::Wood, k_Red}, k_Border = {Stuff::Wood, k_Yellow};
constexpr Finish k_Fitting = {Stuff::Wood, Rgb(0x3C3C48)}, k_Knob = {Stuff::Wood, Rgb(0xF0C048)};
constexpr f32 k_fHalf = 0.62f, k_fRim = 0.92f, k_fDoor = 0.56f, k_fGate = 1.2f, k_fGateHeight = 0.95f, k_fFence = 1.2f;
constexpr f32 k_fFloor = CableRoute::k_fFloor;

// Open behind, where he gets in; before him is the door.
Model MakeBasket()
{
    Model basket;
    const auto addPanel = [&](const CKVector3& a_vFoot, const CKVector3& a_vSize)
    {
        basket.AddBox(k_Wicker, a_vFoot, a_vSize);
        basket.AddBox(k_Cloth, a_vFoot + k_vUpwards * (a_vSize.y - 0.1f),
                      {a_vSize.x + 0.05f, 0.12f, a_vSize.z + 0.05f});
    };
    basket.AddBox(k_Planks, {0, -k_fFloor - 0.08f, 0}, {2.0f * k_fHalf, 0.08f, 2.0f * k_fHalf});
    for (const f32 side : {-1.0f, 1.0f})
    {
        addPanel({side * k_fHalf, -k_fFloor, 0}, {0.07f, k_fRim, 2.0f * k_fHalf});
        const f32 width = k_fHalf - 0.5f * k_fDoor;
        addPanel({side * (k_fHalf - 0.5f * width), -k_fFloor, k_fHalf}, {width, k_fRim, 0.07f});
        for (const f32 end : {-1.0f, 1.0f})
            basket.AddBeam(k_Hemp, {side * k_fHalf, -k_fFloor + k_fRim, end * k_fHalf}, {0, -0.3f, 0}, 0.045f);
    }
    basket.AddBeam(k_Fitting, {0, -0.42f, 0}, {0, 0.06f, 0}, 0.07f);
    basket.AddBox(k_Fitting, {0, -0.02f, 0}, {0.09f, 0.07f, 0.7f});
    for (const f32 end : {-1.0f, 1.0f})
        basket.AddEgg(k_Knob, {0, 0.06f, end * 0.3f}, {0.05f, 0.13f, 0.13f}, 10);
    return basket;
}

Model MakeDoor()
{
    Model door;
    door.AddBox(k_Wicker, {0.5f * k_fDoor, 0, 0}, {k_fDoor, k_fRim - 0.06f, 0.05f});
    door.AddBox(k_Border, {0.5f * k_fDoor, k_fRim - 0.14f, 0}, {k_fDoor, 0.1f, 0.08f});
    return door;
}

Model MakeGate()
{
    Model gate;
    for (const f32 y : {0.2f, k_fGateHeight - 0.12f})
        gate.AddBox(k_Planks, {0.5f * k_fGate, y, 0}, {k_fGate, 0.1f, 0.05f});
    for (f32 x = 0.1f; x < k_fGate; x += 0.25f)
        gate.AddBox(k_Planks, {x, 0.08f, 0}, {0.08f, k_fGateHeight - 0.08f, 0.04f});
    return gate;
}

Model MakeWheel()
{
    Model wheel;
    wheel.AddTurned(k_Timber, {}, {{0.5f, -0.07f}, {0.42f, -0.02f}, {0.42f, 0.02f}, {0.5f, 0.07f}, {0.1f, 0.09f}}, 16);
    for (const f32 turn : {0.0f, 90.0f})
        wheel.AddBeam(k_Border, GetBearing(turn) * -0.44f + k_vUpwards * 0.1f,
                      GetBearing(turn) * 0.44f + k_vUpwards * 0.1f, 0.07f);
    return wheel;
}

// From the ground up to the cable; its arm reaches over the way.
void PutMast(Stage& a_rStage, const Place& a_rFoot, f32 a_fHeight, f32 a_fArm)
{
    Model mast, placed;
    mast.AddBeam(k_Timber, {0, -0.6f, 0}, {0, a_fHeight + 0.25f, 0}, 0.22f);
    mast.AddBeam(k_Timber, {0, a_fHeight + 0.2f, 0}, {a_fArm, a_fHeight + 0.2f, 0}, 0.16f);
    mast.AddBeam(k_Timber, {0, a_fHeight - 0.7f, 0}, {0.6f * a_fArm, a_fHeight + 0.15f, 0}, 0.1f);
    mast.AddEgg(k_Gold, {0, a_fHeight + 0.38f, 0}, {0.13f, 0.13f, 0.13f});
    mast.AddSolidPost({}, 0.16f, a_fHeight);
    placed.Add(mast, a_rFoot);
    a_rStage.Put(std::move(placed));
}

// Two fences and what the gate hangs from.
void PutStation(Stage& a_rStage, const Place& a_rStation)
{
    Model station, placed;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 post = side * (0.5f * k_fGate + 0.06f), end = side * (1.5f * k_fGate + 0.1f), z = 0.5f;
        for (const f32 x : {post, end})
            station.AddBeam(k_Timber, {x, -0.4f, z}, {x, k_fGateHeight + 0.14f, z}, 0.12f);
        for (const f32 y : {0.35f, k_fGateHeight - 0.05f})
            station.AddBeam(k_Planks, {post, y, z}, {end, y, z}, 0.08f);
        station.AddSolidBox({0.5f * (post + end), 0, z}, {std::abs(end - post), k_fFence, 0.14f});
        AddStripes(station, {post, k_fGateHeight + 0.14f, z}, {post, k_fGateHeight + 0.5f, z});
    }
    placed.Add(station, a_rStation);
    a_rStage.Put(std::move(placed));
}

CableRoute PutCable(Stage& a_rStage, const BasketRoute& a_rRoute)
{
    constexpr f32 k_fAside = 1.35f;
    const Place& rStation = a_rRoute.m_Station;
    const CKVector3 vStart = rStation.At(0, CableRoute::k_fToCar).m_vPoint + k_vUpwards * BasketRoute::k_fCable;
    const CKVector3 vWay = GetUnit(a_rRoute.m_vEnd - vStart);
    PutStation(a_rStage, rStation);
    const Place top = {a_rRoute.m_vEnd + vWay * a_rRoute.m_fToMast, rStation.m_fHeading};
    for (const Place& rPoint : {Place{vStart, rStation.m_fHeading}, top})
    {
        const Place foot = a_rStage.m_Land.Drop(rPoint.At(k_fAside, 0));
        PutMast(a_rStage, foot, rPoint.m_vPoint.y - foot.m_vPoint.y, -k_fAside);
    }
    Model cable;
    cable.AddBeam(k_Iron, vStart, top.m_vPoint, 0.045f);
    a_rStage.Put(std::move(cable));
    return {.m_Station = rStation, .m_avCable = {vStart, a_rRoute.m_vEnd}, .m_vLanding = a_rRoute.m_vLanding};
}

CableCarDraft MakeDraft(Workshop& a_rShop)
{
    CKSoundList* pSounds = a_rShop.m_Sounds.AddList(
        {MakeRolling(), MakeThud(0.3f, 170.0f, 0.6f), MakeCreak(), MakeChime(880.0f, 2)}, 4.0f, 45.0f);
    return {.m_Body = MakeBasket(),
            .m_Door = MakeDoor(),
            .m_vDoorHinge = {-0.5f * k_fDoor, -k_fFloor, k_fHalf + 0.05f},
            .m_Gate = MakeGate(),
            .m_vGateHinge = {-0.5f * k_fGate, 0, 0.5f},
            .m_Pulley = MakeWheel(),
            .m_pRideClips = AddRideClips(a_rShop.m_rLevel),
            .m_pSounds = pSounds};
}

// Where he gets in. Whoever came from beyond the gate would run against it.
void PutRing(Stage& a_rStage, const Place& a_rStation)
{
    constexpr f32 k_fBeforeGate = -0.45f;
    a_rStage.Put(MakePlate(Rgb(0xF0B838)), a_rStage.m_Land.Drop(a_rStation.At(0, k_fBeforeGate)));
}

// From behind, while he gets in: whoever pulls then looks along the cable. From wherever he steps onto the ring, he
// isn't too near the eye to be shown.
void AddStationView(Workshop& a_rShop, CKHkTelepher& a_rCar, const BasketRoute& a_rRoute)
{
    constexpr f32 k_fAside = 2.4f, k_fBehind = -4.7f, k_fEye = 4.2f, k_fNear = 3.4f;
    const CKVector3 vEye = a_rRoute.m_Station.At(a_rRoute.m_fViewSide * k_fAside, k_fBehind).m_vPoint;
    CKCameraSector& rView =
        a_rShop.AddFixedView(vEye + k_vUpwards * k_fEye, a_rRoute.m_Station.At(0, 1.0f).m_vPoint, k_fNear);
    rView.SetActive(false);
    a_rCar.m_apCameraSectors[CKHkTelepher::k_BoardingView] = &rView;
    a_rCar.m_apCameraSectors[CKHkTelepher::k_DepartureView] = &rView;
}

// So far behind who pulls that one sees the car as well.
void AddTowView(Workshop& a_rShop, CKHkTelepherTowed& a_rCar, const CKBox& a_rZone)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto* pCamera = rLevel.New<CKCameraFollow>();
    pCamera->m_fDistance = 10.0f;
    pCamera->m_fHeight = 4.6f;
    pCamera->m_fBlendTime = 1.5f;
    pCamera->m_ui32Flags = CKCameraTrackBase::k_Steady;
    pCamera->m_Lens = a_rShop.MakeLens();
    auto* pSector = rLevel.New<CKCameraSector>();
    pSector->m_Box = a_rZone;
    pSector->m_apCameras = {pCamera};
    pSector->SetActive(false);
    rLevel.GetService<CKSrvCamera>()->m_apSectors.push_back(pSector);
    a_rCar.m_apCameraSectors[CKHkTelepher::k_TravelView] = pSector;
}

// What he calls down, by CKHkTelepherTowed::Hint.
CKSekensLauncherCpnt* AddCalls(SampleLevel& a_rLevel)
{
    const auto call = [&](const Words& a_raWords) {
        return a_rLevel.m_Speech.Add({{{k_Joss, a_raWords}}}, {.m_fCoolDown = 9.0f, .m_fSilence = 1.0f});
    };
    auto* pCalls = a_rLevel.New<CKSekensLauncherCpnt>();
    pCalls->m_apSekens = {call({u"Whoa! Keep beside the cable!", u"Holà ! Reste le long du câble !"}),
                          call({u"Orla! The rope hangs down there!", u"Orla ! La corde pend là en bas !"}),
                          call({u"Hey, I'm rolling back!", u"Hé, je repars en arrière !"}),
                          call({u"Pull! A bit harder!", u"Tire ! Un peu plus fort !"}),
                          nullptr, // she has read it
                          call({u"I could do this all day.", u"Je ferais ça toute la journée."})};
    return pCalls;
}

// Once the rope can be taken: before, she would run off without it.
void TellToHold(SampleLevel& a_rLevel, CKHkTelepher& a_rCar)
{
    constexpr f32 k_fGetsIn = 4.0f;
    CKSekens* pHold = a_rLevel.m_Speech.Add(
        {{{k_Joss,
           {u"Take the rope, Orla! Hold #$3# and run\\nbeside the cable. Let go, and I roll back.",
            u"Prends la corde, Orla ! Tiens #$3# et cours\\nle long du câble, sinon je repars !"}}}},
        {.m_fCoolDown = 12.0f});
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rSits = scripts.AddTimer(k_fGetsIn);
    scripts.AddTrigger(rDomain).When(a_rCar.m_BoardEvents).Send(rSits, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain)
        .WhenScripted(rSits.m_EndEvents)
        .If(a_rCar, CKHkTelepher::k_IsDoing, CKComparator::k_Equal, true, CKHkTelepher::k_CarriesHero)
        .Send(*pHold, CKSekens::k_MessagePlay);
}

// As high as the fences beside it. It swings away from whoever waits, and nobody can stand on it.
void BarGate(Workshop& a_rShop, CKHkTelepher& a_rCar)
{
    Model gate;
    gate.AddPlatform({0.5f * k_fGate, 0, 0}, {k_fGate, k_fFence, 0.1f});
    CDynamicGround* pGate = AddMovingPlatform(a_rShop.m_rLevel, *a_rCar.m_pGateNode, gate.m_aSolids.front());
    pGate->m_aTriangles.clear();
    pGate->BuildIndex();
    a_rCar.m_apMeshes.front() = pGate;
}

// Fibres that burst while it is stretched.
CKTelepherTowedCpnt* AddFraying(SampleLevel& a_rLevel)
{
    auto* pFraying = a_rLevel.New<CKTelepherTowedCpnt>();
    pFraying->m_pParticles = AddSpecks(a_rLevel,
                                       {.m_fGap = 0.03f,
                                        .m_fSpeed = 0.7f,
                                        .m_fFall = 3.0f,
                                        .m_fSize = 0.09f,
                                        .m_fLife = 0.6f,
                                        .m_fSpread = 0.25f,
                                        .m_Colour = {0.95f, 0.86f, 0.62f, 0.95f}},
                                       a_rLevel.AddTexture("drop", PaintDrop()));
    return pFraying;
}

// From the basket's floor to where one pulls. Its handle hangs on a striped peg.
void LayRope(Workshop& a_rShop, CKHkTelepherTowed& a_rCar, const TowRopeDraft& a_rRope, const Place& a_rStation)
{
    const CKVector3 vHook =
        a_rStation.At(0, CableRoute::k_fToCar).m_vPoint + k_vUpwards * (BasketRoute::k_fCable - CableRoute::k_fFloor);
    const CKVector3 vHandle = k_vUpwards * a_rCar.m_fHandleHeight;
    Model rope;
    rope.AddBeam(k_Hemp, vHook - a_rRope.m_vGrip, vHandle, 0.05f);
    rope.Add(a_rRope.m_Handle, Place{vHandle});
    const CKVector3 vPegTop = k_vUpwards * (a_rCar.m_fHandleHeight + 0.12f);
    Model peg, placed;
    peg.AddBeam(k_Timber, k_vUpwards * -0.3f, vPegTop, 0.1f);
    AddStripes(peg, vPegTop, vPegTop + k_vUpwards * 0.36f);
    placed.Add(peg, Place{a_rRope.m_vGrip, a_rStation.m_fHeading}.At(0.1f, 0.16f));
    a_rShop.m_Stage.Put(std::move(placed));
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rReady = *rLevel.AddActor<CKHkShowTowRope>();
    rReady.m_pNode = a_rShop.m_Stage.AddMovable(rope, *rLevel.m_pSceneRoot, {a_rRope.m_vGrip});
    rReady.m_pCar = &a_rCar;
}

// Whoever stands in its way is shoved aside, but nobody below it, who comes for the rope.
void GiveBody(Workshop& a_rShop, CKHkTelepherTowed& a_rCar)
{
    constexpr f32 k_fOverHats = 0.35f;
    const CKBox basket = {{k_fHalf, k_fRim - k_fFloor, k_fHalf}, {-k_fHalf, k_fOverHats - k_fFloor, -k_fHalf}};
    CKOBB& rVolume = AddBodyVolume(a_rShop.m_rLevel, a_rCar, basket);
    rVolume.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    a_rCar.m_pVolume = &rVolume;
}

void GiveShadow(Workshop& a_rShop, CKHkTelepher& a_rCar)
{
    a_rCar.m_pShadow = a_rShop.m_rLevel.New<CKShadowCpnt>();
    a_rCar.m_pShadow->m_fWidth = a_rCar.m_pShadow->m_fLength = 1.8f;
    a_rCar.m_pShadow->m_fFadeHeight = 6.0f;
}
} // namespace

CKHkTelepher& AddBasket(Workshop& a_rShop, const BasketRoute& a_rRoute)
{
    CableRoute cable = PutCable(a_rShop.m_Stage, a_rRoute);
    cable.m_fZone = -1.6f; // who stands just beside the ring takes himself to be on it
    cable.m_fNear = 2.3f;
    CKHkTelepher& rCar = AddCableCar(a_rShop.m_Stage, cable, MakeDraft(a_rShop));
    BarGate(a_rShop, rCar);
    GiveShadow(a_rShop, rCar);
    AddStationView(a_rShop, rCar, a_rRoute);
    PutRing(a_rShop.m_Stage, a_rRoute.m_Station);
    return rCar;
}

CKHkTelepherTowed& AddTowedBasket(Workshop& a_rShop, const BasketRoute& a_rRoute, const CKVector3& a_vGrip,
                                  const CKBox& a_rTravelZone)
{
    constexpr u32 k_ui32Orla = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    TowRopeDraft rope = {.m_vGrip = a_vGrip,
                         .m_pTowClips = AddTowClips(rLevel),
                         .m_pSounds = a_rShop.m_Sounds.AddList({MakeCreak()}, 3.0f, 25.0f),
                         .m_TravelZone = a_rTravelZone};
    rope.m_Rope.AddBeam(k_Hemp, {}, k_vUpwards, 0.05f);
    AddStripes(rope.m_Handle, {-0.22f, 0, 0}, {0.22f, 0, 0});
    const auto* pTeam = CastTo<CKGrpHeroBase>(rLevel.m_pGameManager->m_pHeroGroup);
    rope.m_pHand = pTeam->m_apHeroes.at(k_ui32Orla)->FindAnchor(HeroAnchor::RightHand);

    CableRoute cable = PutCable(a_rShop.m_Stage, a_rRoute);
    cable.m_fZone = 0.4f; // on both sides of the gate
    cable.m_fNear = 2.4f;
    CKHkTelepherTowed& rCar = AddTowedCar(a_rShop.m_Stage, cable, MakeDraft(a_rShop), rope);
    PutRing(a_rShop.m_Stage, a_rRoute.m_Station);
    LayRope(a_rShop, rCar, rope, a_rRoute.m_Station);
    BarGate(a_rShop, rCar);
    rCar.m_pRopeTrail = AddFraying(rLevel);
    GiveBody(a_rShop, rCar);
    GiveShadow(a_rShop, rCar);
    AddStationView(a_rShop, rCar, a_rRoute);
    AddTowView(a_rShop, rCar, a_rTravelZone);
    rCar.m_pHints = AddCalls(rLevel);
    TellToHold(rLevel, rCar);
    rCar.m_pPrompts = rLevel.New<CKLocTextAccessor>();
    CKLocText* pHold = a_rShop.m_rWorld.AddText(k_aHoldAndRun);
    rCar.m_pPrompts->m_apTexts = {pHold, pHold};
    rCar.m_pIconData = AddInputIcon(rLevel, GameAction::k_Hit);
    rCar.m_pIconData->m_vOffset = k_vUpwards * 1.6f;
    return rCar;
}
