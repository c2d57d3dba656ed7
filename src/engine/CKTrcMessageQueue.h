#pragma once

// System messages: reasons why the game has to wait, such as a late sector or a film that must be opened again. Each
// has a code, a priority and a callback. Blocked frames show the code's message box until the callback answers true;
// game time stands meanwhile.

#include "core/CKTypes.h"

#include <atomic>
#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <optional>

class CKTrcMessageQueue
{
public:
    using Callback = std::function<bool()>; // true: resolved

    ~CKTrcMessageQueue();

    // Runs the message at once where it may run, otherwise in a later frame. One message per code is pending, at most
    // five in all: others are dropped. Where it may run, another thread than the main one sleeps until the message is
    // resolved. The caller holds no lock.
    void Post(i32 a_i32Code, u8 a_ui8Priority, Callback a_fnCallback);

    // Runs what is pending, highest priority first. Main thread.
    void Dispatch();
    // Dispatch would run a message now.
    bool CanDispatch() const;
    bool HasDispatchable() const { return CanDispatch(); }
    // The most important pending code, for its message box.
    std::optional<i32> GetFirstCode() const;
    // A message with this code must wait.
    bool IsTrcMessageBlocked(i32 a_i32Code) const;

    std::atomic<bool> m_bEnabled = false;
    std::atomic<bool> m_bAllowGroupA = false; // codes 200-204: streaming and films
    std::atomic<bool> m_bAllowGroupB = false; // codes 500-503

private:
    struct CKTrcMessage
    {
        i32 m_i32Code = 0;
        u8 m_ui8Priority = 0;
        Callback m_fnCallback;
        u32 m_ui32Number = 0; // of this post, for the thread that waits for it
    };

    CKTrcMessage* GetFirst();
    void Remove(const CKTrcMessage& a_rMessage);

    mutable std::mutex m_ListLock;
    std::list<CKTrcMessage> m_Pending; // most important first; of equal ones the newest
    std::condition_variable m_Changed; // a message was resolved, or a thread stopped waiting
    u32 m_ui32LastNumber = 0;
    u32 m_ui32WaitingThreads = 0;
    std::atomic<bool> m_bDispatching = false;
};
