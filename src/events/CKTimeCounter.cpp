#include "events/CKTimeCounter.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "events/CKCallbackDescriptor.h"

#include <algorithm>
#include <cmath>
#include <limits>

static const CKClassDescriptor<CKTimeCounter> s_Descriptor;

void CKTimeCounter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fPeriod, m_ui32LoopLimit, m_PeriodEvents, m_EndEvents);
    if (a_rIo.IsReading())
        Reset();
}

void CKTimeCounter::Reset()
{
    m_fValue = 0.0f;
    m_ui32Loops = 0;
    m_bRunning = false;
}

i32 CKTimeCounter::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgAdd:
        Add(a_rPayload.GetValue().m_f32);
        return k_Handled;
    case k_MsgSubtract:
        Subtract(a_rPayload.GetValue().m_f32);
        return k_Handled;
    case k_MsgSetLow:
    case k_MsgSetHigh:
        return k_NotHandled;
    default:
        break;
    }
    if (a_ui16Message < k_MsgSetStart || a_ui16Message > k_MsgStopReset)
        return Super::HandleMessage(a_ui16Message, a_rPayload);

    const auto isOneOf = [=](auto... a_aeMessages) { return ((a_ui16Message == a_aeMessages) || ...); };
    if (!isOneOf(k_MsgClearLoops, k_MsgRun, k_MsgStop))
        m_fValue = 0.0f;
    if (isOneOf(k_MsgClearLoops, k_MsgReset, k_MsgRunReset, k_MsgStopReset))
        m_ui32Loops = 0;
    if (isOneOf(k_MsgRun, k_MsgRunFromStart, k_MsgRunReset))
        m_bRunning = true;
    if (isOneOf(k_MsgStop, k_MsgStopAtStart, k_MsgStopReset))
        m_bRunning = false;
    return k_Handled;
}

i32 CKTimeCounter::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_Value:
        a_rDescriptor.SetFloatCallback<&CKTimeCounter::GetValue>();
        return 0;
    case k_Loops:
        a_rDescriptor.SetIntCallback<&CKTimeCounter::GetLoops>();
        return 0;
    case k_IsRunning:
        a_rDescriptor.SetBoolCallback<&CKTimeCounter::IsRunning>();
        return 0;
    case k_IsAtLoopLimit:
        a_rDescriptor.SetBoolCallback<&CKTimeCounter::IsAtLoopLimit>();
        return 0;
    case k_HasNoLoops:
        a_rDescriptor.SetBoolCallback<&CKTimeCounter::HasNoLoops>();
        return 0;
    case k_HasLoops:
        a_rDescriptor.SetBoolCallback<&CKTimeCounter::HasLoops>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

void CKTimeCounter::Add(f32 a_fSeconds)
{
    if (HasEnded())
        return;
    m_fValue = std::min(m_fValue + a_fSeconds, std::numeric_limits<f32>::max());
    if (!(m_fPeriod > 0.0f) || !(m_fValue >= m_fPeriod))
        return;
    const u32 ui32Left = (m_ui32LoopLimit != 0 ? m_ui32LoopLimit : std::numeric_limits<u32>::max()) - m_ui32Loops;
    m_ui32Loops += static_cast<u32>(std::min<f64>(std::floor(f64{m_fValue} / m_fPeriod), ui32Left));
    m_fValue = HasEnded() ? m_fPeriod : std::fmod(m_fValue, m_fPeriod);
    m_bRunning = m_bRunning && !HasEnded();
    m_PeriodEvents.Send(this);
    if (HasEnded())
        m_EndEvents.Send(this);
}

void CKTimeCounter::Subtract(f32 a_fSeconds)
{
    m_fValue -= a_fSeconds;
    if (m_fValue >= 0.0f)
        return;
    if (m_ui32Loops != 0)
    {
        --m_ui32Loops;
        m_fValue += m_fPeriod;
    }
    m_fValue = std::max(m_fValue, 0.0f);
}
