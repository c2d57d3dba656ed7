#include "events/CKIntegerCounter.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "events/CKCallbackDescriptor.h"

#include <algorithm>
#include <limits>

static const CKClassDescriptor<CKIntegerCounter> s_Descriptor;

static i32 Saturate(i64 a_i64Value)
{
    using Limits = std::numeric_limits<i32>;
    return static_cast<i32>(std::clamp<i64>(a_i64Value, Limits::min(), Limits::max()));
}

void CKIntegerCounter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_i32Start, m_i32Low, m_i32High, m_ui32LoopLimit, m_HighEvents, m_LowEvents, m_EndEvents);
    if (a_rIo.IsReading())
        Reset();
}

void CKIntegerCounter::Reset()
{
    m_i32Value = m_i32Start;
    m_ui32Loops = 0;
}

i32 CKIntegerCounter::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgSetStart:
        m_i32Value = m_i32Start;
        return k_Handled;
    case k_MsgSetLow:
        m_i32Value = m_i32Low;
        return k_Handled;
    case k_MsgSetHigh:
        m_i32Value = m_i32High;
        return k_Handled;
    case k_MsgClearLoops:
        m_ui32Loops = 0;
        return k_Handled;
    case k_MsgReset:
        Reset();
        return k_Handled;
    case k_MsgAdd:
        Add(a_rPayload.GetValue().m_i32);
        return k_Handled;
    case k_MsgSubtract:
        Subtract(a_rPayload.GetValue().m_i32);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKIntegerCounter::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_Value:
        a_rDescriptor.SetIntCallback<&CKIntegerCounter::GetValue>();
        return 0;
    case k_Loops:
        a_rDescriptor.SetIntCallback<&CKIntegerCounter::GetLoops>();
        return 0;
    case k_IsLow:
        a_rDescriptor.SetBoolCallback<&CKIntegerCounter::IsLow>();
        return 0;
    case k_IsHigh:
        a_rDescriptor.SetBoolCallback<&CKIntegerCounter::IsHigh>();
        return 0;
    case k_IsAtStart:
        a_rDescriptor.SetBoolCallback<&CKIntegerCounter::IsAtStart>();
        return 0;
    case k_IsAtLoopLimit:
        a_rDescriptor.SetBoolCallback<&CKIntegerCounter::IsAtLoopLimit>();
        return 0;
    case k_HasNoLoops:
        a_rDescriptor.SetBoolCallback<&CKIntegerCounter::HasNoLoops>();
        return 0;
    case k_HasLoops:
        a_rDescriptor.SetBoolCallback<&CKIntegerCounter::HasLoops>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// Whatever goes beyond the high value is lost: the next loop starts at the low one.
void CKIntegerCounter::Add(i32 a_i32Count)
{
    if (HasEnded())
        return;
    m_i32Value = Saturate(i64{m_i32Value} + a_i32Count);
    if (m_i32Value < m_i32High)
        return;
    ++m_ui32Loops;
    m_i32Value = IsAtLoopLimit() ? m_i32High : m_i32Low;
    m_HighEvents.Send(this);
    if (IsAtLoopLimit())
        m_EndEvents.Send(this);
}

// Below the low value, it goes on from the high one in the loop before.
void CKIntegerCounter::Subtract(i32 a_i32Count)
{
    const i32 i32Value = Saturate(i64{m_i32Value} - a_i32Count);
    if (i32Value >= m_i32Low)
    {
        if (IsHigh() && m_ui32Loops != 0)
            --m_ui32Loops;
        m_i32Value = i32Value;
        return;
    }
    m_i32Value = m_i32Low;
    if (m_ui32Loops != 0)
    {
        --m_ui32Loops;
        m_i32Value = std::max(Saturate(i64{m_i32High} - m_i32Low + i32Value), m_i32Low);
    }
    m_LowEvents.Send(this);
}
