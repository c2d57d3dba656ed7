// The beacon on the keep. Once the court is free, a basket takes Joss up there, and he lights it for the last trial.

#include "authoring/Offers.h"
#include "authoring/Scripts.h"
#include "camera/CKCameraSector.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "levelobjects/CKHkTelepher.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/ActedScene.h"
#include "sample/levels/Levels.h"
#include "sample/levels/SaveLamp.h"
#include "sample/levels/hill/Hill.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Story.h"
#include "sample/props/CableCar.h"
#include "sample/props/Particles.h"
#include "sample/props/Ruins.h"
#include "sample/props/Signs.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowMover.h"

namespace
{
constexpr u32 k_ui32Enabled = 1;
constexpr f32 k_fDown = 300.0f; // from there fires come up when they are lit: nobody has to draw them before
constexpr CKColour k_Firelight = {255, 190, 90, 255};
constexpr CKVector3 k_vRoof = {k_vKeep.x, Hill::k_fCourt + k_fKeepHeight, k_vKeep.z};

CKHkShowMover& AddFlames(Workshop& a_rShop)
{
    constexpr f32 k_fBasket = 2.5f;
    constexpr Finish k_Blaze = {Stuff::Glow, Rgb(0xFFB040)}, k_Heart = {Stuff::Glow, Rgb(0xFFF4B0)};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rFlames = *rLevel.AddMeca<CKHkShowMover>();
    rFlames.m_pNode = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, k_vRoof + k_vUpwards * (k_fBasket - k_fDown));
    Model blaze; // seen from far away
    for (const auto& [turn, height] : {std::pair(0.0f, 3.8f), {130.0f, 2.7f}, {235.0f, 3.1f}})
    {
        const CKVector3 vFoot = GetBearing(turn) * 0.4f;
        blaze.AddTurned(k_Blaze, vFoot, {{0.4f, 0}, {0.75f, 0.25f * height}, {0.4f, 0.6f * height}, {0, height}}, 7);
        blaze.AddTurned(k_Heart, GetBearing(turn) * 0.8f,
                        {{0.3f, 0}, {0.45f, 0.2f * height}, {0.2f, 0.45f * height}, {0, 0.7f * height}}, 6);
    }
    ShineThroughNight(*a_rShop.m_Stage.AddMovable(std::move(blaze), *rFlames.m_pNode, {}));
    AddFire(rLevel, *rFlames.m_pNode, k_vUpwards * 0.8f);
    const CKVector3 vHeart = k_vUpwards * 1.6f;
    for (const f32 size : {17.0f, 6.5f})
        AddNightGlow(rLevel, *rFlames.m_pNode, {&vHeart, 1}, k_Firelight, size);
    rFlames.m_vWay = k_vUpwards * k_fDown;
    rFlames.m_fSeconds = 0.3f;
    return rFlames;
}

// Along the outer fences, side by side of the hill.
std::vector<CKHkShowMover*> AddTorches(Workshop& a_rShop)
{
    constexpr f32 k_fRing = Hill::k_fOuter - 0.6f, k_fGap = 9.0f, k_fPole = 2.3f;
    constexpr Finish k_Blaze = {Stuff::Glow, Rgb(0xFFC050)};
    const CKVector3 avCorners[] = {{-k_fRing, 0, -k_fRing},
                                   {k_fRing, 0, -k_fRing},
                                   {k_fRing, 0, k_fRing},
                                   {-k_fRing, 0, k_fRing},
                                   {-k_fRing, 0, Hill::k_fCliff}};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    std::vector<CKHkShowMover*> apSides;
    for (std::size_t side = 1; side < std::size(avCorners); ++side)
    {
        const Place corner = Place{avCorners[side - 1]}.Facing(avCorners[side]);
        Model flames;
        std::vector<CKVector3> avFlames;
        for (f32 along = 0.5f * k_fGap; along < DistanceXZ(avCorners[side - 1], avCorners[side]); along += k_fGap)
        {
            const CKVector3 vFoot = a_rShop.m_Stage.m_Land.Drop(corner.At(0, along)).m_vPoint;
            const CKVector3 vTop = vFoot + k_vUpwards * k_fPole;
            Model pole;
            pole.AddBeam(k_Timber, vFoot - k_vUpwards * 0.4f, vTop, 0.13f);
            pole.AddTurned(k_Iron, vTop, {{0.1f, -0.16f}, {0.3f, 0.16f}, {0.24f, 0.12f}, {0, -0.02f}}, 6);
            a_rShop.m_Stage.Put(std::move(pole));
            flames.AddTurned(k_Blaze, vTop, {{0.14f, -0.1f}, {0.4f, 0.3f}, {0.27f, 0.8f}, {0, 1.6f}}, 6);
            avFlames.push_back(vTop + k_vUpwards * 0.5f);
        }
        auto& rSide = *apSides.emplace_back(rLevel.AddMeca<CKHkShowMover>());
        rSide.m_pNode = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, k_vUpwards * -k_fDown);
        ShineThroughNight(*a_rShop.m_Stage.AddMovable(std::move(flames), *rSide.m_pNode, {}));
        AddNightGlow(rLevel, *rSide.m_pNode, avFlames, k_Firelight, 3.6f);
        rSide.m_vWay = k_vUpwards * k_fDown;
        rSide.m_fSeconds = 0.3f;
    }
    return apSides;
}

// All see it from the court, where Joss is back among them. Then the torches run round the hill.
class BeaconScene : ActedScene
{
public:
    explicit BeaconScene(Workshop& a_rShop) : ActedScene(a_rShop) {}

    CKCinematicScene& Make(CKHkShowMover& a_rFlames, std::span<CKHkShowMover* const> a_apTorches)
    {
        const Place eye = Drop(Place{{-7.5f, 0, -8.5f}}), keep = Drop(Place{k_vKeep});
        const Place edge = Drop(Place{{9.0f, 0, -11.0f}}), road = Drop(Place{{-4.0f, 0, -Hill::k_fWay}});
        auto& rView = AddView(AddCamera(eye, 1.6f, keep, 9.5f, 58.0f), 0.0f);
        auto &rLooks = AddPause(1.2f), &rBurns = AddPause(2.4f);
        auto& rWords = AddWords(m_rLevel.m_Speech.Add(
            {{{k_Joss, {u"First the sun, now the lamp!", u"D'abord le soleil, maintenant la lampe !"}},
              {k_Pomfret,
               {u"Very well. They will see the course\\nfrom here to the lake. Sigh.",
                u"Fort bien. On verra la piste\\nd'ici jusqu'au lac. Hélas."}}}}));
        m_Scene.Begin({rView, rLooks});
        constexpr CKVector2 k_avPlaces[] = {{-1.0f, -4.6f}, {1.0f, -4.8f}, {2.6f, -4.2f}};
        for (u32 i = 0; i < std::size(k_avPlaces); ++i)
        {
            CKCinematicSceneData& rHero = AddHero(i);
            auto& rLeap = AddLeap(rHero, Drop(Place{{k_avPlaces[i].x, 0, k_avPlaces[i].y}}.Facing(k_vKeep)));
            m_Scene.Begin({rLeap});
            m_Scene.Then(rLeap, {AddClip(rHero, k_HeroStands, CKPlayAnimCinematicBloc::k_Loop)});
        }
        m_Scene.Then(rLooks, {Light(a_rFlames), rWords, rBurns});
        m_Scene.Then(rBurns, {AddView(AddCamera(edge, 5.5f, road, 0.0f, 62.0f), 0.0f)});
        Node* pBefore = &rBurns;
        for (CKHkShowMover* pSide : a_apTorches)
        {
            Node& rNext = AddPause(0.6f);
            m_Scene.Then(*pBefore, {Light(*pSide), rNext});
            pBefore = &rNext;
        }
        // Once more the fire, and those who have lit it: from there the game goes on.
        const Place behind = Drop(Place{{-0.6f, 0, -12.2f}});
        auto& rFire = AddPause(1.8f);
        m_Scene.Then(rWords, {AddView(AddCamera(behind, 3.0f, keep, 5.0f, 72.0f), 0.0f), rFire});
        m_Scene.End(rFire);
        return m_Scene.m_rScene;
    }

private:
    Node& Light(CKHkShowMover& a_rFire)
    {
        auto& rEvent = m_Scene.Add<CKStartEventCinematicBloc>();
        m_Scripts.AddTrigger(m_rDomain).When(rEvent.m_Events).Send(a_rFire, k_MsgSwitchOn);
        return rEvent;
    }

    Scripts m_Scripts{m_rLevel};
    CKTriggerDomain& m_rDomain = m_Scripts.AddDomain();
};

// Once the fight is won, and again while somebody looks for the way up: the keep's door is shut. Then, where the last
// trial is.
void AddHintsInCourt(Workshop& a_rShop, CKTriggerDomain& a_rToDo, CKTriggerDomain& a_rOnceLit, CKGameModule& a_rCourt,
                     CKHkTelepher& a_rBasket, CKHkHeroActivator& a_rOffer)
{
    constexpr f32 k_fAgain = 25.0f, k_fHigh = 4.0f, k_fSize = Hill::k_fCourtSize;
    constexpr CKBox k_Court = {{k_fSize, Hill::k_fCourt + k_fHigh, k_fSize},
                               {-k_fSize, Hill::k_fCourt - 1.0f, -k_fSize}};
    Scripts scripts(a_rShop.m_rLevel);
    CKEventList& rInside = scripts.AddZone(k_Court).m_InsideEvents;
    CKIntegerCounter& rStruck = scripts.AddCounter(0, 1, 0); // the scene brings him down before the task is done
    scripts.AddTrigger(a_rToDo).When(a_rOffer.m_ActivateEvents).Send(rStruck, CKCounterBase::k_MsgSetHigh);
    AddHillHint(a_rShop, a_rOnceLit, rInside,
                {k_Pell,
                 {u"And now the last trial! Onto the ring\\nbelow the signpost: Pomfret is waiting.",
                  u"Et maintenant, la dernière épreuve ! Sur l'anneau,\\nsous le poteau : Pomfret nous attend."}},
                k_fAgain)
        .If(*a_rShop.m_rLevel.m_pGameManager, k_ui32IsEventWon, CKComparator::k_Equal, false, k_ui32LastTrial);
    AddHillHint(
        a_rShop, a_rToDo, rInside,
        {k_Orla,
         {u"The beacon is up there! Joss in the red cap steps onto\\nthe ring before the basket, and it "
          u"carries him up.",
          u"Le fanal est là-haut ! Joss, au bonnet rouge, va sur\\nl'anneau devant la nacelle, et elle le hisse."}},
        k_fAgain)
        .If(a_rCourt, CKGameModule::k_ui32IsDone)
        .If(rStruck, CKIntegerCounter::k_Value, CKComparator::k_Equal, 0)
        .If(scripts.AddZone(CKSphere{k_vRoof, k_fKeepSize}), CKDetectorEvent::k_ui32IsOccupied, false)
        .If(a_rBasket, CKHkTelepher::k_IsDoing, CKComparator::k_Equal, false, CKHkTelepher::k_CarriesHero);
}

// Two views look down from the court's front edge, once nobody fights there any more.
void AddViewsFromLookout(Workshop& a_rShop, CKTriggerDomain& a_rOnceWon)
{
    constexpr f32 k_fEyeHeight = 6.5f, k_fEyeX = 12.0f, k_fEyeZ = -7.5f, k_fSpotX = 6.0f, k_fSpot = 2.4f;
    ScriptTrigger won = Scripts(a_rShop.m_rLevel).AddTrigger(a_rOnceWon);
    for (const f32 side : {1.0f, -1.0f})
    {
        CKCameraSector& rView = a_rShop.AddFixedView({side * k_fEyeX, Hill::k_fCourt + k_fEyeHeight, k_fEyeZ},
                                                     {side * k_fSpotX, 0, k_fSpot - Hill::k_fCourtSize}, k_fSpot);
        rView.SetActive(false);
        won.Send(rView, k_MsgSwitchOn);
    }
}
} // namespace

void AddKeepBeacon(Workshop& a_rShop, CKQ4GameModule& a_rTask)
{
    constexpr f32 k_fOverRoof = 0.4f, k_fBeforeRoof = 2.6f, k_fReach = 3.3f;
    constexpr CKVector3 k_vLanding = k_vRoof + CKVector3{2.2f, 0, -2.0f};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const Place station = a_rShop.m_Stage.m_Land.Drop(Place{k_vBasketToBeacon}.Facing(k_vLanding));
    const CKVector3 vEnd = k_vLanding - GetBearing(station.m_fHeading) * k_fBeforeRoof;
    CKHkTelepher& rBasket = AddBasket(a_rShop, {.m_Station = station,
                                                .m_vEnd = vEnd + k_vUpwards * (CableRoute::k_fFloor + k_fOverRoof),
                                                .m_vLanding = k_vLanding,
                                                .m_fViewSide = -1.0f}); // on the other one is the court's wall
    CKQ4GameModule& rCourt = GetTask(rLevel, "castle hill court");
    rCourt.m_aChanges.push_back({&rBasket, k_ui32Enabled, 1, 0}); // out of service until then

    constexpr f32 k_fToRing = -0.45f; // whoever comes from the tower has the basket before it
    CKHkShowMover& rOverRing = AddBeam(rLevel, station.At(0, k_fToRing).m_vPoint);
    CKHkShowMover& rFlames = AddFlames(a_rShop);
    std::vector<CKHkShowMover*> apFires = AddTorches(a_rShop);
    CKCinematicScene& rScene = BeaconScene(a_rShop).Make(rFlames, apFires);
    apFires.push_back(&rFlames);
    CKHkHeroActivator& rOffer =
        AddOffer(rLevel, {k_vRoof, k_fReach},
                 a_rShop.m_rWorld.AddText({u"#$3# Light the beacon", u"#$3# Allumer le feu"})); // hit
    Scripts scripts(rLevel);
    CKTriggerDomain& rOnceWon = scripts.AddDomain(*rLevel.m_pGameStructure, rCourt, true);
    AddViewsFromLookout(a_rShop, rOnceWon);
    scripts.AddTrigger(rOnceWon)
        .If(rBasket, CKHkTelepher::k_IsDoing, CKComparator::k_Equal, true, CKHkTelepher::k_Nothing)
        .Send(rBasket, CKHkTelepher::k_MsgSetInService, true);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, a_rTask);
    scripts.AddTrigger(rToDo).If(rCourt, CKGameModule::k_ui32IsDone).Send(rOverRing, k_MsgSwitchOn);
    AddHintsInCourt(a_rShop, rToDo, scripts.AddDomain(*rLevel.m_pGameStructure, a_rTask, true), rCourt, rBasket,
                    rOffer);
    scripts.AddTrigger(rToDo).When(rOffer.m_ActivateEvents).Send(rScene, CKCinematicScene::k_MessageStart);
    ScriptTrigger lit = scripts.AddTrigger(rToDo);
    lit.When(rScene.m_EndEvents).Send(rOffer, k_MsgSwitchOff).Send(rOverRing, k_MsgSwitchOff); // however it ends
    for (CKHkShowMover* pFire : apFires)
    {
        a_rTask.m_aChanges.push_back({pFire, k_ui32Enabled, 0, 1});
        lit.Send(*pFire, k_MsgSwitchOn);
    }
    const auto& rapStarts = rLevel.m_pEntry->m_SpawnPoints;
    lit.Send(a_rTask, CKGameModule::k_SetDone, true)
        .Send(**std::ranges::find(rapStarts, std::string_view("hill ride"), &CKGameSpawnPoint::m_sName),
              CKGameSpawnPoint::k_MakeCurrent)
        .Send(GetSaver(rLevel), k_MsgSwitchOn);
}
