// Which pages and displays a level has.

#include "sample/sound/Sounds.h"
#include "sample/ui/Portraits.h"
#include "sample/ui/Screens.h"
#include "ui/CManager2d.h"
#include "ui/CMenuManager.h"
#include "ui/menu/CKMenuMessageBox.h"
#include "ui/widgets/CKInterfaceWidgetBase.h"

static void AddMenuMusic(World& a_rWorld, SampleLevel& a_rLevel)
{
    a_rLevel.m_pGameManager->m_pMenuSounds = Sounds(a_rWorld, a_rLevel).AddMenuMusic();
}

// Whoever still strikes as he did in play reads the question first. All buttons wait for the last one, which few
// questions show: so the others are there at once.
static void DelayAnswers(SampleLevel& a_rLevel)
{
    constexpr f32 k_fReads = 0.4f;
    a_rLevel.m_pManager2d->m_pMenuManager->m_pMessageBox->m_pScreen->m_Widgets.back()->SetAppearanceDelay(k_fReads);
}

void AddScreensOfMenus(World& a_rWorld, SampleLevel& a_rLevel)
{
    Screens screens(a_rWorld, a_rLevel, MakeLook(a_rWorld, a_rLevel));
    AddEntrants(a_rWorld, a_rLevel);
    AddEventTexts(a_rWorld, a_rLevel);
    AddFrontEnd(screens);
    AddOptions(screens);
    AddEventMenus(screens);
    AddAlbums(screens);
    AddProgressPages(screens);
    AddRecords(screens);
    AddSkills(screens);
    AddExtras(screens);
    AddGameTexts(a_rWorld, a_rLevel);
    AddMenuMusic(a_rWorld, a_rLevel);
}

void AddScreensOfPlay(World& a_rWorld, SampleLevel& a_rLevel)
{
    Screens screens(a_rWorld, a_rLevel, MakeLook(a_rWorld, a_rLevel));
    DelayAnswers(a_rLevel);
    AddEntrants(a_rWorld, a_rLevel);
    AddEventTexts(a_rWorld, a_rLevel);
    AddPauses(screens);
    AddOptions(screens);
    AddEventPages(screens);
    AddShop(screens);
    AddFades(a_rLevel);
    AddProgressPages(screens);
    AddRecords(screens);
    AddNewRecord(screens);
    AddSkills(screens);
    AddAdventureDisplays(screens);
    AddContestDisplays(screens);
    AddMusicDisplays(screens);
    AddCrowdDisplay(screens);
    AddGameTexts(a_rWorld, a_rLevel);
    AddMenuMusic(a_rWorld, a_rLevel);
}
