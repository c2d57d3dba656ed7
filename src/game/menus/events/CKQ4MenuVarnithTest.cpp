#include "game/menus/events/CKQ4MenuVarnithTest.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/events/CKEventSeries.h"
#include "game/progress/CKQ4Player.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuVarnithTest> s_Descriptor;

static constexpr u32 k_ui32ShortestSeries = 2;

static CKEventSeries GetSeries()
{
    return {CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui16EventsUnlocked};
}

CKQ4MenuVarnithTest::CKQ4MenuVarnithTest() : CKClass({.m_ui8Screen = Screen::k_VarnithTest}) {}

void CKQ4MenuVarnithTest::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    const CKEventSeries series = GetSeries();
    for (u8 event = k_FirstEvent; event <= k_Series; ++event)
        if (CKInterfaceWidgetBase* pButton = GetWidget(event))
            pButton->SetDisabled(event == k_Series ? series.CountEvents() < k_ui32ShortestSeries : !series.Has(event));
}

void CKQ4MenuVarnithTest::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_Series)
        return StartSeries();
    if (a_ui8Widget > k_Series)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetFlag(CKQ4GameManager::k_Series, false);
    rGame.m_ui8CurrentEvent = a_ui8Widget;
}

// It begins as if its first event had been pressed.
void CKQ4MenuVarnithTest::StartSeries()
{
    const CKEventSeries series = GetSeries();
    if (series.CountEvents() < k_ui32ShortestSeries)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.m_ui8MenuEvent = series.GetFirst();
    ActivateWidget(rGame.m_ui8MenuEvent, CKInterfaceWidgetBase::k_Press);
    rGame.SetFlag(CKQ4GameManager::k_Series, true);
}
