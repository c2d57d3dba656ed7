#include "game/menus/CKQ4MenuPauseStory.h"
#include "sample/ui/Screens.h"

static void AddStoryPause(Screens& r)
{
    using Page = CKQ4MenuPauseStory;
    auto page = r.AddPage<Page>(Screen::k_PauseStory, {u"Pause", u"Pause"});
    page.AddButton(Page::k_Alone, {u"Continue", u"Continuer"});
    page.AddButton(Page::k_TwoPlayers, {u"Continue with a friend", u"Continuer \u00E0 deux"});
    page.AddButton(Page::k_Options, {u"Options", u"Options"});
    page.AddButton(Page::k_StartAgain, {u"Start again", u"Recommencer"});
    page.AddButton(Page::k_Leave, {u"Leave the level", u"Quitter le niveau"});
}

void AddPauses(Screens& r)
{
    AddStoryPause(r);
}

void AddScreensOfPlay(World& a_rWorld, SampleLevel& a_rLevel)
{
    Screens screens(a_rWorld, a_rLevel, PaintLook(a_rLevel));
    AddPauses(screens);
    AddContestDisplays(screens);
}
