// Where the game is saved, in each valley, with apples for whoever comes there hurt.

#include "authoring/Scripts.h"
#include "levelobjects/CKHkSavePoint.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/SaveLamp.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"

void AddSavePlaces(Workshop& a_rShop)
{
    constexpr f32 k_fBeside = 4.5f;      // off the road, where one looks at it
    constexpr f32 k_fJustArrived = 6.0f; // at a bench, from a trial: others have news for him
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKSekens* pWords =
        rLevel.m_Speech.Add({{{k_Orla,
                               {u"Step onto the stones by those benches!\\nWho lights the lamp finds his way back.",
                                u"Montons sur les dalles, près des bancs !\\n"
                                u"Qui allume la lampe retrouve son chemin."}}}},
                            {.m_fSilence = 0.5f, .m_szOnce = "first lamp"});
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rArrival = scripts.AddTimer(k_fJustArrived);
    scripts.AddTrigger(rDomain).When(rLevel.m_pGameManager->m_StartEvents).Send(rArrival, CKCounterBase::k_MsgRunReset);
    const auto add = [&](Valley a_eValley, f32 a_fX, f32 a_fAside, const SaveLampStart& a_rStart)
    {
        const Place spot = GetRoad().Beside(GetRoad().FindAlong(a_eValley, a_fX), a_fAside);
        AddSaveLamp(a_rShop, spot, a_rStart);
        const CKVector3 vLamp = a_rShop.m_Stage.m_Land.Drop(spot).m_vPoint;
        ScriptTrigger tells = scripts.AddTrigger(rDomain);
        tells.When(scripts.AddZone(CKSphere{vLamp, k_fBeside}).m_EnteredEvents)
            .If(rArrival, CKTimeCounter::k_IsRunning, false)
            .Send(*pWords, CKSekens::k_MessagePlay);
        if (a_eValley == k_Fields) // the mill's scene would cut them short
            tells.If(GetStoryTask(rLevel, k_HammerHead), CKGameModule::k_ui32IsDone);
        std::vector<CKVector3> avApples; // a fight is never far from here
        for (const f32 z : {-0.7f, 0.1f, 0.9f})
            avApples.push_back(a_rShop.m_Stage.m_Land.Drop(spot.At(-2.3f, z)).m_vPoint);
        PutBonuses(a_rShop.m_Stage, CKQ4GameManager::k_HealthPoint, avApples);
    };
    add(k_Village, -14.0f, 4.6f, {"village bench", 2, {u"By the village road", u"Au bord du village"}, -90.0f});
    add(k_Fields, 4.0f, 4.8f, {"fields bench", 3, {u"The fields", u"Les champs"}, -90.0f});
    add(k_Lakeside, -16.0f, 5.0f, {"lakeside bench", 4, {u"The lakeside", u"Au bord du lac"}, -90.0f});
    CallFriendsToLamps(a_rShop);
}
