#include "core/CKThread.h"

#include "platform/TimeSource.h"

#include <atomic>
#include <cassert>
#include <condition_variable>
#include <mutex>
#include <system_error>
#include <thread>

namespace
{

std::mutex s_Mutex; // guards the count and every job's m_bRunning
std::condition_variable s_JobEnded;
u32 s_ui32Running = 0;
std::atomic<std::thread::id> s_MainThread;
thread_local u32 s_ui32HeldMutexes = 0;

} // namespace

bool CKThreadJob::IsRunning() const
{
    const std::scoped_lock lock(s_Mutex);
    return m_bRunning;
}

void CKThreadJob::Wait() const
{
    std::unique_lock lock(s_Mutex);
    s_JobEnded.wait(lock, [this] { return !m_bRunning; });
}

bool StartThread(CKThreadJob& a_rJob)
{
    const std::scoped_lock lock(s_Mutex);
    assert(!a_rJob.m_bRunning);
    try
    {
        std::thread(
            [&a_rJob]
            {
                if (a_rJob.run)
                    a_rJob.run();
                if (a_rJob.done)
                    a_rJob.done();
                const std::scoped_lock endLock(s_Mutex);
                a_rJob.m_bRunning = false;
                --s_ui32Running;
                s_JobEnded.notify_all();
            })
            .detach();
    }
    catch (const std::system_error&)
    {
        return false;
    }
    a_rJob.m_bRunning = true;
    ++s_ui32Running;
    return true;
}

bool AreThreadsRunning()
{
    const std::scoped_lock lock(s_Mutex);
    return s_ui32Running != 0;
}

void InitMainThread()
{
    s_MainThread = std::this_thread::get_id();
}

void ShutdownMainThread()
{
    std::unique_lock lock(s_Mutex);
    s_JobEnded.wait(lock, [] { return s_ui32Running == 0; });
}

bool IsMainThread()
{
    const std::thread::id mainThread = s_MainThread;
    return mainThread == std::thread::id() || mainThread == std::this_thread::get_id();
}

void CKMutex::lock()
{
    m_Mutex.lock();
    ++s_ui32HeldMutexes;
}

void CKMutex::unlock()
{
    --s_ui32HeldMutexes;
    m_Mutex.unlock();
}

bool HoldsMutex()
{
    return s_ui32HeldMutexes != 0;
}

void SleepMs(u32 a_ui32Ms)
{
    platform::GetTimeSource().SleepMs(a_ui32Ms);
}
