// What the program is doing: play and pause, and how one becomes the other.

#include "audio/CKSoundManager.h"
#include "core/CKClock.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKPlayerBase.h"
#include "engine/CLocManager.h"
#include "game/CKCommonGameManager.h"
#include "input/CKInput.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CVideoManager.h"
#include "script/CKSrvCinematic.h"

const std::array<CKCommonGameManager::Phases::Handler, CKCommonGameManager::k_KnockOut + 1>
    CKCommonGameManager::k_apPhases = {
        &CKCommonGameManager::Stay,           &CKCommonGameManager::RunBoot,  &CKCommonGameManager::RunLanguageChoice,
        &CKCommonGameManager::RunOpeningFilm, &CKCommonGameManager::RunTitle, &CKCommonGameManager::RunFrontEnd,
        &CKCommonGameManager::RunPlay,        &CKCommonGameManager::RunPause, &CKCommonGameManager::RunKnockOut,
};

static bool IsFilmPlaying()
{
    const CVideoManager* pVideoManager = Pages().m_pVideoManager;
    return pVideoManager && pVideoManager->IsAnyVideoPlaying();
}

void CKCommonGameManager::RequestPhase(u8 a_ui8Phase)
{
    m_ui8RequestedPhase = a_ui8Phase;
}

void CKCommonGameManager::UpdatePhase(const CKTimer& a_rTimer)
{
    const u8 ui8Requested = std::exchange(m_ui8RequestedPhase, k_ui8NoState);
    if (ui8Requested != k_ui8NoState && ui8Requested != GetPhase())
        m_Phases.SwitchTo(ui8Requested, &a_rTimer);
    const bool bDown = GetPhase() == k_KnockOut;
    m_Phases.Update(a_rTimer);
    if (bDown && GetPhase() == k_NoPhase)
        RestartHere();
}

void CKCommonGameManager::UpdateHudAllowed(const CKTimer& a_rTimer)
{
    const CKSrvCinematic* pCinematic = Pages().m_pSrvCinematic;
    m_bHudAllowed =
        GetPhase() == k_Play && a_rTimer.IsRunning() && !IsFilmPlaying() && !(pCinematic && pCinematic->HidesHud());
}

// The saved options have been read with the first frame.
u8 CKCommonGameManager::RunBoot(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Update || m_bBooting || Pages().m_pGameLoop->m_bFirstFramePending)
        return k_Boot;
    const bool bKnowsLanguage = m_Options.m_i32SavedLanguage != CKOptionsEditor::k_i32NoLanguage;
    return bKnowsLanguage || Pages().m_pLocManager->m_ai32LanguageCodes.size() < 2 ? k_OpeningFilm : k_LanguageChoice;
}

u8 CKCommonGameManager::RunLanguageChoice(const CKTimer*, CKStatePhase, u8)
{
    return k_OpeningFilm;
}

u8 CKCommonGameManager::RunOpeningFilm(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (!m_pIntroVideo)
        return k_Title;
    if (a_ePhase == CKStatePhase::Enter)
        m_pIntroVideo->Play();
    else if (a_ePhase == CKStatePhase::Leave || IsMenuActionHeld())
    {
        m_pIntroVideo->Stop();
        Pages().m_pInput->ClearInputStates(); // the same key would leave the title
    }
    return m_pIntroVideo->IsPlaying() ? k_OpeningFilm : k_Title;
}

u8 CKCommonGameManager::RunTitle(const CKTimer*, CKStatePhase, u8)
{
    return k_FrontEnd;
}

u8 CKCommonGameManager::RunFrontEnd(const CKTimer*, CKStatePhase, u8)
{
    return k_FrontEnd;
}

bool CKCommonGameManager::IsPausePressed(u32 a_ui32Player) const
{
    constexpr u8 k_ui8Pressed = 255;
    const bool bPressed = GetPlayerActionState(GameAction::k_Pause, a_ui32Player) == k_ui8Pressed;
    return bPressed && !HasPendingRequest() && !IsFilmPlaying();
}

u8 CKCommonGameManager::RunPlay(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_Pointers.Hide();
    if (a_ePhase != CKStatePhase::Update || !a_pTimer->IsRunning())
        return k_Play;
    GetCurrentPlayer()->m_fPlayTime += a_pTimer->FrameTime();
    m_Screens.StepDisplays(); // hidden ones too: what they count goes on
    return IsPausePressed(0) && m_Screens.HasScreen(GetPausePage()) ? k_Pause : k_Play;
}

// It lasts as long as a page is shown.
u8 CKCommonGameManager::RunPause(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    CKAudioDevice& rAudioDevice = Pages().m_pSoundManager->m_AudioDevice;
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_ui32SavedAudioEffect = rAudioDevice.GetOutputEffect();
        rAudioDevice.SelectOutputEffect(0);
        FreezeWorld();
        if (m_pPauseOverlay && m_pPauseFx)
        {
            m_pPauseOverlay->StartFromData(*m_pPauseFx);
            m_pPauseOverlay->SetOn(true);
        }
        LetDriveMenus(m_bSecondPlayerPause ? 1 : 0);
        RequestScreen(GetPausePage());
    }
    else if (a_ePhase == CKStatePhase::Update)
    {
        PlacePointer(m_bSecondPlayerPause ? 1 : 0);
        return IsInMenu() ? k_Pause : k_Play;
    }
    else
    {
        if (m_pPauseOverlay)
            m_pPauseOverlay->SetOn(false);
        m_Pointers.Reset();
        UnfreezeWorld();
        rAudioDevice.SelectOutputEffect(m_ui32SavedAudioEffect);
        RequestScreen(Screen::k_InPlay);
    }
    return k_Pause;
}
