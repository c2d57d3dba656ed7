#pragma once

#include "core/CKTimer.h"

#include <optional>

// Measures the frames, keeps them from becoming too short, and tells the game how much time they cover.
class CKClock
{
public:
    const CKTimer& GetTimer() const { return m_Timer; } // the frame context

    void Tick(); // once a frame; a running game's frames last 10 ms at least, a frozen one's 16

    void Start(); // a level begins: game time from zero
    void Reset(); // it begins again: the time until the next tick doesn't count
    void Pause() { m_Timer.m_i32Mode = CKTimer::k_Paused; }
    void Freeze() { m_Timer.m_i32Mode = CKTimer::k_Frozen; }
    void Run();
    void Suspend();
    void Resume(); // back to the mode before Suspend

    f32 m_fTimeScale = 1.0f; // of game time: slow motion

private:
    void RestartGameTime();

    CKTimer m_Timer;
    i32 m_i32SavedMode = CKTimer::k_Paused;
    std::optional<i64> m_LastTick; // nanoseconds; none: the next tick begins to count
};
