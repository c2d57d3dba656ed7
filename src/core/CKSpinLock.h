#pragma once

// A lock that is held for a few dozen instructions at a time, where a mutex would cost as much as they do.

#include <atomic>
#include <thread>

class CKSpinLock
{
public:
    void lock()
    {
        while (m_bHeld.exchange(true, std::memory_order_acquire))
            std::this_thread::yield();
    }
    void unlock() { m_bHeld.store(false, std::memory_order_release); }

private:
    std::atomic<bool> m_bHeld = false;
};
