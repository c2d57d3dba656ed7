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
             u"Volé, et cassé en trois :\\nun marteau de bois !"}},
           {k_Ansa,
            {u"Its head was seen at the mill.\\nOut by the gate, then up the hill.",
             u"La tête a été vue au moulin.\\nPar la porte, puis en haut du pré."}}},
          {{k_Ansa, {u"Hear ye, hear ye!", u"Oyez, oyez !"}},
           {k_Ansa,
            {u"The nine trials begin\\nwhen the evening bell has rung.",
             u"Les neuf épreuves commencent\\nquand la cloche du soir aura sonné."}},
           {k_Ansa, {u"It just doesn't ring.", u"Seulement, elle ne sonne pas."}}},
          {{k_Ansa, {u"Still no evening!", u"Toujours pas de soirée !"}},
           {k_Ansa,
            {u"Whoever is tired of waiting\\nmay go to bed in broad daylight.",
             u"Qui est las d'attendre\\npeut se coucher en plein jour."}}}}},
        {k_HammerShaft,
         {{{k_Ansa, {u"The hammer has its head again!", u"Le marteau a retrouvé sa tête !"}},
           {k_Ansa,
            {u"Its shaft lies in the gorge,\\nbehind the fields.",
             u"Le manche est dans la gorge,\\nderrière les champs."}}}}},
        {k_HammerRibbon,
         {{{k_Ansa, {u"One ribbon is still missing!", u"Il manque encore un ruban !"}},
           {k_Ansa,
            {u"Somebody has tied it to the stage\\nby the lake.",
             u"Quelqu'un l'a noué à la scène,\\nau bord du lac."}}}}},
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
                             u"Les épreuves sont ouvertes !\\nOdo tient le livre, au bord du lac."}}},
                          {{k_Ansa,
                            {u"Whoever is out of breath: stroll about,\\nand listen to the larks.",
                             u"Qui est à bout de souffle se promène,\\net écoute les alouettes."}}}},
                         {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddNewsOfEnd(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Ansa, {u"Hear ye! The feast goes on!", u"Oyez ! La fête continue !"}},
                           {k_Ansa,
                            {u"The story is told. Whoever isn't tired yet:\\nOdo's book stays open all night.",
                             u"L'histoire est finie. Pas encore fatigués ?\\nLe livre d'Odo reste ouvert."}}}},
                         {.m_fCoolDown = 40.0f, .m_fSilence = 1.0f});
}

CKSekens* AddFoundWords(Speech& a_rSpeech, StoryTask a_eTask)
{
    static const LinesByTask s_Lines = {{k_HammerHead,
                                         {{{k_Pell, {u"My hammer's head!", u"La tête de mon marteau !"}},
                                           {k_Joss,
                                            {u"So heavy! And you swing that\\nevery evening?",
                                             u"Que c'est lourd ! Et tu frappes\\navec ça tous les soirs ?"}}}}},
                                        {k_HammerShaft,
                                         {{{k_Joss, {u"There is the shaft!", u"Voilà le manche !"}},
                                           {k_Pell, {u"Be careful. It tickles.", u"Doucement. Ça chatouille."}}}}},
                                        {k_HammerRibbon,
                                         {{{k_Orla,
                                            {u"Somebody has made a bow of it.\\nHow thoughtful of a thief.",
                                             u"On en a fait un beau nœud.\\nQuel voleur attentionné."}}}}}};
    return a_rSpeech.Add(s_Lines.at(a_eTask), {.m_ui32Flags = CKSekens::k_Interruptible | CKSekens::k_Skippable});
}

CKSekens* AddHint(Speech& a_rSpeech, StoryTask a_eTask)
{
    static const LinesByTask s_Lines = {
        {k_HammerHead,
         {{{k_Orla,
            {u"The hammer's head is at my mill.\\nThe road is a ring: both ways lead there!",
             u"La tête du marteau est à mon moulin.\\nPar les deux côtés, la route y mène !"}}}}},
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
             u"Au tour du ruban : on suit la route\\njusqu'au lac, et jusqu'à l'orgue !"}},
           {k_Orla,
            {u"It is on the stage, but a wagon blocks that.\\nOnly the organ's tune moves it away.",
             u"Il est sur la scène, qu'une roulotte bloque.\\nSeul l'air de l'orgue la fait rouler."}}}}},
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
                             u"Vous partagez vos cœurs, tous deux !\\nVeillez l'un sur l'autre."}}}},
                         {.m_fSilence = 1.0f, .m_ui32Flags = CKSekens::k_Once});
}

CKSekens* AddRibbonHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"The wagon is out of the way!\\nThe ribbon hangs on the lake's stage.",
                             u"La roulotte est partie !\\nLe ruban est sur la scène du lac."}}}},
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
                             u"Oyez ! Les neuf épreuves commencent\\nquand la cloche du soir aura sonné."}},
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
                             u"Alors viens avec nous, petit.\\nJ'ai vu sa tête à mon moulin."}}}},
                         k_InScene);
}

CKSekens* AddOpeningWay(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Through the lane, then,\\nout by the gate, and up the hill!",
                             u"Par la ruelle, alors,\\npar la porte, et en haut du pré !"}}}},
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
          {k_Orla, {u"Well struck, little one.", u"Bien frappé, petit."}},
          {k_Pell, {u"Tomorrow again!\\nAnd the day after.", u"Demain, encore !\\nEt après-demain."}}}},
        k_InScene);
}

CKSekens* AddEveningOutlook(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"And now the nine trials! Odo has the book,\\nat his desk by the lake.",
                             u"Et maintenant, les neuf épreuves !\\nOdo tient le livre, au bord du lac."}},
                           {k_Joss,
                            {u"On the road, where the golden plate is.\\nLet's see who takes part!",
                             u"Sur la route, à la dalle dorée.\\nVoyons qui participe !"}}}},
                         {.m_ui32Flags = 0});
}

CKSekens* AddTrialsHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"To the lake, to Odo's book of trials!\\nThe road past the gardens leads there.",
                             u"Au lac, au livre des épreuves d'Odo !\\nLa route des jardins y mène."}},
                           {k_Joss,
                            {u"If we win three trials,\\nthe castle hill is open to us!",
                             u"Si on gagne trois épreuves,\\nla colline du château est à nous !"}}}},
                         {.m_fCoolDown = 70.0f, .m_fSilence = 1.0f});
}

CKSekens* AddFeastCall(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Pomfret,
                            {u"Beaten! After nine years!\\nHa! Ha ha! Oh, that does me good.",
                             u"Battu ! Après neuf ans !\\nHa ! Ha ha ! Que ça fait du bien."}},
                           {k_Pell, {u"He laughs. Is he broken?", u"Il rit. Il est cassé ?"}},
                           {k_Pomfret,
                            {u"Into the basket with you!\\nWinners don't walk.",
                             u"Allez, dans le panier !\\nQui gagne ne marche pas."}}}},
                         k_InScene);
}

CKSekens* AddFeastRide(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss, {u"Look, the whole village is waving!", u"Regarde, tout le village nous salue !"}},
                           {k_Orla, {u"Mind the bunting!", u"Attention aux fanions !"}},
                           {k_Pomfret, {u"Puff. One round. Only one.", u"Ouf. Un tour. Un seul."}}}},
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
                             u"Ce soir, oui ! Au lac, les neuf épreuves\\nsont ouvertes. On y rejoue ?"}}}},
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
                             u"Frappe jusqu'à ce qu'il voie des étoiles :\\nalors tu peux le saisir !"}}}},
                         {.m_fCoolDown = 20.0f});
}

CKSekens* AddCloserHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"He sees stars! Step right up to him,\\nand then grab!",
                             u"Il voit des étoiles ! Approche-toi\\ntout près, et saisis-le !"}}}},
                         {.m_fCoolDown = 8.0f});
}

CKSekens* AddAppleHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Look, they have apples on them!\\nEach one mends our hearts a bit.",
                             u"Tiens, ils ont des pommes !\\nChacune soigne un peu nos cœurs."}}}},
                         {.m_fSilence = 0.4f, .m_ui32Flags = CKSekens::k_Once});
}

CKSekens* AddBrawlAgain(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Ouch! They had us surrounded.\\nOnce more: spin when they swing!",
                             u"Aïe ! Ils nous ont entourés.\\nEncore : tourne quand ils frappent !"}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddBrawlPraise(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss, {u"Who wakes up scarecrows?", u"Qui réveille des épouvantails ?"}},
                           {k_Orla,
                            {u"Somebody who has time.\\nCome on, the way is free.",
                             u"Quelqu'un qui a le temps.\\nViens, la voie est libre."}}}});
}

CKSekens* AddGorgeCall(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Chaff, {u"Crows! Shoo! Off our road!", u"Des corbeaux ! Ouste, du balai !"}},
                           {k_Joss, {u"Straw men! Strike them!", u"Des hommes de paille ! Frappons !"}}}},
                         {.m_fCoolDown = 60.0f, .m_fSilence = 0.0f});
}

CKSekens* AddHollowWayHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Out by the gate, and through the\\nhollow way: there is my mill.",
                             u"Par la porte, puis le chemin creux :\\nmon moulin est derrière."}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddKeepersWarning(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"Mind the hollow way. The scarecrows\\nhave left their fields.",
                             u"Gare au chemin creux. Les épouvantails\\nont quitté leurs champs."}}}},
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
              {u"Pomfret, who wins the trials every year,\\nhas been humming all day. He never hums.",
               u"Pomfret, qui gagne les épreuves chaque année,\\nfredonne depuis ce matin. Lui, jamais."}}},
            {{k_Griet, {u"Have you heard the larks today?", u"As-tu entendu les alouettes ?"}},
             {k_Tobin, {u"Not enough. They sing the evening in.", u"Pas assez. Elles chantent le soir."}},
             {k_Griet, {u"Then we shall be here a while.", u"Alors nous sommes là pour longtemps."}}},
            {{k_Tobin, {u"The scarecrows have moved again.", u"Les épouvantails ont encore bougé."}},
             {k_Griet, {u"You say that every year.", u"Tu dis ça tous les ans."}},
             {k_Tobin, {u"This year they waved.", u"Cette année, ils m'ont salué."}}},
        },
        {.m_eChoice = CKSekens::k_Shuffled, .m_fCoolDown = 90.0f, .m_fSilence = 1.5f});
}

CKSekens* AddEveningGossip(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Tobin,
           {u"Pomfret wins the trials every year.\\nDid you see his face when it rang?",
            u"Pomfret gagne les épreuves chaque année.\\nAs-tu vu sa tête quand elle a sonné ?"}},
          {k_Griet, {u"Like a boy\\nwho has to go to school.", u"Comme un gamin\\nqui doit aller à l'école."}}},
         {{k_Griet, {u"I had forgotten\\nhow lovely lamps are.", u"J'avais oublié\\ncomme c'est beau, les lampes."}},
          {k_Tobin,
           {u"I had forgotten\\nhow lovely going to bed is.", u"J'avais oublié\\ncomme c'est bon, d'aller au lit."}}}},
        {.m_eChoice = CKSekens::k_Shuffled, .m_fCoolDown = 90.0f, .m_fSilence = 1.5f});
}

CKSekens* AddWatchmansWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {
            {{k_Joss, {u"Good watch, Bram!", u"Bonne garde, Bram !"}},
             {k_Bram, {u"Good watch!\\nAll quiet by the fountain.", u"Bonne garde !\\nTout est calme à la fontaine."}}},
            {{k_Bram,
              {u"Halt! Who goes there?\\nOh, it's you. Go on.", u"Halte ! Qui va là ?\\nAh, c'est vous. Passez."}}},
            {{k_Joss, {u"Anything to report?", u"Rien à signaler ?"}},
             {k_Bram, {u"One pigeon.\\nI have my eye on it.", u"Un pigeon.\\nJe l'ai à l'œil."}}},
            {{k_Bram,
              {u"A greeting! Now I may go on.\\nThose are the rules.",
               u"Un bonjour ! Je peux repartir.\\nC'est le règlement."}}},
        },
        {.m_eChoice = CKSekens::k_Shuffled});
}

CKSekens* AddKeepersHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"The gate is shut, friends.\\nThree plates open it, in the lane.",
                             u"La porte est fermée, mes amis.\\nTrois dalles l'ouvrent, dans la ruelle."}},
                           {k_Dunstan,
                            {u"Step on all three, one by one,\\nand don't dawdle.",
                             u"Marchez sur les trois, une par une,\\net ne traînez pas."}}}},
                         {.m_fCoolDown = 30.0f, .m_fSilence = 1.0f});
}

CKSekens* AddKeepersWelcome(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"All the way round, on foot?\\nWait, I'll open the gate for you.",
                             u"Tout le tour, à pied ?\\nAttendez, je vous ouvre la porte."}}}});
}

CKSekens* AddKeepersWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"All three plates, and my gate opens!\\nMind the dust.",
                             u"Les trois dalles, et ma porte s'ouvre !\\nAttention, la poussière."}}}},
                         {.m_ui32Flags = 0});
}

CKSekens* AddSalesTalk(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {
            {{k_Wendel, {u"Moves! Fresh moves!", u"Des coups ! Des coups tout frais !"}}},
            {{k_Wendel,
              {u"Buy one, and the Chaff\\nwill write home about it.",
               u"Achetez-en un, et les épouvantails\\nen parleront dans leurs lettres."}}},
            {{k_Wendel,
              {u"I have more under the counter,\\nfor people who have been around.",
               u"J'en ai d'autres sous le comptoir,\\npour ceux qui ont voyagé."}}},
        },
        {.m_fCoolDown = 30.0f, .m_fSilence = 1.0f});
}

CKSekens* AddClosingTalk(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Wendel,
           {u"Good evening! For you,\\nI leave the lamp on.", u"Bonsoir ! Pour vous,\\nje laisse la lampe allumée."}}}},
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
                             u"Cette dalle rayée a fait sortir un drapeau !\\n"
                             u"Trois drapeaux ouvrent la porte, je parie."}}}},
                         {.m_fCoolDown = 90.0f, .m_fSilence = 0.2f}); // later, nobody would know which one
}

CKSekens* AddGateHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"They are up again! All three,\\nand faster this time.",
                             u"Les voilà remontées ! Les trois,\\net plus vite, cette fois."}}}});
}

// --- At the mill

CKSekens* AddMillSight(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"My mill! And up there on the gallery:\\nthe hammer's head!",
                             u"Mon moulin ! Et là-haut, sur la galerie :\\nla tête du marteau !"}},
                           {k_Pell, {u"That is high. I am not.", u"C'est haut. Moi pas."}}}},
                         k_InScene);
}

CKSekens* AddMillWay(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"The granary leads up, and it is locked.\\nIts three plates lie under my hay.",
                             u"On monte par le grenier. Il est fermé :\\nses trois dalles sont sous mon foin."}},
                           {k_Joss,
                            {u"And there stands your elder fizz.\\nThat blows any hay away!",
                             u"Et voilà ton pétillant de sureau.\\nDe quoi souffler tout le foin !"}}}},
                         k_InScene);
}

CKSekens* AddMillPlatesHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Too late, they are up again.\\nAll three, one right after the other!",
                             u"Trop tard, elles sont remontées.\\nLes trois, l'une après l'autre !"}}}});
}

CKSekens* AddGranaryWords(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"It is open! Catch the left edge,\\nand up, from wall to wall!",
                             u"C'est ouvert ! Le rebord de gauche,\\npuis monte d'un mur à l'autre !"}}}},
                         k_InScene);
}

CKSekens* AddYardHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Three striped plates open the granary.\\nThey lie under the hay in the yard.",
                             u"Trois dalles rayées ouvrent le grenier.\\nElles sont sous le foin, dans la cour."}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddBarePlatesHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"There they are! Step on all three\\nstriped plates, quickly.",
                             u"Les voilà ! Vite, marche\\nsur les trois dalles rayées."}}}},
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
            u"Nous y voilà ! Une planche pend devant\\nle moulin : monte, et elle te porte en face."}}}},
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
                             u"Attends que la planche soit là,\\net monte dessus, tout simplement."}}},
                          {{k_Orla,
                            {u"It halts on either side.\\nNo need to jump!",
                             u"Elle s'arrête de chaque côté.\\nPas besoin de sauter !"}}}},
                         {.m_fSilence = 1.0f});
}

CKSekens* AddShedHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Soft, isn't it? Now catch the striped edge,\\nand up again!",
                             u"C'est doux, hein ? Attrape le bord rayé,\\net remonte !"}}}},
                         {.m_fCoolDown = 15.0f});
}

// --- In the gully

CKSekens* AddEdgeHint(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Joss,
                            {u"Too high for one jump! Jump again in the air,\\nor climb up at the stripes.",
                             u"Trop haut pour un saut ! Resaute en l'air,\\nou grimpe au bord rayé."}}}},
                         {.m_fCoolDown = 25.0f, .m_fSilence = 0.4f});
}

CKSekens* AddGullySight(Speech& a_rSpeech)
{
    return a_rSpeech.Add(
        {{{k_Joss,
           {u"That signpost shows the gully with the shaft!\\nEach striped plate in there raises a step.",
            u"Ce poteau montre le ravin du manche !\\nChaque dalle rayée y sort une marche."}}}},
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
                             u"Il tombe des rochers ! Là où l'ombre\\ngrandit, ne restons pas."}}}},
                         {.m_fCoolDown = 180.0f});
}

CKSekens* AddGullyHint(Speech& a_rSpeech, bool a_bSteps)
{
    if (a_bSteps)
        return a_rSpeech.Add({{{k_Joss,
                                {u"Up the steps, from the low one\\nto the high one: there is the shaft!",
                                 u"Par les marches, de la plus basse\\nà la plus haute : voilà le manche !"}}}},
                             {.m_fCoolDown = 15.0f, .m_fSilence = 1.0f});
    return a_rSpeech.Add({{{k_Orla,
                            {u"Step on the striped plates! There is one on\\neach terrace, and each raises a step.",
                             u"Marchons sur les dalles rayées ! Une par\\nterrasse, et chacune sort une marche."}}}},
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
    return a_rSpeech.Add({{{k_Orla,
                            {u"A step has come out of the rock, up there!\\nEach striped plate raises one.",
                             u"Une marche est sortie du rocher, là-haut !\\nChaque dalle rayée en sort une."}}}},
                         {.m_fCoolDown = 90.0f});
}

CKSekens* AddStepsPraise(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Orla,
                            {u"Three steps, and up we go!\\nNow fetch the shaft.",
                             u"Trois marches, et on monte !\\nAllons chercher le manche."}}}},
                         {.m_ui32Flags = 0});
}
