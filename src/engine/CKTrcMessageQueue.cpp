#include "engine/CKTrcMessageQueue.h"

#include "core/CKClock.h"
#include "core/CKThread.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"

#include <algorithm>
#include <cassert>

namespace
{
constexpr std::size_t k_MessageLimit = 5;

constexpr bool IsInGroupA(i32 a_i32Code)
{
    return a_i32Code >= 200 && a_i32Code <= 204;
}
constexpr bool IsInGroupB(i32 a_i32Code)
{
    return a_i32Code >= 500 && a_i32Code <= 503;
}
} // namespace

// Threads that still wait for a message are let go first.
CKTrcMessageQueue::~CKTrcMessageQueue()
{
    std::unique_lock lock(m_ListLock);
    m_Pending.clear();
    m_Changed.notify_all();
    m_Changed.wait(lock, [this] { return m_ui32WaitingThreads == 0; });
}

bool CKTrcMessageQueue::IsTrcMessageBlocked(i32 a_i32Code) const
{
    return Pages().m_pGameLoop->IsQuitRequested() || !m_bEnabled ||
           !(IsInGroupA(a_i32Code) ? m_bAllowGroupA : m_bAllowGroupB);
}

bool CKTrcMessageQueue::CanDispatch() const
{
    const std::optional<i32> code = GetFirstCode();
    return code && !IsTrcMessageBlocked(*code);
}

std::optional<i32> CKTrcMessageQueue::GetFirstCode() const
{
    std::lock_guard lock(m_ListLock);
    return m_Pending.empty() ? std::nullopt : std::optional(m_Pending.front().m_i32Code);
}

void CKTrcMessageQueue::Post(i32 a_i32Code, u8 a_ui8Priority, Callback a_fnCallback)
{
    assert(!HoldsMutex()); // whoever has to resolve the message may need it
    if (!IsInGroupA(a_i32Code) && !(IsInGroupB(a_i32Code) && m_bAllowGroupB))
        return;

    std::unique_lock lock(m_ListLock);
    if (m_Pending.size() == k_MessageLimit || std::ranges::count(m_Pending, a_i32Code, &CKTrcMessage::m_i32Code) != 0)
        return;
    const u32 ui32Number = ++m_ui32LastNumber;
    m_Pending.insert(
        std::ranges::find_if(m_Pending, [=](const CKTrcMessage& r) { return r.m_ui8Priority <= a_ui8Priority; }),
        {a_i32Code, a_ui8Priority, std::move(a_fnCallback), ui32Number});

    if (IsTrcMessageBlocked(a_i32Code) || m_bDispatching)
        return;
    if (IsMainThread())
    {
        lock.unlock();
        Dispatch();
        return;
    }
    ++m_ui32WaitingThreads;
    m_Changed.wait(lock, [&] { return std::ranges::count(m_Pending, ui32Number, &CKTrcMessage::m_ui32Number) == 0; });
    --m_ui32WaitingThreads;
    m_Changed.notify_all();
}

void CKTrcMessageQueue::Dispatch()
{
    if (m_bDispatching || !CanDispatch())
        return;
    m_bDispatching = true;
    CKClock& rClock = *Pages().m_pClock;
    while (CKTrcMessage* pMessage = GetFirst())
    {
        if (IsTrcMessageBlocked(pMessage->m_i32Code))
            break;
        rClock.Suspend();
        const bool bResolved = pMessage->m_fnCallback && pMessage->m_fnCallback();
        const bool bDone = bResolved || !Pages().m_pGameLoop->RunBlockedFrame();
        if (bDone)
            Remove(*pMessage);
        rClock.Resume();
        if (bDone)
            rClock.Tick(); // the time that the message took is no frame of the game
    }
    m_bDispatching = false;
}

// Messages leave the list on the main thread only, so this one stays where it is while it runs.
CKTrcMessageQueue::CKTrcMessage* CKTrcMessageQueue::GetFirst()
{
    std::lock_guard lock(m_ListLock);
    return m_Pending.empty() ? nullptr : &m_Pending.front();
}

void CKTrcMessageQueue::Remove(const CKTrcMessage& a_rMessage)
{
    std::lock_guard lock(m_ListLock);
    m_Pending.remove_if([&](const CKTrcMessage& r) { return &r == &a_rMessage; });
    m_Changed.notify_all();
}
