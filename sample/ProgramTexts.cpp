// What the program itself says to the player.

#include "authoring/World.h"
#include "core/CKText.h"

// What texts can show: `%COINS%` is the player's money.
static void AddNamedValues(World& a_rWorld)
{
    auto& raValues = a_rWorld.m_Texts.m_NamedValues;
    raValues.push_back({0, HashName("TRC_MC_NEED_FREE_SPACE")});
    auto& rai32Slots = a_rWorld.m_GameManager.m_ai32TextValueSlots;
    rai32Slots.fill(-1);
    constexpr const char* k_aszNames[] = {"COINS", "SHOP_PRICE", "BAR_COUNT", "BAR_TOTAL", "PRICE"};
    for (std::size_t i = 0; i < std::size(k_aszNames); ++i)
    {
        rai32Slots[i] = static_cast<i32>(raValues.size());
        raValues.push_back({0, HashName(k_aszNames[i])});
    }
}

static void AddProgramTexts(World& a_rWorld)
{
    AddNamedValues(a_rWorld);
    const std::pair<u32, Words> aTexts[] = {
        {0, {u"Yes", u"Oui"}},
        {1, {u"No", u"Non"}},
        {2, {u"#$2# OK", u"#$2# OK"}},
        {3, {u"Cancel", u"Annuler"}},
        {4, {u"Give up", u"Abandonner"}},
        {5, {u"Try again", u"Réessayer"}},
        {6, {u"Ignore", u"Ignorer"}},
        {200, {u"The disc can't be read.", u"Impossible de lire le disque."}},
        {201, {u"The disc is missing.", u"Le disque est absent."}},
        {202, {u"Reading failed. Trying again...", u"Erreur de lecture. Nouvel essai..."}},
        {203, {u"Loading...", u"Chargement..."}},
        {204, {u"Reading...", u"Lecture..."}},
        {300, {u"The saved game can't be read.", u"Impossible de lire la sauvegarde."}},
        {301,
         {u"Saving needs %TRC_MC_NEED_FREE_SPACE% KB of free space.",
          u"La sauvegarde nécessite %TRC_MC_NEED_FREE_SPACE% Ko d'espace libre."}},
        {304,
         {u"Create a file for games, records and options? Without one, nothing is saved.",
          u"Créer un fichier pour les parties, records et options ? Sans lui, rien n'est sauvegardé."}},
        {305, {u"There is no saved game.", u"Aucune sauvegarde."}},
        {306, {u"The saved options are incomplete.", u"Les options sauvegardées sont incomplètes."}},
        {307, {u"The saved games are damaged.", u"Les sauvegardes sont endommagées."}},
        {308,
         {u"The saved games belong to another version of the game.",
          u"Les sauvegardes appartiennent à une autre version du jeu."}},
        {309,
         {u"The saved games can't be read. Begin new ones? The old file is kept beside the new one.",
          u"Impossible de lire les sauvegardes. En commencer de nouvelles ? L'ancien fichier est conservé à côté du "
          u"nouveau."}},
        {310,
         {u"The way leads nowhere: a file of the game is damaged. Installing the game again will help.",
          u"Impossible d'y aller : un fichier du jeu est endommagé. Réinstallez le jeu."}},
        {311,
         {u"Part of this game is damaged. What is done stays done, but what lay about may lie there again.",
          u"Une partie de ce jeu est endommagée. Ce qui est fait reste fait, mais ce qui traînait peut être de "
          u"retour."}},
        {312,
         {u"What has changed in this place can't be saved. All else will be.",
          u"Ce qui a changé ici ne peut pas être sauvegardé. Tout le reste le sera."}},
        {316,
         {u"There is too little free space to save: %TRC_MC_NEED_FREE_SPACE% KB are needed.",
          u"Espace libre insuffisant pour sauvegarder : il faut %TRC_MC_NEED_FREE_SPACE% Ko."}},
        {331, {u"The game is loaded.", u"Partie chargée."}},
        {332, {u"It is saved.", u"C'est sauvegardé."}},
        {333, {u"The game is erased.", u"Partie effacée."}},
        {345, {u"This place is free. Save here?", u"Cet emplacement est libre. Sauvegarder ici ?"}},
        {346, {u"Load the game?", u"Charger la partie ?"}},
        {347, {u"Save over the older game here?", u"Remplacer la partie de cet emplacement ?"}},
        {349, {u"Save the options?", u"Sauvegarder les options ?"}},
        {350, {u"Erase this game?", u"Effacer cette partie ?"}},
        {361, {u"Reading failed.", u"Erreur de lecture."}},
        {362, {u"Writing failed.", u"Erreur d'écriture."}},
        {366, {u"Erasing failed.", u"Erreur pendant l'effacement."}},
        {376, {u"Nothing is saved. Go on without saving?", u"Rien n'est sauvegardé. Continuer sans sauvegarder ?"}},
        {377, {u"No game is loaded. Go back?", u"Aucune partie chargée. Revenir ?"}},
        {378, {u"The game is not erased. Go back?", u"Partie non effacée. Revenir ?"}},
        {401, {u"Saving...", u"Sauvegarde..."}},
        {402, {u"Loading...", u"Chargement..."}},
        {404, {u"Erasing...", u"Effacement..."}},
        {405, {u"Reading the options...", u"Lecture des options..."}},
        {1001, {u"The second player's pad is gone.", u"La manette du second joueur est déconnectée."}},
        {450, {u"This is not the save file that was last used.", u"Ce n'est pas la dernière sauvegarde utilisée."}},
    };
    for (const auto& [ui32Id, aWords] : aTexts)
        a_rWorld.AddProgramText(ui32Id, aWords);
}
static const Topic s_Topic(Topic::Game, AddProgramTexts);
