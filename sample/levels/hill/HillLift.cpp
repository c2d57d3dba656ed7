// The balance lift before the last ramp. Odo waits behind the wall with his book: when the heroes have pushed their
// side down, his comes up, and the gate's bolt with it.

#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "mechanisms/CKHkDoor.h"
#include "render/CAnimatedNode.h"
#include "sample/levels/DoorScene.h"
#include "sample/levels/hill/Hill.h"
#include "sample/levels/valleys/LakeTalk.h"
#include "sample/props/BalanceLift.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/PlankDoor.h"
#include "sample/props/Ruins.h"
#include "script/cinematics/CKCinematicScene.h"

namespace
{
constexpr f32 k_fWallX = -30.5f;

Model MakeTable()
{
    constexpr Finish k_Cover = {Stuff::Plain, Rgb(0x9C3440)};
    Model table;
    table.AddBox(k_Planks, {0, 0, 0}, {1.2f, 0.74f, 0.5f});
    table.AddBox(k_Timber, {0, 0.74f, 0}, {1.34f, 0.08f, 0.64f});
    table.AddBox(k_Cover, {-0.2f, 0.82f, 0}, {0.5f, 0.05f, 0.38f});
    table.AddBox(k_Linen, {-0.2f, 0.87f, 0}, {0.46f, 0.03f, 0.34f});
    return table;
}

CKSekens* AddOdosWelcome(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Odo,
           {u"Up at last! I have tried every short cut.\\nAnd the bolt goes up with me: come in!",
            u"Enfin en haut ! J'ai essayé tous les raccourcis.\\nEt le verrou monte avec moi : entrez !"}}}});
}

// One step after the other.
CKSekens* AddCount(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla, {u"It goes down! Twice more!", u"Elle descend ! Encore deux fois !"}}},
                          {{k_Orla, {u"And once more!", u"Et encore une fois !"}}},
                          {{k_Pell, {u"Hooray!", u"Hourra !"}}}});
}

CKHkDoor& AddRampGate(Workshop& a_rShop)
{
    constexpr f32 k_fHigh = 2.9f, k_fFrame = 0.5f * k_fPlankDoorWidth + 1.0f;
    constexpr f32 k_fBack = Hill::k_fRampZ + Hill::k_fRampHalfWidth + 0.9f, k_fFront = Hill::k_fCliff;
    Stage& rStage = a_rShop.m_Stage;
    Dice dice(111);
    const auto at = [&](f32 a_fZ) { return rStage.m_Land.Drop(CKVector3{k_fWallX, 0, a_fZ}); };
    for (const auto& [from, to] :
         {std::pair(k_fBack, Hill::k_fRampZ + k_fFrame), {Hill::k_fRampZ - k_fFrame, k_fFront}})
        rStage.Put(MakeRampart(at(from), at(to), k_fHigh, dice));
    rStage.Put(
        MakeRampart(at(k_fBack), rStage.m_Land.Drop(CKVector3{-Hill::k_fInner, 0, k_fBack + 0.4f}), k_fHigh, dice));
    return AddPlankDoor(a_rShop, Place{{k_fWallX, 0, Hill::k_fRampZ}, -90.0f});
}

// From above, so that one sees where the box stands, and who is behind it.
void AddViewOfBox(Workshop& a_rShop, CKGameModule& a_rTask, const CKVector3& a_vBox)
{
    constexpr f32 k_fEyeHeight = 9.0f, k_fBefore = 9.8f, k_fAhead = 1.5f;
    constexpr CKBox k_Room = {{k_fWallX, Hill::k_fChapel + 6.0f, -2.0f},
                              {-Hill::k_fOuter, Hill::k_fChapel - 2.0f, Hill::k_fCliff}};
    ShowUntilDone(a_rShop,
                  AddStraightView(a_rShop, a_vBox + CKVector3{0, k_fEyeHeight, k_fBefore},
                                  a_vBox + CKVector3{k_fAhead, 0, 0}, k_Room),
                  a_rTask);
}

// Whoever got behind it would seem to stand on it. So there are fences that nobody jumps over, and rails on the box:
// whoever still runs when he has got up there stops at them.
void FenceBehindBox(Workshop& a_rShop, CNode& a_rBox, const CKVector3& a_vFoot)
{
    constexpr f32 k_fHalf = 0.5f * k_fBalancePan + 0.08f, k_fThick = 0.2f, k_fTooHigh = 8.0f, k_fEdge = 0.6f;
    constexpr f32 k_fAskew = 3.2f; // whoever comes straight from the gate is led to the box's side
    const CKVector3 avCorners[] = {{k_fHalf + k_fAskew, 0, Hill::k_fCliff + k_fEdge - a_vFoot.z},
                                   {k_fHalf, 0, -k_fHalf},
                                   {-k_fHalf, 0, -k_fHalf},
                                   {-k_fHalf, 0, k_fHalf},
                                   {k_fEdge - Hill::k_fOuter - a_vFoot.x, 0, k_fHalf}};
    Model rails = MakeFence(avCorners[3], avCorners[3]);
    for (u32 i = 1; i < std::size(avCorners); ++i)
    {
        const CKVector3 &rvFrom = avCorners[i - 1], &rvTo = avCorners[i];
        if (i == 2 || i == 3)
            rails.Add(MakeFence(rvFrom, rvTo), Place());
        else
            PutFence(a_rShop.m_Stage, {{a_vFoot + rvFrom, a_vFoot + rvTo}});
        Model wall, placed;
        wall.AddSolidBox({}, {k_fThick, k_fTooHigh, DistanceXZ(rvFrom, rvTo)});
        wall.m_aSolids.front().m_bGivesWay = true;
        placed.Add(wall, Place{a_vFoot + (rvFrom + rvTo) * 0.5f}.Facing(a_vFoot + rvTo));
        AddBarrier(a_rShop.m_rLevel, placed.m_aSolids.front());
    }
    a_rShop.m_Stage.AddMovable(std::move(rails), a_rBox, {});
}

// Whoever stands up there has found the box, and needs no word of the gate: the lift says what to do.
void HushBeforeGate(Workshop& a_rShop, CKTriggerDomain& a_rToDo, const Place& a_rPan, CKTimeCounter& a_rBeforeGate)
{
    constexpr f32 k_fUp = 3.6f, k_fAround = 2.2f;
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(a_rToDo)
        .When(scripts.AddZone(CKSphere{a_rPan.m_vPoint + k_vUpwards * k_fUp, k_fAround}).m_EnteredEvents)
        .Send(a_rBeforeGate, CKCounterBase::k_MsgStop);
}
} // namespace

void AddHillLift(World& a_rWorld, Workshop& a_rShop)
{
    constexpr u32 k_ui32Enabled = 1, k_ui32Clerk = 1;
    constexpr f32 k_fTop = 0.12f, k_fOverSlope = 0.3f;
    // He comes up behind the wall, beside the gate, while everybody looks at the pan below his feet.
    const Glance k_OdoAndGate = {.m_Eye = {{-39.5f, Hill::k_fChapel, -12.5f}},
                                 .m_fEyeHeight = 4.6f,
                                 .m_Target = {{-26.0f, Hill::k_fChapel, -7.3f}},
                                 .m_fTargetHeight = 4.0f,
                                 .m_fSeconds = 3.0f,
                                 .m_Team = Place{{k_fWallX - 3.2f, 0, Hill::k_fRampZ}, 90.0f}};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    CKQ4GameModule& rTask = *a_rWorld.AddTask(rLevel, "castle hill lift");
    CKHkDoor& rGate = AddRampGate(a_rShop);
    Place lower = rLand.Drop(Place{{-24.0f, 0, -6.0f}}); // up, it leaves the whole gateway free
    lower.m_vPoint.y += k_fOverSlope;
    const Place upper = rLand.Drop(Place{{-39.0f, 0, -7.0f}});
    CKHkQ4StepPlatformAirlock& rLift = AddBalanceLift(a_rShop, upper, lower);

    CNode& rPan = *rLift.m_apNodes[1];
    a_rShop.m_Stage.AddMovable(MakeTable(), rPan, {{-0.5f, k_fTop, 0}, -90.0f});
    CAnimatedNode* pOdo = a_rShop.m_Figures.Add(rPan, {0.4f, k_fTop, 0}, FigureMaker::GetLook(k_ui32Clerk));
    pOdo->SetRotation(k_vUpwards, -90.0f);

    rTask.m_aChanges = {{&rGate, k_ui32Enabled, 0, 1}, {&rLift, k_ui32Enabled, 0, 1}};
    Scripts scripts(rLevel);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    constexpr f32 k_fBefore = 2.0f, k_fNear = 4.0f;
    const CKVector3 vGate = rLand.Drop(CKVector3{k_fWallX - k_fBefore, 0, Hill::k_fRampZ});
    CKTimeCounter& rBeforeGate =
        AddYardHint(a_rShop, rToDo, scripts.AddZone(CKSphere{vGate, k_fNear}).m_EnteredEvents, rGate,
                    {u"Bolted from the other side! Back there is a\\nstriped box with a star. Climb onto it together!",
                     u"Verrouillé de l'autre côté ! Derrière nous, une caisse\\n"
                     u"rayée avec une étoile. Grimpons dessus ensemble !"});
    HushBeforeGate(a_rShop, rToDo, upper, rBeforeGate);
    AddViewOfBox(a_rShop, rTask, upper.m_vPoint);
    FenceBehindBox(a_rShop, *rLift.m_apNodes[0], upper.m_vPoint);
    scripts.AddTrigger(rToDo).When(rLift.m_aStepEvents[0]).Send(*AddCount(rLevel.m_Speech), CKSekens::k_MessagePlay);
    scripts.AddTrigger(rToDo)
        .When(rLift.m_aFullDepthEvents[0])
        .Send(AddOpeningScene(a_rShop, rGate, CKHkDoor::k_MsgOpen, k_OdoAndGate), CKCinematicScene::k_MessageStart)
        .Send(*AddOdosWelcome(rLevel.m_Speech), CKSekens::k_MessagePlay)
        .Send(rTask, CKGameModule::k_SetDone, true);
    constexpr f32 k_fAtTable = 3.4f;
    AddHillHint(a_rShop, scripts.AddDomain(*rLevel.m_pGameStructure, rTask, true),
                scripts.AddZone(CKSphere{lower.m_vPoint + k_vUpwards * 2.0f, k_fAtTable}).m_EnteredEvents,
                {k_Odo,
                 {u"I sell nothing: here stands who has won what.\\nMoves are for sale in the village.",
                  u"Je ne vends rien : ici, on lit qui a gagné quoi.\\nLes tours se vendent au village."}})
        .Send(rLift, CKHkQ4StepPlatformAirlock::k_MsgIgnoreHeroes); // or it would ask for a friend on his side, too
}
