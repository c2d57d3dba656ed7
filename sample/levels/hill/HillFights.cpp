#include "sample/levels/hill/HillFights.h"

#include "authoring/Scripts.h"
#include "enemies/CKFightMessages.h"
#include "engine/CKGameModule.h"
#include "engine/CKMessages.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Layout.h"
#include "sample/props/Ruins.h"
#include "script/cinematics/CKCinematicScene.h"
#include "showcase/CKHkShowMover.h"

void AddHillFights(World& a_rWorld, Workshop& a_rShop)
{
    HillFights fights(a_rWorld, a_rShop);
    AddCampFight(fights);
    AddStoreFight(fights);
    AddCourtFight(fights);
    fights.m_Chaff.AddMusic();
    fights.m_Chaff.AddHelpWithWords();
}

CKTriggerDomain& HillFights::AddFight(const HillFight& a_rFight, std::span<FightPlan> a_aWaves)
{
    constexpr f32 k_fTimeToTurn = 2.6f; // whoever only strikes shall win most of them
    SampleLevel& rLevel = m_Chaff.m_rShop.m_rLevel;
    CKQ4GameModule& rTask = *m_rWorld.AddTask(rLevel, a_rFight.m_szTask);
    rTask.m_bCounted = true; // for as much of the story as a piece of the hammer
    CKHkShowMover& rNet = m_Chaff.AddNet(a_rFight.m_Net, a_rFight.m_vNet, rTask);
    Scripts scripts(rLevel);
    CKTriggerDomain& rToDo = scripts.AddDomain(*rLevel.m_pGameStructure, rTask);
    ScriptTrigger comes = scripts.AddTrigger(rToDo);
    CKGrpFightZone* pBefore = nullptr;
    m_apWaves.clear();
    for (FightPlan& rPlan : a_aWaves)
    {
        CKGrpFightZone& rWave = m_Chaff.AddFight(rPlan);
        rWave.m_bAutoArm = false;
        rWave.m_ActivationBox = a_rFight.m_Around;
        rWave.m_pComponent->m_fAttackInterval = k_fTimeToTurn;
        if (pBefore)
        {
            ScriptTrigger next =
                scripts.AddTrigger(rToDo)
                    .WhenScripted(pBefore->m_StopEvents)
                    .If(*pBefore, CKGrpFightZone::k_Left, CKComparator::k_Equal, 0); // or they have fled
            if (rPlan.m_pMeeting)
                next.Send(*rPlan.m_pMeeting, CKCinematicScene::k_MessageStart);
            next.Send(rWave, k_MsgArm, true);
        }
        else
            comes.When(rWave.m_HeroEnterEvents).Send(rWave, k_MsgArm, true).Send(rNet, k_MsgSwitchOff);
        pBefore = m_apWaves.emplace_back(&rWave);
    }
    scripts.AddTrigger(rToDo)
        .WhenScripted(pBefore->m_StopEvents)
        .If(*pBefore, CKGrpFightZone::k_Left, CKComparator::k_Equal, 0)
        .Send(rNet, k_MsgSwitchOn)
        .Send(rTask, CKGameModule::k_SetDone, true);
    return rToDo;
}

void HillFights::AddHint(CKTriggerDomain& a_rWhile, u32 a_ui32Wave, u32 a_ui32Type, CKSekens& a_rHint)
{
    constexpr f32 k_fPatience = 40.0f;
    CKGrpFightZone& rWave = *m_apWaves[a_ui32Wave];
    Scripts scripts(m_Chaff.m_rShop.m_rLevel);
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    scripts.AddTrigger(a_rWhile).WhenScripted(rWave.m_StartEvents).Send(rPatience, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(a_rWhile).WhenScripted(rWave.m_StopEvents).Send(rPatience, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(a_rWhile)
        .When(rPatience.m_PeriodEvents)
        .If(rWave, CKGrpFightZone::k_IsHeroInZone) // it begins as soon as somebody might see it
        .If(rWave, CKGrpFightZone::k_TypeLeft, CKComparator::k_Greater, 0, a_ui32Type)
        .Send(a_rHint, CKSekens::k_MessagePlay);
    scripts.AddTrigger(a_rWhile)
        .WhenScripted(rWave.m_KillEvents)
        .If(rWave, CKGrpFightZone::k_Left, CKComparator::k_Equal, 1)
        .If(rWave, CKGrpFightZone::k_TypeLeft, CKComparator::k_Greater, 0, a_ui32Type)
        .Send(a_rHint, CKSekens::k_MessagePlay);
}

Place HillFights::AddGateway(f32 a_fAlong, f32 a_fWidth, f32 a_fOuterWall)
{
    constexpr f32 k_fWall = 3.3f, k_fPost = 4.5f;
    Stage& rStage = m_Chaff.m_rShop.m_Stage;
    Dice dice(131);
    const Place way = rStage.m_Land.Drop(GetHillWay(a_fAlong));
    const f32 half = 0.5f * a_fWidth + 0.2f;
    Model frame;
    for (const f32 side : {-half, half})
    {
        frame.AddBeam(k_Timber, {side, -0.4f, 0}, {side, k_fPost, 0}, 0.2f);
        frame.AddSolidBox({side, 0, 0}, {0.5f, k_fPost, 0.5f});
    }
    frame.AddBeam(k_Timber, {-half - 0.4f, k_fPost - 0.2f, 0}, {half + 0.4f, k_fPost - 0.2f, 0}, 0.16f);
    rStage.Put(GiveWay(std::move(frame)), way);
    for (const auto& [end, height] :
         {std::pair(Hill::k_fInner - Hill::k_fWay, k_fWall), {Hill::k_fOuter - Hill::k_fWay, a_fOuterWall}})
        rStage.Put(GiveWay(MakeRampart(rStage.m_Land.Drop(way.At(std::copysign(half, end), 0)).m_vPoint,
                                       rStage.m_Land.Drop(way.At(end, 0)).m_vPoint, height, dice)));
    return way;
}
