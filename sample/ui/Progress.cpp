// What the player has reached, and where it is kept.

#include "game/menus/CKQ4MenuLoadSave.h"
#include "game/menus/CKQ4MenuStatistic.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CText2d.h"

namespace
{
// In the order of the lines.
const Words k_aaLines[] = {{u"Place", u"Lieu"},
                           {u"Completed", u"Accompli"},
                           {u"Time played", u"Temps de jeu"},
                           {u"Pennies", u"Sous"},
                           {u"Scarecrows beaten", u"Épouvantails battus"},
                           {u"Larks freed in all", u"Alouettes, en tout"},
                           {u"Best combo", u"Meilleure série"},
                           {u"Fight gauge", u"Jauge de combat"},
                           {u"Chalk bags", u"Sacs de craie"},
                           {u"Health", u"Santé"},
                           {u"Pennies found", u"Sous trouvés"}};
static_assert(std::size(k_aaLines) == CKProfileSummary::k_LineCount);

void AddSummary(PageDraft& a_rPage, u32 a_ui32First)
{
    for (u32 line = a_ui32First; line < std::size(k_aaLines); ++line)
        a_rPage.AddFact(line, k_aaLines[line]);
}

void AddSlots(Screens& r)
{
    using Page = CKQ4MenuLoadSave;
    auto page = r.AddPage<Page>(Screen::k_LoadSave, {},
                                {.m_fWidth = 1.25f, .m_fRowStep = 0.098f, .m_afColumns = {0.37f, 0.76f}});
    page.AddTitle(Page::k_LoadTitle, {u"Load", u"Charger"});
    page.AddTitle(Page::k_SaveTitle, {u"Save", u"Sauver"});
    for (u8 slot = Page::k_FirstSlot; slot < Page::k_Back; ++slot)
    {
        const char16_t cNumber = char16_t(u'1' + slot);
        page.AddButton(slot, {std::u16string(u"Game ") + cNumber, std::u16string(u"Partie ") + cNumber});
    }
    page.AddBack(Page::k_Back, k_aBack);
    page.NextColumn();
    AddSummary(page, CKProfileSummary::k_Place);
    page.AddLine(Page::k_Hint)->m_pTextSource = r.AddWords({u"#$117# erases a game", u"#$117# efface une partie"});
}

void AddStatistics(Screens& r)
{
    using Page = CKQ4MenuStatistic;
    auto page = r.AddPage<Page>(Screen::k_Statistic, {u"Statistics", u"Statistiques"}, {.m_fWidth = 0.95f});
    AddSummary(page, CKProfileSummary::k_Completion);
    page.AddBack(Page::k_Back, k_aBack);
}
} // namespace

void AddProgressPages(Screens& r)
{
    AddSlots(r);
    AddStatistics(r);
}
