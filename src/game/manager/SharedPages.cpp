#include "game/manager/SharedPages.h"

#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/StoryTurns.h"
#include "ui/movie/CKFlashManager.h"

#include <algorithm>

bool IsResultShared(const CKQ4GameManager& a_rGame)
{
    const CKEventWay& rWay = a_rGame.m_EventWay;
    return rWay.GetResults().AreShown() && !rWay.HasEvent() && StoryTurns::Get(a_rGame);
}

// In the story, also from a chapter: of contests, who takes part, and moves for sale. Either of them has come to it.
static bool IsListShared(const CKQ4GameManager& a_rGame)
{
    constexpr u8 k_aui8Lists[] = {Screen::k_Series, Screen::k_Character, Screen::k_Shop};
    return std::ranges::count(k_aui8Lists, a_rGame.GetScreen()) > 0 && !a_rGame.IsEventGame();
}

bool IsForBoth(const CKQ4GameManager& a_rGame)
{
    const bool bPlays = a_rGame.GetPhase() == CKQ4GameManager::k_Play;
    const bool bPausedByGame = !bPlays && !a_rGame.IsWantedInPause(Screen::k_InPlay); // for a page of its own
    const bool bAsked = Pages().m_pFlashManager->m_bModal && (bPlays || bPausedByGame);
    return bAsked || (bPlays && !a_rGame.IsInMenu()) || IsResultShared(a_rGame) || IsListShared(a_rGame);
}
