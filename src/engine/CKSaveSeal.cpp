#include "engine/CKSaveSeal.h"

#include <cstring>

bool CKSaveSeal::IsNext(CKBodyIo a_Io)
{
    u32 ui32Mark = 0;
    if (a_Io.GetBytesLeft() >= sizeof(ui32Mark))
        a_Io.Fields(ui32Mark);
    return ui32Mark == k_ui32Mark;
}

// Eight bytes at a time: level files have millions. No change of a single word is missed before the last line.
u32 GetChecksum(std::span<const u8> a_aBytes)
{
    constexpr u64 k_ui64Factor = 0x9E3779B97F4A7C15;
    u64 ui64Sum = a_aBytes.size();
    while (!a_aBytes.empty())
    {
        u64 ui64Word = 0;
        const std::size_t count = std::min(a_aBytes.size(), sizeof(ui64Word));
        std::memcpy(&ui64Word, a_aBytes.data(), count);
        ui64Sum = (ui64Sum ^ ui64Word) * k_ui64Factor;
        ui64Sum ^= ui64Sum >> 32;
        a_aBytes = a_aBytes.subspan(count);
    }
    return static_cast<u32>(ui64Sum);
}
