#include "engine/CKSaveSeal.h"

#include <cstring>

bool CKSaveSeal::IsNext(CKBodyIo a_Io)
{
    u32 ui32Mark = 0;
    if (a_Io.GetBytesLeft() >= sizeof(ui32Mark))
        a_Io.Fields(ui32Mark);
    return ui32Mark == k_ui32Mark;
}

static constexpr std::size_t k_ChecksumOffset = sizeof(CKSaveSeal::m_ui32Mark);

static u32 ComputeSeal(std::vector<u8> a_aBytes, std::size_t a_Place)
{
    std::memset(&a_aBytes[a_Place + k_ChecksumOffset], 0, sizeof(u32));
    return GetChecksum(a_aBytes);
}

void CKSaveSeal::Close(std::vector<u8>& a_raBytes, std::size_t a_Place)
{
    const u32 ui32Checksum = ComputeSeal(a_raBytes, a_Place);
    std::memcpy(&a_raBytes[a_Place + k_ChecksumOffset], &ui32Checksum, sizeof(ui32Checksum));
}

// The first ones were of the data alone.
bool CKSaveSeal::IsWhole(std::span<const u8> a_aBytes, std::size_t a_Place)
{
    u32 ui32Checksum = 0;
    std::memcpy(&ui32Checksum, &a_aBytes[a_Place + k_ChecksumOffset], sizeof(ui32Checksum));
    return ui32Checksum == ComputeSeal({a_aBytes.begin(), a_aBytes.end()}, a_Place) ||
           ui32Checksum == GetChecksum(a_aBytes.first(a_Place));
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
