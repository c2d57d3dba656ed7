#pragma once

// What a contest tells its players while it lasts: messages, and its time.

#include "core/CKTypes.h"

enum class ContestMessage : u8 // also the places of their texts, speeches and sounds
{
    Ready, // the first three follow one another
    Steady,
    Go,
    Winner,
    Attempt,
    FalseStart,
    Foul,
    None,
};

class CKContestClock
{
public:
    enum class Mode : u8
    {
        Stopped,
        Down,
        Up,
    };

    void Start(Mode a_eMode, f32 a_fSeconds)
    {
        m_eMode = a_eMode;
        m_fTime = a_fSeconds;
    }
    void Stop() { m_eMode = Mode::Stopped; }
    bool Advance(f32 a_fSeconds); // true: the time is up, and the clock has stopped
    Mode GetMode() const { return m_eMode; }
    f32 GetTime() const { return m_fTime; }

private:
    Mode m_eMode = Mode::Stopped;
    f32 m_fTime = 0.0f; // seconds
};
