#include "tools/soak/Tour.h"

#include "core/CKYellowPages.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameState.h"

#include <algorithm>

// In the middle of a frame, or of a change, nobody could choose anything.
static bool MayLeave(const CKQ4GameManager& a_rGame)
{
    return !Pages().m_pGameLoop->m_bInBlockedFrame && !Pages().m_pGameLoop->m_bFirstFramePending &&
           !a_rGame.HasPendingRequest() && a_rGame.m_i32NumNextLevel == CKGameManagerBase::k_i32NoLevel;
}

void Tour::Act(f32 a_fSeconds, bool a_bStuck)
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || (m_fLeft -= a_fSeconds) > 0.0f || a_bStuck || !MayLeave(*pGame))
        return;
    if (pGame->GetPhase() == CKQ4GameManager::k_FrontEnd)
        VisitNext();
    else if (pGame->GetPhase() == CKQ4GameManager::k_Play)
    {
        pGame->ReturnToStartLevel();
        StayFor(m_fLongestVisit * 0.2f);
    }
}

void Tour::VisitNext()
{
    constexpr std::size_t k_MostVisits = 3; // in a round, to levels with as many places
    if (m_ai32Levels.empty())
    {
        for (const CKGameLevel* pLevel : Pages().m_pGameManager->m_pGameStructure->m_Levels)
            m_ai32Levels.insert(m_ai32Levels.end(),
                                std::clamp(pLevel->m_SpawnPoints.size(), std::size_t(1), k_MostVisits),
                                pLevel->m_i32LevelNumber);
        std::ranges::shuffle(m_ai32Levels, m_Random);
    }
    StayFor(m_fLongestVisit);
    if (CKGameState* pPlace = DrawPlace())
        Begin(*pPlace);
}

// Null: the menus are what is visited.
CKGameState* Tour::DrawPlace()
{
    const i32 i32Level = m_ai32Levels.back();
    m_ai32Levels.pop_back();
    std::vector<CKGameState*> apPlaces;
    if (i32Level != Pages().m_pGameManager->m_i32NumCurrentLevel)
        std::ranges::copy_if(Pages().m_pGameManager->m_pGameStructure->m_GameStates, std::back_inserter(apPlaces),
                             [=](const CKGameState* a_pState)
                             {
                                 const CKGameSpawnPoint* pPlace = a_pState->m_pSpawnPoint;
                                 return pPlace && pPlace->GetLevel()->m_i32LevelNumber == i32Level;
                             });
    return apPlaces.empty() ? nullptr : apPlaces[Draw(apPlaces.size())];
}

void Tour::Begin(CKGameState& a_rPlace)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    std::fprintf(m_pDiary, "-------- to %s in level %d\n", a_rPlace.m_pSpawnPoint->m_sName.c_str(),
                 a_rPlace.m_pSpawnPoint->GetLevel()->m_i32LevelNumber);
    rGame.ForgetGame();
    if (!BeginEvent(a_rPlace))
    {
        rGame.SetFlag(CKQ4GameManager::k_StoryGame, true);
        rGame.BeginNewGame();
        a_rPlace.RestoreStates();
        if (const auto* pState = CastTo<CKQ4GameState>(&a_rPlace))
            pState->MergeProgressIntoProfile();
    }
    rGame.SetPlayerCount(Draw(4) > 0 ? 2 : 1);
    rGame.GoToGameStructure(*a_rPlace.m_pSpawnPoint);
}

// Now and then a story leads there, too.
bool Tour::BeginEvent(CKGameState& a_rPlace)
{
    constexpr u32 k_ui32Heroes = 12, k_ui32Difficulties = 3;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const auto& rapPlaces = rGame.m_Contests.m_apEventRefsA;
    const auto event = std::ranges::find(rapPlaces, a_rPlace.m_pSpawnPoint);
    if (event == rapPlaces.end() || Draw(4) == 0)
        return false;
    const u32 ui32First = Draw(k_ui32Heroes);
    rGame.SetFlag(CKQ4GameManager::k_EventGame, true);
    rGame.m_EventWay.Choose(u8(event - rapPlaces.begin()));
    rGame.m_EventWay.SetHeroes(u8(ui32First), u8((ui32First + 1 + Draw(k_ui32Heroes - 1)) % k_ui32Heroes));
    rGame.m_EventWay.SetDifficulty(u8(Draw(k_ui32Difficulties)));
    return true;
}
