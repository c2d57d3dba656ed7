// The options: the player's language, picture, sound and keys.

#include "engine/CKLocTextAccessor.h"
#include "game/menus/options/CKQ4MenuOptionControlsOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionGraphicOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionKeyboardConfigOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionRecapitulationOutGamePC.h"
#include "game/menus/options/CKQ4MenuOptionSoundOutGame.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CText2d.h"

namespace
{
using Selector = CKInterfaceButtonDouble;
const std::vector<Words> k_aaOnOff = {{u"On", u"Oui"}, {u"Off", u"Non"}};

// In steps of five.
std::vector<Words> MakePercents(u32 a_ui32Count)
{
    std::vector<Words> aaPercents;
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        const std::string sNumber = std::to_string(i * 5);
        const std::u16string sWide(sNumber.begin(), sNumber.end());
        aaPercents.push_back({sWide + u"%", sWide + u"\u00A0%"});
    }
    return aaPercents;
}

void AddFirstPage(Screens& r)
{
    using Page = CKQ4MenuOptionOutGamePC;
    auto page = r.AddPage<Page>(Screen::k_OptionOutGamePC, {u"Options", u"Options"},
                                {.m_fWidth = 1.27f, .m_afColumns = {0.74f, 0.41f}});
    page.AddSelector(Page::k_Language, {u"Language", u"Langue"}, Selector::k_Language, {{u"English", u"Français"}});
    page.AddSelector(Page::k_Subtitles, {u"Subtitles", u"Sous-titres"}, Selector::k_Subtitles, k_aaOnOff);
    page.AddSelector(Page::k_Vibration, {u"Vibration", u"Vibrations"}, Selector::k_Vibration, k_aaOnOff);
    const std::vector<Words> aaViews = {{u"Inverted", u"Inversée"}, {u"Normal", u"Normale"}};
    page.AddSelector(Page::k_InvertX, {u"View left/right", u"Vue horizontale"}, Selector::k_GameFlag1, aaViews);
    page.AddSelector(Page::k_InvertY, {u"View up/down", u"Vue verticale"}, Selector::k_GameFlag2, aaViews);
    page.NextColumn();
    page.AddButton(Page::k_Picture, {u"Picture", u"Image"});
    page.AddDoor(Page::k_Sound, {u"Sound", u"Son"}, Screen::k_OptionSoundOutGame);
    page.AddDoor(Page::k_Controls, {u"Controls", u"Commandes"}, Screen::k_OptionControlsOutGamePC);
    page.AddButton(Page::k_Defaults, {u"Defaults", u"Par défaut"});
    page.AddButton(Page::k_Keep, {u"Apply", u"Appliquer"});
    page.AddBack(Page::k_Back, k_aBack)
        ->m_aStates[CKInterfaceButton::k_Idle]
        .m_pText->m_apTexts.push_back(r.m_rWorld.AddText({u"Drop changes", u"Annuler tout"}));
}

void AddPicture(Screens& r)
{
    using Page = CKQ4MenuOptionGraphicOutGamePC;
    auto page = r.AddPage<Page>(Screen::k_OptionGraphicOutGamePC, {u"Picture", u"Image"}, {.m_fWidth = 0.95f});
    page.AddSelector(Page::k_Gamma, {u"Brightness", u"Luminosité"}, Selector::k_Gamma, MakePercents(20))
        ->m_ui8ValueFlags = 0;
    page.AddSelector(Page::k_AntiAliasing, {u"Smooth edges", u"Lissage"}, Selector::k_AntiAliasing,
                     {{u"Off", u"Non"}, {u"A little", u"Léger"}, {u"Smooth", u"Moyen"}, {u"Very smooth", u"Fort"}})
        ->m_ui8ValueFlags = 0;
    page.AddSelector(Page::k_Aspect, {u"Shape", u"Format"}, Selector::k_Aspect,
                     {{u"4:3", u"4:3"}, {u"16:9", u"16:9"}, {u"16:10", u"16:10"}, {u"Other", u"Autre"}});
    page.AddSelector(Page::k_DisplayMode, {u"Resolution", u"Résolution"}, Selector::k_DisplayMode,
                     {{u"Window", u"Fenêtre"}});
    page.AddButton(Page::k_TryMode, {u"Try this resolution", u"Essayer cette résolution"});
    page.AddBack(Page::k_Back, k_aBack);
}

void AddSound(Screens& r)
{
    using Page = CKQ4MenuOptionSoundOutGame;
    auto page = r.AddPage<Page>(Screen::k_OptionSoundOutGame, {u"Sound", u"Son"}, {.m_fWidth = 0.95f});
    const std::tuple<Page::Widget, Words, Selector::OptionKind> aVolumes[] = {
        {Page::k_Music, {u"Music", u"Musique"}, Selector::k_MusicVolume},
        {Page::k_Speech, {u"Voices", u"Voix"}, Selector::k_SpeechVolume},
        {Page::k_Effects, {u"Sounds", u"Bruitages"}, Selector::k_EffectsVolume}};
    for (const auto& [eWidget, aWords, eKind] : aVolumes)
        page.AddSelector(eWidget, aWords, eKind, MakePercents(21))->m_ui8ValueFlags = 0;
    page.AddSelector(Page::k_Speakers, {u"Speakers", u"Haut-parleurs"}, Selector::k_SpeakerMode,
                     std::vector<Words>(CKGameOptions::k_aui32SpeakerModes.size()));
    page.AddBack(Page::k_Back, k_aBack);
}

void AddControls(Screens& r)
{
    using Page = CKQ4MenuOptionControlsOutGamePC;
    auto page = r.AddPage<Page>(Screen::k_OptionControlsOutGamePC, {u"Controls", u"Commandes"},
                                {.m_fWidth = 1.27f, .m_afColumns = {0.74f, 0.41f}});
    for (const auto& [eWidget, aWords, eKind] :
         {std::tuple<u32, Words, u8>{Page::k_FirstPad, {u"Player 1's pad", u"Manette joueur 1"}, Selector::k_FirstPad},
          {Page::k_SecondPad, {u"Player 2's pad", u"Manette joueur 2"}, Selector::k_SecondPad}})
    {
        Selector* pPad = page.AddSelector(eWidget, aWords, eKind, {{}});
        pPad->m_pValueWidget->GetText()->m_fScrollInterval = 1.2f; // names are long: a line at a time
        for (Selector::Look& rLook : pPad->m_aStates)
            rLook.m_vValueBox.y = 0.056f;
    }
    page.AddButton(Page::k_TakePads, {u"Use these pads", u"Utiliser ces manettes"});
    page.AddButton(Page::k_FirstDefaultKeys, {u"Default keys for player 1", u"Touches par défaut : joueur 1"});
    page.AddButton(Page::k_SecondDefaultKeys, {u"Default keys for player 2", u"Touches par défaut : joueur 2"});
    page.AddLine(Page::k_Hint)->m_pTextSource =
        r.AddWords({u"Jump #$2#  Strike #$3#  Grab #$4#", u"Sauter #$2#  Frapper #$3#  Saisir #$4#"});
    page.NextColumn();
    page.AddDoor(Page::k_Keys, {u"Choose keys", u"Choisir les touches"}, Screen::k_OptionKeyboardConfigOutGamePC);
    page.AddDoor(Page::k_AllKeys, {u"All keys", u"Toutes les touches"}, Screen::k_OptionRecapitulationOutGamePC);
    page.AddBack(Page::k_Back, k_aBack);
    page->m_pNoPadText = r.AddWords({u"None", u"Aucune"});
}

// --- Keys

// By the rows of both pages, and what the page of keys says.
const Words k_aaActions[] = {{u"Pause", u"Pause"},
                             {u"Choose", u"Choisir"},
                             {u"Jump", u"Sauter"},
                             {u"Strike", u"Frapper"},
                             {u"Grab", u"Saisir"},
                             {u"Special", u"Spécial"},
                             {u"Aim", u"Viser"},
                             {u"Target", u"Cibler"},
                             {u"Call the others", u"Appeler les autres"},
                             {u"Left", u"Gauche"},
                             {u"Right", u"Droite"},
                             {u"Forwards", u"Avancer"},
                             {u"Backwards", u"Reculer"},
                             {u"Look left", u"Regarder à gauche"},
                             {u"Look right", u"Regarder à droite"},
                             {u"Look up", u"Regarder en haut"},
                             {u"Look down", u"Regarder en bas"}};

CKLocTextAccessor* AddActionNames(Screens& r)
{
    CKLocTextAccessor* pNames = r.AddTexts({std::begin(k_aaActions), std::end(k_aaActions)});
    pNames->m_apTexts.resize(CKKeyTable::k_ui8NameCount);
    return pNames;
}

const PageShape k_KeysShape = {
    .m_fWidth = 1.27f, .m_fRowStep = 0.065f, .m_fRowGap = 0.006f, .m_afColumns = {0.4f, 0.22f, 0.22f, 0.3f}};
const Words k_aaPlayers[] = {{u"Player 1", u"Joueur 1"}, {u"Player 2", u"Joueur 2"}};
const Words k_aaPages[] = {{u"Actions", u"Actions"}, {u"Movement", u"Mouvements"}};

void AddNames(PageDraft& a_rPage, u32 a_ui32First)
{
    a_rPage.AddHeading({});
    for (u32 row = 0; row < CKKeyTable::k_ui8Rows; ++row)
        a_rPage.AddLine(a_ui32First + row);
    a_rPage.NextColumn();
}

void AddKeys(Screens& r)
{
    using Page = CKQ4MenuOptionKeyboardConfigOutGamePC;
    auto page = r.AddPage<Page>(Screen::k_OptionKeyboardConfigOutGamePC, {u"Keys", u"Touches"}, k_KeysShape);
    AddNames(page, 0);
    for (u32 player = 0; player < 2; ++player)
    {
        page.AddHeading(k_aaPlayers[player]);
        for (u32 row = 0; row < CKKeyTable::k_ui8Rows; ++row)
            page.AddButton(player * CKKeyTable::k_ui8Rows + row, nullptr);
        page.NextColumn();
    }
    page.AddHeading({});
    page.AddButton(Page::k_FirstPage, k_aaPages[0]);
    page.AddButton(Page::k_SecondPage, k_aaPages[1]);
    page.AddBack(Page::k_Back, k_aBack);
    page->m_pTexts = AddActionNames(r);
    page->m_pTexts->m_apTexts.push_back(
        r.m_rWorld.AddText({u"The other player uses this key.", u"L'autre joueur utilise cette touche."}));
}

void AddAllKeys(Screens& r)
{
    using Page = CKQ4MenuOptionRecapitulationOutGamePC;
    auto page = r.AddPage<Page>(Screen::k_OptionRecapitulationOutGamePC, {u"All keys", u"Les touches"}, k_KeysShape);
    AddNames(page, Page::k_Names);
    for (u32 player = 0; player < 2; ++player)
    {
        page.AddHeading(k_aaPlayers[player]);
        for (u32 row = 0; row < CKKeyTable::k_ui8Rows; ++row)
            page.AddLine(player * CKKeyTable::k_ui8Rows + row);
        page.NextColumn();
    }
    page.AddHeading({});
    page.AddButton(Page::k_FirstPage, k_aaPages[0]);
    page.AddButton(Page::k_SecondPage, k_aaPages[1]);
    page.AddBack(Page::k_Back, k_aBack);
    page->m_pActionNames = AddActionNames(r);
}
} // namespace

void AddOptions(Screens& r)
{
    AddFirstPage(r);
    AddPicture(r);
    AddSound(r);
    AddControls(r);
    AddKeys(r);
    AddAllKeys(r);
}
