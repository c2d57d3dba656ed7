// Pell knows the toll road: he leads from milestone to milestone, through the moss and up to the gate. In the court's
// gateway nobody catches what friends throw.

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Milestones.h"
#include "script/speech/CKSekens.h"

// He counts each once somebody has got there: from afar, nobody would see which one he means.
static void AddHillMilestones(Workshop& a_rShop)
{
    constexpr f32 k_fFar = 17.0f, k_fAside = -1.6f, k_fThere = 3.5f, k_fCoolDown = 240.0f, k_fSilence = 0.5f;
    const std::pair<f32, Words> aStones[] = {
        // the moss lies between two of them
        {15.5f, {u"I count the milestones. One!", u"Je compte les bornes. Une !"}},
        {22.0f,
         {u"The second milestone! Two more to the gate.", u"La deuxième borne ! Plus que deux jusqu'à la porte."}},
        {34.5f, {u"The third milestone!", u"La troisième borne !"}},
        {40.0f, {u"The last milestone. My legs are short!", u"La dernière borne. J'ai de petites jambes !"}}};
    Scripts scripts(a_rShop.m_rLevel);
    CKGameModule& rGate = GetTask(a_rShop.m_rLevel, "castle hill gate"); // once it is open, nobody needs him to find it
    CKTriggerDomain& rWhileShut = scripts.AddDomain(*a_rShop.m_rLevel.m_pGameStructure, rGate);
    std::vector<Milestone> aMilestones;
    for (const auto& [along, aWords] : aStones)
    {
        const Place stone = a_rShop.m_Stage.m_Land.Drop(GetHillWay(along).At(k_fAside, 0, 180.0f));
        aMilestones.push_back({stone});
        CKSekens* pLine =
            a_rShop.m_rLevel.m_Speech.Add({{{k_Pell, aWords}}}, {.m_fCoolDown = k_fCoolDown, .m_fSilence = k_fSilence});
        scripts.AddTrigger(rWhileShut)
            .When(scripts.AddZone(CKSphere{stone.m_vPoint, k_fThere}).m_EnteredEvents)
            .Send(*pLine, CKSekens::k_MessagePlay);
    }
    const std::vector<CKHkLinkedBeacon*> apStones = PutMilestones(a_rShop, aMilestones, k_fFar);
    scripts.AddTrigger(scripts.AddDomain())
        .If(rGate, CKGameModule::k_ui32IsDone)
        .Send(*apStones.back(), CKHkLinkedBeacon::k_MsgDisarmAll);
}

void AddHillGuides(Workshop& a_rShop)
{
    AddHillMilestones(a_rShop);

    constexpr f32 k_fBefore = -16.5f, k_fWithin = -10.0f, k_fHigh = 4.0f;
    const CKBox gateway = {{k_fWithin, Hill::k_fCourt + k_fHigh, Hill::k_fRampZ + Hill::k_fRampHalfWidth},
                           {k_fBefore, Hill::k_fCourt - k_fHigh, Hill::k_fRampZ - Hill::k_fRampHalfWidth}};
    AddNoPassZones(a_rShop.m_rLevel, {&gateway, 1});
}
