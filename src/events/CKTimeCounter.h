#pragma once

// Measures time in periods, while it runs. After its last period it stops by itself.

#include "events/CKCounterBase.h"

class CKTimeCounter : public CKClass<CKTimeCounter, CKCounterBase, 12, 135>
{
public:
    enum Value : u32 // conditions for scripts
    {
        k_Value = 1,
        k_Loops,
        k_IsRunning,
        k_IsAtLoopLimit,
        k_HasNoLoops,
        k_HasLoops, // as many as the argument says
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    void Reset();
    void Add(f32 a_fSeconds); // also while it stands
    void Subtract(f32 a_fSeconds);

    f32 GetValue() const { return m_fValue; }
    bool IsRunning() const { return m_bRunning; }

    f32 m_fValue = 0.0f;  // seconds of the period that has begun
    f32 m_fPeriod = 0.0f; // 0: one without an end
    bool m_bRunning = false;
    CKEventList m_PeriodEvents; // one is over, or several at once
    CKEventList m_EndEvents;    // the last one is
};
