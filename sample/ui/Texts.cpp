// What the game itself asks and says. The places are fixed.

#include "engine/CKLocTextAccessor.h"
#include "sample/ui/Screens.h"

void AddGameTexts(World& a_rWorld, SampleLevel& a_rLevel)
{
    const std::pair<u32, Words> aTexts[] = {
        {0,
         a_rLevel.m_i32Number == 0 // where stories begin
             ? Words{u"Keep your story in a saved game?", u"Garder votre histoire dans une sauvegarde ?"}
             : Words{u"Save your story?", u"Sauvegarder votre histoire ?"}},
        {1, {u"Skip the film?", u"Passer le film ?"}},
        {2, {u"Automatic", u"Automatique"}}, // speakers
        {3, {u"Headphones", u"Casque"}},
        {4, {u"Four", u"Quatre"}},
        {5, {u"Stereo", u"St\u00E9r\u00E9o"}},
        {6, {u"5.1", u"5.1"}},
        {7, {u"7.1", u"7.1"}},
        {8, {u"Press any button", u"Appuyez sur une touche"}},
        {9, {u"Larks freed here", u"Alouettes lib\u00E9r\u00E9es ici"}},
        {10, {u"All larks are free!", u"Toutes les alouettes sont libres !"}},
        {11, {u"Firmer grip", u"Prise plus ferme"}},
        {12, {u"Firmest grip of all!", u"Prise la plus ferme !"}},
        {13, {u"A larger heart", u"Un plus grand c\u0153ur"}},
        {14, {u"The largest heart of all!", u"Le plus grand des c\u0153urs !"}},
        {15, {u"A larger honey pot", u"Un plus grand pot de miel"}},
        {16, {u"The largest honey pot of all!", u"Le plus grand pot de miel !"}},
        {17, {u"Score", u"Score"}},
        {18, {u"The first of three rounds:", u"Premi\u00E8re manche sur trois :"}},
        {19, {u"The second of three rounds:", u"Deuxi\u00E8me manche sur trois :"}},
        {20, {u"The last of three rounds:", u"Derni\u00E8re des trois manches :"}},
        {21, {u"The first round is lost. Have another try!", u"Premi\u00E8re manche perdue. Encore un essai !"}},
        {22,
         {u"The second round is lost. Try again, from the first one!",
          u"Deuxi\u00E8me manche perdue. On reprend \u00E0 la premi\u00E8re !"}},
        {23,
         {u"The last round is lost. Try again, from the first one!",
          u"Derni\u00E8re manche perdue. On reprend \u00E0 la premi\u00E8re !"}},
        {24, {u"Who comes along?", u"Et qui d'autre ?"}},
        {25, {u"Ahead", u"En t\u00EAte"}},
        {26, {u"Behind", u"Derri\u00E8re"}},
        {27, {u"Equal", u"\u00C9galit\u00E9"}},
        {28, {u"Nothing is saved in this game. Go on?", u"Cette partie ne sera pas sauvegard\u00E9e. Continuer ?"}},
        {30, {u"Leave? What isn't saved is lost.", u"Partir ? Ce qui n'est pas sauvegard\u00E9 sera perdu."}},
        {31, {u"Start again?", u"Recommencer ?"}},
        {33,
         {u"You two are one team, and take turns against the others. Choose who begins!",
          u"Vous formez une \u00E9quipe : chacun son tour contre les autres. Choisissez qui commence !"}},
        {34, {u"Leave the event?", u"Quitter l'\u00E9preuve ?"}},
        {36, {u"Keep this picture?", u"Garder cet affichage ?"}},
        {37, {u"Quit the game?", u"Quitter le jeu ?"}},
        {38, {u"Play with a friend?", u"Jouer \u00E0 deux ?"}},
        {44, {u"%HERO% wins the series!", u"%HERO% gagne la s\u00E9rie !"}},
        {49, {u"Wins: ", u"Victoires : "}},
        {50, {u"Points: ", u"Points : "}},
        {51, {u"%HERO% wins!", u"%HERO% gagne !"}},
        {64, {u"Your turn!", u"\u00C0 vous !"}},
        {93, {u"Halfway, your friend takes the reins.", u"\u00C0 mi-chemin, votre ami prend les r\u00EAnes."}},
    };
    auto* pTable = a_rLevel.New<CKLocTextAccessor>();
    pTable->m_apTexts.resize(std::rbegin(aTexts)->first + 1);
    for (const auto& [ui32Place, aWords] : aTexts)
        pTable->m_apTexts[ui32Place] = a_rWorld.AddText(aWords);
    a_rLevel.m_pGameManager->m_pConfirmAccessor = pTable;
}
