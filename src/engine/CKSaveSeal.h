#pragma once

// What stands behind saved data, in the room that they leave free. Data without it are taken as they are.

#include "engine/CKSavedOrder.h"

#include <span>

struct CKSaveSeal
{
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_ui32Mark, m_ui32Checksum, m_ui32LevelFile, m_Order); }
    static bool IsNext(CKBodyIo a_Io);

    // Of data that end with a seal, which begins at this place.
    static void Close(std::vector<u8>& a_raBytes, std::size_t a_Place);
    static bool IsWhole(std::span<const u8> a_aBytes, std::size_t a_Place);

    static constexpr u32 k_ui32Mark = 0x4C414553; // "SEAL"
    u32 m_ui32Mark = k_ui32Mark;
    u32 m_ui32Checksum = 0;  // of the data before it, and of itself without this number
    u32 m_ui32LevelFile = 0; // the checksum of the level's file: its state fits no other one
    CKSavedOrder m_Order;
};

u32 GetChecksum(std::span<const u8> a_aBytes);
