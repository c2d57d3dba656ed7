#pragma once

// The best results of the sports contests: five ranks for each, with who holds them.

#include "core/CKTypes.h"

#include <array>
#include <string>

class CKBodyIo;

class CKQ4RecordTable
{
public:
    static constexpr u32 k_ui32EventCount = 9;
    static constexpr u32 k_ui32RankCount = 5;
    using CategoryCounts = std::array<u8, k_ui32EventCount>;
    static constexpr CategoryCounts k_aui8CategoryCounts = {5, 6, 5, 5, 8, 4, 6, 6, 5};
    static constexpr u32 k_ui32MostCategories = 8;
    static constexpr std::size_t k_NameLength = 11;

    struct Entry
    {
        std::u16string m_sName;
        u8 m_ui8Character = 0;
        std::array<f32, k_ui32MostCategories> m_afValues = {};
    };

    CKQ4RecordTable(); // five made-up holders, whom anybody can beat
    void TransferBody(CKBodyIo& a_rIo) { TransferBody(a_rIo, k_aui8CategoryCounts); }
    // Of a version in which events had so many values. Those of an event that has other ones now are passed over.
    void TransferBody(CKBodyIo& a_rIo, const CategoryCounts& a_raui8Counts);

    // 0 for what there isn't.
    f32 GetValue(u32 a_ui32Event, u32 a_ui32Rank, u32 a_ui32Category) const;
    void SetValue(u32 a_ui32Event, u32 a_ui32Rank, u32 a_ui32Category, f32 a_fValue);
    static std::string WriteValue(u32 a_ui32Event, u32 a_ui32Category, f32 a_fValue); // as pages show and count it

    void Insert(u32 a_ui32Event, u32 a_ui32Rank, Entry a_Entry); // the last one of the event is lost

    std::array<std::array<Entry, k_ui32EventCount>, k_ui32RankCount> m_aRanks; // the best first
};
