#include "levelobjects/CKHkCounterWithDisplay.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "events/CKIntegerCounter.h"
#include "events/CKTimeCounter.h"
#include "fx/signs/CKCounterFx.h"

static const CKClassDescriptor<CKHkCounterWithDisplay> s_Descriptor;

void CKHkCounterWithDisplay::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 kind = IsA<CKIntegerCounter>(m_pCounter); // the counter knows it as well
    a_rIo.Fields(m_pCounter, m_pDisplay, kind);
    a_rIo.Unused<u8>();
}

i32 CKHkCounterWithDisplay::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgSwitchOn || a_ui16Message == k_MsgSwitchOff)
        ShowDisplay(a_ui16Message == k_MsgSwitchOn);
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

void CKHkCounterWithDisplay::ShowDisplay(bool a_bShow)
{
    m_bShown = a_bShow;
    if (auto* pTime = CastTo<CKTimeCounter>(m_pCounter))
        pTime->m_bRunning = a_bShow;
    if (!IsDormant())
        Present(a_bShow);
}

void CKHkCounterWithDisplay::Present(bool a_bSeen) const
{
    if (m_pDisplay && a_bSeen)
        m_pDisplay->AcquireNode();
    else if (m_pDisplay)
        m_pDisplay->ReleaseNode();
}

f32 CKHkCounterWithDisplay::GetValue() const
{
    if (const auto* pThings = CastTo<CKIntegerCounter>(m_pCounter))
        return static_cast<f32>(pThings->GetValue());
    const auto* pTime = CastTo<CKTimeCounter>(m_pCounter);
    return pTime ? pTime->GetValue() : 0.0f;
}

void CKHkCounterWithDisplay::OnLevelStart()
{
    auto* pThings = CastTo<CKIntegerCounter>(m_pCounter);
    auto* pTime = CastTo<CKTimeCounter>(m_pCounter);
    if (m_pDisplay)
        m_pDisplay->m_fMaximum = pThings ? static_cast<f32>(pThings->m_i32High) : pTime ? pTime->m_fPeriod : 0.0f;
    if (pThings)
        pThings->Reset();
    if (pTime)
        pTime->Reset();
    m_fLastValue = GetValue();
}

void CKHkCounterWithDisplay::OnLevelRestart()
{
    m_fLastValue = GetValue();
    ShowDisplay(false);
}

void CKHkCounterWithDisplay::OnLevelStop()
{
    if (m_pDisplay)
        m_pDisplay->ReleaseNode();
}

void CKHkCounterWithDisplay::Activate()
{
    Super::Activate();
    if (m_bShown)
        Present(true);
}

// Nobody would take the gauge away.
void CKHkCounterWithDisplay::Deactivate()
{
    Super::Deactivate();
    Present(false);
}

void CKHkCounterWithDisplay::Update(const CKTimer&)
{
    if (!m_pDisplay)
        return;
    const f32 value = GetValue();
    m_pDisplay->SetValue(value);
    if (value != m_fLastValue && IsA<CKIntegerCounter>(m_pCounter))
        m_pDisplay->Pop();
    m_fLastValue = value;
}
