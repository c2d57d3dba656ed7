// A pen between the hay yard and the wall behind the camp. A sheep has hidden in a bale there: whoever corners it can
// push it onto a plate, which opens the larks' hutch.

#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Mechanisms.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkPressionStone.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Furniture.h"
#include "sample/props/HayBales.h"
#include "sample/props/Layout.h"
#include "sample/props/RopeGate.h"

ScriptTrigger AddSheepPen(Workshop& a_rShop, HayBales& a_rBales)
{
    constexpr f32 k_fLeft = Hill::k_fOuter - Hill::k_fMargin, k_fRight = 38.0f, k_fNear = -26.0f, k_fFar = -22.0f;
    constexpr f32 k_fWall = -26.5f; // of the camp: it is the pen's fourth side
    constexpr f32 k_fPlate = 0.9f, k_fRise = 0.06f;
    Stage& rStage = a_rShop.m_Stage;
    const f32 hutch = k_HayHutch.m_vPoint.x, half = 0.5f * k_fHutchWidth;
    const f32 corner = k_HayHutch.m_vPoint.z - 0.5f * k_fHutchDepth; // nobody gets in between
    for (const std::vector<CKVector3>& ravFence :
         {std::vector<CKVector3>{
              {hutch - half, 0, corner}, {hutch - half, 0, k_fFar}, {k_fRight, 0, k_fFar}, {k_fRight, 0, k_fWall}},
          {{k_fLeft + 0.4f, 0, k_fFar}, {hutch + half, 0, k_fFar}, {hutch + half, 0, corner}}})
        PutFence(rStage, ravFence);

    // In a corner, where it stops.
    CKHkPressionStone& rPlate = AddPlate(rStage, rStage.m_Land.Drop(Place{{k_fRight + 0.5f, 0, k_fNear + 0.5f}}),
                                         MakePlate(k_Yellow), k_fRise, k_fPlate);
    rPlate.m_ui32Flags ^= CKHkPressionStone::k_FeelsHeroes | CKHkPressionStone::k_FeelsThings;
    a_rBales.AddRunaway(rStage.m_Land.Drop(Place{{41.5f, 0, -24.5f}}));

    const Place front = rStage.m_Land.Drop(k_HayHutch.At(0, 0.5f * k_fHutchDepth + 0.1f));
    CKHkDoor& rGrille = AddPortcullis(a_rShop, front, {k_fHutchWidth - 0.14f, 2.3f});
    rStage.m_aDoorways.back().m_bLeadsOn = false; // but to larks
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rAlways = scripts.AddDomain();
    scripts.AddTrigger(rAlways).When(rPlate.m_PressedEvents).Send(rGrille, CKHkDoor::k_MsgOpen);
    const CKBox inside = {{k_fLeft, Hill::k_fYards + 2.0f, k_fFar}, {k_fRight, Hill::k_fYards - 1.0f, k_fNear}};
    ScriptTrigger hint = AddHillHint(
        a_rShop, rAlways, scripts.AddZone(inside).m_EnteredEvents,
        {k_Pell,
         {u"Larks! The yellow plate opens their hutch.\\nChase that bale onto it: it runs away from us.",
          u"Des alouettes ! La dalle jaune ouvre leur cabane.\\nChassons-y la botte : elle fuit devant nous."}},
        30.0f);
    hint.If(rGrille, CKHkDoor::k_ui32IsClosed);

    a_rShop.m_aWhenBuilt.push_back(
        [&rStage]
        {
            constexpr u16 k_ui16Land = 0;
            constexpr f32 k_fRunUp = 2.0f;
            AddPushField(rStage, {{k_fLeft, Hill::k_fYards, k_fFar}, {k_fRight, Hill::k_fYards, k_fNear}});
            const u16 pen = u16(rStage.m_rLevel.GetService<CKSrvPathFinding>()->m_apNodes.size() - 1);
            PathMap(rStage.m_rLevel).Join(k_ui16Land, pen, CKPFPassability::k_Jump, k_fRunUp); // over the fence
        });
    return hint;
}
