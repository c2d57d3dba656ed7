#pragma once

// Measures the frames and tells the game how much time they cover.

#include "core/CKTimer.h"

class CKClock
{
public:
    i32 Init() { return 1; }
    const CKTimer& GetTimer() const { return m_Timer; } // the frame context

    void Tick(); // once a frame

    void Start(); // a level begins: game time from zero
    void Reset(); // it begins again
    void Pause() { m_Timer.m_i32Mode = CKTimer::k_Paused; }
    void Freeze() { m_Timer.m_i32Mode = CKTimer::k_Frozen; }
    void Run() { m_Timer.m_i32Mode = CKTimer::k_Running; }
    void Suspend();
    void Resume(); // back to the mode before Suspend

private:
    CKTimer m_Timer;
    i32 m_i32SavedMode = CKTimer::k_Paused;
    i64 m_i64LastTick = 0; // nanoseconds
};
