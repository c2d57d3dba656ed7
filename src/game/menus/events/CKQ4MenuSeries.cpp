#include "game/menus/events/CKQ4MenuSeries.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CWidget2dBase.h"

static const CKClassDescriptor<CKQ4MenuSeries> s_Descriptor;

CKQ4MenuSeries::CKQ4MenuSeries() : CKClass({.m_ui8Screen = Screen::k_Series, .m_ui32BoundObjects = k_ui8EventCount}) {}

void CKQ4MenuSeries::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Unused<std::array<u8, k_ui8EventCount>>(); // wherever it comes from
}

static bool IsOpen(u8 a_ui8Event)
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    return (rGame.GetCurrentPlayer()->m_ui16SeriesEventsOpen >> a_ui8Event & 1) != 0 &&
           (!rGame.IsInEventMode() || rGame.m_Contests.m_apEventRefsA[a_ui8Event]);
}

static bool IsWon(u8 a_ui8Event)
{
    return (CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui16EventsDone >> a_ui8Event & 1) != 0;
}

void CKQ4MenuSeries::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    for (u8 event = k_FirstEvent; event < k_ui8EventCount; ++event)
    {
        if (CKInterfaceWidgetBase* pButton = GetWidget(event))
            pButton->SetDisabled(!IsOpen(event));
        if (CWidget2dBase* pMark = GetBoundObject<CWidget2dBase>(event))
            IsWon(event) ? pMark->Show() : pMark->Hide();
    }
}

void CKQ4MenuSeries::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget < k_Leave)
        CloseAndGoTo(rGame.m_EventWay.ChooseFromList(a_ui8Widget));
    else if (a_ui8Widget == k_Leave && !rGame.IsEventGame())
        CloseAndGoTo(rGame.m_EventWay.LeaveList());
}
