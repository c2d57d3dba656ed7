// What the game itself asks and says.

#include "engine/CKLocTextAccessor.h"
#include "game/GameText.h"
#include "sample/ui/Screens.h"

void AddGameTexts(World& a_rWorld, SampleLevel& a_rLevel)
{
    using enum GameText;
    const std::pair<GameText, Words> aTexts[] = {
        {AskSave,
         a_rLevel.m_i32Number == 0 // where stories begin
             ? Words{u"Keep your story in a saved game?", u"Garder votre histoire dans une sauvegarde ?"}
             : Words{u"Save your story?", u"Sauvegarder votre histoire ?"}},
        {AskSkipFilm, {u"Skip the film?", u"Passer le film ?"}},
        {FirstSpeakers, {u"Automatic", u"Automatique"}},
        {FirstSpeakers + 1, {u"Headphones", u"Casque"}},
        {FirstSpeakers + 2, {u"Four", u"Quatre"}},
        {FirstSpeakers + 3, {u"Stereo", u"Stéréo"}},
        {FirstSpeakers + 4, {u"5.1", u"5.1"}},
        {FirstSpeakers + 5, {u"7.1", u"7.1"}},
        {PressAnyButton, {u"Press any button", u"Appuyez sur une touche"}},
        {BirdsFreed, {u"Larks freed here", u"Alouettes libérées ici"}},
        {AllBirdsFree, {u"All larks are free!", u"Toutes les alouettes sont libres !"}},
        {SpecialRaised, {u"Firmer grip", u"Prise plus ferme"}},
        {SpecialFull, {u"Firmest grip of all!", u"Prise la plus ferme !"}},
        {HealthRaised, {u"A larger heart", u"Un plus grand cœur"}},
        {HealthFull, {u"The largest heart of all!", u"Le plus grand des cœurs !"}},
        {GaugeRaised, {u"A larger honey pot", u"Un plus grand pot de miel"}},
        {GaugeFull, {u"The largest honey pot of all!", u"Le plus grand pot de miel !"}},
        {Score, {u"Points in all", u"Total des points"}},
        {FirstRound, {u"The first of three rounds:", u"Première manche sur trois :"}},
        {FirstRound + 1, {u"The second of three rounds:", u"Deuxième manche sur trois :"}},
        {FirstRound + 2, {u"The last of three rounds:", u"Dernière des trois manches :"}},
        {FirstRoundLost, {u"The first round is lost. Have another try!", u"Première manche perdue. Encore un essai !"}},
        {FirstRoundLost + 1,
         {u"The second round is lost. Try again, from the first one!",
          u"Deuxième manche perdue. On reprend à la première !"}},
        {FirstRoundLost + 2,
         {u"The last round is lost. Try again, from the first one!",
          u"Dernière manche perdue. On reprend à la première !"}},
        {WhoJoins, {u"Who comes along?", u"Et qui d'autre ?"}},
        {Ahead, {u"Ahead", u"En tête"}},
        {Behind, {u"Behind", u"Derrière"}},
        {Equal, {u"Equal", u"Égalité"}},
        {NothingIsSaved,
         {u"Nothing is saved in this game. Go on?", u"Cette partie ne sera pas sauvegardée. Continuer ?"}},
        {AskLeave, {u"Leave? Only what is saved is kept.", u"Partir ? Seul ce qui est sauvegardé sera gardé."}},
        {AskRestart, {u"Start again?", u"Recommencer ?"}},
        {TakeTurns,
         {u"You two are one team, and take turns against the others. Choose who begins!",
          u"Vous formez une équipe : chacun son tour contre les autres. Choisissez qui commence !"}},
        {AskLeaveEvent, {u"Leave the trial", u"Quitter l'épreuve"}}, // a button's name, too
        {AskKeepPicture, {u"Keep this picture?", u"Garder cet affichage ?"}},
        {AskQuit, {u"Quit the game?", u"Quitter le jeu ?"}},
        {AskFriend, {u"Play with a friend?", u"Jouer à deux ?"}},
        {WinsSeries, {u"%HERO% wins the series!", u"%HERO% gagne la série !"}},
        {Wins, {u"Wins (count first): ", u"Victoires (d'abord) : "}},
        {Points, {u"Points if tied: ", u"Points si égalité : "}},
        {YourTurn, {u"Your turn!", u"À vous !"}},
        {Halfway, {u"Halfway, your friend takes the reins.", u"À mi-chemin, votre ami prend les rênes."}},
    };
    auto* pTable = a_rLevel.New<CKLocTextAccessor>();
    pTable->m_apTexts.resize(u32(Count));
    for (const auto& [eText, aWords] : aTexts)
        pTable->m_apTexts[u32(eText)] = a_rWorld.AddText(aWords);
    a_rLevel.m_pGameManager->m_pConfirmAccessor = pTable;
}
