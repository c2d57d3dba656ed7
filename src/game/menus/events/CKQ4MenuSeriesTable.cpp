#include "game/menus/events/CKQ4MenuSeriesTable.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/menus/records/RecordHolder.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CKInterfaceButton.h"

#include <string>

static const CKClassDescriptor<CKQ4MenuSeriesTable> s_Descriptor;

CKQ4MenuSeriesTable::CKQ4MenuSeriesTable()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_FirstRow + k_ui32RowCount * k_CellCount})
{
}

static std::u16string_view Read(const CKLocText* a_pText)
{
    return a_pText ? std::u16string_view(a_pText->m_sText) : std::u16string_view();
}

static std::u16string_view Read(const CKLocTextAccessor* a_pTexts, u32 a_ui32Text)
{
    return Read(a_pTexts ? a_pTexts->GetText(a_ui32Text) : nullptr);
}

void CKQ4MenuSeriesTable::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventSeries& rSeries = rGame.m_EventWay.GetSeries();
    const u32 ui32Winner = rSeries.Compare() >= 0 ? 0 : 1;
    ShowPortrait(*this, k_Portrait, rGame.GetHeroNumber(ui32Winner));
    if (CKFlashText* pWinner = GetText(k_WinnerText))
        pWinner->SetText(rGame.WriteText(GameText::WinsSeries, ui32Winner));
    for (const u32 player : {0, 1})
        if (CKFlashText* pName = GetText(player + k_FirstRow + k_Players))
            pName->SetText(Read(rGame.m_pCharacterNames, rGame.GetHeroNumber(player)));
    u32 ui32Row = 1;
    for (u32 event = 0; event < CKQ4RecordTable::k_ui32EventCount; ++event)
        if (rGame.m_EventWay.GetOpenEvents() >> event & 1)
            WriteRow(ui32Row++, Read(rGame.m_Contests.m_apEventAttemptTexts[event], 0), rSeries.GetScores(event));
    WriteRow(ui32Row++, Read(rGame.GetText(GameText::Wins)), {i32(rSeries.GetWins(0)), i32(rSeries.GetWins(1))});
    WriteRow(ui32Row++, Read(rGame.GetText(GameText::Points)), {rSeries.GetPoints(0), rSeries.GetPoints(1)});
    for (u32 text = k_FirstRow + ui32Row * k_CellCount; text < m_OutMessages.size(); ++text)
        if (CKFlashText* pText = GetText(text))
            pText->SetText({});
}

void CKQ4MenuSeriesTable::WriteRow(u32 a_ui32Row, std::u16string_view a_sLabel,
                                   const std::array<i32, 2>& a_raiNumbers) const
{
    const u32 ui32First = k_FirstRow + a_ui32Row * k_CellCount;
    if (CKFlashText* pLabel = GetText(ui32First + k_Label))
        pLabel->SetText(a_sLabel);
    for (const u32 player : {0, 1})
        if (CKFlashText* pNumber = GetText(ui32First + k_Players + player))
            pNumber->SetTextA(std::to_string(a_raiNumbers[player]));
}

void CKQ4MenuSeriesTable::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    CKEventWay& rWay = CKQ4GameManager::Get()->m_EventWay;
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_OnceMore)
    {
        rWay.Choose(CKEventSeries::GetFirst(rWay.GetOpenEvents()));
        rWay.ChooseSeries();
        CloseAndGoTo(rWay.PlayAgain());
    }
    else if (a_ui8Widget == k_Leave)
        CKQ4GameManager::Get()->ReturnToStartLevel();
}
