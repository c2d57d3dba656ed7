#pragma once

// What is thrown into the world as a reward: how many bonuses of which kinds, where they land, and how fast they follow
// each other.

#include "core/CKCpntBase.h"

#include <vector>

class CKBonusData : public CKClass<CKBonusData, CKCpntBase, 6, 26>
{
public:
    enum Flag : u8
    {
        k_RandomOrder = 1 << 0,
        k_RandomPlaces = 1 << 1, // within the layout
    };
    struct Entry
    {
        void TransferBody(CKBodyIo& a_rIo);

        u32 m_ui32Kind = 0;
        u32 m_ui32Minimum = 1;
        u32 m_ui32Maximum = 1; // is never thrown, unless it is the minimum as well
        u32 m_ui32Layout = 0;  // of those that the bonus service knows
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<Entry> m_aEntries;
    f32 m_fDelay = 0.0f; // seconds from one to the next; 0: all at once
    u8 m_ui8Flags = 0;
};
