#include "platform/TimeSource.h"

#include <atomic>
#include <chrono>
#include <thread>

namespace platform
{

namespace
{

class SystemTime : public TimeSource
{
public:
    i64 GetNanoseconds() override
    {
        return std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
    }

    void SleepMs(u32 a_ui32Ms) override
    {
        if (a_ui32Ms == 0)
            std::this_thread::yield();
        else
            std::this_thread::sleep_for(std::chrono::milliseconds(a_ui32Ms));
    }
};

constinit std::atomic<TimeSource*> s_pSource = nullptr;

} // namespace

TimeSource& GetTimeSource()
{
    static SystemTime s_SystemTime;
    TimeSource* const pSource = s_pSource;
    return pSource ? *pSource : s_SystemTime;
}

void SetTimeSource(TimeSource* a_pSource)
{
    s_pSource = a_pSource;
}

} // namespace platform
