// What the menus offer beside the adventure: its chapters, and films for those who free the larks.

#include "game/menus/CKQ4MenuBonus.h"
#include "game/menus/CKQ4MenuChapter.h"
#include "render/CKVideoPlayerBase.h"
#include "sample/films/ShadowPlay.h"
#include "sample/levels/valleys/Chapters.h"
#include "sample/ui/PageFilms.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static void AddChapterPage(Screens& r)
{
    using Page = CKQ4MenuChapter;
    auto page = r.AddPage<Page>(Screen::k_Chapter, {u"Chapters", u"Chapitres"},
                                {.m_fWidth = 1.15f, .m_afColumns = {0.51f, 0.51f}});
    const std::vector<Chapter> aChapters = GetChapters(r.m_rWorld);
    for (u8 chapter = 0; chapter < aChapters.size(); ++chapter)
    {
        if (chapter == (aChapters.size() + 1) / 2)
            page.NextColumn();
        const u32 button = Page::k_FirstChapter + chapter;
        page.AddButton(button < Page::k_Back ? button : button + 1, aChapters[chapter].m_aTitle)
            ->m_aStates[CKInterfaceButton::k_Pressed]
            .m_apTargets = {aChapters[chapter].m_pPlace};
    }
    page.AddBack(Page::k_Back, k_aBack, Screen::k_Main_PC);
}

static void AddBonusPage(Screens& r)
{
    using Page = CKQ4MenuBonus;
    auto page = r.AddPage<Page>(Screen::k_Bonus, {u"Extras", u"Bonus"}, {.m_fWidth = 0.95f});
    page.AddDoor(Page::k_PostCards, {u"Post cards", u"Cartes postales"}, Screen::k_PostCard);
    page.AddDoor(Page::k_Gallery, {u"Films of the valleys", u"Films des vallées"}, Screen::k_Video);
    page->m_aui32Thresholds = {0, 6, 12};
    const auto addFilm =
        [&](u8 a_ui8Film, const Words& a_raName, const char* a_szFile, video::FilmDraft a_Draft, const Words& a_raLine)
    {
        CKInterfaceButton& rButton = *page.AddButton(Page::k_FirstFilm + a_ui8Film, a_raName);
        CKVideoPlayerBase& rFilm = *r.m_rWorld.AddFilm(a_szFile, std::move(a_Draft));
        PrepareForPage(rFilm);
        rButton.m_aStates[CKInterfaceButton::k_Pressed].m_Actions.m_aFilms = {{&rFilm}};
        AddWordsToFilm(r, page->m_Film, a_raLine);
    };
    addFilm(0, {u"The theft", u"Le vol"}, "FILMS\\THEFT.MKV", MakeTheftFilm(),
            {u"He struck it every evening.", u"Il la frappait chaque soir."});
    addFilm(1, {u"The walk at night (6 larks)", u"La marche de nuit (6 alouettes)"}, "FILMS\\DEPART.MKV",
            MakeDepartureFilm(), {u"Three friends, one lantern.", u"Trois amis, une lanterne."});
    addFilm(2, {u"The larks' song (12 larks)", u"Le chant du soir (12 alouettes)"}, "FILMS\\LARKS.MKV", MakeLarksFilm(),
            {u"Every note lights a lantern.", u"Chaque note allume une lanterne."});
    page.AddLine(0)->m_pTextSource =
        r.AddWords({u"Every lark that you free sings of it.", u"Chaque alouette libérée en chante un bout."});
    page.AddBack(Page::k_Back, k_aBack, Screen::k_Story);
}

void AddExtras(Screens& r)
{
    AddChapterPage(r);
    AddBonusPage(r);
}
