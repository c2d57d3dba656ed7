// What the sports events are called, and what is to be done there.

#include "engine/CKLocTextAccessor.h"
#include "sample/levels/Levels.h"
#include "sample/ui/Screens.h"

namespace
{
struct Event
{
    Words m_aName;
    Words m_aTask;
    Words m_aGoal;
    std::array<f32, 3> m_afPoints = {};    // of the three attempts; none: somebody has to be beaten
    std::array<f32, 3> m_afDistances = {}; // that they take, more or less
};
// On one line: the button is below it.
const Words k_aReach = {u"%POINTS% points! (%DISTANCE% metres)", u"%POINTS% points ! (%DISTANCE% m\u00E8tres)"};
const Words k_aGetBeyond = {u"More than %POINTS% points! (%DISTANCE% metres)",
                            u"Plus de %POINTS% points ! (%DISTANCE% m\u00E8tres)"};
const Words k_aPoints = {u"Win more points than the others!", u"Gagnez plus de points que les autres !"};
const Words k_aFirst = {u"Be the first!", u"Soyez le premier !"};

const Event k_aEvents[CKQ4GameManager::k_ui32EventCount] = {
    {{u"Haystack Leap", u"Saut de meule"},
     {u"Run with #$3#, as fast as you can. Hold #$2# at the board, and let go at the green. Then flap with #$3#!",
      u"Courez avec #$3#, sans cesse. Tenez #$2# \u00E0 la planche, l\u00E2chez dans le vert. Puis volez avec #$3# !"},
     k_aReach,
     {700, 950, 1300},
     {7, 11, 16}},
    {{u"Lantern Dash", u"Course au lampion"},
     {u"After \"Go!\", press #$3# as fast as you can. Shove with the arrow that you see, and dive over the line with "
      u"#$4#.",
      u"Apr\u00E8s le signal, appuyez sans cesse sur #$3#. Bousculez avec la fl\u00E8che affich\u00E9e, et plongez sur "
      u"la ligne avec #$4#."},
     k_aFirst},
    {{u"Ferrymen's Tug", u"Tir \u00E0 la corde"},
     {u"Press the button that you see, as fast as you can. It changes! Pull the others into the water.",
      u"Appuyez sans cesse sur la touche affich\u00E9e. Elle change ! Faites tomber les autres \u00E0 l'eau."},
     {u"Pull the others into the water!", u"Faites tomber les autres \u00E0 l'eau !"}},
    {{u"Frog Swap", u"Vol de grenouilles"},
     {u"Run into a frog, hold #$3# and let go: over the net with it! Send the squibs back before they go off.",
      u"Courez vers une grenouille, tenez #$3# et l\u00E2chez : hop, par-dessus le filet ! Renvoyez les p\u00E9tards "
      u"\u00E0 "
      u"temps."},
     k_aPoints},
    {{u"Threshing Floor", u"Aire de battage"},
     {u"Strike the scarecrows with #$3#, and throw the dizzy ones with #$4#. Who hits the target with one counts "
      u"more. Don't fall off!",
      u"Frappez avec #$3#, et lancez les \u00E9tourdis avec #$4#. Touchez la cible pour compter plus. Ne tombez pas !"},
     k_aPoints},
    {{u"Clapper Throw", u"Lancer de battant"},
     {u"Take the clapper with #$2#. Whirl with #$12# #$11# #$13# #$10#, faster and faster. Then hold #$2#, and let go "
      u"at the green.",
      u"Prenez le battant avec #$2#. Tournez avec #$12# #$11# #$13# #$10#, de plus en plus vite. Tenez #$2#, et "
      u"l\u00E2chez dans le vert."},
     k_aGetBeyond,
     {850, 1000, 1120},
     {50, 60, 68}},
    {{u"Barge Pole", u"Jet de perche"},
     {u"Press what you see, then run with #$3#. Hold #$2# before the red boards, and let go at the green. Steer for "
      u"the flowers with #$10# and #$11#!",
      u"Pressez les touches, courez avec #$3#. Tenez #$2# avant le rouge, l\u00E2chez dans le vert. Visez les fleurs "
      u"avec #$10# et #$11# !"},
     k_aReach,
     {750, 950, 1150},
     {19, 29, 39}},
    {{u"Brawl in Tune", u"Rixe en musique"},
     {u"Your notes have colours. Strike the scarecrow whose hat has the colour of the next one, with #$3#.",
      u"Vos notes ont des couleurs. Avec #$3#, frappez le chapeau de la couleur suivante."},
     k_aPoints},
    {{u"Night Ride", u"Course de nuit"},
     {u"Steer with #$10# #$11#, and jump at the other cart with #$6# #$8#. Hold #$3#, and let go when it jumps at you. "
      u"Catch what flies with the sign that you see; whip with #$2#.",
      u"Guidez avec #$10# #$11#, sautez sur l'autre char avec #$6# #$8#. Tenez #$3#, l\u00E2chez quand il saute. "
      u"Attrapez ce qui vole avec le signe affich\u00E9 ; fouettez avec #$2#."},
     {u"Break their cart before they break yours!", u"Cassez leur char avant qu'ils ne cassent le v\u00F4tre !"}},
};
} // namespace

const Words& GetEventName(u32 a_ui32Event)
{
    return k_aEvents[a_ui32Event].m_aName;
}

void AddEventTexts(World& a_rWorld, SampleLevel& a_rLevel)
{
    enum Text : u8
    {
        k_Name,
        k_Task,
        k_FirstGoal = 4,
        k_TextCount = k_FirstGoal + CKQ4GameManager::k_ui32AttemptCount
    };
    CKContestData& rData = a_rLevel.m_pGameManager->m_Contests;
    for (u32 i = 0; i < std::size(k_aEvents); ++i)
    {
        const Event& rEvent = k_aEvents[i];
        auto* pTexts = rData.m_apEventAttemptTexts[i] = a_rLevel.New<CKLocTextAccessor>();
        pTexts->m_apTexts.resize(k_TextCount);
        pTexts->m_apTexts[k_Name] = a_rWorld.AddText(rEvent.m_aName);
        pTexts->m_apTexts[k_Task] = a_rWorld.AddText(rEvent.m_aTask);
        CKLocText* pGoal = a_rWorld.AddText(rEvent.m_aGoal);
        std::fill(pTexts->m_apTexts.begin() + k_FirstGoal, pTexts->m_apTexts.end(), pGoal);
        rData.m_afPointGoals[i] = rEvent.m_afPoints;
        rData.m_afDistanceGoals[i] = rEvent.m_afDistances;
        rData.m_apEventRefsA[i] = GetEventPlace(a_rWorld, i);
    }
}
