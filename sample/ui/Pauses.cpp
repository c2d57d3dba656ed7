#include "game/menus/CKQ4MenuPauseStory.h"
#include "input/CKInputActions.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"

static void AddStoryPause(Screens& r)
{
    using Page = CKQ4MenuPauseStory;
    auto page = r.AddPage<Page>(Screen::k_PauseStory, {u"Pause", u"Pause"}, {.m_fRowStep = 0.088f});
    page.AddButton(Page::k_Alone, {u"Continue alone", u"Continuer seul"});
    page.AddButton(Page::k_TwoPlayers, {u"Continue as two", u"Continuer à deux"});
    page.AddDoor(Page::k_Statistic, {u"Statistics", u"Statistiques"}, Screen::k_Statistic);
    page.AddDoor(Page::k_Skills, {u"Moves", u"Coups"}, Screen::k_Skill);
    page.AddDoor(Page::k_Records, {u"Records", u"Records"}, Screen::k_Record);
    page.AddButton(Page::k_Options, {u"Options", u"Options"});
    page.AddButton(Page::k_StartAgain, {u"Start again", u"Recommencer"});
    page.AddButton(Page::k_Leave, {u"Leave the level", u"Quitter le niveau"});
    page.AddKey(Page::k_Continue, MenuAction::k_Back);
    page.AddKey(Page::k_PauseAgain, MenuAction::k_Start)->m_aStates[CKInterfaceButton::k_Pressed].m_aui8Screens = {
        Screen::k_InPlay};
}

// The world lies in the dusk behind a pause.
static void AddDusk(SampleLevel& a_rLevel)
{
    CKQ4GameManager& rGame = *a_rLevel.m_pGameManager;
    rGame.m_pPauseOverlay = a_rLevel.New<CColorizedScreenFx>();
    a_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*rGame.m_pPauseOverlay);
    CColorizedScreenData& rDusk = *(rGame.m_pPauseFx = a_rLevel.New<CColorizedScreenData>());
    rDusk.m_ColorA = {40, 28, 52, 0};
    rDusk.m_ColorB = {40, 28, 52, 110};
    rDusk.m_fTimeThere = 0.25f;
    rDusk.m_eFade = CColorizedScreenFx::Fade::There;
    rDusk.m_ui8Flags = CColorizedScreenData::k_IgnoresPause | CColorizedScreenData::k_StaysOn;
}

void AddPauses(Screens& r)
{
    AddStoryPause(r);
    AddDusk(r.m_rLevel);
}
