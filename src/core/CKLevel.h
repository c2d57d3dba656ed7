#pragma once

// The level that is played: its sectors, and which of them are in memory.

#include "core/CKBaseObject.h"

#include <mutex>

class CKLevel : public CKClass<CKLevel, CKUpdatableBase, 12, 5>
{
public:
    static constexpr i32 k_i32NoSector = -2;

    u8 IsFileOwned() const override { return 0; }
    const CKUniqueId* GetUid() const override { return &m_Uid; }

    // After the level's file has been read. Without a sector, the level begins in its own start sector.
    void StartAtSector(i32 a_i32Sector) {}
    void RequestSector(i32 a_i32Sector, bool a_bSynchronous) {}
    bool IsSectorLoaded(i32 a_i32Sector) const { return a_i32Sector == 0; }

    CKUniqueId m_Uid;

    // Held by the streaming thread while it reports a sector, and by the main thread while it uses what was reported.
    std::recursive_mutex m_AsyncFlags;
};
