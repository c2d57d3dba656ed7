// What this game adds to play and pause.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKTimer.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

#include <optional>

// A page that somebody has asked for opens the pause by itself.
static std::optional<Screen::Id> FindRequestedPage(const CKQ4GameManager& a_rGame)
{
    using enum CKQ4GameManager::GameFlag;
    constexpr std::pair<CKQ4GameManager::GameFlag, Screen::Id> k_aPages[] = {{k_EventResult, Screen::k_Series},
                                                                             {k_ChoosingHero, Screen::k_Character},
                                                                             {k_Shopping, Screen::k_Shop},
                                                                             {k_Explaining, Screen::k_Explanation},
                                                                             {k_AttemptResult, Screen::k_RecordInfo}};
    for (const auto& [eFlag, eScreen] : k_aPages)
        if (a_rGame.HasFlag(eFlag))
            return eScreen;
    return std::nullopt;
}

u8 CKQ4GameManager::GetPausePage() const
{
    if (const std::optional<Screen::Id> requested = FindRequestedPage(*this))
        return *requested;
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    const bool bContest = pHeroes && pHeroes->IsEventMode() && m_Screens.GetMenu(Screen::k_PauseVarnith);
    return bContest ? u8(Screen::k_PauseVarnith) : Super::GetPausePage();
}

u8 CKQ4GameManager::RunPlay(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    const u8 ui8Next = Super::RunPlay(a_pTimer, a_ePhase, a_ui8Other);
    if (a_ePhase == CKStatePhase::Enter)
    {
        ClearPauseRequests();
        SetFlag(k_NewGame, false);
        SetFlag(k_LoadGame, false);
        SetFlag(k_SaveAnywhere, true);
    }
    if (a_ePhase == CKStatePhase::Update && a_pTimer->IsRunning())
        UpdateScore(a_pTimer->FrameTime());
    if (a_ePhase != CKStatePhase::Update || ui8Next != k_Play || !a_pTimer->IsRunning())
        return ui8Next;
    SendRequestedEvents();
    if (std::exchange(m_bSecondPadGone, false))
        AskSecondPadBack();
    m_bSecondPlayerPause = m_bTwoPlayers && IsPausePressed(1);
    const bool bWanted = m_bSecondPlayerPause || FindRequestedPage(*this);
    return bWanted && m_Screens.HasScreen(GetPausePage()) ? k_Pause : k_Play;
}

void CKQ4GameManager::SendRequestedEvents()
{
    using Lists = CKContestData;
    for (const auto& [eFlag, eList] : {std::pair{k_FirstRequest, Lists::k_FirstRequest},
                                       {k_SecondRequest, Lists::k_SecondRequest},
                                       {k_ContestOver, Lists::k_ContestOver},
                                       {k_SeriesOver, Lists::k_SeriesOver}})
        if (HasFlag(eFlag))
        {
            SetFlag(eFlag, false);
            m_Contests.m_aGameEventLists[eList].Send(this);
        }
}

// The pages of the contests only say what is to come.
static void FollowContestPages(CKQ4GameManager& a_rGame)
{
    constexpr u8 k_ui8SeriesMenu = CKQ4GameManager::k_ui32EventCount; // has chosen no contest yet
    const CKGrpQ4Hero* pHeroes = a_rGame.GetHeroGroup();
    const u8 ui8Event = a_rGame.m_ui8CurrentEvent;
    if (pHeroes && pHeroes->IsEventMode() && a_rGame.HasFlag(CKQ4GameManager::k_EventResult) &&
        ui8Event != k_ui8SeriesMenu)
        a_rGame.m_bRestartPending = true;
    if (a_rGame.HasFlag(CKQ4GameManager::k_EventChosen) && ui8Event < CKQ4GameManager::k_ui32EventCount)
        a_rGame.m_Contests.m_aEventTriggerLists[ui8Event].Send(&a_rGame);
    a_rGame.SetFlag(CKQ4GameManager::k_EventChosen, false);
}

u8 CKQ4GameManager::RunPause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    const u8 ui8Next = Super::RunPause(a_pTimer, a_ePhase, a_ui8Other);
    if (a_ePhase == CKStatePhase::Leave)
    {
        FollowContestPages(*this);
        ClearPauseRequests();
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
            if (CKHeroAccess* pHero = i != a_ui8Hero ? pHeroes->GetHero(i) : nullptr)
                pHero->SetModelHidden(*this, true);
    RequestPhase(k_KnockOut);
}

// The level begins again when it is over, with the heroes as they were.
u8 CKQ4GameManager::RunKnockOut(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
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

void CKQ4GameManager::ClearPauseRequests()
{
    for (const GameFlag eFlag : {k_EventResult, k_ChoosingHero, k_Shopping, k_Explaining, k_AttemptResult})
        SetFlag(eFlag, false);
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
