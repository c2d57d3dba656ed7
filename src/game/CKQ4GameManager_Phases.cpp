// What this game adds to play and pause.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/StoryTurns.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"

#include <algorithm>

// Of several, the first one of these.
bool CKQ4GameManager::OpenInPause(u8 a_ui8Screen, u32 a_ui32Player)
{
    constexpr u8 k_aui8Order[] = {Screen::k_Series,     Screen::k_Character,      Screen::k_Shop, Screen::k_Explanation,
                                  Screen::k_RecordInfo, Screen::k_SeriesProgress, k_ui8AnyPage};
    if (!m_Screens.HasScreen(a_ui8Screen))
        return false;
    if (std::ranges::find(k_aui8Order, a_ui8Screen) > std::ranges::find(k_aui8Order, m_ui8PausePage))
        return true;
    m_ui8PausePage = a_ui8Screen;
    m_ui32PausePlayer = StoryTurns::Get(*this).value_or(a_ui32Player);
    return true;
}

u8 CKQ4GameManager::GetPausePage() const
{
    if (m_ui8PausePage != k_ui8AnyPage)
        return m_ui8PausePage;
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    return pHeroes && pHeroes->IsEventMode() ? u8(Screen::k_PauseVarnith) : Super::GetPausePage();
}

u8 CKQ4GameManager::RunPlay(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    const u8 ui8Next = Super::RunPlay(a_pTimer, a_ePhase, a_ui8Other);
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_ui8PausePage = k_ui8AnyPage;
        SetFlag(k_NewGame, false);
        SetFlag(k_LoadGame, false);
        SetFlag(k_SaveAnywhere, true);
    }
    if (a_ePhase == CKStatePhase::Update && a_pTimer->IsRunning())
        UpdateScore(a_pTimer->FrameTime());
    if (a_ePhase != CKStatePhase::Update || ui8Next != k_Play || !a_pTimer->IsRunning())
        return ui8Next;
    m_EventWay.TellScripts();
    if (std::exchange(m_bSecondPadGone, false) && m_bTwoPlayers && !Pages().m_pInput->GetPad(1).m_bConnected)
        AskSecondPadBack();
    const bool bWanted = m_ui8PausePage != k_ui8AnyPage;
    m_bSecondPlayerPause = bWanted ? m_ui32PausePlayer == 1 : HasSecondPlayer() && IsPausePressed(1);
    return (bWanted || m_bSecondPlayerPause) && m_Screens.HasScreen(GetPausePage()) ? k_Pause : k_Play;
}

u8 CKQ4GameManager::RunPause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    const u8 ui8Next = Super::RunPause(a_pTimer, a_ePhase, a_ui8Other);
    if (a_ePhase == CKStatePhase::Leave)
    {
        m_EventWay.OnPauseOver();
        m_ui8PausePage = k_ui8AnyPage;
        m_bSecondPlayerPause = false;
    }
    UpdateMenuMusic(a_ePhase != CKStatePhase::Leave);
    return ui8Next;
}

void CKQ4GameManager::SetEntrySequence(u8 a_ui8Variant, u8 a_ui8Hero)
{
    m_eKnockOutCause = a_ui8Variant == CKKnockOut::k_Beaten ? CKKnockOut::k_Beaten : CKKnockOut::k_Swallowed;
    m_ui8DownedHero = a_ui8Hero;
    if (const CKGrpQ4Hero* pHeroes = GetHeroGroup())
        for (u8 i = 0; i < CKKnockOut::k_HeroCount; ++i)
            if (CKHeroAccess* pHero = pHeroes->GetHero(i))
                pHero->SetModelHidden(*this, i != a_ui8Hero);
    RequestPhase(k_KnockOut);
}

// The level begins again when it is over, with the heroes as they were.
u8 CKQ4GameManager::RunKnockOut(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        Pages().m_pInput->EnableControlGroup(k_MenuControls, true); // keys held since before don't skip it
        const CKGrpQ4Hero* pHeroes = GetHeroGroup();
        if (CKHeroAccess* pHero = pHeroes ? pHeroes->GetHero(m_ui8DownedHero) : nullptr)
            m_KnockOut.Begin(*this, *pHero, m_eKnockOutCause);
    }
    else if (a_ePhase == CKStatePhase::Leave)
    {
        m_KnockOut.End(*this);
        GetCurrentPlayer()->RefillHealth();
    }
    else if (!m_KnockOut.Update(*a_pTimer, IsAnyMenuActionPressed()))
        return k_NoPhase;
    return k_KnockOut;
}

void CKQ4GameManager::UpdateMenuMusic(bool a_bOn)
{
    CKSound* pMusic = GetListItem(m_pMenuSounds, 0);
    if (!pMusic || pMusic->IsPlaying() == a_bOn)
        return;
    if (!a_bOn)
        return pMusic->Stop(false);
    pMusic->SetLoop(true);
    pMusic->SetPanMode(true);
    pMusic->Play();
}
