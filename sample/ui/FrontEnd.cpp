// From the first question to the beginning of a game.

#include "authoring/MenuFonts.h"
#include "engine/CKLocTextAccessor.h"
#include "game/menus/CKQ4MenuLanguage.h"
#include "game/menus/CKQ4MenuMain_PC.h"
#include "game/menus/CKQ4MenuPressStart.h"
#include "game/menus/CKQ4MenuStory.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CText2d.h"

namespace
{
// On the left, so that Pell and his clock are seen.
PageShape GetLeftShape(f32 a_fRowStep = 0.1f)
{
    return {.m_fWidth = 0.62f,
            .m_fRowStep = a_fRowStep,
            .m_vMiddle = {0.385f, 0.47f},
            .m_eAnchor = CKFlashUI::k_AnchorLeft};
}

void AddLanguage(Screens& r)
{
    using Page = CKQ4MenuLanguage;
    auto page = r.AddPage<Page>(Screen::k_Language, {u"Language", u"Langue"}, {.m_fWidth = 0.95f});
    page.AddSelector(Page::k_Language, {u"Language", u"Langue"}, CKInterfaceButtonDouble::k_Language,
                     {{u"English", u"Français"}});
    page.AddButton(Page::k_Done, {u"Go on", u"Continuer"});
}

// Out of the dark after the film. On the way out, the time that the sign takes.
void AddTitleFades(Screens& r, CKQ4MenuPressStart& a_rPage)
{
    SampleLevel& rLevel = r.m_rLevel;
    a_rPage.m_pOverlay = rLevel.New<CColorizedScreenFx>();
    rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*a_rPage.m_pOverlay);
    const auto add = [&](CKColour a_From, f32 a_fSeconds)
    {
        auto* pFade = rLevel.New<CColorizedScreenData>();
        pFade->m_ColorA = a_From;
        pFade->m_ColorB = {0, 0, 0, 0};
        pFade->m_fTimeThere = a_fSeconds;
        pFade->m_eFade = CColorizedScreenFx::Fade::There;
        pFade->m_ui8Flags = CColorizedScreenData::k_IgnoresPause;
        return pFade;
    };
    a_rPage.m_pFadeIn = add({0, 0, 0, 255}, 0.8f);
    a_rPage.m_pFadeOut = add({0, 0, 0, 1}, 0.3f);
}

void AddTitle(Screens& r)
{
    using Page = CKQ4MenuPressStart;
    auto page = r.AddBarePage<Page>(Screen::k_PressStart, CKFlashUI::k_AnchorLeft);
    Clip sign = page.AddClip({0.44f, 0.6f});
    Plate(sign, r.m_Look.m_pHeader, 0.25f, 0.06f).SetPlace({}, {0.76f, 0.46f});
    constexpr std::pair<const char16_t*, f32> k_aLines[] = {
        {u"Corvund", 0.12f}, {u"Varnith", 0.0f}, {u"Trials", -0.12f}};
    for (const auto& [szWord, y] : k_aLines)
        page.AddLabel(
            sign.AddText("Line" + std::to_string(i32(y * 100.0f)), {0, y}, 0.145f, 0.66f, r.m_Look.m_Title, "Title"),
            {szWord, szWord});
    const gfx::Movie::Pose there = sign.GetObject().m_Start;
    gfx::Movie::Pose above = there;
    above.m_vPlace.y += 0.8f;
    sign.GetObject().m_Start = above;
    sign.On("", {{0.4f, above}, {0.9f, there}});
    page.Out(Page::k_OutClose, sign.On("Close", {{0.25f, above}}, {{0.25f, page.In(Page::k_InClosed)}}));

    Clip prompt = page.AddClip({0.44f, 0.26f});
    gfx::Movie::Pose faint = prompt.GetObject().m_Start;
    faint.m_Colour.a = 90;
    prompt.GetObject().m_aScenes.push_back(
        {"", true, {{0.0f, prompt.GetObject().m_Start}, {0.8f, faint}, {1.6f, prompt.GetObject().m_Start}}, {}});
    page.Carry(Page::k_Prompt, prompt, r.AddText(0.62f, {0.84f, 0.09f}, {255, 250, 232, 255}, MenuFonts::k_Outlined));
    page->m_pTexts = r.m_rLevel.New<CKLocTextAccessor>();
    page->m_pTexts->m_apTexts.resize(Page::k_MoviePromptText);
    page->m_pTexts->m_apTexts[Page::k_PromptText] =
        r.m_rWorld.AddText({u"Press #$104# or #$114#", u"Appuyez sur #$104# ou #$114#"});
    AddTitleFades(r, *page.operator->());
}

void AddMain(Screens& r)
{
    using Page = CKQ4MenuMain_PC;
    auto page = r.AddPage<Page>(Screen::k_Main_PC, {u"Trials", u"Trials"}, GetLeftShape(0.088f));
    page.AddButton(Page::k_NewGame, {u"New game", u"Nouvelle partie"});
    page.AddButton(Page::k_LoadGame, {u"Load a game", u"Charger une partie"});
    page.AddDoor(Page::k_Contests, {u"Sports events", u"Épreuves sportives"}, Screen::k_VarnithChar);
    page.AddDoor(Page::k_Records, {u"Records", u"Records"}, Screen::k_Record);
    page.AddDoor(Page::k_Chapters, {u"Chapters", u"Chapitres"}, Screen::k_Chapter);
    page.AddButton(Page::k_Options, {u"Options", u"Options"});
    CKInterfaceButton* pFilm = page.AddButton(Page::k_Film, {u"Opening film", u"Film d'ouverture"});
    pFilm->m_aStates[CKInterfaceButton::k_Pressed].m_Actions.m_aFilms = {{r.m_rWorld.m_GameManager.m_pSecondVideo}};
    page.AddButton(Page::k_Quit, {u"Quit", u"Quitter"});
}

void AddStory(Screens& r)
{
    using Page = CKQ4MenuStory;
    auto page = r.AddPage<Page>(Screen::k_Story, {u"Story", u"Histoire"}, GetLeftShape());
    for (const auto& [eButton, aWords] : {std::pair<Page::Button, Words>{Page::k_Alone, {u"Play", u"Jouer"}},
                                          {Page::k_TwoPlayers, {u"Play with a friend", u"Jouer à deux"}}})
        page.AddButton(eButton, aWords);
    auto& rAlone = static_cast<CKInterfaceButton&>(*page->m_Widgets[Page::k_Alone]);
    rAlone.m_aStates[CKInterfaceButton::k_Pressed].m_apTargets = {nullptr}; // where the game goes on
    page.AddDoor(Page::k_Statistic, {u"Statistics", u"Statistiques"}, Screen::k_Statistic);
    page.AddDoor(Page::k_Skills, {u"Moves", u"Coups"}, Screen::k_Skill);
    page.AddDoor(Page::k_Bonus, {u"Extras", u"Bonus"}, Screen::k_Bonus);
    page.AddButton(Page::k_Options, {u"Options", u"Options"});
    page.AddBack(Page::k_Leave, {u"Main menu", u"Menu principal"});
}
} // namespace

void AddFrontEnd(Screens& r)
{
    AddLanguage(r);
    AddTitle(r);
    AddMain(r);
    AddStory(r);
}
