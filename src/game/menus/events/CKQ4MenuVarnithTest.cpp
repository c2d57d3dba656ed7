#include "game/menus/events/CKQ4MenuVarnithTest.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "ui/widgets/CKInterfaceButton.h"

#include <bit>

static const CKClassDescriptor<CKQ4MenuVarnithTest> s_Descriptor;

CKQ4MenuVarnithTest::CKQ4MenuVarnithTest() : CKClass({.m_ui8Screen = Screen::k_VarnithTest}) {}

static bool IsSeriesOpen()
{
    return u32(std::popcount(CKQ4GameManager::Get()->m_EventWay.GetOpenEvents())) >= CKEventSeries::k_ui32Shortest;
}

void CKQ4MenuVarnithTest::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    const u32 ui32Open = CKQ4GameManager::Get()->m_EventWay.GetOpenEvents();
    for (u8 event = k_FirstEvent; event <= k_Series; ++event)
        if (CKInterfaceWidgetBase* pButton = GetWidget(event))
            pButton->SetDisabled(event == k_Series ? !IsSeriesOpen() : (ui32Open >> event & 1) == 0);
}

void CKQ4MenuVarnithTest::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKEventWay& rWay = CKQ4GameManager::Get()->m_EventWay;
    if (a_ui8Widget < k_Series)
        rWay.Choose(a_ui8Widget);
    else if (a_ui8Widget == k_Series && IsSeriesOpen())
    {
        ActivateWidget(CKEventSeries::GetFirst(rWay.GetOpenEvents()), CKInterfaceWidgetBase::k_Press);
        rWay.ChooseSeries();
    }
}
