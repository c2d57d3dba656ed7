// The pages of the sports events.

#include "authoring/Icons.h"
#include "authoring/MenuFonts.h"
#include "contests/CKHkVarnithGameBase.h"
#include "game/menus/events/CKQ4MenuCharacter.h"
#include "game/menus/events/CKQ4MenuExplanation.h"
#include "game/menus/events/CKQ4MenuPauseVarnith.h"
#include "game/menus/events/CKQ4MenuSeries.h"
#include "game/menus/events/CKQ4MenuSeriesTable.h"
#include "game/menus/events/CKQ4MenuVarnithChar.h"
#include "game/menus/events/CKQ4MenuVarnithMode.h"
#include "game/menus/events/CKQ4MenuVarnithProgress.h"
#include "game/menus/events/CKQ4MenuVarnithTest.h"
#include "render/CKVideoPlayerBase.h"
#include "sample/figures/HeroLooks.h"
#include "sample/films/ContestFilms.h"
#include "sample/levels/Levels.h"
#include "sample/ui/Portraits.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CText2d.h"

namespace
{
constexpr u8 k_ui8EventCount = CKQ4GameManager::k_ui32EventCount;

// A ring around the hero's picture, with as many pips as the player's number.
gfx::Image PaintCursor(u32 a_ui32Player)
{
    constexpr CKColour k_aColours[] = {{226, 64, 52, 255}, {48, 116, 208, 255}};
    constexpr CKColour k_Linen = {252, 244, 228, 255};
    const f32 side = a_ui32Player == 0 ? -1.0f : 1.0f;
    const CKVector2 vBadge = {side * 0.62f, 0.62f};
    IconPainter cursor(192);
    cursor.Lay(Cut(Disc({}, 0.92f), Disc({}, 0.76f)), k_Linen);
    cursor.Lay(Cut(Disc({}, 0.89f), Disc({}, 0.79f)), k_aColours[a_ui32Player]);
    cursor.LayBody(Disc(vBadge, 0.27f), k_aColours[a_ui32Player], 0.05f);
    for (u32 i = 0; i <= a_ui32Player; ++i)
        cursor.Lay(Disc(vBadge + CKVector2{(f32(i) - 0.5f * f32(a_ui32Player)) * 0.24f, 0.0f}, 0.085f), k_Linen);
    return cursor.GetPicture();
}

std::pair<gfx::Ref<gfx::Texture>, gfx::Ref<gfx::Texture>> AddFaces(Screens& r, u32 a_ui32Entrant)
{
    const std::string sName = "UiFaded" + std::to_string(a_ui32Entrant);
    return {r.m_rLevel.m_pGameManager->m_HudRules.m_apCharacterPortraits[a_ui32Entrant],
            r.m_rLevel.AddTexture(sName.c_str(), GetFadedPortrait(a_ui32Entrant))};
}

// Below those who can't be chosen yet, where they are won.
void AddWaysToHeroes(Screens& r, CKQ4MenuVarnithChar& a_rPage)
{
    CText2d* pWay = r.AddText(0.42f, {0.64f, 0.065f}, r.m_Look.m_Text, MenuFonts::k_Menu);
    CFlashHotSpot& rRows = *a_rPage.m_Widgets.front()->m_pLayout;
    rRows.m_aWidgets.push_back({pWay, {0.0f, -0.25f}, CFlashHotSpot::k_HideWithTarget});
    CKLocTextAccessor* pNothing = r.AddWords({});
    for (u8 hero = 0; hero < CKQ4MenuVarnithChar::k_ui8HeroCount; ++hero)
    {
        auto& raStates = static_cast<CKInterfaceButton&>(*a_rPage.m_Widgets[hero]).m_aStates;
        raStates[CKInterfaceButton::k_Focused].m_Actions.m_aTexts = {{pWay, pNothing}};
        const std::optional<u32> event = FindEventToWin(hero);
        if (!event)
            continue;
        const Words& raEvent = GetEventName(*event);
        raStates[CKInterfaceButton::k_FocusedDisabled].m_Actions.m_aTexts = {
            {pWay, r.AddWords({u"In the story, win \"" + raEvent[0] + u"\"",
                               u"Gagnez \u00AB " + raEvent[1] + u" \u00BB dans l'histoire"})}};
    }
}

// Three rows of four between the players, and below them the way to whoever can't be chosen yet.
void AddHeroes(Screens& r)
{
    using Page = CKQ4MenuVarnithChar;
    constexpr f32 k_fFace = 0.25f, k_fTile = 0.142f;
    constexpr u8 k_ui8Columns = 4;
    auto page = r.AddPage<Page>(Screen::k_VarnithChar, {u"Who takes part?", u"Qui participe ?"},
                                {.m_fWidth = 1.28f, .m_afColumns = {0.27f, 0.16f, 0.16f, 0.16f, 0.16f, 0.27f}});
    const auto addPlayer = [&](u32 a_ui32Player)
    {
        page.AddPicture(Page::k_Portrait + a_ui32Player, k_fFace);
        page.AddLine(Page::k_Name + a_ui32Player, 3)->m_eVJustify = CText2d::k_JustifyTop;
    };
    addPlayer(0);
    page.AddBack(Page::k_Back, k_aBack, Screen::k_Main_PC);
    for (u8 column = 0; column < k_ui8Columns; ++column)
    {
        page.NextColumn();
        for (u8 hero = column; hero < Page::k_ui8HeroCount; hero += k_ui8Columns)
        {
            const auto [pFace, pFaded] = AddFaces(r, hero);
            page->m_apPortraits[hero] = pFace;
            page->m_apFadedPortraits[hero] = pFaded;
            page.AddTile(hero, k_fTile, pFace, pFaded);
        }
    }
    page.NextColumn();
    addPlayer(1);
    AddWaysToHeroes(r, *page.operator->());
    page->m_pNobody = r.m_rLevel.AddTexture("UiNobody", PaintNobody());
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        r.m_rLevel.m_pGameManager->m_Pointers.m_apChoiceCursors[player] =
            r.AddPicture(CKVector2{1.0f, 1.0f} * (k_fTile * 1.32f),
                         r.m_rLevel.AddTexture(player == 0 ? "UiFirst" : "UiSecond", PaintCursor(player)));
}

void AddDifficulty(Screens& r)
{
    using Page = CKQ4MenuVarnithMode;
    auto page = r.AddPage<Page>(Screen::k_VarnithMode, {u"Difficulty", u"Difficulté"}, {.m_fWidth = 0.95f});
    page.AddSelector(Page::k_Difficulty, {u"The trials are", u"Les épreuves sont"}, CKInterfaceButtonDouble::k_NoOption,
                     {{u"Gentle", u"Douces"}, {u"Lively", u"Vives"}, {u"Fierce", u"Féroces"}});
    page.AddDoor(Page::k_GoOn, {u"Go on", u"Continuer"}, Screen::k_VarnithTest);
    page.AddBack(Page::k_Back, k_aBack, Screen::k_VarnithChar);
}

// A remark stands in a second line. One that has no place yet says so there.
CKInterfaceButton* AddEvent(Screens& r, PageDraft& a_rPage, u8 a_ui8Event, Words a_Remark = {})
{
    constexpr f32 k_fTwoLines = 0.4f;
    Words aCaption = GetEventName(a_ui8Event);
    if (!r.m_rLevel.m_pGameManager->m_Contests.m_apEventRefsA[a_ui8Event])
        a_Remark = {u"(not open yet)", u"(pas encore ouverte)"};
    if (a_Remark[0].empty())
        return a_rPage.AddButton(a_ui8Event, aCaption);
    for (std::size_t i = 0; i < aCaption.size(); ++i)
        (aCaption[i] += u"\\n") += a_Remark[i];
    CKInterfaceButton* pButton = a_rPage.AddButton(a_ui8Event, aCaption);
    static_cast<CText2d&>(*pButton->m_pTextWidget).SetFontSize(k_fTwoLines);
    return pButton;
}

// Three to a row, in their order.
void AddEventRows(const std::function<void(u8)>& a_AddEvent, const std::function<void(u8)>& a_AddBelow)
{
    constexpr u8 k_ui8Columns = 3;
    for (u8 column = 0; column < k_ui8Columns; ++column)
    {
        for (u8 event = column; event < k_ui8EventCount; event += k_ui8Columns)
            a_AddEvent(event);
        a_AddBelow(column);
    }
}
const PageShape k_EventRows = {.m_fWidth = 1.28f, .m_fRowStep = 0.135f, .m_afColumns = {0.39f, 0.39f, 0.39f}};

void AddEventChoice(Screens& r)
{
    using Page = CKQ4MenuVarnithTest;
    auto page = r.AddPage<Page>(Screen::k_VarnithTest, {u"Events", u"Épreuves"}, k_EventRows);
    AddEventRows(
        [&](u8 a_ui8Event)
        {
            AddEvent(r, page, a_ui8Event)->m_aStates[CKInterfaceButton::k_Pressed].m_apTargets = {
                r.m_rLevel.m_pGameManager->m_Contests.m_apEventRefsA[a_ui8Event]};
        },
        [&](u8 a_ui8Column)
        {
            if (a_ui8Column == 0)
                page.AddBack(Page::k_Back, k_aBack, Screen::k_VarnithMode);
            else if (a_ui8Column == 1)
                page.AddButton(Page::k_Series, {u"All in a row", u"Toutes à la suite"});
            if (a_ui8Column < 2)
                page.NextColumn();
        });
}

// --- In the levels

void AddHeroOfStory(Screens& r)
{
    using Page = CKQ4MenuCharacter;
    constexpr u32 k_ui32Joss = 0, k_ui32Orla = 11;
    auto page = r.AddPage<Page>(Screen::k_Character, {u"Whose turn is it?", u"À qui le tour ?"},
                                {.m_fWidth = 0.95f, .m_afColumns = {0.4f, 0.4f}});
    for (const auto& [eButton, ui32Entrant] : {std::pair{Page::k_Joss, k_ui32Joss}, {Page::k_Orla, k_ui32Orla}})
    {
        const auto [pFace, pFaded] = AddFaces(r, ui32Entrant);
        page.AddTile(eButton, 0.3f, pFace, pFaded, figure::GetEntrantName(ui32Entrant));
        if (eButton == Page::k_Joss)
            page.NextColumn();
    }
}

// It plays on the page over and over, while the world goes on behind it.
CKVideoPlayerBase* AddFilm(Screens& r, const char* a_szFile, video::FilmDraft a_Draft,
                           const gfx::Ref<gfx::Texture>& a_rpScreen)
{
    using Film = CKVideoPlayerBase;
    Film* pFilm = r.m_rWorld.AddFilm(a_szFile, std::move(a_Draft));
    pFilm->m_ui32Flags = Film::k_ToTexture | Film::k_LinearFilter | Film::k_KeepWorld | Film::k_KeepOverlays |
                         Film::k_KeepStreams | Film::k_Loop;
    pFilm->m_pTargetTexture = a_rpScreen;
    r.m_rLevel.m_Contents.m_apObjects.push_back(pFilm);
    return pFilm;
}

void AddExplanation(Screens& r)
{
    using Page = CKQ4MenuExplanation;
    constexpr CKVector2 k_vScreen = {0.45f, 0.28f};
    constexpr f32 k_fForTwo = 0.45f;                        // for two players, the text names twice as many keys
    static const gfx::Image s_Picture = MakeEventPicture(); // for all levels
    auto page = r.AddPage<Page>(Screen::k_Explanation, {}, {.m_fWidth = 1.28f});
    page.AddTitle(Page::k_Title, {}); // of the event
    page->m_BoundObjects[Page::k_Title].m_pHotSpot->m_aWidgets.back().m_ui32Flags = CFlashHotSpot::k_HideWithTarget;
    page->GetBoundObject<CText2d>(Page::k_Title)->SetFontSize(0.85f);
    const gfx::Ref<gfx::Texture> pScreen = r.m_rLevel.AddTexture("UiEvent", s_Picture);
    page.AddScreen(pScreen, k_vScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Race] = AddFilm(r, "FILMS\\DASH.MKV", MakeDashFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Jump] = AddFilm(r, "FILMS\\LEAP.MKV", MakeLeapFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Javelin] = AddFilm(r, "FILMS\\POLE.MKV", MakePoleFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Rope] = AddFilm(r, "FILMS\\TUG.MKV", MakeTugFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Hammer] = AddFilm(r, "FILMS\\THROW.MKV", MakeThrowFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Balls] = AddFilm(r, "FILMS\\FROG.MKV", MakeFrogFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Chariots] = AddFilm(r, "FILMS\\RIDE.MKV", MakeRideFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Arena] = AddFilm(r, "FILMS\\THRESH.MKV", MakeThreshFilm(), pScreen);
    page->m_apFilms[CKHkVarnithGameBase::k_Music] = AddFilm(r, "FILMS\\TUNE.MKV", MakeTuneFilm(), pScreen);
    CText2d* pTask = page.AddLine(Page::k_Description, 4);
    pTask->SetFontSize(k_fForTwo);
    pTask->m_fScrollInterval = 2.5f; // for whoever has chosen keys with long names
    page.AddLine(Page::k_Attempt);
    page.AddButton(Page::k_GoOn, {u"Go on", u"Continuer"})->m_ui8ShortcutAction = MenuAction::k_Back;
}

// Below the buttons stands what the focused one does with what has been won.
void AddProgress(Screens& r)
{
    using Page = CKQ4MenuVarnithProgress;
    auto page = r.AddPage<Page>(Screen::k_VarnithProgress, {u"Standings", u"Classement"},
                                {.m_fWidth = 1.05f, .m_fRowStep = 0.09f, .m_afColumns = {0.46f, 0.46f}});
    CText2d* pHint = nullptr;
    const auto explain = [&](CKInterfaceButton* a_pButton, const Words& a_raWords) {
        a_pButton->m_aStates[CKInterfaceButton::k_Focused].m_Actions.m_aTexts = {{pHint, r.AddWords(a_raWords)}};
    };
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
    {
        page.AddPicture(Page::k_Portrait + player, 0.2f);
        page.AddLine(Page::k_Name + player);
        page.AddMovieLine(Page::k_Verdict + player, 0.07f, {196, 104, 32, 255});
        page.AddCount(Page::k_WinsText + player, {u"Wins", u"Victoires"});
        page.AddCount(Page::k_PointsText + player, {u"Points if tied", u"Points si égalité"},
                      Page::k_InSeries + player);
        if (player == 0)
        {
            CKInterfaceButton* pAgain =
                page.AddButton(Page::k_StartAgain, {u"Repeat this round", u"Refaire cette manche"});
            pHint = page.AddHeading({});
            explain(pAgain, {u"This result is erased", u"Ce résultat s'efface"});
            page.NextColumn();
        }
        else
        {
            explain(page.AddButton(Page::k_GoOn, {u"Next round", u"Manche suivante"}),
                    {u"This result counts", u"Ce résultat compte"});
            explain(page.AddButton(Page::k_Leave, {u"Other events", u"Autres épreuves"}),
                    {u"Back to the list", u"Retour à la liste"});
        }
    }
}

// Each event with the points of both.
void AddSeriesTable(Screens& r)
{
    using Page = CKQ4MenuSeriesTable;
    using enum gfx::Movie::Justify;
    constexpr f32 k_fRow = 0.044f;
    auto page = r.AddPage<Page>(Screen::k_SeriesProgress, {u"Standings", u"Classement"},
                                {.m_fWidth = 1.28f, .m_afColumns = {0.78f, 0.37f}});
    page.AddCells(0.085f, {{Page::k_WinnerText, 1.0f, Centre}});
    for (u32 row = 0; row < Page::k_ui32RowCount; ++row)
    {
        const u32 first = Page::k_FirstRow + row * Page::k_CellCount;
        page.AddCells(k_fRow, {{first + Page::k_Label, 0.36f},
                               {first + Page::k_Players, 0.3f, Right},
                               {first + Page::k_Players + 1, 0.3f, Right}});
    }
    page.NextColumn();
    page.AddPicture(Page::k_Portrait, 0.26f);
    page.AddButton(Page::k_Leave, {u"Other events", u"Autres épreuves"});
    page.AddButton(Page::k_OnceMore, {u"All once more", u"Encore une fois"});
}

void AddEventPause(Screens& r)
{
    using Page = CKQ4MenuPauseVarnith;
    auto page = r.AddPage<Page>(Screen::k_PauseVarnith, {u"Pause", u"Pause"});
    page.AddButton(Page::k_Continue, {u"Continue", u"Continuer"});
    page.AddDoor(Page::k_Explanation, {u"What to do", u"Que faire ?"}, Screen::k_Explanation);
    page.AddDoor(Page::k_Statistic, {u"Statistics", u"Statistiques"}, Screen::k_Statistic);
    page.AddDoor(Page::k_Records, {u"Records", u"Records"}, Screen::k_Record);
    page.AddButton(Page::k_Options, {u"Options", u"Options"});
    page.AddButton(Page::k_StartAgain, {u"Start again", u"Recommencer"});
    page.AddButton(Page::k_Leave, {u"Back to the menus", u"Retour aux menus"});
    page.AddKey(Page::k_AlsoContinue, MenuAction::k_Back);
    page.AddKey(Page::k_PauseAgain, MenuAction::k_Start)->m_aStates[CKInterfaceButton::k_Pressed].m_aui8Screens = {
        Screen::k_InPlay};
}

gfx::Image PaintWon()
{
    IconPainter star(64);
    star.LayBody(Star({}, 0.9f), {244, 192, 64, 255}, 0.12f);
    return star.GetPicture();
}

void AddSeries(Screens& r)
{
    using Page = CKQ4MenuSeries;
    constexpr u32 k_ui32ShownByPage = CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode;
    auto page = r.AddPage<Page>(Screen::k_Series, {u"The Trials", u"Les épreuves"}, k_EventRows);
    const auto addEvent = [&](u8 a_ui8Event) // whoever finds the last one grey reads where it waits
    {
        const bool bOnHill = a_ui8Event == CKHkVarnithGameBase::k_Chariots;
        AddEvent(r, page, a_ui8Event, bOnHill ? Words{u"(on the castle hill)", u"(à la colline du château)"} : Words{});
    };
    AddEventRows(addEvent,
                 [&](u8 a_ui8Column)
                 {
                     if (a_ui8Column == 0)
                         page.AddBack(Page::k_Leave, {u"Leave", u"Quitter"});
                     else if (a_ui8Column == 1)
                         page.AddHeading({u"Three open the castle hill", u"Trois ouvrent la colline"});
                     if (a_ui8Column < 2)
                         page.NextColumn();
                 });
    // On the upper right corner of each button.
    const gfx::Ref<gfx::Texture> pWon = r.m_rLevel.AddTexture("UiWon", PaintWon());
    for (u8 event = 0; event < k_ui8EventCount; ++event)
    {
        const auto& rButton = static_cast<const CKInterfaceButton&>(*page->m_Widgets[event]);
        CFlashHotSpot& rRows = *rButton.m_pLayout;
        const auto entry = std::ranges::find(rRows.m_aWidgets, rButton.m_apPictures[CKInterfaceButton::k_MainPicture],
                                             &CFlashHotSpot::Widget::m_pWidget);
        page.Carry(event, rRows, r.AddPicture({0.06f, 0.06f}, pWon), k_ui32ShownByPage,
                   entry->m_vOffset + CKVector2{0.165f, 0.042f});
    }
}
} // namespace

void AddEventMenus(Screens& r)
{
    AddHeroes(r);
    AddDifficulty(r);
    AddEventChoice(r);
}

void AddEventPages(Screens& r)
{
    AddHeroOfStory(r);
    AddExplanation(r);
    AddProgress(r);
    AddSeriesTable(r);
    AddEventPause(r);
    AddSeries(r);
}
