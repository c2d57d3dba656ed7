#pragma once

// The main thread and its workers. A worker runs one job and ends.

#include "core/CKTypes.h"

#include <functional>
#include <mutex>

// The owner keeps the job until it has ended: who needs the result waits for that state, not for a signal.
struct CKThreadJob
{
    std::function<void()> run;
    std::function<void()> done; // after run, on the same thread; either may be empty

    CKThreadJob() = default;
    CKThreadJob(const CKThreadJob&) = delete;
    CKThreadJob& operator=(const CKThreadJob&) = delete;
    ~CKThreadJob() { Wait(); }

    bool IsRunning() const;
    void Wait() const;

private:
    friend bool StartThread(CKThreadJob& a_rJob);
    bool m_bRunning = false;
};

bool StartThread(CKThreadJob& a_rJob); // false when there is no thread to be had
bool AreThreadsRunning();

void InitMainThread();     // the caller is the main thread from now on
void ShutdownMainThread(); // waits for the workers
bool IsMainThread();

// A lock that other threads may need for their work. Its holder may take it again.
class CKMutex
{
public:
    void lock();
    void unlock();

private:
    std::recursive_mutex m_Mutex;
};

bool HoldsMutex(); // any of them: then the caller must not wait for another thread

void SleepMs(u32 a_ui32Ms); // 0: lets other threads run
