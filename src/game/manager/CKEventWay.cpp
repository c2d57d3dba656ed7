// What is chosen, and where it leads.

#include "game/manager/CKEventWay.h"

#include "core/CKUtils.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"

bool CKEventWay::IsOfStory() const
{
    return !m_rGame.IsEventGame() && m_rGame.IsInEventMode();
}

u16 CKEventWay::GetOpenEvents() const
{
    u32 ui32Events = m_rGame.GetCurrentPlayer()->m_ui16EventsUnlocked;
    for (u32 event = 0; event < k_ui32EventCount; ++event)
        if (!m_rGame.m_Contests.m_apEventRefsA[event])
            ui32Events &= ~(1u << event);
    return static_cast<u16>(ui32Events & ((1u << k_ui32EventCount) - 1));
}

void CKEventWay::Choose(u8 a_ui8Event)
{
    m_ui8Event = a_ui8Event;
    if (m_Series.IsOn())
        ForgetStandings();
}

void CKEventWay::ChooseSeries()
{
    ForgetStandings();
    m_Series.SetOn(true);
}

// --- In the story

// After the feast of a series, what it has brought.
void CKEventWay::OpenList()
{
    if (m_rGame.IsEventGame())
        return m_rGame.OpenInPause(Screen::k_SeriesProgress) ? void() : m_rGame.ReturnToStartLevel();
    m_bListOpen = m_rGame.OpenInPause(Screen::k_Series) && m_rGame.IsInEventMode();
}

u8 CKEventWay::DrawFirstOpponent(u8 a_ui8Event)
{
    return a_ui8Event == k_ui8NoEvent ? k_ui8Champion
                                      : k_aui8Opponents[u32(RandInt()) * k_aui8Opponents.size() / (k_i32RandMax + 1)];
}

u8 CKEventWay::ChooseFromList(u8 a_ui8Event)
{
    m_ui8Event = a_ui8Event;
    m_bGoesThere = !m_rGame.IsInEventMode();
    if (m_bGoesThere)
        m_aui8Heroes[1] = DrawFirstOpponent(a_ui8Event);
    return Screen::k_Character;
}

u8 CKEventWay::LeaveList()
{
    m_bListOpen = false;
    Decide(CKContestData::k_FirstRequest);
    return Screen::k_InPlay;
}

void CKEventWay::AskForHero()
{
    m_rGame.OpenInPause(Screen::k_Character);
}

// In the event's own level it begins at once, but the last one is explained first.
u8 CKEventWay::ChooseHero(u8 a_ui8Hero)
{
    m_aui8Heroes[0] = a_ui8Hero;
    m_bHeroChosen = !HasEvent() && m_rGame.IsInEventMode();
    if (m_bHeroChosen)
        return Screen::k_Explanation;
    Decide(CKContestData::k_SecondRequest);
    return m_bListOpen ? BeginAtPlace(Step::Begins) : u8(Screen::k_InPlay);
}

// Where the event takes place, which may be another level.
u8 CKEventWay::BeginAtPlace(Step a_eStep)
{
    m_bListOpen = m_bHeroChosen = false;
    CKGameSpawnPoint* pPlace = GetListItem(m_rGame.m_Contests.m_apEventRefsA, m_ui8Event);
    if (pPlace)
        m_rGame.m_pGameStructure->SetCurrentSpawnPoint(pPlace);
    const CKGameLevel* pLevel = pPlace ? pPlace->GetLevel() : nullptr;
    if (pLevel && pLevel->m_i32LevelNumber != m_rGame.m_i32NumCurrentLevel)
        m_rGame.GoToCurrentTarget();
    else
        m_rGame.m_bRestartPending = true;
    m_eStep = a_eStep;
    return Screen::k_InPlay;
}

void CKEventWay::OnPauseOver()
{
    m_bHeroChosen = false;
    if (m_bListOpen) // and nobody has chosen
        BeginAtPlace(Step::Begins);
    if (std::exchange(m_bGoesThere, false) && m_ui8Event < k_ui32EventCount)
        m_rGame.m_Contests.m_aEventTriggerLists[m_ui8Event].Send(&m_rGame);
}

void CKEventWay::TellScripts()
{
    using Lists = CKContestData;
    const u32 ui32Decisions = std::exchange(m_ui32Decisions, 0);
    for (const auto eList : {Lists::k_FirstRequest, Lists::k_SecondRequest, Lists::k_ContestOver, Lists::k_SeriesOver})
        if ((ui32Decisions >> eList & 1) != 0)
            m_rGame.m_Contests.m_aGameEventLists[eList].Send(&m_rGame);
}

// --- After an attempt

void CKEventWay::ShowTurn()
{
    m_Results.ShowTurn();
    if (!m_rGame.OpenInPause(Screen::k_RecordInfo, m_Results.GetPlayer())) // he reads it himself
        m_Results.Close();
}

// Whoever has a new record signs it first, if the level has a page for that, and goes on from the table.
u8 CKEventWay::EndResult()
{
    if (m_Results.IsNewRecord() && m_rGame.m_Screens.HasScreen(Screen::k_RecordName))
        return Screen::k_RecordName;
    const bool bOfBoth = m_rGame.IsEventGame() && m_Results.AreShown() && !m_Results.AreOfTurn();
    if (bOfBoth && m_Results.GetPlayer() == 0)
    {
        m_Results.ShowSecond();
        return Screen::k_RecordInfo;
    }
    m_Results.Close();
    if (m_eStep == Step::Results)
        m_eStep = Step::Over;
    if (!bOfBoth)
        return Screen::k_InPlay;
    m_rGame.LetDriveMenus(0);
    m_Series.Count(m_ui8Event, m_Results.GetScores());
    if (CKEventSeries::FindNext(GetOpenEvents(), m_ui8Event).m_bFinished)
        m_Series.BreakTie();
    return Screen::k_VarnithProgress;
}

// After a series, the level's scripts know what to do for whoever has won it.
u8 CKEventWay::GoOn()
{
    if (!m_Series.IsOn())
        return BeginAtPlace(Step::Begins);
    const CKEventSeries::Next next = CKEventSeries::FindNext(GetOpenEvents(), m_ui8Event);
    if (next.m_bFinished)
    {
        Decide(m_Series.Compare() >= 0 ? CKContestData::k_ContestOver : CKContestData::k_SeriesOver);
        return Screen::k_InPlay;
    }
    m_ui8Event = next.m_ui8Event;
    return BeginAtPlace(Step::Begins);
}

u8 CKEventWay::PlayAgain()
{
    m_Series.TakeBack();
    return BeginAtPlace(Step::Begins);
}
