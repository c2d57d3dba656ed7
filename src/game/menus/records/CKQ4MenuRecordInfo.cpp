#include "game/menus/records/CKQ4MenuRecordInfo.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/manager/SharedPages.h"
#include "game/manager/StoryTurns.h"
#include "game/menus/records/CKQ4MenuRecord.h"
#include "game/menus/records/RecordHolder.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuRecordInfo> s_Descriptor;

static CKQ4GameManager& GetGame()
{
    return *CKQ4GameManager::Get();
}

CKQ4MenuRecordInfo::CKQ4MenuRecordInfo()
    : CKClass(
          {.m_ui8Screen = Screen::k_RecordInfo, .m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount})
{
}

void CKQ4MenuRecordInfo::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
}

void CKQ4MenuRecordInfo::Enter()
{
    auto* pTable = CastTo<CKQ4MenuRecord>(GetGame().GetMenu(Screen::k_Record));
    std::optional<CKQ4MenuRecord::Row> row = pTable ? pTable->TakeRow() : std::nullopt;
    const CKEventResults& rResults = GetGame().m_EventWay.GetResults();
    m_bFromTable = row.has_value();
    if (row)
    {
        m_bHasValues = true;
        m_ui8Event = row->m_ui8Event;
        m_Entry = std::move(row->m_Entry);
        return WriteAll(k_ui32InputPlayerCount); // nobody's who plays
    }
    m_bHasValues = rResults.HasValues();
    m_ui8Event = rResults.GetEvent();
    m_Entry = rResults.GetEntry();
    const u32 ui32Players = GetGame().GetPlayerCount();
    const bool bOfPlayer = ui32Players > 1 && rResults.GetPlayer() < ui32Players; // alone, nobody is the first one
    if (bOfPlayer)
        GetGame().LetDriveMenus(rResults.GetPlayer());
    WriteAll(bOfPlayer ? rResults.GetPlayer() : k_ui32InputPlayerCount);
}

static void Write(CKFlashText* a_pText, const CKLocText* a_pWords)
{
    if (a_pText && a_pWords)
        a_pText->SetLocText(a_pWords);
}

static void Write(CKFlashText* a_pText, const CKLocTextAccessor* a_pTexts, u32 a_ui32Text)
{
    Write(a_pText, a_pTexts ? a_pTexts->GetText(a_ui32Text) : nullptr);
}

static void Write(CKFlashText* a_pText, std::string_view a_sText)
{
    if (a_pText)
        a_pText->SetTextA(a_sText);
}

void CKQ4MenuRecordInfo::WriteAll(u32 a_ui32Player) const
{
    const CKQ4GameManager& rGame = GetGame();
    for (u32 text = k_HeroText; text < k_UnitText; ++text)
        if (CKFlashText* pText = GetText(text))
            pText->SetText({});
    ShowPortrait(*this, k_Portrait, m_Entry.m_ui8Character);
    ShowPlayerMarks(*this, k_FirstMark, a_ui32Player);
    WriteNames();
    Write(GetText(k_TotalLabel), rGame.GetText(GameText::Score));
    if (!m_bHasValues)
        return Write(GetText(k_TotalText), "---");
    Write(GetText(k_EventText), rGame.m_Contests.m_apEventAttemptTexts[m_ui8Event], 0);
    for (u32 i = 0; i < CKQ4RecordTable::k_aui8CategoryCounts[m_ui8Event]; ++i)
        WriteRow(i);
    Write(GetText(k_TotalText), std::to_string(rGame.GetEventScore(m_ui8Event, m_Entry.m_afValues)));
}

void CKQ4MenuRecordInfo::WriteNames() const
{
    const CKLocTextAccessor* pNames = GetGame().m_pCharacterNames;
    const CKLocText* pJoss = pNames ? pNames->GetText(StoryTurns::k_ui8Joss) : nullptr;
    const CKLocText* pOrla = pNames ? pNames->GetText(StoryTurns::k_ui8Orla) : nullptr;
    CKFlashText* pText = GetText(k_HeroText);
    if (pText && pJoss && pOrla && !m_bFromTable && IsResultShared(GetGame()))
        pText->SetText(std::u16string(pJoss->GetText()) + u" & " + pOrla->GetText());
    else
        Write(pText, pNames, m_Entry.m_ui8Character);
}

void CKQ4MenuRecordInfo::WriteRow(u32 a_ui32Category) const
{
    const CKQ4GameManager& rGame = GetGame();
    const auto getCell = [&](Cell a_eCell) { return GetText(k_FirstRow + a_ui32Category * k_CellCount + a_eCell); };
    const CKLocTextAccessor* pNames = rGame.m_Contests.m_apCategoryNames[m_ui8Event];
    if (pNames && !pNames->GetText(a_ui32Category)) // the level doesn't show what isn't worth anything
        return;
    Write(getCell(k_Label), pNames, a_ui32Category);
    Write(getCell(k_Value),
          CKQ4RecordTable::WriteValue(m_ui8Event, a_ui32Category, m_Entry.m_afValues[a_ui32Category]));
    Write(getCell(k_Times), "x");
    Write(getCell(k_Weight), std::to_string(rGame.GetScoringWeight(m_ui8Event, a_ui32Category)));
    if (const CKFlashText* pUnit = GetText(k_UnitText); CKFlashText* pCell = getCell(k_Unit))
        pCell->SetLocText(pUnit ? pUnit->GetLocText() : nullptr);
}

void CKQ4MenuRecordInfo::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget == k_GoOn && a_ui8State == CKInterfaceButton::k_Pressed && a_ePhase == k_AfterRequest)
        GoOn();
}

void CKQ4MenuRecordInfo::GoOn()
{
    CloseAndGoTo(m_bFromTable ? u8(Screen::k_Record) : GetGame().m_EventWay.EndResult());
}
