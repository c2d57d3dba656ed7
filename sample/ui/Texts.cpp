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
        {15, {u"More strength", u"Plus de force"}},
        {16, {u"The greatest strength of all!", u"La plus grande des forces !"}},
        {17, {u"Score", u"Score"}},
        {18, {u"Win three rounds in a row! The first one:", u"Gagnez trois manches de suite ! La premi\u00E8re :"}},
        {19, {u"The second round of three:", u"Deuxi\u00E8me manche sur trois :"}},
        {20, {u"The last of three rounds:", u"Derni\u00E8re des trois manches :"}},
        {21, {u"The first round is lost. Have another try!", u"Premi\u00E8re manche perdue. Encore un essai !"}},
        {22,
         {u"The second round is lost. Try again, from the first one!",
          u"Deuxi\u00E8me manche perdue. On reprend \u00E0 la premi\u00E8re !"}},
        {23,
         {u"The last round is lost. Try again, from the first one!",
          u"Derni\u00E8re manche perdue. On reprend \u00E0 la premi\u00E8re !"}},
        {24, {u"Your friend is next", u"Ensuite, \u00E0 votre ami"}},
        {25, {u"Ahead", u"En t\u00EAte"}},
        {26, {u"Behind", u"Derri\u00E8re"}},
        {27, {u"Equal", u"\u00C9galit\u00E9"}},
        {28, {u"Nothing is saved in this game. Go on?", u"Cette partie ne sera pas sauvegard\u00E9e. Continuer ?"}},
        {29, {u"The game is saved", u"Partie sauvegard\u00E9e"}},
        {30,
         {u"Go back to the main menu? What isn't saved is lost.",
          u"Revenir au menu principal ? Ce qui n'est pas sauvegard\u00E9 sera perdu."}},
        {31, {u"Start again?", u"Recommencer ?"}},
        {33,
         {u"You two are one team, and take turns against the others. Who begins?",
          u"Vous formez une \u00E9quipe : chacun son tour contre les autres. Qui commence ?"}},
        {34, {u"Leave the event?", u"Quitter l'\u00E9preuve ?"}},
        {35,
         {u"Pomfret's cart has held out longer. Try again?", u"Le char de Pomfret a mieux tenu. Encore un essai ?"}},
        {36, {u"Keep this picture?", u"Garder cet affichage ?"}},
        {37, {u"Quit the game?", u"Quitter le jeu ?"}},
        {38, {u"Play with a friend?", u"Jouer \u00E0 deux ?"}},
        {39, {u"Next round", u"Manche suivante"}},
        {40, {u"Knocked out! Back at:", u"\u00C0 terre ! Retour ici :"}},
        {41, {u"Fell off, and is out!", u"Tomb\u00E9 \u00E0 l'eau, \u00E9limin\u00E9 !"}},
        {42, {u"Too late! The squib hops over", u"Trop tard ! Le p\u00E9tard saute en face"}},
        {43, {u"After %PLAYED% of %ALL% events", u"\u00C9preuves jou\u00E9es : %PLAYED% sur %ALL%"}},
        {44, {u"%HERO% wins the series!", u"%HERO% gagne la s\u00E9rie !"}},
        {45, {u"The third one loses!", u"Le troisi\u00E8me fait perdre !"}},
        {47, {u"New boards!", u"Des planches neuves !"}}, // by CKHkChar::Sign, like 61, 62, and 66 to 79
        {48, {u"A pumpkin for them!", u"Une citrouille pour eux !"}},
        {49, {u"Wins: ", u"Victoires : "}},
        {50, {u"Points: ", u"Points : "}},
        {51, {u"%HERO% wins!", u"%HERO% gagne !"}},
        {52, {u"Go on", u"Continuer"}},
        {53,
         {u"Play this round again? Its result won't count.",
          u"Rejouer cette manche ? Son r\u00E9sultat ne comptera pas."}},
        {54, {u"All %ALL% are played: to the feast!", u"Les %ALL% sont jou\u00E9es : place \u00E0 la f\u00EAte !"}},
        {55, {u"%HERO% is next", u"Ensuite : %HERO%"}},
        {56, {u"The number by your face:", u"Le nombre pr\u00E8s de vous :"}},
        {57, {u"How far the gong rolled:", u"Le gong a roul\u00E9 sur :"}},
        {58, {u"New here? Type your letters!", u"Nouveau ici ? Tapez vos lettres !"}},
        {59, {u"That round is lost. Shall your friend try now?", u"Cette manche est perdue. Au tour de votre ami ?"}},
        {61, {u"#$10# Closer, to whip!", u"#$10# Plus pr\u00E8s !"}},
        {62, {u"#$11# Closer, to whip!", u"#$11# Plus pr\u00E8s !"}},
        {63, {u"Wrong hat!", u"Mauvais chapeau !"}},
        {64, {u"Your turn!", u"\u00C0 vous !"}},
        {65, {u"Equal: that counts as won!", u"\u00C9galit\u00E9 : c'est gagn\u00E9 !"}},
        {66, {u"#$16# Catch it!", u"#$16# Attrapez !"}},
        {67, {u"#$17# Catch it!", u"#$17# Attrapez !"}},
        {68, {u"#$14# Catch it!", u"#$14# Attrapez !"}},
        {69, {u"#$15# Catch it!", u"#$15# Attrapez !"}},
        {70, {u"\u2190 #$7# Ram!", u"\u2190 #$7# Percutez !"}},
        {71, {u"Ram! #$9# \u2192", u"Percutez ! #$9# \u2192"}},
        {72, {u"#$5# + #$10# Shove!", u"#$5# + #$10# Poussez !"}},
        {73, {u"#$5# + #$11# Shove!", u"#$5# + #$11# Poussez !"}},
        {74, {u"#$2# Whip them!", u"#$2# Fouettez !"}},
        {76, {u"#$3# Parry!", u"#$3# Parez !"}},
        {77, {u"#$3# Let go!", u"#$3# L\u00E2chez !"}},
        {78, {u"Parried!", u"Par\u00E9 !"}},
        {79, {u"They parried it!", u"Ils ont par\u00E9 !"}},
        {80, {u"A target! Throw one at it!", u"Une cible ! Lancez-en un !"}},
        {81, {u"Once hit, all blows count double", u"Touch\u00E9e, chaque coup compte double"}},
        {82, {u"all that lies beyond the net", u"tout ce qui est au-del\u00E0 du filet"}}, // below 56
        {83, {u"%HERO%: +1 over there, -", u"%HERO% : +1 en face, -"}},                    // and so many points
    };
    auto* pTable = a_rLevel.New<CKLocTextAccessor>();
    pTable->m_apTexts.resize(std::rbegin(aTexts)->first + 1);
    for (const auto& [ui32Place, aWords] : aTexts)
        pTable->m_apTexts[ui32Place] = a_rWorld.AddText(aWords);
    a_rLevel.m_pGameManager->m_pConfirmAccessor = pTable;
}
