#include "game/menus/events/CKQ4MenuSeries.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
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

void CKQ4MenuSeries::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    const CKQ4Player& rPlayer = *CKQ4GameManager::Get()->GetCurrentPlayer();
    for (u8 event = k_FirstEvent; event < k_ui8EventCount; ++event)
    {
        if (CKInterfaceWidgetBase* pButton = GetWidget(event))
            pButton->SetDisabled((rPlayer.m_ui16SeriesEventsOpen >> event & 1) == 0);
        if (CWidget2dBase* pMark = GetBoundObject<CWidget2dBase>(event))
            (rPlayer.m_ui16EventsDone >> event & 1) != 0 ? pMark->Show() : pMark->Hide();
    }
}

void CKQ4MenuSeries::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest || a_ui8Widget > k_Leave)
        return;
    CKQ4GameManager::Get()->m_ui8CurrentEvent = a_ui8Widget;
    a_ui8Widget == k_Leave ? Leave() : Choose(a_ui8Widget);
}

void CKQ4MenuSeries::Leave()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (rGame.IsEventGame())
        return;
    rGame.SetFlag(CKQ4GameManager::k_FirstRequest, true);
    rGame.m_bRestoreTwoPlayers = rGame.m_bRestoreTwoPlayers || rGame.IsInEventMode();
    rGame.RequestPhase(CKQ4GameManager::k_Play);
}

u8 CKQ4MenuSeries::DrawOpponent(u8 a_ui8Event)
{
    constexpr std::array<u8, 5> k_aui8Opponents = {2, 7, 6, 5, 9};
    constexpr u8 k_ui8Champion = 8;
    return a_ui8Event == CKQ4GameManager::k_ui8NoEvent
               ? k_ui8Champion
               : k_aui8Opponents[u32(RandInt()) * k_aui8Opponents.size() / (k_i32RandMax + 1)];
}

// From an event's level, the next one begins with the hero's choice.
void CKQ4MenuSeries::Choose(u8 a_ui8Event)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (rGame.IsInEventMode())
        rGame.SetEventPlace(a_ui8Event);
    else
    {
        rGame.m_bSavedTwoPlayers = std::exchange(rGame.m_bTwoPlayers, false);
        rGame.m_ui8Player1Character = DrawOpponent(a_ui8Event);
        rGame.SetFlag(CKQ4GameManager::k_EventChosen, true);
    }
    CloseAndGoTo(Screen::k_Character);
}
