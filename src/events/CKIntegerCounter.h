#pragma once

// Counts things: switches pressed, opponents beaten. A countdown starts at its high value.

#include "events/CKCounterBase.h"

class CKIntegerCounter : public CKClass<CKIntegerCounter, CKCounterBase, 12, 136>
{
public:
    enum Value : u32 // conditions for scripts
    {
        k_Value = 1,
        k_Loops,
        k_IsLow,
        k_IsHigh,
        k_IsAtStart,
        k_IsAtLoopLimit,
        k_HasNoLoops,
        k_HasLoops, // as many as the argument says
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    void Reset();
    void Add(i32 a_i32Count);
    void Subtract(i32 a_i32Count);

    i32 GetValue() const { return m_i32Value; }
    bool IsLow() const { return m_i32Value == m_i32Low; }
    bool IsHigh() const { return m_i32Value == m_i32High; }
    bool IsAtStart() const { return m_i32Value == m_i32Start; }

    i32 m_i32Value = 0;
    i32 m_i32Low = 0;
    i32 m_i32High = 0;
    i32 m_i32Start = 0;
    CKEventList m_HighEvents; // it has reached the high value
    CKEventList m_LowEvents;  // it would have gone below the low one
    CKEventList m_EndEvents;  // for the last time
};
