#include "game/manager/SharedPages.h"

#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/StoryTurns.h"
#include "ui/movie/CKFlashManager.h"

bool IsResultShared(const CKQ4GameManager& a_rGame)
{
    const CKEventWay& rWay = a_rGame.m_EventWay;
    return rWay.GetResults().AreShown() && !rWay.HasEvent() && StoryTurns::Get(a_rGame);
}

// In the story, also from a chapter: of contests, and of who takes part. Either of them has come to it.
static bool IsListShared(const CKQ4GameManager& a_rGame)
{
    const u8 ui8Screen = a_rGame.GetScreen();
    return (ui8Screen == Screen::k_Series || ui8Screen == Screen::k_Character) && !a_rGame.IsEventGame();
}

bool IsForBoth(const CKQ4GameManager& a_rGame)
{
    const bool bPlays = a_rGame.GetPhase() == CKQ4GameManager::k_Play;
    const bool bPausedByGame = !bPlays && !a_rGame.IsWantedInPause(Screen::k_InPlay); // for a page of its own
    const bool bAsked = Pages().m_pFlashManager->m_bModal && (bPlays || bPausedByGame);
    return bAsked || (bPlays && !a_rGame.IsInMenu()) || IsResultShared(a_rGame) || IsListShared(a_rGame);
}
