#pragma once

// What level scripts count with: things or time, up to a bound, and how often it was reached.

#include "core/CKBaseObject.h"
#include "events/CKEventList.h"

class CKCounterBase : public CKClass<CKCounterBase, CKBaseObject, 12, 134>
{
public:
    enum Message : u16
    {
        k_MsgSetStart = 0x2100,
        k_MsgSetLow = 0x2101, // things only, like the next
        k_MsgSetHigh = 0x2102,
        k_MsgClearLoops = 0x2103,
        k_MsgReset = 0x2104, // both
        k_MsgRun = 0x2105,   // time only, like all up to k_MsgStopReset
        k_MsgRunFromStart = 0x2106,
        k_MsgRunReset = 0x2107,
        k_MsgStop = 0x2108,
        k_MsgStopAtStart = 0x2109,
        k_MsgStopReset = 0x210A,
        k_MsgAdd = 0x210B, // an i32, or seconds
        k_MsgSubtract = 0x210C,
    };

    bool IsAtLoopLimit() const { return m_ui32Loops == m_ui32LoopLimit; }
    bool HasNoLoops() const { return m_ui32Loops == 0; }
    bool HasLoops(u32 a_ui32Count) const { return m_ui32Loops >= a_ui32Count; }
    i32 GetLoops() const { return static_cast<i32>(m_ui32Loops); }

    u32 m_ui32Loops = 0;     // how often it has been full
    u32 m_ui32LoopLimit = 0; // where it ends; 0: never

protected:
    bool HasEnded() const { return m_ui32LoopLimit != 0 && m_ui32Loops >= m_ui32LoopLimit; }
};
