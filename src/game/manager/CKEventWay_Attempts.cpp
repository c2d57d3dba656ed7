// An event in its level: its explanation, a scene, the goal, then the contest, the result, and in a story the next
// attempt against somebody else.

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKMessage.h"
#include "core/CKText.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "game/manager/StoryTurns.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "render/CColorizedScreenFx.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"
#include "ui/CManager2d.h"

#include <algorithm>

// Each attempt begins with a restart, which has to be over.
static bool IsLevelReady(const CKQ4GameManager& a_rGame)
{
    return !a_rGame.m_bRestartPending && !Pages().m_pGameLoop->m_bFirstFramePending;
}

void CKEventWay::OnLevelStart()
{
    constexpr i32 k_i32ProvingGrounds = 6;
    constexpr i32 k_i32LastContest = 11;
    m_ui8Attempt = 0;
    m_ui32Decisions = 0;
    m_bListOpen = m_bGoesThere = m_bHeroChosen = false;
    m_Results.Close();
    m_eStep = Step::None;
    if (m_rGame.GetPhase() != CKQ4GameManager::k_Play)
        return;
    const auto& rapContests = m_rGame.m_Contests.m_apEvents;
    const auto here = std::ranges::find_if(rapContests, std::identity());
    if (m_rGame.IsEventGame())
        m_eStep = Step::Begins;
    else if (!m_rGame.IsInEventMode())
        m_ui8Event = k_ui8NoEvent;
    else if (!GetListItem(rapContests, m_ui8Event) && here != rapContests.end())
        m_ui8Event = static_cast<u8>(here - rapContests.begin()); // the program has started here
    if (m_rGame.IsEventGame() || HasEvent())
        return;
    if (m_rGame.m_i32NumCurrentLevel == k_i32ProvingGrounds)
        m_aui8Heroes[1] = 1;
    else if (m_rGame.m_i32NumCurrentLevel == k_i32LastContest)
        m_aui8Heroes[1] = k_ui8Champion;
}

// Whatever has interrupted an attempt, it begins anew.
void CKEventWay::OnLevelRestart()
{
    m_Results.Close();
    if (m_rGame.IsEventGame() && m_eStep == Step::Over) // it has been counted
        m_Series.TakeBack();
    if (m_rGame.IsEventGame() || m_eStep == Step::Explaining)
        m_eStep = Step::Begins;
    else if (m_eStep == Step::Scene)
        m_eStep = Step::Starting;
    else if (m_eStep > Step::Goal)
        m_eStep = Step::Goal;
}

void CKEventWay::Update()
{
    const auto* pCentre = m_rGame.GetHud<CKQ4InGameVarnithCenter>(Display::k_EventCentre);
    if (!IsLevelReady(m_rGame))
        return;
    switch (m_eStep)
    {
    case Step::Begins:
        return Explain();
    case Step::Explained:
        return StartOver();
    case Step::Starting:
        return StartScene();
    case Step::Goal:
        return Prepare();
    case Step::Cheering:
        if (m_rGame.IsEventGame())
            return ShowResults();
        if (!pCentre || !pCentre->IsMessageShown())
            return m_ui8Winner == 0 ? ShowResults() : EndLostAttempt();
        return;
    case Step::Over:
        return m_rGame.IsEventGame() ? void() : BeginNextAttempt();
    default:
        return;
    }
}

void CKEventWay::Begin()
{
    m_eStep = Step::Begins;
}

void CKEventWay::Explain()
{
    if (m_rGame.IsWantedInPause(Screen::k_Character)) // which comes first
        return;
    m_eStep = m_rGame.OpenInPause(Screen::k_Explanation) ? Step::Explaining : Step::Explained;
}

u8 CKEventWay::EndExplanation()
{
    if (m_bHeroChosen)
    {
        Decide(CKContestData::k_SecondRequest);
        return BeginAtPlace(Step::Explained);
    }
    if (m_eStep != Step::Explaining)
        return Screen::k_PauseVarnith;
    m_eStep = Step::Explained;
    return Screen::k_InPlay;
}

void CKEventWay::StartOver()
{
    m_ui8Attempt = 0;
    m_eStep = Step::Starting;
    if (m_rGame.m_pEventEndOverlay && m_rGame.m_pEventEndFx)
    {
        m_rGame.m_pEventEndOverlay->StartFromData(*m_rGame.m_pEventEndFx);
        m_rGame.m_pEventEndOverlay->SetOn(true);
    }
}

void CKEventWay::StartScene()
{
    if (m_rGame.m_pEventEndOverlay)
        m_rGame.m_pEventEndOverlay->SetOn(false);
    CKCinematicScene* pScene = GetListItem(m_rGame.m_Contests.m_apEventCinematics, m_ui8Event);
    m_eStep = Step::Scene; // it may be over at once
    if (!Pages().m_pSrvCinematic || !Pages().m_pSrvCinematic->StartScene(pScene))
        m_eStep = Step::Goal;
}

void CKEventWay::EndScene(const CKBaseObject* a_pScene)
{
    if (m_eStep == Step::Scene && a_pScene == GetListItem(m_rGame.m_Contests.m_apEventCinematics, m_ui8Event))
        m_eStep = Step::Goal;
}

static void FillIn(std::u16string& a_rsText, const char* a_szName, f32 a_fValue)
{
    std::array<char, 32> aValue;
    FormatBounded(aValue, "%.0f", f64(a_fValue));
    a_rsText.resize(a_rsText.size() + aValue.size()); // room for it, and for the end
    WStrReplace(a_rsText, a_szName, aValue.data());
    a_rsText.resize(WStrLen(a_rsText.c_str()));
}

static void Say(const std::u16string& a_rsText)
{
    Pages().m_pManager2d->m_pMessageBox->ShowMessage(a_rsText + u" \\n\\n", CFlashMessageBox2d::k_OneButton,
                                                     CFlashMessageBox2d::k_Ok);
}

void CKEventWay::TellGoal() const
{
    constexpr u32 k_ui32FirstGoal = 4; // in the contest's own texts
    const CKContestData& rData = m_rGame.m_Contests;
    const CKLocTextAccessor* pTexts = rData.m_apEventAttemptTexts[m_ui8Event];
    const CKLocText* pTitle = m_rGame.GetText(GameText::FirstRound + m_ui8Attempt);
    const CKLocText* pGoal = pTexts ? pTexts->GetText(k_ui32FirstGoal + m_ui8Attempt) : nullptr;
    if (!pTitle || !pGoal)
        return;
    std::u16string sText = StoryTurns::Announce(m_rGame);
    if (!sText.empty())
        sText += u" \\n";
    sText += pTitle->m_sText + u" \\n\\n\\n" + pGoal->m_sText;
    FillIn(sText, "%POINTS%", rData.m_afPointGoals[m_ui8Event][m_ui8Attempt]);
    FillIn(sText, "%DISTANCE%", rData.m_afDistanceGoals[m_ui8Event][m_ui8Attempt]);
    Say(sText);
}

// A story says what has to be reached. Its last event has a single attempt.
void CKEventWay::Prepare()
{
    if (!m_rGame.IsEventGame() && !HasEvent())
    {
        m_ui8Attempt = k_ui32AttemptCount - 1;
        if (const std::u16string sTurn = StoryTurns::Announce(m_rGame); !sTurn.empty())
            Say(sTurn + u" \\n\\n" + m_rGame.WriteText(GameText::Halfway));
    }
    else if (!m_rGame.IsEventGame())
        TellGoal();
    m_eStep = Step::Playing;
    m_ui8Winner = 0;
    CKHkVarnithGameBase* pContest = GetListItem(m_rGame.m_Contests.m_apEvents, m_ui8Event);
    if (!pContest)
        return;
    const CKMessagePayload goal = m_rGame.m_Contests.m_afPointGoals[m_ui8Event][m_ui8Attempt];
    SendMessage(*pContest, CKHkVarnithGameBase::k_Prepare, m_rGame.IsEventGame() ? CKMessagePayload() : goal);
}

void CKEventWay::EndAttempt()
{
    if (m_eStep == Step::Playing)
        m_eStep = Step::Cheering;
}

void CKEventWay::ShowResults()
{
    m_Results.Show();
    m_eStep = Step::Results;
    if (m_rGame.OpenInPause(Screen::k_RecordInfo))
        return;
    m_Results.Close();
    m_eStep = Step::Over;
}

void CKEventWay::BeginNextAttempt()
{
    if (!HasEvent() || m_ui8Attempt + 1u >= k_ui32AttemptCount)
    {
        m_eStep = Step::None;
        if (m_ui8Event < k_ui32EventCount)
            m_rGame.GetCurrentPlayer()->m_ui16EventsDone |= static_cast<u16>(1u << m_ui8Event);
        m_rGame.m_Contests.m_aGameEventLists[CKContestData::k_ContestOver].Send(&m_rGame);
        StoryTurns::Pass(m_rGame);
        return;
    }
    StoryTurns::Pass(m_rGame);
    DrawOpponent();
    if (CKGrpQ4Hero* pHeroes = m_rGame.GetHeroGroup())
        pHeroes->SetActiveHeroes(m_rGame.GetHeroNumber(0), m_rGame.GetHeroNumber(1), m_rGame.GetPlayerCount() > 1);
    ++m_ui8Attempt;
    m_eStep = Step::Goal;
    m_rGame.m_bRestartPending = true;
}

// Nobody comes twice.
void CKEventWay::DrawOpponent()
{
    constexpr u8 k_ui8Last = k_aui8Opponents.size() - 1;
    if (m_ui8Attempt == 0)
    {
        const auto opponent = std::ranges::find(k_aui8Opponents, m_rGame.GetHeroNumber(1));
        m_ui8PreviousOpponent = std::min(static_cast<u8>(opponent - k_aui8Opponents.begin()), k_ui8Last);
        m_ui8Opponent = m_ui8PreviousOpponent;
    }
    u8 ui8Next = static_cast<u8>(RandInt() * i32(k_aui8Opponents.size()) / (k_i32RandMax + 1));
    while (ui8Next == m_ui8PreviousOpponent || ui8Next == m_ui8Opponent)
        ui8Next = ui8Next < k_ui8Last ? ui8Next + 1 : 0;
    m_ui8Opponent = ui8Next;
    m_aui8Heroes[1] = k_aui8Opponents[ui8Next];
}

// The contests of the story can be chosen again; before the last one, the hero. A level without their page begins anew.
void CKEventWay::EndLostAttempt()
{
    m_eStep = Step::None;
    StoryTurns::Pass(m_rGame);
    if (HasEvent())
        m_rGame.Tell(GameText::FirstRoundLost + m_ui8Attempt);
    if (!m_rGame.OpenInPause(HasEvent() ? Screen::k_Series : Screen::k_Character))
        BeginAtPlace(Step::Begins);
    else
        m_bListOpen = HasEvent() && m_rGame.IsInEventMode();
}
