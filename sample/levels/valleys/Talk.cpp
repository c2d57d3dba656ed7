#include "sample/levels/valleys/Talk.h"

#include <map>

namespace
{
using LinesByTask = std::map<StoryTask, std::vector<SpokenRun>>;
constexpr SpeechRules k_InScene = {.m_ui32Flags = CKSekens::k_Skippable};
} // namespace

// --- The story

CKSekens* AddNews(Speech& a_rSpeech, StoryTask a_eTask)
{
    static const LinesByTask s_Lines = {
        {k_HammerHead,
         {{{k_Ansa,
            {u"Stolen, and broken in three:\\none wooden hammer!",
             u"Vol\u00E9, et cass\u00E9 en trois :\\nun marteau de bois !"}},
           {k_Ansa,
            {u"Its head was seen at the mill.\\nOut by the gate, then up the hill.",
             u"La t\u00EAte a \u00E9t\u00E9 vue au moulin.\\nPar la porte, puis en haut du pr\u00E9."}}},
          {{k_Ansa, {u"Hear ye, hear ye!", u"Oyez, oyez !"}},
           {k_Ansa,
            {u"The nine trials begin\\nwhen the evening bell has rung.",
             u"Les neuf \u00E9preuves commencent\\nquand la cloche du soir aura sonn\u00E9."}},
           {k_Ansa, {u"It just doesn't ring.", u"Seulement, elle ne sonne pas."}}},
          {{k_Ansa, {u"Still no evening!", u"Toujours pas de soir\u00E9e !"}},
           {k_Ansa,
            {u"Whoever is tired of waiting\\nmay go to bed in broad daylight.",
             u"Qui est las d'attendre\\npeut se coucher en plein jour."}}}}},
        {k_HammerShaft,
         {{{k_Ansa, {u"The hammer has its head again!", u"Le marteau a retrouv\u00E9 sa t\u00EAte !"}},
           {k_Ansa,
            {u"Its shaft lies in the gorge,\\nbehind the fields.",
             u"Le manche est dans la gorge,\\nderri\u00E8re les champs."}}}}},
        {k_HammerRibbon,
         {{{k_Ansa, {u"One ribbon is still missing!", u"Il manque encore un ruban !"}},
           {k_Ansa,
            {u"Somebody has tied it to the stage\\nby the lake.",
             u"Quelqu'un l'a nou\u00E9 \u00E0 la sc\u00E8ne,\\nau bord du lac."}}}}},
        {k_EveningBell,
         {{{k_Ansa, {u"The hammer is whole!", u"Le marteau est entier !"}},
           {k_Ansa,
            {u"To the bell tower with you.\\nThe sun can't wait much longer.",
             u"Au clocher, vite !\\nLe soleil n'en peut plus d'attendre."}}}}}};
    return a_rSpeech.Add(s_Lines.at(a_eTask), {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddEveningNews(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Ansa, {u"Hear ye! It is evening!", u"Oyez ! C'est le soir !"}},
                           {k_Ansa,
                            {u"The trials are open!\\nOdo keeps the book, by the lake.",
                             u"Les \u00E9preuves sont ouvertes !\\nOdo tient le livre, au bord du lac."}}},
                          {{k_Ansa,
                            {u"Whoever is out of breath: stroll about,\\nand listen to the larks.",
                             u"Qui est \u00E0 bout de souffle se prom\u00E8ne,\\net \u00E9coute les alouettes."}}}},
                         {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddNewsOfEnd(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Ansa, {u"Hear ye! The feast goes on!", u"Oyez ! La f\u00EAte continue !"}},
                           {k_Ansa,
                            {u"The story is told. Whoever isn't tired yet:\\nOdo's book stays open all night.",
                             u"L'histoire est finie. Pas encore fatigu\u00E9s ?\\nLe livre d'Odo reste ouvert."}}}},
                         {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddFoundWords(Speech& a_rSpeech, StoryTask a_eTask)
{
    static const LinesByTask s_Lines = {{k_HammerHead,
                                         {{{k_Pell, {u"My hammer's head!", u"La t\u00EAte de mon marteau !"}},
                                           {k_Joss,
                                            {u"So heavy! And you swing that\\nevery evening?",
                                             u"Que c'est lourd ! Et tu frappes\\navec \u00E7a tous les soirs ?"}}}}},
                                        {k_HammerShaft,
                                         {{{k_Joss, {u"There is the shaft!", u"Voil\u00E0 le manche !"}},
                                           {k_Pell, {u"Be careful. It tickles.", u"Doucement. \u00C7a chatouille."}}}}},
                                        {k_HammerRibbon,
                                         {{{k_Orla,
                                            {u"Somebody has made a bow of it.\\nHow thoughtful of a thief.",
                                             u"On en a fait un beau n\u0153ud.\\nQuel voleur attentionn\u00E9."}}}}}};
    return a_rSpeech.Add(s_Lines.at(a_eTask));
}

CKSekens* AddHint(Speech& a_rSpeech, StoryTask a_eTask)
{
    static const LinesByTask s_Lines = {
        {k_HammerHead,
         {{{k_Orla,
            {u"The hammer's head is at my mill.\\nFollow the road, then up the hill!",
             u"La t\u00EAte du marteau est \u00E0 mon moulin.\\nSuivons la route, puis en haut du pr\u00E9 !"}}}}},
        {k_HammerShaft,
         {{{k_Joss,
            {u"Now for the shaft! It is in the gorge,\\nbetween the mill and the lake.",
             u"Au tour du manche ! Il est dans la gorge,\\nentre le moulin et le lac."}},
           {k_Joss,
            {u"It shines high up in the gully\\nbeside the road.",
             u"Il brille tout en haut du ravin,\\nau bord de la route."}}}}},
        {k_HammerRibbon,
         {{{k_Orla,
            {u"Now for the ribbon: along the road\\nto the lake, and to the organ there!",
             u"Au tour du ruban : on suit la route\\njusqu'au lac, et jusqu'\u00E0 l'orgue !"}},
           {k_Orla,
            {u"It is on the stage, but a wagon blocks that.\\nOnly the organ's tune moves it away.",
             u"Il est sur la sc\u00E8ne, qu'une roulotte bloque.\\nSeul l'air de l'orgue la fait rouler."}}}}},
        {k_EveningBell,
         {{{k_Pell,
            {u"All three! To the bell tower!\\nThe road leads on to the village.",
             u"Les trois ! Au clocher !\\nLa route continue vers le village."}}}}}};
    return a_rSpeech.Add(s_Lines.at(a_eTask), {.m_fCoolDown = 15.0f, .m_fSilence = 1.0f});
}

CKSekens* AddTowerHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Pell,
                            {u"All three! To the bell tower!\\nA light shines before its door.",
                             u"Les trois ! Au clocher !\\nUne lueur brille devant sa porte."}}}},
                         {.m_fCoolDown = 15.0f, .m_fSilence = 1.0f});
}

CKSekens* AddHeartsHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Pell,
                            {u"You two share your hearts!\\nLook after each other.",
                             u"Vous partagez vos c\u0153urs, tous deux !\\nVeillez l'un sur l'autre."}}}},
                         {.m_fSilence = 1.0f, .m_ui32Flags = CKSekens::k_Once});
}

CKSekens* AddRibbonHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"The wagon is out of the way!\\nThe ribbon hangs on the lake's stage.",
                             u"La roulotte est partie !\\nLe ruban est sur la sc\u00E8ne du lac."}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddLarkNews(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Pell,
                            {u"The larks sing of a new film!\\nNext time, look into the Extras.",
                             u"Les alouettes chantent un nouveau film !\\nLa prochaine fois, ouvrez les Bonus."}}}},
                         {.m_fCoolDown = 300.0f, .m_fSilence = 8.0f});
}

CKSekens* AddOpeningCall(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Ansa,
                            {u"Hear ye! The nine trials begin\\nwhen the evening bell has rung.",
                             u"Oyez ! Les neuf \u00E9preuves commencent\\nquand la cloche du soir aura sonn\u00E9."}},
                           {k_Ansa, {u"It just doesn't ring.", u"Seulement, elle ne sonne pas."}}}},
                         k_InScene);
}

CKSekens* AddOpeningTalk(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Pell, {u"My hammer! Somebody took it!", u"Mon marteau ! On me l'a pris !"}},
                           {k_Joss,
                            {u"No bell, no evening.\\nAnd I light the lamps at dusk!",
                             u"Pas de cloche, pas de soir.\\nEt moi, qui allume les lampes !"}}}},
                         k_InScene);
}

CKSekens* AddOpeningOffer(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Then come along, little one.\\nI saw its head up at my mill.",
                             u"Alors viens avec nous, petit.\\nJ'ai vu sa t\u00EAte \u00E0 mon moulin."}}}},
                         k_InScene);
}

CKSekens* AddOpeningWay(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Through the lane, then,\\nout by the gate, and up the hill!",
                             u"Par la ruelle, alors,\\npar la porte, et en haut du pr\u00E9 !"}}}},
                         k_InScene);
}

CKSekens* AddStrikersWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Pell, {u"It is whole again!\\nNow hold your ears.", u"Il est entier !\\nBouchez-vous les oreilles."}}}},
        k_InScene);
}

CKSekens* AddEveningCall(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Joss, {u"Evening, at last! And my lamps!", u"Le soir, enfin ! Et mes lampes !"}},
          {k_Orla, {u"Well struck, little one.", u"Bien frapp\u00E9, petit."}},
          {k_Pell, {u"Tomorrow again!\\nAnd the day after.", u"Demain, encore !\\nEt apr\u00E8s-demain."}}}},
        k_InScene);
}

CKSekens* AddEveningOutlook(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"And now the nine trials! Odo has the book,\\nat his desk by the lake.",
                             u"Et maintenant, les neuf \u00E9preuves !\\nOdo tient le livre, au bord du lac."}},
                           {k_Joss,
                            {u"On the road, where the golden plate is.\\nLet's see who takes part!",
                             u"Sur la route, \u00E0 la dalle dor\u00E9e.\\nVoyons qui participe !"}}}},
                         {.m_ui32Flags = 0});
}

CKSekens* AddTrialsHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"To the lake, to Odo's book of trials!\\nThe road past the gardens leads there.",
                             u"Au lac, au livre des \u00E9preuves d'Odo !\\nLa route des jardins y m\u00E8ne."}},
                           {k_Joss,
                            {u"If we win three trials,\\nthe castle hill is open to us!",
                             u"Si on gagne trois \u00E9preuves,\\nla colline du ch\u00E2teau est \u00E0 nous !"}}}},
                         {.m_fCoolDown = 70.0f, .m_fSilence = 1.0f});
}

CKSekens* AddFeastCall(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Pomfret,
                            {u"Beaten! After nine years!\\nHa! Ha ha! Oh, that does me good.",
                             u"Battu ! Apr\u00E8s neuf ans !\\nHa ! Ha ha ! Que \u00E7a fait du bien."}},
                           {k_Pell, {u"He laughs. Is he broken?", u"Il rit. Il est cass\u00E9 ?"}},
                           {k_Pomfret,
                            {u"Into the basket with you!\\nWinners don't walk.",
                             u"Allez, dans le panier !\\nQui gagne ne marche pas."}}}},
                         k_InScene);
}

CKSekens* AddFeastThanks(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Pomfret,
                            {u"Next year I'll lie in the grass\\nand watch. With a pie.",
                             u"L'an prochain, je regarde,\\ndans l'herbe. Avec une tourte."}},
                           {k_Orla, {u"With one of mine.", u"Une des miennes."}}}},
                         k_InScene);
}

CKSekens* AddLastWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Ansa,
                            {u"Hear ye! So the evening came back,\\nand here our story ends.",
                             u"Oyez ! Ainsi revint le soir,\\net ici finit notre histoire."}},
                           {k_Pell, {u"May we stay up?", u"On peut rester debout ?"}}}},
                         k_InScene);
}

CKSekens* AddWordsAfterFeast(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Tonight, yes! At the lake, all nine trials\\nare open. Shall we play them again?",
                             u"Ce soir, oui ! Au lac, les neuf \u00E9preuves\\nsont ouvertes. On y rejoue ?"}}}},
                         k_InScene); // or passers-by would cut him short
}

// --- The hollow way

CKSekens* AddChaffCall(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Chaff, {u"Shoo! Crows! Shoo!", u"Ouste, les corbeaux ! Ouste !"}}}}, k_InScene);
}

CKSekens* AddCrowTalk(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla, {u"Crows? Who? We?", u"Des corbeaux ? Qui ? Nous ?"}},
                           {k_Joss, {u"They are only straw. At them!", u"Ce n'est que de la paille. Sus !"}}}},
                         k_InScene);
}

CKSekens* AddBrawlHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Go on! Five or six blows,\\nand they are only straw.",
                             u"Continue ! Cinq ou six coups,\\net ce n'est plus que de la paille."}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddDizzyHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Strike until stars spin over his hat:\\nthen he can be grabbed!",
                             u"Frappe jusqu'\u00E0 ce qu'il voie des \u00E9toiles :\\nalors tu peux le saisir !"}}}},
                         {.m_fCoolDown = 20.0f});
}

CKSekens* AddCloserHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"He sees stars! Step right up to him,\\nand then grab!",
                             u"Il voit des \u00E9toiles ! Approche-toi\\ntout pr\u00E8s, et saisis-le !"}}}},
                         {.m_fCoolDown = 8.0f});
}

CKSekens* AddAppleHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Look, they have apples on them!\\nEach one mends our hearts a bit.",
                             u"Tiens, ils ont des pommes !\\nChacune soigne un peu nos c\u0153urs."}}}},
                         {.m_fSilence = 0.4f, .m_ui32Flags = CKSekens::k_Once});
}

CKSekens* AddBrawlAgain(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Ouch! They had us surrounded.\\nOnce more: spin when they swing!",
                             u"A\u00EFe ! Ils nous ont entour\u00E9s.\\nEncore : tourne quand ils frappent !"}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddBrawlPraise(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss, {u"Who wakes up scarecrows?", u"Qui r\u00E9veille des \u00E9pouvantails ?"}},
                           {k_Orla,
                            {u"Somebody who has time.\\nCome on, the way is free.",
                             u"Quelqu'un qui a le temps.\\nViens, la voie est libre."}}}});
}

CKSekens* AddHollowWayHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Out by the gate, and through the\\nhollow way: there is my mill.",
                             u"Par la porte, puis le chemin creux :\\nmon moulin est derri\u00E8re."}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddKeepersWarning(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"Mind the hollow way. The scarecrows\\nhave left their fields.",
                             u"Gare au chemin creux. Les \u00E9pouvantails\\nont quitt\u00E9 leurs champs."}}}},
                         {.m_fSilence = 1.0f, .m_ui32Flags = CKSekens::k_Once});
}

// --- Others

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
            {{k_Griet, {u"Have you heard the larks today?", u"As-tu entendu les alouettes ?"}},
             {k_Tobin, {u"Not enough. They sing the evening in.", u"Pas assez. Elles chantent le soir."}},
             {k_Griet, {u"Then we shall be here a while.", u"Alors nous sommes l\u00E0 pour longtemps."}}},
            {{k_Tobin, {u"The scarecrows have moved again.", u"Les \u00E9pouvantails ont encore boug\u00E9."}},
             {k_Griet, {u"You say that every year.", u"Tu dis \u00E7a tous les ans."}},
             {k_Tobin, {u"This year they waved.", u"Cette ann\u00E9e, ils m'ont salu\u00E9."}}},
        },
        {.m_eChoice = CKSekens::k_Shuffled, .m_fCoolDown = 90.0f, .m_fSilence = 1.5f});
}

CKSekens* AddEveningGossip(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Tobin,
           {u"Did you see Pomfret's face\\nwhen it rang?",
            u"As-tu vu la t\u00EAte de Pomfret\\nquand elle a sonn\u00E9 ?"}},
          {k_Griet,
           {u"Like a boy\\nwho has to go to school.", u"Comme un gamin\\nqui doit aller \u00E0 l'\u00E9cole."}}},
         {{k_Griet,
           {u"I had forgotten\\nhow lovely lamps are.", u"J'avais oubli\u00E9\\ncomme c'est beau, les lampes."}},
          {k_Tobin,
           {u"I had forgotten\\nhow lovely going to bed is.",
            u"J'avais oubli\u00E9\\ncomme c'est bon, d'aller au lit."}}}},
        {.m_eChoice = CKSekens::k_Shuffled, .m_fCoolDown = 90.0f, .m_fSilence = 1.5f});
}

CKSekens* AddWatchmansWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {
            {{k_Joss, {u"Good watch, Bram!", u"Bonne garde, Bram !"}},
             {k_Bram,
              {u"Good watch!\\nAll quiet by the fountain.", u"Bonne garde !\\nTout est calme \u00E0 la fontaine."}}},
            {{k_Bram,
              {u"Halt! Who goes there?\\nOh, it's you. Go on.",
               u"Halte ! Qui va l\u00E0 ?\\nAh, c'est vous. Passez."}}},
            {{k_Joss, {u"Anything to report?", u"Rien \u00E0 signaler ?"}},
             {k_Bram, {u"One pigeon.\\nI have my eye on it.", u"Un pigeon.\\nJe l'ai \u00E0 l'\u0153il."}}},
            {{k_Bram,
              {u"A greeting! Now I may go on.\\nThose are the rules.",
               u"Un bonjour ! Je peux repartir.\\nC'est le r\u00E8glement."}}},
        },
        {.m_eChoice = CKSekens::k_Shuffled});
}

CKSekens* AddKeepersHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"The gate is shut, friends.\\nThree plates open it, in the lane.",
                             u"La porte est ferm\u00E9e, mes amis.\\nTrois dalles l'ouvrent, dans la ruelle."}},
                           {k_Dunstan,
                            {u"Step on all three, one by one,\\nand don't dawdle.",
                             u"Marchez sur les trois, une par une,\\net ne tra\u00EEnez pas."}}}},
                         {.m_fCoolDown = 30.0f, .m_fSilence = 1.0f});
}

CKSekens* AddKeepersWelcome(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"All the way round, on foot?\\nWait, I'll open the gate for you.",
                             u"Tout le tour, \u00E0 pied ?\\nAttendez, je vous ouvre la porte."}}}});
}

CKSekens* AddKeepersWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"All three plates, and my gate opens!\\nMind the dust.",
                             u"Les trois dalles, et ma porte s'ouvre !\\nAttention, la poussi\u00E8re."}}}},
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

CKSekens* AddClosingTalk(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Wendel,
                            {u"Good evening! For you,\\nI leave the lamp on.",
                             u"Bonsoir ! Pour vous,\\nje laisse la lampe allum\u00E9e."}}}},
                         {.m_fCoolDown = 60.0f, .m_fSilence = 1.0f});
}

CKSekens* AddGatePraise(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss, {u"Ha! It opens.", u"Ha ! Elle s'ouvre."}}}}, {.m_ui32Flags = 0});
}

CKSekens* AddGateNews(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"That striped plate put up a flag!\\nThree flags open the gate, I bet.",
                             u"Cette dalle ray\u00E9e a fait sortir un drapeau !\\n"
                             u"Trois drapeaux ouvrent la porte, je parie."}}}},
                         {.m_fCoolDown = 90.0f, .m_fSilence = 0.2f}); // later, nobody would know which one
}

CKSekens* AddGateHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"They are up again! All three,\\nand faster this time.",
                             u"Les voil\u00E0 remont\u00E9es ! Les trois,\\net plus vite, cette fois."}}}});
}

// --- At the mill

CKSekens* AddMillSight(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"My mill! And up there on the gallery:\\nthe hammer's head!",
                             u"Mon moulin ! Et l\u00E0-haut, sur la galerie :\\nla t\u00EAte du marteau !"}},
                           {k_Pell, {u"That is high. I am not.", u"C'est haut. Moi pas."}}}},
                         k_InScene);
}

CKSekens* AddMillWay(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"The granary leads up, and it is locked.\\nIts three plates lie under my hay.",
                             u"On monte par le grenier. Il est ferm\u00E9 :\\nses trois dalles sont sous mon foin."}},
                           {k_Joss,
                            {u"And there stands your elder fizz.\\nThat blows any hay away!",
                             u"Et voil\u00E0 ton p\u00E9tillant de sureau.\\nDe quoi souffler tout le foin !"}}}},
                         k_InScene);
}

CKSekens* AddMillPlatesHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Too late, they are up again.\\nAll three, one right after the other!",
                             u"Trop tard, elles sont remont\u00E9es.\\nLes trois, l'une apr\u00E8s l'autre !"}}}});
}

CKSekens* AddGranaryWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"It is open! Catch the left edge,\\nand up, from wall to wall!",
                             u"C'est ouvert ! Le rebord de gauche,\\npuis monte d'un mur \u00E0 l'autre !"}}}},
                         k_InScene);
}

CKSekens* AddYardHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Joss,
           {u"Three striped plates open the granary.\\nThey lie under the hay in the yard.",
            u"Trois dalles ray\u00E9es ouvrent le grenier.\\nElles sont sous le foin, dans la cour."}}}},
        {.m_fSilence = 1.0f});
}

CKSekens* AddBarePlatesHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"There they are! Step on all three\\nstriped plates, quickly.",
                             u"Les voil\u00E0 ! Vite, marche\\nsur les trois dalles ray\u00E9es."}}}},
                         {.m_fCoolDown = 20.0f, .m_fSilence = 0.5f});
}

CKSekens* AddFizzHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Take the bottle! Joss drinks it,\\nand he steers the whirlwind.",
                             u"Prends la bouteille ! Joss la boit,\\net c'est lui qui dirige le tourbillon."}}}},
                         {.m_fCoolDown = 45.0f});
}

CKSekens* AddSpinHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Joss, press what you see,\\nand we are a whirlwind!",
                             u"Joss, tape ce que tu vois,\\net on devient un tourbillon !"}}}},
                         {.m_fCoolDown = 15.0f});
}

CKSekens* AddWhirlHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Into the hay! Keep hitting\\nthat key, and we grow!",
                             u"Dans le foin ! Tape vite\\ncette touche : on grandit !"}}}},
                         {.m_fCoolDown = 30.0f});
}

CKSekens* AddWhirlLostHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"The hay is in the yard!\\nTurn back, and sweep it away.",
                             u"Le foin est dans la cour !\\nDemi-tour, et balayons-le."}}}},
                         {.m_fCoolDown = 5.0f});
}

CKSekens* AddGranaryHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Up through the granary: catch the left\\nedge, then jump off to the one across.",
                             u"Par le grenier : le rebord de gauche,\\npuis saute vers celui d'en face."}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddGripHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Turn to the other wall, and jump!\\nThe blue bar is your grip.",
                             u"Vise l'autre mur, et saute !\\nLa barre bleue, c'est ta prise."}}}},
                         {.m_fCoolDown = 20.0f});
}

CKSekens* AddRoofHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Orla,
           {u"Up we are! Before the mill hangs a board:\\nstep on, and it takes you across.",
            u"Nous y voil\u00E0 ! Une planche pend devant\\nle moulin : monte, et elle te porte en face."}}}},
        {.m_fCoolDown = 40.0f});
}

CKSekens* AddPullWords(Speech& a_rSpeech, bool a_bToJoss)
{
    const Words words = a_bToJoss
                            ? Words{u"Hold tight, Joss!\\nI'll pull you up.", u"Tiens bon, Joss !\\nJe te hisse."}
                            : Words{u"Hold tight, Orla!\\nI'll pull you up.", u"Tiens bon, Orla !\\nJe te hisse."};
    return a_rSpeech.Add({{{a_bToJoss ? k_Orla : k_Joss, words}}}, {.m_fCoolDown = 4.0f});
}

CKSekens* AddBoardHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Wait until the board is here,\\nand just step onto it.",
                             u"Attends que la planche soit l\u00E0,\\net monte dessus, tout simplement."}}},
                          {{k_Orla,
                            {u"It halts on either side.\\nNo need to jump!",
                             u"Elle s'arr\u00EAte de chaque c\u00F4t\u00E9.\\nPas besoin de sauter !"}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddShedHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Soft, isn't it? Now catch the striped edge,\\nand up again!",
                             u"C'est doux, hein ? Attrape le bord ray\u00E9,\\net remonte !"}}}},
                         {.m_fCoolDown = 15.0f});
}

// --- In the gully

CKSekens* AddEdgeHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Too high for one jump! Jump again in the air,\\nor climb up at the stripes.",
                             u"Trop haut pour un saut ! Resaute en l'air,\\nou grimpe au bord ray\u00E9."}}}},
                         {.m_fCoolDown = 25.0f, .m_fSilence = 0.4f});
}

CKSekens* AddGullySight(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Wait, the shaft shines up there! On each\\nterrace, a striped plate raises a step.",
                             u"Attends, le manche brille l\u00E0-haut ! Sur chaque\\n"
                             u"terrasse, une dalle ray\u00E9e sort une marche."}}}},
                         {.m_fCoolDown = 60.0f});
}

CKSekens* AddWayDownHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"The shaft is in the gorge. Leap down\\ninto the straw, and back to the road!",
                             u"Le manche est dans la gorge. Sautons\\ndans la paille, et vite, la route !"}}}},
                         {.m_fCoolDown = 15.0f, .m_fSilence = 1.0f});
}

CKSekens* AddRocksWarning(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Rocks come down here! Where a shadow\\ngrows, don't stand still.",
                             u"Il tombe des rochers ! L\u00E0 o\u00F9 l'ombre\\ngrandit, ne restons pas."}}}},
                         {.m_fCoolDown = 180.0f});
}

CKSekens* AddGullyHint(Speech& a_rSpeech, bool a_bSteps)
{
    if (a_bSteps)
        return a_rSpeech.Add(
            {{{k_Joss,
               {u"Up the steps, from the low one\\nto the high one: there is the shaft!",
                u"Par les marches, de la plus basse\\n\u00E0 la plus haute : voil\u00E0 le manche !"}}}},
            {.m_fCoolDown = 15.0f, .m_fSilence = 1.0f});
    return a_rSpeech.Add(
        {{{k_Orla,
           {u"Step on the striped plates! There is one on\\neach terrace, and each raises a step.",
            u"Marchons sur les dalles ray\u00E9es ! Une par\\nterrasse, et chacune sort une marche."}}}},
        {.m_fCoolDown = 15.0f, .m_fSilence = 1.0f});
}

CKSekens* AddHighStepHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Joss,
           {u"A high step! Jump, and again in the air.\\nThe other plates raise lower ones.",
            u"Une marche haute ! Sautons, deux fois.\\nLes autres dalles en sortent de plus basses."}}}},
        {.m_fCoolDown = 30.0f, .m_fSilence = 1.0f});
}

CKSekens* AddStepNews(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Orla,
           {u"A step has come out of the rock, up there!\\nEach striped plate raises one.",
            u"Une marche est sortie du rocher, l\u00E0-haut !\\nChaque dalle ray\u00E9e en sort une."}}}},
        {.m_fCoolDown = 90.0f});
}

CKSekens* AddStepsPraise(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Three steps, and up we go!\\nNow fetch the shaft.",
                             u"Trois marches, et on monte !\\nAllons chercher le manche."}}}},
                         {.m_ui32Flags = 0});
}
