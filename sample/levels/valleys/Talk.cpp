#include "sample/levels/valleys/Talk.h"

CKSekens* AddNews(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {
            {{k_Ansa, {u"Hear ye, hear ye!", u"Oyez, oyez !"}},
             {k_Ansa,
              {u"The nine trials begin\\nwhen the evening bell has rung.",
               u"Les neuf \u00E9preuves commencent\\nquand la cloche du soir aura sonn\u00E9."}},
             {k_Ansa, {u"It just doesn't ring.", u"Seulement, elle ne sonne pas."}}},
            {{k_Ansa, {u"Lost: one wooden hammer!", u"Perdu : un marteau de bois !"}},
             {k_Ansa,
              {u"Without it Pell can't strike the bell,\\nand without the bell the sun won't set.",
               u"Sans lui, Pell ne peut pas sonner,\\net sans cloche, le soleil attend."}}},
            {{k_Ansa, {u"Still no evening!", u"Toujours pas de soir\u00E9e !"}},
             {k_Ansa,
              {u"Whoever is tired of waiting\\nmay go to bed in broad daylight.",
               u"Qui est las d'attendre\\npeut se coucher en plein jour."}}},
        },
        {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddGossip(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {
            {{k_Tobin, {u"Who steals a hammer?", u"Qui volerait un marteau ?"}},
             {k_Griet,
              {u"Somebody who doesn't want\\nto hear the bell.", u"Quelqu'un qui ne veut pas\\nentendre la cloche."}},
             {k_Tobin,
              {u"Pomfret has been humming\\nall day. He never hums.",
               u"Pomfret fredonne depuis ce matin.\\nIl ne fredonne jamais."}}},
            {{k_Griet, {u"Have you heard a lark today?", u"As-tu entendu une alouette ?"}},
             {k_Tobin, {u"Not one. They sing the evening in.", u"Pas une. Elles chantent le soir."}},
             {k_Griet, {u"Then we shall be here a while.", u"Alors nous sommes l\u00E0 pour longtemps."}}},
            {{k_Tobin, {u"The scarecrows have moved again.", u"Les \u00E9pouvantails ont encore boug\u00E9."}},
             {k_Griet, {u"You say that every year.", u"Tu dis \u00E7a tous les ans."}},
             {k_Tobin, {u"This year they waved.", u"Cette ann\u00E9e, ils m'ont salu\u00E9."}}},
        },
        {.m_eChoice = CKSekens::k_Shuffled, .m_fCoolDown = 90.0f, .m_fSilence = 1.5f});
}

CKSekens* AddKeepersWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Dunstan,
           {u"All three at once!\\nMind the dust.", u"Les trois d'un coup !\\nAttention, la poussi\u00E8re."}}}},
        {.m_ui32Flags = 0});
}

CKSekens* AddSalesTalk(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {
            {{k_Wendel, {u"Moves! Fresh moves!", u"Des coups ! Des coups tout frais !"}}},
            {{k_Wendel,
              {u"Buy one, and the Chaff\\nwill write home about it.",
               u"Achetez-en un, et les \u00E9pouvantails\\nen parleront dans leurs lettres."}}},
            {{k_Wendel,
              {u"I have more under the counter,\\nfor people who have been around.",
               u"J'en ai d'autres sous le comptoir,\\npour ceux qui ont voyag\u00E9."}}},
        },
        {.m_fCoolDown = 30.0f, .m_fSilence = 1.0f});
}

CKSekens* AddGatePraise(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss, {u"Ha! It opens.", u"Ha ! Elle s'ouvre."}}}}, {.m_ui32Flags = 0});
}

CKSekens* AddGateHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"They are up again! All three,\\nand faster this time.",
                             u"Les voil\u00E0 remont\u00E9es ! Les trois,\\net plus vite, cette fois."}}}});
}
