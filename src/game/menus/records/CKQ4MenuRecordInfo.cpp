#include "game/menus/records/CKQ4MenuRecordInfo.h"

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/records/CKQ4MenuRecord.h"
#include "game/menus/records/RecordHolder.h"
#include "game/progress/CKQ4Player.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CKInterfaceButton.h"

using enum CKQ4GameManager::GameFlag;

static const CKClassDescriptor<CKQ4MenuRecordInfo> s_Descriptor;

static constexpr u32 k_ui32ScoreText = 17; // of the level's table

static CKQ4GameManager& GetGame()
{
    return *CKQ4GameManager::Get();
}

CKQ4MenuRecordInfo::CKQ4MenuRecordInfo()
    : CKClass(
          {.m_ui8Screen = Screen::k_RecordInfo, .m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount})
{
}

void CKQ4MenuRecordInfo::Update(CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
    else if (a_ePhase == CKStatePhase::Leave)
        Leave(a_ui8Other);
    else if (std::exchange(m_bPassing, false))
        GoOn();
    else if (m_bTurnsOver && HasArrived(k_InClosed))
    {
        Step(CKStatePhase::Leave, Screen::k_RecordInfo);
        Step(CKStatePhase::Enter, Screen::k_RecordInfo);
    }
}

void CKQ4MenuRecordInfo::Enter()
{
    // Whoever has signed his record has seen all of it.
    m_bPassing = !GetGame().HasFlag(k_RecordTable) && GetGame().HasFlag(k_RecordEntered);
    if (m_bPassing)
    {
        Clear();
        ResumeFlash(false);
        return;
    }
    m_ui32Player = std::exchange(m_bTurnsOver, false) ? 1 : 0;
    if (m_ui32Player == 0)
        m_ai32Scores = {};
    TakeResult();
    m_ui32NewRank = FindNewRank();
    LetPlayerDrive();
    WriteAll();
}

// Wherever it leads, the event goes on. In the event mode the first player drives the menus again.
void CKQ4MenuRecordInfo::Leave(u8 a_ui8Next) const
{
    CKQ4GameManager& rGame = GetGame();
    if (rGame.IsEventGame() && rGame.m_bTwoPlayers && a_ui8Next != Screen::k_RecordName &&
        a_ui8Next != Screen::k_Record)
    {
        rGame.SetPlayerActive(0, true);
        rGame.SetPlayerActive(1, false);
        rGame.m_Pointers.Hide();
    }
    rGame.SetFlag(k_OneResult, false);
}

// From the table, or from the event: of the player whose turn it was, or of the first one and then of the other.
void CKQ4MenuRecordInfo::TakeResult()
{
    const CKQ4GameManager& rGame = GetGame();
    const auto* pTable = CastTo<CKQ4MenuRecord>(rGame.GetMenu(Screen::k_Record));
    if (rGame.HasFlag(k_RecordTable) && pTable)
    {
        m_ui8Event = pTable->GetEvent();
        m_Result = rGame.GetCurrentPlayer()->m_Records.m_aRanks[pTable->GetRank()][m_ui8Event];
        m_bHasResult = true;
        return;
    }
    const CKHkVarnithGameBase* pEvent = rGame.m_pCurrentEvent;
    m_ui8Event = rGame.m_ui8CurrentEvent;
    m_bHasResult = pEvent && m_ui8Event < CKQ4GameManager::k_ui32EventCount;
    if (pEvent && rGame.HasFlag(k_OneResult))
        m_ui32Player = pEvent->GetResultMode() ? 1 : 0;
    m_Result = {.m_sName = {}, .m_ui8Character = GetHeroOfPlayer(m_ui32Player)};
    for (u32 i = 0; m_bHasResult && i < CKQ4RecordTable::k_aui8CategoryCounts[m_ui8Event]; ++i)
        m_Result.m_afValues[i] = pEvent->GetResult(m_ui32Player, i);
    m_ai32Scores[m_ui32Player] = m_bHasResult ? rGame.GetEventScore(m_ui8Event, m_Result.m_afValues) : 0;
}

// Whose result is shown reads it himself.
void CKQ4MenuRecordInfo::LetPlayerDrive() const
{
    CKQ4GameManager& rGame = GetGame();
    if (!rGame.IsEventGame() || !rGame.m_bTwoPlayers)
        return;
    rGame.SetPlayerActive(m_ui32Player, true);
    rGame.SetPlayerActive(1 - m_ui32Player, false);
    rGame.m_Pointers.Hide();
    rGame.m_bSecondPlayerPause = m_ui32Player == 1;
}

// The first one that the result beats. Only people have records.
u32 CKQ4MenuRecordInfo::FindNewRank() const
{
    const CKQ4GameManager& rGame = GetGame();
    const bool bMayHaveOne =
        m_ui32Player == 0 || (rGame.m_bTwoPlayers && (rGame.IsEventGame() || !rGame.IsInEventMode()));
    if (!m_bHasResult || !bMayHaveOne || rGame.HasFlag(k_RecordTable) || rGame.HasFlag(k_OneResult) ||
        rGame.HasFlag(k_RecordEntered))
        return k_ui32NoRank;
    const auto& raRanks = rGame.GetCurrentPlayer()->m_Records.m_aRanks;
    const auto isBeaten = [&](const auto& a_raRank)
    { return rGame.GetEventScore(m_ui8Event, a_raRank[m_ui8Event].m_afValues) < m_ai32Scores[m_ui32Player]; };
    return static_cast<u32>(std::ranges::find_if(raRanks, isBeaten) - raRanks.begin());
}

void CKQ4MenuRecordInfo::EnterRecord(std::u16string a_sName)
{
    CKQ4GameManager& rGame = GetGame();
    m_Result.m_sName = std::move(a_sName);
    rGame.GetCurrentPlayer()->m_Records.Insert(m_ui8Event, m_ui32NewRank, m_Result);
    rGame.SetFlag(k_RecordEntered, true);
    rGame.m_SavedGames.RequestOptionSave(true);
}

// --- What is written

void CKQ4MenuRecordInfo::Clear() const
{
    for (u32 text = k_HeroText; text < k_UnitText; ++text)
        if (CKFlashText* pText = GetText(text))
            pText->SetText({});
}

static void Write(CKFlashText* a_pText, const CKLocTextAccessor* a_pTexts, u32 a_ui32Text)
{
    if (a_pText && a_pTexts)
        a_pText->SetLocText(a_pTexts->GetText(a_ui32Text));
}

static void Write(CKFlashText* a_pText, std::string_view a_sText)
{
    if (a_pText)
        a_pText->SetTextA(a_sText);
}

void CKQ4MenuRecordInfo::WriteAll() const
{
    const CKQ4GameManager& rGame = GetGame();
    Clear();
    ShowPortrait(*this, k_Portrait, m_Result.m_ui8Character);
    ShowPlayerMarks(*this, k_FirstMark, rGame.HasFlag(k_RecordTable) ? k_ui32InputPlayerCount : m_ui32Player);
    Write(GetText(k_HeroText), rGame.m_pCharacterNames, m_Result.m_ui8Character);
    Write(GetText(k_TotalLabel), rGame.m_pConfirmAccessor, k_ui32ScoreText);
    if (!m_bHasResult)
        return Write(GetText(k_TotalText), "---");
    Write(GetText(k_EventText), rGame.m_Contests.m_apEventAttemptTexts[m_ui8Event], 0);
    for (u32 i = 0; i < CKQ4RecordTable::k_aui8CategoryCounts[m_ui8Event]; ++i)
        WriteRow(i);
    Write(GetText(k_TotalText), std::to_string(rGame.GetEventScore(m_ui8Event, m_Result.m_afValues)));
}

void CKQ4MenuRecordInfo::WriteRow(u32 a_ui32Category) const
{
    const CKQ4GameManager& rGame = GetGame();
    const auto getCell = [&](Cell a_eCell) { return GetText(k_FirstRow + a_ui32Category * k_CellCount + a_eCell); };
    Write(getCell(k_Label), rGame.m_Contests.m_apCategoryNames[m_ui8Event], a_ui32Category);
    Write(getCell(k_Value),
          CKQ4RecordTable::WriteValue(m_ui8Event, a_ui32Category, m_Result.m_afValues[a_ui32Category]));
    Write(getCell(k_Times), "x");
    Write(getCell(k_Weight), std::to_string(rGame.GetScoringWeight(m_ui8Event, a_ui32Category)));
    if (const CKFlashText* pUnit = GetText(k_UnitText); CKFlashText* pCell = getCell(k_Unit))
        pCell->SetLocText(pUnit ? pUnit->GetLocText() : nullptr);
}

// --- What comes next

void CKQ4MenuRecordInfo::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget != k_GoOn || a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (GetGame().HasFlag(k_RecordTable))
        CloseAndGoTo(Screen::k_Record);
    else if (m_ui32NewRank != k_ui32NoRank && !GetGame().HasFlag(k_RecordEntered))
        CloseAndGoTo(Screen::k_RecordName);
    else
        GoOn();
}

void CKQ4MenuRecordInfo::GoOn()
{
    CKQ4GameManager& rGame = GetGame();
    rGame.SetFlag(k_RecordEntered, false);
    if (!rGame.IsEventGame() || rGame.HasFlag(k_OneResult))
    {
        if (rGame.m_ui8EventEndStep == CKQ4GameManager::k_EventResultShown)
            rGame.m_ui8EventEndStep = CKQ4GameManager::k_EventResultSeen;
        rGame.RequestPhase(CKQ4GameManager::k_Play);
    }
    else if (m_ui32Player == 0)
    {
        m_bTurnsOver = true;
        CloseAndGoTo(Screen::k_RecordInfo);
    }
    else
    {
        CountSeries();
        CloseAndGoTo(Screen::k_VarnithProgress);
    }
}

// Both have won a tie.
void CKQ4MenuRecordInfo::CountSeries() const
{
    CKQ4GameManager& rGame = GetGame();
    for (u32 player = 0; player < 2; ++player)
    {
        rGame.m_ai32Points[player] += m_ai32Scores[player];
        rGame.m_aui32Wins[player] += m_ai32Scores[player] >= m_ai32Scores[1 - player];
    }
}
