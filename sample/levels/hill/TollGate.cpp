// The toll gate. Who hangs on the rope holds it up, and the other one walks through onto a plate that locks it.

#include "authoring/Scripts.h"
#include "fx/effects/CKExplosionFx.h"
#include "game/progress/CKQ4GameModule.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkPressionStone.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Buildings.h"
#include "sample/props/Layout.h"
#include "sample/props/PlateGate.h"
#include "sample/props/RopeGate.h"
#include "sample/props/Ruins.h"
#include "script/speech/CKSekens.h"

namespace
{
constexpr f32 k_fAlong = 44.0f, k_fPassage = 4.8f, k_fGrille = 3.4f;

// Its house beside the way, and a wall from the cliff to the fence.
Place PutGatehouse(Stage& a_rStage)
{
    constexpr f32 k_fHalfWidth = 4.0f, k_fWall = 3.8f; // higher than anybody jumps
    Dice dice(104);
    // No farther out than its store, or somebody would get caught in the corner between them and the wagon.
    a_rStage.Put(
        GiveWay(MakeHouse({.m_fWidth = 6.5f, .m_fDepth = 4.6f, .m_bGableInFront = false, .m_bSmokes = true}, dice)),
        Place{{-23.0f, 0, -29.6f}, 180.0f});
    Model gatehouse = MakeGatehouse(k_fPassage, dice);
    for (f32 y = k_fGrille + 0.05f; y < k_fGateHeight; y += 0.45f)
        gatehouse.AddBox(k_Timber, {0, y, -0.2f}, {k_fPassage, 0.42f, 0.16f});
    gatehouse.m_bIsBuilding = true; // it stays in the picture, or the way would look open
    const Place gate = a_rStage.Put(GiveWay(std::move(gatehouse)), GetHillWay(k_fAlong));
    for (const f32 end : {Hill::k_fInner - Hill::k_fWay, Hill::k_fOuter - Hill::k_fWay})
        a_rStage.Put(GiveWay(MakeRampart(gate.At(std::copysign(k_fHalfWidth, end), 0).m_vPoint,
                                         gate.At(end, 0).m_vPoint, k_fWall, dice)));
    return gate;
}
} // namespace

void AddTollGate(Workshop& a_rShop)
{
    constexpr f32 k_fRope = 38.6f, k_fAside = -4.5f, k_fPlate = 46.9f;
    constexpr u32 k_ui32Enabled = 1;
    Stage& rStage = a_rShop.m_Stage;
    const Land& rLand = rStage.m_Land;
    const Place gate = PutGatehouse(rStage);
    CKHkDoor& rGrille = AddPortcullis(a_rShop, gate, {k_fPassage, k_fGrille});
    const Place rope = rLand.Drop(GetHillWay(k_fRope).At(k_fAside, 0));
    CKHkBar& rRope = AddPullRope(a_rShop, rope);
    LastingPlate plate =
        AddLastingPlate(a_rShop.m_rWorld, rStage, "castle hill gate", rLand.Drop(GetHillWay(k_fPlate)));
    for (CKBaseObject* pObject : {static_cast<CKBaseObject*>(&rGrille), static_cast<CKBaseObject*>(&rRope)})
        plate.m_rTask.m_aChanges.push_back({pObject, k_ui32Enabled, 0, 1});
    plate.m_Pressed
        .Send(*AddPress(a_rShop.m_rLevel, a_rShop.m_Sounds), CKExplosionFxData::k_MsgPlayAtObject, &plate.m_rPlate)
        .Send(rGrille, CKHkDoor::k_MsgOpen)
        .Send(rRope, CKHkBar::k_MsgLetGo);
    // Whoever runs past it presses it as well, or the grille would come down between two players.
    constexpr CKVector3 k_vHalf = {1.5f, 4.0f, 0.5f * (Hill::k_fOuter - Hill::k_fInner)}; // the way leads along x here
    const CKVector3 vBehind = rLand.Drop(GetHillWay(k_fPlate)).m_vPoint;
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rWhileShut = scripts.AddDomain(*a_rShop.m_rLevel.m_pGameStructure, plate.m_rTask);
    constexpr f32 k_fNearRope = 3.5f;
    constexpr CKVector3 k_vBeforeGate = {1.2f, 4.0f, 0.5f * k_fPassage};
    const CKVector3 vBefore = gate.At(0, -k_vBeforeGate.x).m_vPoint;
    AddHillHint(a_rShop, rWhileShut, scripts.AddZone(CKSphere{rope.m_vPoint, k_fNearRope}).m_EnteredEvents,
                {k_Pell,
                 {u"Jump once at the rope on the right: #$2#\\nand hang on: the other one gets through!",
                  u"Un seul saut vers la corde à droite : #$2#\\net tenez bon : l'autre pourra passer !"}});
    AddHillHint(a_rShop, rWhileShut,
                scripts.AddZone(CKBox{vBefore + k_vBeforeGate, vBefore - k_vBeforeGate}).m_EnteredEvents,
                {k_Pell, // from there, nobody sees it
                 {u"A rope hangs a few steps behind us.\\n#$2# Jump at it once, and hang on!",
                  u"Une corde pend quelques pas derrière.\\nUn seul saut, #$2#, et tenez bon !"}})
        .If(rRope, CKHkBar::k_HangingHero, CKComparator::k_Equal, -1);
    scripts.AddTrigger(rWhileShut)
        .When(scripts.AddZone(CKBox{vBehind + k_vHalf, vBehind - k_vHalf}).m_EnteredEvents)
        .Send(plate.m_rPlate, CKHkPressionStone::k_MsgPress);
    HoldUp(a_rShop, rWhileShut, rRope, rGrille);
}
