#include "core/CKClock.h"

#include "platform/TimeSource.h"

#include <algorithm>

namespace
{
constexpr f32 k_fLongestFrame = 0.1f;
} // namespace

void CKClock::Tick()
{
    const i64 i64Now = platform::GetTimeSource().GetNanoseconds();
    const f32 fSeconds = static_cast<f32>(i64Now - m_i64LastTick) / 1e9f;
    m_i64LastTick = i64Now;
    m_Timer.m_afPreviousTime = m_Timer.m_afTime;
    m_Timer.m_afFrameTime.fill(m_Timer.IsRunning() ? std::min(fSeconds, k_fLongestFrame) : 0.0f);
    for (u32 i = 0; i < CKTimer::k_ChannelCount; ++i)
        m_Timer.m_afTime[i] += m_Timer.m_afFrameTime[i];
}

void CKClock::Start()
{
    m_Timer = {};
    Run();
    m_i64LastTick = platform::GetTimeSource().GetNanoseconds();
}

void CKClock::Reset()
{
    Start();
}

void CKClock::Suspend()
{
    if (m_Timer.m_i32Mode != CKTimer::k_Suspended)
        m_i32SavedMode = m_Timer.m_i32Mode;
    m_Timer.m_i32Mode = CKTimer::k_Suspended;
}

void CKClock::Resume()
{
    if (m_Timer.m_i32Mode == CKTimer::k_Suspended)
        m_Timer.m_i32Mode = m_i32SavedMode;
}
