// Pell knows the toll road: he leads from milestone to milestone, through the moss and up to the gate. In the court's
// gateway nobody catches what friends throw.

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Milestones.h"

void AddHillGuides(Workshop& a_rShop)
{
    constexpr f32 k_fFar = 17.0f, k_fAside = -2.2f; // the moss lies between two of them
    const auto getStone = [](f32 a_fAlong) { return GetHillWay(a_fAlong).At(k_fAside, 0, 180.0f); };
    const std::vector<CKHkLinkedBeacon*> apStones = PutMilestones(
        a_rShop,
        {{getStone(15.5f), {u"I count the milestones. One!", u"Je compte les bornes. Une !"}},
         {getStone(22.0f),
          {u"The second milestone! Two more to the gate.",
           u"La deuxi\u00E8me borne ! Plus que deux jusqu'\u00E0 la porte."}},
         {getStone(34.5f), {u"The third milestone!", u"La troisi\u00E8me borne !"}},
         {getStone(40.0f),
          {u"The last milestone. My legs are short!", u"La derni\u00E8re borne. J'ai de petites jambes !"}}},
        k_fFar);
    Scripts scripts(a_rShop.m_rLevel);
    scripts
        .AddTrigger(scripts.AddDomain()) // once the gate is open, nobody needs him to find it
        .If(GetTask(a_rShop.m_rLevel, "castle hill gate"), CKGameModule::k_ui32IsDone)
        .Send(*apStones.back(), CKHkLinkedBeacon::k_MsgDisarmAll);

    constexpr f32 k_fBefore = -16.5f, k_fWithin = -10.0f, k_fHigh = 4.0f;
    const CKBox gateway = {{k_fWithin, Hill::k_fCourt + k_fHigh, Hill::k_fRampZ + Hill::k_fRampHalfWidth},
                           {k_fBefore, Hill::k_fCourt - k_fHigh, Hill::k_fRampZ - Hill::k_fRampHalfWidth}};
    AddNoPassZones(a_rShop.m_rLevel, {&gateway, 1});
}
