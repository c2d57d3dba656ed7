#pragma once

// The order in which the unlocked events follow each other.

#include "core/CKTypes.h"

struct CKEventSeries
{
    struct Next
    {
        u8 m_ui8Event;
        bool m_bFinished; // it begins again from the first one
    };

    bool Has(u8 a_ui8Event) const { return (m_ui16Unlocked >> a_ui8Event & 1) != 0; }
    u32 CountEvents() const;
    u8 GetFirst() const;
    Next FindNext(u8 a_ui8Event) const;

    u16 m_ui16Unlocked; // a bit for each event
};
