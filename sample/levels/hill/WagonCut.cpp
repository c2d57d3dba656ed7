// A wagon of hay is stuck where the toll road is cut through a rock. Two push it out.

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameModule.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/HayBales.h"
#include "sample/props/Layout.h"
#include "sample/props/Rocks.h"
#include "script/speech/CKSekens.h"

namespace
{
constexpr f32 k_fFrom = Hill::k_fCutFrom, k_fTo = Hill::k_fCutTo, k_fLane = -35.5f; // z of its middle

void PutRock(Stage& a_rStage)
{
    constexpr f32 k_fHigh = 3.7f, k_fHalf = 0.5f * HayBales::k_fWagonLane; // nobody jumps so high
    constexpr f32 k_fEnd = 0.6f - Hill::k_fInner, k_fStoreX = -30.0f, k_fStoreZ = -32.4f;
    Dice dice(131);
    const auto put = [&](const CKVector2& a_vFrom, const CKVector2& a_vTo) // x and z
    {
        const CKVector2 vMiddle = (a_vFrom + a_vTo) * 0.5f, vSize = a_vTo - a_vFrom;
        a_rStage.Put(GiveWay(MakeCrag({vMiddle.x, Hill::k_fFoot, vMiddle.y}, {vSize.x, k_fHigh, vSize.y}, dice)));
    };
    put({k_fFrom, 0.4f - Hill::k_fOuter}, {k_fTo, k_fLane - k_fHalf});
    put({k_fFrom, k_fLane + k_fHalf}, {k_fTo, k_fEnd});
    // On to the toll house's store, or whoever steps aside behind the wagon would get caught between them.
    put({k_fTo, k_fStoreZ}, {k_fStoreX, k_fEnd});
}
} // namespace

void AddWagonCut(Workshop& a_rShop, HayBales& a_rBales)
{
    constexpr i8 k_i8Cells = 5, k_i8Aside = -5; // then it stands in the open, and later beside the way, for good
    constexpr i32 k_i32Past = 3;                // from then on there is room to get past it
    constexpr u32 k_ui32Enabled = 1;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    PutRock(rStage);
    CKHkPushObstacle& rWagon = a_rBales.AddWagon({{k_fFrom + 1.0f, Hill::k_fFoot, k_fLane}, 90.0f});
    rWagon.m_i8DoneX = k_i8Cells;
    rWagon.m_i8DoneZ = k_i8Aside;

    CKQ4GameModule& rTask = *a_rShop.m_rWorld.AddTask(rLevel, "castle hill cart");
    rTask.m_aChanges.push_back({&rWagon, k_ui32Enabled, 0, 1});
    Scripts scripts(rLevel);
    CKTriggerDomain& rWhileStuck = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    constexpr f32 k_fNear = 9.0f; // whoever arrives hears it soon
    AddHillHint(a_rShop, rWhileStuck,
                scripts.AddZone(CKSphere{{k_fFrom - 1.0f, Hill::k_fFoot, k_fLane}, k_fNear}).m_EnteredEvents,
                {k_Pell,
                 {u"Odo's wagon is stuck! Hold it with #$3#,\\nand run against it together.",
                  u"Le chariot d'Odo est coincé ! Tenez-le\\navec #$3#, et courez ensemble contre lui."}});
    CKSekens& rDone = *rLevel.m_Speech.Add(
        {{{k_Joss,
           {u"There it goes! Run past it, then stay\\non the stones: thorny moss bursts!",
            u"Il roule ! Passons, puis restons sur les\\npierres : la mousse piquante éclate !"}}}},
        {.m_fCoolDown = 60.0f, .m_ui32Flags = k_ui32ToItsEnd});
    scripts.AddTrigger(rWhileStuck)
        .When(rWagon.m_aEvents[CKHkPushObstacle::k_ToXEvent])
        .If(rWagon, CKHkPushObstacle::k_CellsToX, CKComparator::k_GreaterOrEqual, i32(k_i8Cells))
        .Send(rWagon, CKHkPushObstacle::k_MsgAllowSide0, false)
        .Send(rTask, CKGameModule::k_SetDone, true);
    // Whoever still pushes notices that it needs no more.
    scripts.AddTrigger(scripts.AddDomain())
        .When(rWagon.m_aEvents[CKHkPushObstacle::k_StrainsEvent])
        .If(rWagon, CKHkPushObstacle::k_CellsToX, CKComparator::k_GreaterOrEqual, i32(k_i8Cells))
        .Send(rWagon, k_MsgHeroRelease);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rWagon.m_aEvents[CKHkPushObstacle::k_LeftEvent])
        .If(rWagon, CKHkPushObstacle::k_CellsToX, CKComparator::k_GreaterOrEqual, k_i32Past)
        .Send(rWagon, CKHkPushObstacle::k_MsgAllowSide0, false)
        .Send(rTask, CKGameModule::k_SetDone, true)
        .Send(rDone, CKSekens::k_MessagePlay);

    // While nobody sees it, Odo clears the way.
    constexpr f32 k_fBehindTollGate = 52.0f;
    constexpr CKVector3 k_vHalf = {1.5f, 4.0f, 0.5f * (Hill::k_fOuter - Hill::k_fInner)}; // the way leads along x here
    const CKVector3 vBehind = rStage.m_Land.Drop(GetHillWay(k_fBehindTollGate)).m_vPoint;
    scripts.AddTrigger(scripts.AddDomain(*rLevel.m_pGameStructure, rTask, true))
        .When(scripts.AddZone(CKBox{vBehind + k_vHalf, vBehind - k_vHalf}).m_EnteredEvents)
        .Send(rWagon, CKHkPushObstacle::k_MsgBeginDone);

    a_rShop.m_aWhenBuilt.push_back(
        [&rStage]
        {
            const f32 half = 0.5f * HayBales::k_fWagonLane;
            AddPushField(rStage, {{k_fTo + 5.8f, Hill::k_fFoot, k_fLane + half},
                                  {k_fFrom - 2.0f, Hill::k_fFoot, k_fLane - half}});
        });
}
