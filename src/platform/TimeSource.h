#pragma once

#include "core/CKTypes.h"

namespace platform
{

// Time and waiting. Everything that measures or sleeps goes through the current source, so that tests turn the clock.
class TimeSource
{
public:
    virtual ~TimeSource() = default;
    virtual i64 GetNanoseconds() = 0;       // never goes back
    virtual void SleepMs(u32 a_ui32Ms) = 0; // 0: lets other threads run
};

TimeSource& GetTimeSource();
void SetTimeSource(TimeSource* a_pSource); // null: the system's own again

} // namespace platform
