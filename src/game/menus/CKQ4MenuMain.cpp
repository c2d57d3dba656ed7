#include "game/menus/CKQ4MenuMain.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "input/CKInput.h"
#include "render/CKVideoPlayerBase.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuMain> s_Descriptor;

CKQ4MenuMain::CKQ4MenuMain(u8 a_ui8Screen) : CKClass({.m_ui8Screen = a_ui8Screen}) {}

void CKQ4MenuMain::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        CKQ4GameManager::Get()->ForgetGame();
    else if (a_ePhase == CKStatePhase::Update)
        FollowFilm();
}

CKVideoPlayerBase* CKQ4MenuMain::FindFilm() const
{
    const auto* pButton = CastTo<CKInterfaceButton>(GetWidget(k_Film));
    if (!pButton)
        return nullptr;
    const auto& raFilms = pButton->m_aStates[CKInterfaceButton::k_Pressed].m_Actions.m_aFilms;
    return raFilms.empty() ? nullptr : raFilms.front().m_pPlayer;
}

// The page is deaf while it plays.
void CKQ4MenuMain::FollowFilm()
{
    if ((m_ui32Flags & k_Deaf) == 0)
        return;
    CKVideoPlayerBase* pFilm = FindFilm();
    if (!pFilm || !pFilm->IsPlaying())
    {
        ReplayCurrentVideo();
        m_ui32Flags &= ~k_Deaf;
    }
    else if (CKQ4GameManager::Get()->IsMenuActionHeld())
    {
        pFilm->Stop();
        Pages().m_pInput->ClearInputStates();
    }
}

void CKQ4MenuMain::BeginNewGame()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetFlag(CKQ4GameManager::k_StoryGame, true);
    rGame.SetFlag(CKQ4GameManager::k_NewGame, true);
    rGame.BeginNewGame();
    rGame.RequestSaveIfAllowed(true, false);
}

void CKQ4MenuMain::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.ForgetGame();
    switch (a_ui8Widget)
    {
    case k_NewGame:
        BeginNewGame();
        break;
    case k_LoadGame: // the front end does it with the next frame
        for (const auto eFlag :
             {CKQ4GameManager::k_StoryGame, CKQ4GameManager::k_LoadGame, CKQ4GameManager::k_ProfileLoadRequested})
            rGame.SetFlag(eFlag, true);
        break;
    case k_Options:
        rGame.RequestScreen(Screen::k_OptionOutGamePC);
        break;
    case k_Contests:
        rGame.SetFlag(CKQ4GameManager::k_EventGame, true);
        break;
    case k_Film:
        if (const CKVideoPlayerBase* pFilm = FindFilm(); pFilm && pFilm->IsPlaying())
        {
            StopCurrentVideo();
            m_ui32Flags |= k_Deaf;
        }
        Pages().m_pInput->ClearInputStates();
        break;
    case k_Quit:
        if (rGame.Confirm(GameText::AskQuit))
            rGame.RequestQuit();
        break;
    default:
        break;
    }
}
