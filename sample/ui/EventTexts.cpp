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
const Words k_aReach = {u"Reach %POINTS% points! (%DISTANCE% metres)", u"Faites %POINTS% points ! (%DISTANCE% mètres)"};
const Words k_aGetBeyond = {u"Beat %POINTS% points! (%DISTANCE% metres)",
                            u"Dépassez %POINTS% points ! (%DISTANCE% mètres)"};
const Words k_aPoints = {u"Win more points than the others!", u"Gagnez plus de points que les autres !"};
const Words k_aFirst = {u"Be the first!", u"Soyez le premier !"};

const Event k_aEvents[CKQ4GameManager::k_ui32EventCount] = {
    {{u"Haystack Leap", u"Saut de meule"},
     {u"Press #$3# again and again to run. On the yellow board, not before, hold #$2#, and let go on the green: you "
      u"leap! In the air, press the key that you see: you flap on. Metres count from the white line. The best of three "
      u"tries counts. Two take turns; alone, only you leap.",
      u"Appuyez sans cesse sur #$3# pour courir. Sur la planche jaune, pas avant, tenez #$2#, et lâchez dans le vert : "
      u"vous sautez ! En l'air, pressez la touche affichée : vous volez plus loin. On mesure depuis la ligne blanche. "
      u"Seul ou à tour de rôle : trois essais, le meilleur compte."},
     k_aReach,
     {700, 850, 1000},
     {7, 9, 12}},
    {{u"Lantern Dash", u"Course au lampion"},
     {u"After \"Go!\", press #$3# as fast as you can; the third false start loses. Side by side, #$10# or #$11# "
      u"appears: whoever presses it first shoves the other one. When time slows before the line, dive with #$4#!",
      u"Après le signal, appuyez sans cesse sur #$3# ; le troisième faux départ fait perdre. Côte à côte, #$10# ou "
      u"#$11# s'affiche : le premier qui appuie bouscule l'autre. Quand tout ralentit, plongez avec #$4# !"},
     k_aFirst},
    {{u"Ferrymen's Tug", u"Tir à la corde"},
     {u"Press the key that you see, as fast as you can. It changes! Whoever pulls the others into the water gets 500 "
      u"points, and more the sooner it is done. Each second ahead counts a little.",
      u"Appuyez sans cesse sur la touche affichée. Elle change ! Faire tomber les autres à l'eau rapporte 500 points, "
      u"et plus si c'est rapide. Chaque seconde en tête compte un peu."},
     {u"Win more points: pull the others into the water!", u"Gagnez plus de points : tirez les autres dans l'eau !"}},
    {{u"Frog Swap", u"Vol de grenouilles"},
     {u"Frogs and squibs beyond the net count for you. Run into one, turn to the net from a few steps away, hold #$3# "
      u"and let go! Throw squibs first: each that goes off on your side costs 20 points in the end.",
      u"Grenouilles et pétards au-delà du filet comptent pour vous. Courez dessus, face au filet mais pas trop près, "
      u"tenez #$3# et lâchez ! Lancez d'abord les pétards : chacun qui éclate chez vous coûte 20 points à la fin."},
     k_aPoints},
    {{u"Threshing Floor", u"Aire de battage"},
     {u"Strike the scarecrows with #$3#: each blow counts, and 20 points come when one is beaten. Throw those who see "
      u"stars with #$4#: once the target is hit, all counts more. Whoever falls off is out!",
      u"Frappez avec #$3# : chaque coup compte, et chaque vaincu rapporte 20 points. Lancez avec #$4# ceux qui voient "
      u"des étoiles : la cible touchée, tout compte plus. Qui tombe est éliminé !"},
     k_aPoints},
    {{u"Clapper Throw", u"Lancer de battant"},
     {u"Take the clapper with #$2#. Press #$12# #$11# #$13# #$10# round and round until the bar is full. Then hold "
      u"#$2#, and let go on the green. The best of three tries counts. Two take turns; alone, only you throw.",
      u"Prenez le battant avec #$2#. Tournez avec #$12# #$11# #$13# #$10# jusqu'à ce que la barre soit pleine. Puis "
      u"tenez #$2#, et lâchez dans le vert. Seul ou à tour de rôle : trois essais, le meilleur compte."},
     k_aGetBeyond,
     {850, 930, 1000},
     {50, 55, 60}},
    {{u"Barge Pole", u"Jet de perche"},
     {u"Throw the pole far: on the yellow boards,\\nhold #$2#, and let go on the green!\\nThen steer it through the "
      u"flowers.\\nThree tries each, the best counts; alone, only you throw.",
      u"Lancez la perche au loin : sur les planches jaunes,\\ntenez #$2#, et lâchez dans le vert !\\nPuis guidez-la "
      u"dans les fleurs.\\nSeul ou à tour de rôle : trois essais, le meilleur compte."},
     k_aReach,
     {700, 830, 950},
     {17, 23, 29}},
    {{u"Brawl in Tune", u"Rixe en musique"},
     {u"The big note has a colour. With #$3#, strike a scarecrow whose hat has the same one: that plays it. Step right "
      u"up to him, and look at him. A wrong hat costs one to three notes.",
      u"La grande note a une couleur. Avec #$3#, frappez un chapeau de cette couleur pour la jouer. Allez tout près, "
      u"face à lui. Un mauvais chapeau coûte une à trois notes."},
     {u"Be the first to play the whole tune!", u"Jouez l'air entier le premier !"}},
    {{u"Night Ride", u"Course de nuit"},
     {u"Leap at the other cart: #$7# to the left, #$9# to the right.\\nIn the end, the one in better shape wins.\\n"
      u"All the rest is told on the way.",
      u"Sautez sur l'autre char : #$7# à gauche, #$9# à droite.\\nÀ la fin, celui en meilleur état gagne.\\n"
      u"Le reste se dit en route."},
     {u"Break the other cart before yours breaks!", u"Cassez l'autre char avant que le vôtre ne casse !"}},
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
