#include "sample/levels/valleys/LakeTalk.h"

CKSekens* AddGrindersWish(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Marl,
                            {u"My wagon blocks the stage! It only rolls\\nto the tune of my organ here.",
                             u"Ma roulotte bloque la scène !\\nSeul l'air de mon orgue la fait rouler."}},
                           {k_Marl,
                            {u"Come to the organ, and play! Then strike\\nthe hats in the order that it shows.",
                             u"Venez jouer de l'orgue ! Puis frappez\\nles chapeaux dans l'ordre du tableau."}}}},
                         {.m_fCoolDown = 22.0f, .m_fSilence = 1.0f});
}

CKSekens* AddGrindersRule(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Marl,
                            {u"Strike the hat that the board shows!\\nA wrong one, and it starts over.",
                             u"Frappez le chapeau que montre le tableau !\\nUne erreur, et l'air recommence."}}}},
                         {.m_fCoolDown = 45.0f});
}

CKSekens* AddGrindersPraise(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Marl, {u"The first lamp is lit! On we go.", u"La première lampe brille ! Continuons."}}},
                          {{k_Marl, {u"Two lamps! Now the whole tune.", u"Deux lampes ! Maintenant, l'air entier."}}},
                          {{k_Marl, {u"That's the tune!", u"C'est son air !"}}}});
}

CKSekens* AddShowsEnd(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Marl,
                            {u"What is that on my stage?\\nA bow? That isn't mine.",
                             u"Qu'y a-t-il sur ma scène ?\\nUn nœud ? Pas à moi."}},
                           {k_Pell, {u"It's mine! My hammer wears it.", u"À moi ! C'est pour mon marteau."}}}},
                         {.m_ui32Flags = CKSekens::k_Skippable});
}

CKSekens* AddGrindersThanks(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Marl,
                            {u"It rolls again! I had forgotten\\nhow lovely the lake is.",
                             u"Elle roule ! J'avais oublié\\ncomme le lac est beau."}}}},
                         {.m_fSilence = 1.0f, .m_szOnce = "wagon rolls"});
}

CKSekens* AddTrialsRule(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Odo,
                            {u"No trials by daylight! My book opens\\nwhen the evening bell has rung.",
                             u"Pas d'épreuves en plein jour ! Mon livre\\ns'ouvre quand la cloche du soir a sonné."}}}},
                         {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddTrialsOffer(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Odo,
                            {u"The book of the nine trials is open.\\nStep on the plate, and have a look!",
                             u"Le livre des neuf épreuves est ouvert.\\nMontez sur la dalle, et regardez !"}},
                           {k_Odo,
                            {u"Whoever wins three of them\\nmay climb the castle hill.",
                             u"Qui en gagne trois peut monter\\nà la colline du château."}}}},
                         {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddHillNews(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Odo,
                            {u"Three trials are enough! Along the shore,\\nto the signpost with the lantern!",
                             u"Trois épreuves suffisent ! Longez la rive,\\njusqu'au poteau à la lanterne !"}},
                           {k_Odo,
                            {u"From there a way leads up to the castle,\\nwhere the last trial waits.",
                             u"De là, on monte au château :\\nla dernière épreuve vous y attend."}}}},
                         {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddTrialsOutlook(Speech& a_rSpeech, i32 a_i32Won)
{
    // Heard wherever the evening goes on, also after a lost trial.
    const auto say = [&](const SpokenRun& a_raLines)
    { return a_rSpeech.Add({a_raLines}, {.m_fCoolDown = 30.0f, .m_fSilence = 1.0f}); };
    switch (a_i32Won)
    {
    case 0:
        return say({{k_Orla,
                     {u"Three trials open the castle hill.\\nOdo's book is at his desk: let's win one!",
                      u"Trois épreuves ouvrent la colline.\\nLe livre d'Odo attend : gagnons-en une !"}}});
    case 1:
        return say({{k_Orla,
                     {u"One trial is won! Two more,\\nand the castle hill is open to us.",
                      u"Une épreuve gagnée ! Encore deux,\\net la colline du château est à nous."}}});
    case 2:
        return say({{k_Orla,
                     {u"Two trials are won! One more,\\nand the castle hill is open to us.",
                      u"Deux épreuves gagnées ! Encore une,\\net la colline du château est à nous."}}});
    default:
        return say({{k_Orla,
                     {u"To the castle hill! Along the lake's shore,\\nto the signpost with the lantern.",
                      u"À la colline du château ! Longeons le lac,\\njusqu'au poteau à la lanterne."}},
                    {k_Joss,
                     {u"And up there waits the beacon:\\nthe largest lamp of all!",
                      u"Et là-haut, il y a le fanal :\\nla plus grande des lampes !"}}});
    }
}
