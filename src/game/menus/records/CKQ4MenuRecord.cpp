#include "game/menus/records/CKQ4MenuRecord.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/records/RecordHolder.h"
#include "game/progress/CKQ4Player.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CText2d.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4MenuRecord> s_Descriptor;

CKQ4MenuRecord::CKQ4MenuRecord() : CKClass({.m_ui8Screen = Screen::k_Record, .m_ui32BoundObjects = k_BoundCount}) {}

u8 CKQ4MenuRecord::GetDefaultFocus(u32) const
{
    const bool bJustSigned = m_bFromElsewhere && CKQ4GameManager::Get()->m_EventWay.GetResults().IsSigned();
    return bJustSigned && (m_ui32Flags & k_SignedLeadsOn) ? k_Back : k_Event;
}

void CKQ4MenuRecord::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        ShowRecords();
}

void CKQ4MenuRecord::OnWidgetOpened(CKInterfaceWidgetBase& a_rWidget)
{
    auto* pEvent = CastTo<CKInterfaceButtonDouble>(&a_rWidget);
    if (!pEvent)
        return;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (std::exchange(m_bFromElsewhere, false))
        m_ui8Event = rGame.GetPhase() == CKQ4GameManager::k_FrontEnd ? u8(0) : rGame.m_EventWay.GetEvent();
    m_ui8Event = std::min(m_ui8Event, u8(CKQ4GameManager::k_ui32EventCount - 1));
    pEvent->m_ui8CurrentValue = m_ui8Event;
}

void CKQ4MenuRecord::ShowRecords() const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    for (u8 rank = 0; rank < CKQ4RecordTable::k_ui32RankCount; ++rank)
    {
        const CKQ4RecordTable::Entry& rRecord = rGame.GetCurrentPlayer()->m_Records.m_aRanks[rank][m_ui8Event];
        ShowPortrait(*this, k_FirstPortrait + rank, rRecord.m_ui8Character);
        const auto* pHolder = CastTo<CKInterfaceButton>(GetWidget(k_FirstHolder + rank));
        if (CTextPart2d* pName = pHolder && pHolder->m_pTextWidget ? pHolder->m_pTextWidget->GetText() : nullptr)
            pName->SetString(rRecord.m_sName);
        if (CText2d* pScore = GetBoundObject<CText2d>(k_FirstScore + rank))
            pScore->SetStringA(std::to_string(rGame.GetEventScore(m_ui8Event, rRecord.m_afValues)));
    }
}

void CKQ4MenuRecord::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_Event)
    {
        const auto* pEvent = CastTo<CKInterfaceButtonDouble>(GetWidget(k_Event));
        if (!pEvent || a_ui8State != CKInterfaceButtonDouble::k_Pressed || pEvent->m_ui8CurrentValue == m_ui8Event)
            return;
        m_ui8Event = pEvent->m_ui8CurrentValue;
        CloseAndGoTo(Screen::k_Record); // it comes again
    }
    else if (a_ui8State == CKInterfaceButton::k_Pressed && a_ui8Widget == k_Back)
        Leave();
    else if (a_ui8State == CKInterfaceButton::k_Pressed && a_ui8Widget < k_Back)
    {
        m_Row = a_ui8Widget - k_FirstHolder;
        CloseAndGoTo(Screen::k_RecordInfo);
    }
}

void CKQ4MenuRecord::Leave()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    m_bFromElsewhere = true;
    if (rGame.GetPhase() == CKQ4GameManager::k_FrontEnd)
        CloseAndGoTo(Screen::k_Main_PC);
    else if (rGame.m_EventWay.GetResults().IsSigned())
        CloseAndGoTo(rGame.m_EventWay.EndResult());
    else
        CloseAndGoTo(rGame.IsInEventMode() ? Screen::k_PauseVarnith : Screen::k_PauseStory);
}

std::optional<CKQ4MenuRecord::Row> CKQ4MenuRecord::TakeRow()
{
    const std::optional<u32> rank = std::exchange(m_Row, std::nullopt);
    if (!rank)
        return std::nullopt;
    return Row{m_ui8Event, CKQ4GameManager::Get()->GetCurrentPlayer()->m_Records.m_aRanks[*rank][m_ui8Event]};
}
