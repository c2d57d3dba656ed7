#pragma once

// A zone that scripts hear of.

#include "events/CKDetectorBase.h"
#include "events/CKEventList.h"

class CKDetectorEvent : public CKClass<CKDetectorEvent, CKDetectorBase, 12, 160>
{
public:
    static constexpr u32 k_ui32IsOccupied = 100; // a condition for scripts

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    bool Evaluate() override;

    bool IsOccupied() const { return HasResult(k_IsInside); }

    CKEventList m_EnteredEvents;
    CKEventList m_InsideEvents; // in every frame
    CKEventList m_ExitedEvents;
};
