#pragma once

// A lock that is held for a few dozen instructions at a time, where a mutex would cost as much as they do.

#include <atomic>
#include <thread>

class CKSpinLock
{
public:
    void lock()
    {
        if (!try_lock())
            Wait();
    }
    bool try_lock() { return !m_bHeld.exchange(true, std::memory_order_acquire); }
    void unlock() { m_bHeld.store(false, std::memory_order_release); }

private:
    [[gnu::cold, gnu::noinline]] void Wait()
    {
        do
            std::this_thread::yield();
        while (!try_lock());
    }

    std::atomic<bool> m_bHeld = false;
};
