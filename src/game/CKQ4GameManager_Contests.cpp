// What frames a contest: its explanation, a scene, the goal, the result, and the next attempt against somebody else.

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "core/CKText.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "render/CColorizedScreenFx.h"
#include "script/CKSrvCinematic.h"
#include "ui/CManager2d.h"

#include <algorithm>

// Each attempt begins with a restart, which has to be over.
static bool IsLevelReady(const CKQ4GameManager& a_rGame)
{
    return !a_rGame.m_bRestartPending && !Pages().m_pGameLoop->m_bFirstFramePending;
}

void CKQ4GameManager::RunEventStep()
{
    const auto* pCentre = GetHud<CKQ4InGameVarnithCenter>(Display::k_EventCentre);
    switch (m_ui8EventEndStep)
    {
    case k_EventBegins:
        return IsLevelReady(*this) ? BeginEvent() : void();
    case k_EventExplained:
        m_ui8Attempt = 0;
        m_ui8EventEndStep = k_EventStarting;
        if (m_pEventEndOverlay && m_pEventEndFx)
        {
            m_pEventEndOverlay->StartFromData(*m_pEventEndFx);
            m_pEventEndOverlay->SetOn(true);
        }
        return;
    case k_EventStarting:
        return IsLevelReady(*this) ? StartEventScene() : void();
    case k_EventCinematicOver:
        m_ui8EventEndStep = IsEventGame() ? k_EventReady : k_EventGoal;
        return;
    case k_EventGoal:
        return IsLevelReady(*this) ? TellGoal() : void();
    case k_EventReady:
        return PrepareContest();
    case k_EventWinnerShown:
        if (IsEventGame() || !pCentre || !pCentre->IsMessageShown())
            m_ui8EventEndStep = !IsEventGame() && m_ui8Winner != 0 ? k_EventLost : k_EventAttemptOver;
        return;
    case k_EventAttemptOver:
        SetFlag(k_OneResult, false);
        m_ui8EventEndStep =
            OpenEventPage(k_AttemptResult, Screen::k_RecordInfo) ? k_EventResultShown : k_EventResultSeen;
        return;
    case k_EventResultSeen:
        if (!IsEventGame()) // there, the pages lead on
            m_ui8EventEndStep = k_EventNextAttempt;
        return;
    case k_EventNextAttempt:
        return BeginNextAttempt();
    case k_EventLost:
        return EndLostEvent();
    case k_EventEnds:
        m_ui8EventEndStep = k_NoEventStep;
        if (IsEventGame() || m_ui8CurrentEvent == k_ui8NoEvent)
            return;
        m_bRestoreTwoPlayers = true;
        m_ui8Difficulty = m_ui8SavedDifficulty;
        return;
    default:
        return;
    }
}

// In play it opens the pause. False: the level doesn't have it, and nobody waits for it.
bool CKQ4GameManager::OpenEventPage(GameFlag a_eFlag, u8 a_ui8Screen)
{
    if (!m_Screens.HasScreen(a_ui8Screen))
        return false;
    SetFlag(a_eFlag, true);
    RequestScreen(a_ui8Screen);
    return true;
}

void CKQ4GameManager::SetEventPlace(u8 a_ui8Event)
{
    if (CKGameSpawnPoint* pPlace = GetListItem(m_Contests.m_apEventRefsA, a_ui8Event))
        m_pGameStructure->SetCurrentSpawnPoint(pPlace);
}

// The level begins anew, and the event with it.
void CKQ4GameManager::StartEvent(bool a_bExplained)
{
    const CKGameSpawnPoint* pPlace = GetCurrentSpawnPoint();
    const CKGameLevel* pLevel = pPlace ? pPlace->GetLevel() : nullptr;
    if (pLevel && pLevel->m_i32LevelNumber != m_i32NumCurrentLevel)
        return GoToCurrentTarget();
    RestartLevel();
    m_ui8EventEndStep = a_bExplained ? k_EventExplained : k_EventBegins;
}

void CKQ4GameManager::BeginEvent()
{
    if (HasFlag(k_ChoosingHero)) // first
        return;
    m_ui8SavedDifficulty = m_ui8Difficulty;
    m_ui8EventEndStep = OpenEventPage(k_Explaining, Screen::k_Explanation) ? k_EventExplaining : k_EventExplained;
}

void CKQ4GameManager::StartEventScene()
{
    if (m_pEventEndOverlay)
        m_pEventEndOverlay->SetOn(false);
    CKCinematicScene* pScene = GetListItem(m_Contests.m_apEventCinematics, m_ui8CurrentEvent);
    m_ui8EventEndStep = k_EventCinematic; // it may be over at once
    if (!Pages().m_pSrvCinematic || !Pages().m_pSrvCinematic->StartScene(pScene))
        m_ui8EventEndStep = k_EventGoal;
}

static void FillIn(std::u16string& a_rsText, const char* a_szName, f32 a_fValue)
{
    std::array<char, 32> aValue;
    FormatBounded(aValue, "%.0f", f64(a_fValue));
    a_rsText.resize(WStrLen(a_rsText.c_str()) + aValue.size()); // room for it, and for the end
    WStrReplace(a_rsText, a_szName, aValue.data());
}

// What has to be reached in a story's contest. The last one has no attempts, and no second player.
void CKQ4GameManager::TellGoal()
{
    constexpr u32 k_ui32FirstTitle = 18;
    constexpr u32 k_ui32FirstGoal = 4; // in the contest's own texts
    m_ui8EventEndStep = k_EventReady;
    if (IsEventGame())
        return;
    m_ui8Difficulty = 0;
    if (m_ui8CurrentEvent >= k_ui8NoEvent)
    {
        m_ui8Attempt = k_ui32AttemptCount - 1;
        m_bSavedTwoPlayers = !IsInEventMode() && m_bTwoPlayers;
        m_bTwoPlayers = false;
        return;
    }
    const CKLocTextAccessor* pTexts = m_Contests.m_apEventAttemptTexts[m_ui8CurrentEvent];
    const CKLocText* pTitle = GetText(k_ui32FirstTitle + m_ui8Attempt);
    const CKLocText* pGoal = pTexts ? pTexts->GetText(k_ui32FirstGoal + m_ui8Attempt) : nullptr;
    if (!pTitle || !pGoal)
        return;
    std::u16string sText = pTitle->m_sText + u" \\n\\n\\n" + pGoal->m_sText + u" \\n\\n";
    FillIn(sText, "%POINTS%", m_Contests.m_afPointGoals[m_ui8CurrentEvent][m_ui8Attempt]);
    FillIn(sText, "%DISTANCE%", m_Contests.m_afDistanceGoals[m_ui8CurrentEvent][m_ui8Attempt]);
    Pages().m_pManager2d->m_pMessageBox->ShowMessage(sText.c_str(), CFlashMessageBox2d::k_OneButton,
                                                     CFlashMessageBox2d::k_Ok);
}

void CKQ4GameManager::PrepareContest()
{
    m_ui8EventEndStep = k_EventPlaying;
    m_ui8Winner = 0;
    CKHkVarnithGameBase* pContest = GetListItem(m_Contests.m_apEvents, m_ui8CurrentEvent);
    if (!pContest)
        return;
    const CKMessagePayload goal = m_Contests.m_afPointGoals[m_ui8CurrentEvent][m_ui8Attempt];
    SendMessage(*pContest, CKHkVarnithGameBase::k_Prepare, IsEventGame() ? CKMessagePayload() : goal);
}

void CKQ4GameManager::BeginNextAttempt()
{
    if (m_ui8CurrentEvent >= k_ui8NoEvent || m_ui8Attempt + 1u >= k_ui32AttemptCount)
    {
        m_ui8EventEndStep = k_EventEnds;
        if (m_ui8CurrentEvent < k_ui32EventCount)
            GetCurrentPlayer()->m_ui16EventsDone |= static_cast<u16>(1u << m_ui8CurrentEvent);
        m_Contests.m_aGameEventLists[CKContestData::k_ContestOver].Send(this);
        return;
    }
    ChooseOpponent();
    if (CKGrpQ4Hero* pHeroes = GetHeroGroup())
        pHeroes->SetActiveHeroes(static_cast<u8>(GetFirstCharacter()), static_cast<u8>(GetSecondCharacter()),
                                 m_bTwoPlayers && !IsInEventMode());
    ++m_ui8Attempt;
    m_ui8EventEndStep = k_EventGoal;
    m_bRestartPending = true;
}

// Nobody comes twice.
void CKQ4GameManager::ChooseOpponent()
{
    constexpr std::array<u8, 5> k_aui8Characters = {2, 7, 6, 5, 9};
    constexpr u8 k_ui8Last = k_aui8Characters.size() - 1;
    if (m_ui8Attempt == 0)
    {
        const auto opponent = std::ranges::find(k_aui8Characters, GetSecondCharacter());
        m_ui8PreviousOpponent = std::min(static_cast<u8>(opponent - k_aui8Characters.begin()), k_ui8Last);
        m_ui8Opponent = m_ui8PreviousOpponent;
    }
    u8 ui8Next = static_cast<u8>(RandInt() * i32(k_aui8Characters.size()) / (k_i32RandMax + 1));
    while (ui8Next == m_ui8PreviousOpponent || ui8Next == m_ui8Opponent)
        ui8Next = ui8Next < k_ui8Last ? ui8Next + 1 : 0;
    m_ui8Opponent = ui8Next;
    m_ui8Player1Character = k_aui8Characters[ui8Next];
}

// The contests of the story can be chosen again; before the last one, the hero. A level without their page begins anew.
void CKQ4GameManager::EndLostEvent()
{
    constexpr u32 k_ui32FirstLost = 21;
    m_ui8EventEndStep = k_EventEnds;
    if (m_ui8CurrentEvent >= k_ui8NoEvent)
    {
        SetFlag(k_ChoosingHero, true);
        return;
    }
    Tell(k_ui32FirstLost + m_ui8Attempt);
    const bool bMayChoose = m_Screens.HasScreen(Screen::k_Series);
    SetFlag(k_EventResult, bMayChoose);
    m_bRestartPending = !bMayChoose;
}
