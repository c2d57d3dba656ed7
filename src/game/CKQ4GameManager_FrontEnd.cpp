// The start level: choosing a language, the title, and the menus from which games begin and go on.

#include "core/CKFileManager.h"
#include "core/CKSaveDevice.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameState.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameStructure.h"
#include "game/progress/CKQ4Player.h"
#include "render/CKVideoPlayerBase.h"

#include <algorithm>

// Each of these pages says when it is done. Without it, there is nothing to wait for.
u8 CKQ4GameManager::RunPageOf(u8 a_ui8Phase, CKStatePhase a_ePhase, u8 a_ui8Screen, u8 a_ui8NextPhase)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetFlag(k_MenuDone, false);
        RequestScreen(a_ui8Screen);
    }
    else if (a_ePhase == CKStatePhase::Leave)
        RequestScreen(Screen::k_InPlay);
    return HasFlag(k_MenuDone) || !m_Screens.HasScreen(a_ui8Screen) ? a_ui8NextPhase : a_ui8Phase;
}

u8 CKQ4GameManager::RunLanguageChoice(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave && Pages().m_pFileManager->m_pSaveDevice->HasFile())
        m_SavedGames.RequestOptionSave(true); // the page puts the choice into force when it goes
    return RunPageOf(k_LanguageChoice, a_ePhase, Screen::k_Language, k_OpeningFilm);
}

u8 CKQ4GameManager::RunTitle(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter && m_pCurrentVideo)
        m_pCurrentVideo->Stop();
    return RunPageOf(k_Title, a_ePhase, Screen::k_PressStart, k_FrontEnd);
}

u8 CKQ4GameManager::RunFrontEnd(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_bSecondPlayerPause = false;
        SetFlag(k_ProfileLoadRequested, false);
        ForgetPlaceInMenus();
        RequestScreen(GetFrontPage());
    }
    else if (a_ePhase == CKStatePhase::Leave)
        RequestScreen(Screen::k_InPlay);
    else if (!m_bGameBegun && HasFlag(k_ProfileLoadRequested))
    {
        SetFlag(k_ProfileLoadRequested, false);
        m_SavedGames.Load();
    }
    UpdateMenuMusic(a_ePhase != CKStatePhase::Leave && IsInMenu() && GetScreen() != Screen::k_Language);
    return k_FrontEnd;
}

// Where the player comes from.
u8 CKQ4GameManager::GetFrontPage()
{
    const u8 ui8Page = !m_bGameBegun   ? Screen::k_Main_PC
                       : IsStoryGame() ? Screen::k_Story
                       : IsEventGame() ? Screen::k_VarnithTest
                                       : Screen::k_Chapter;
    return m_Screens.HasScreen(ui8Page) ? ui8Page : u8(Screen::k_Main_PC);
}

// No story goes on in the menus.
void CKQ4GameManager::ForgetPlaceInMenus()
{
    const CKGameSpawnPoint* pPlace = GetCurrentSpawnPoint();
    if (pPlace && pPlace->GetLevel() == m_pStartLevel)
        m_pGameStructure->SetCurrentSpawnPoint(nullptr);
}

// The first place outside the menus, and what is done when a story begins there.
const CKGameState* CKQ4GameManager::FindStoryBeginning() const
{
    const auto isOutside = [this](const CKGameState* a_pState)
    { return a_pState->m_pSpawnPoint && a_pState->m_pSpawnPoint->GetLevel() != m_pStartLevel; };
    const auto& rapStates = m_pGameStructure->m_GameStates;
    const auto state = std::ranges::find_if(rapStates, isOutside);
    return state != rapStates.end() ? *state : nullptr;
}

void CKQ4GameManager::ForgetGame()
{
    m_bGameBegun = false;
    SetPlayerCount(1);
    m_EventWay.SetHeroes(0, 1);
    m_EventWay.ForgetStandings();
    for (const GameFlag eFlag : {k_StoryGame, k_EventGame, k_NewGame, k_LoadGame, k_SaveAnywhere})
        SetFlag(eFlag, false);
}

void CKQ4GameManager::BeginNewGame()
{
    m_SavedGames.ResetSaveState();
    SetFlag(k_EventGame, false);
    m_bGameBegun = true;
    m_i32ChosenSaveSlot = CKSavedGames::k_i32NoSlot;
    if (auto* pStructure = CastTo<CKQ4GameStructure>(m_pGameStructure))
        pStructure->ResetCurrent();
    PlayMenuVideo(0);

    CKQ4Player& rPlayer = *GetCurrentPlayer();
    if (const CKGameState* pBeginning = FindStoryBeginning(); pBeginning && rPlayer.m_pProfileData)
        rPlayer.m_pProfileData->CopyFrom(*pBeginning);
    m_pGameStructure->RestorePlayerState(rPlayer);
    GetCopyPlayer()->CopyFrom(rPlayer);
}
