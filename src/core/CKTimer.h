#pragma once

#include "core/CKTypes.h"

#include <array>

// The frame context: how much time the frame covers and whether the game runs. Every per-frame operation receives it.
struct CKTimer
{
    enum Mode : i32
    {
        k_Running,
        k_Frozen,    // the picture stays alive, game time stands
        k_Paused,    // no frame time for the game
        k_Suspended, // no channel advances
    };

    enum Channel : u8
    {
        k_GameTime,     // what the game moves by: limited, scaled by the clock, stands unless the game runs
        k_UnscaledTime, // game time without slow motion
        k_RealTime,     // as measured, also while the game stands
        k_ChannelCount
    };

    std::array<f32, k_ChannelCount> m_afTime{};         // seconds, accumulated
    std::array<f32, k_ChannelCount> m_afPreviousTime{}; // m_afTime before this frame
    std::array<f32, k_ChannelCount> m_afFrameTime{};    // seconds that this frame covers
    i32 m_i32Mode = k_Paused;                           // Mode; the game's objects act only while it runs

    f32 FrameTime() const { return m_afFrameTime[k_GameTime]; }
    bool IsRunning() const { return m_i32Mode == k_Running; }
};
