#pragma once

// The level that is played: its sectors, and which of them are in memory.

#include "core/CKBaseObject.h"

#include <atomic>
#include <mutex>
#include <vector>

class CKTriggerSynchro;

class CKLevel : public CKClass<CKLevel, CKUpdatableBase, 12, 5>
{
public:
    static constexpr i32 k_i32NoSector = -2;
    static constexpr u8 k_ui8SceneChanged = 1 << 0; // for the mesh klusters: what they show to queries has changed

    u8 IsFileOwned() const override { return 0; }
    const CKUniqueId* GetUid() const override { return &m_Uid; }
    void TransferBody(CKBodyIo& a_rIo) override;

    // After the level's file has been read. Without a sector, the level begins in its own start sector.
    void StartAtSector(i32 a_i32Sector) {}
    void RequestSector(i32 a_i32Sector, bool a_bSynchronous) {}
    bool IsSectorLoaded(i32 a_i32Sector) const { return a_i32Sector == 0; }

    CKTriggerSynchro* m_pTriggerSynchro = nullptr; // by sector
    std::vector<CKBaseObject*> m_apSectors;        // the first one is always there
    i32 m_i32StartSector = 0;
    u8 m_ui8SectorFileBase = 0; // sector 1 is in this file
    CKUniqueId m_Uid;

    // Held by the streaming thread while it reports a sector, and by the main thread while it uses what was reported.
    std::recursive_mutex m_AsyncFlags;
    // Written under that lock, read without it.
    std::atomic<i32> m_i32CurrentSector = 0; // the streamed one; 0: none
    std::atomic<i32> m_i32LoadingSector = k_i32NoSector;
    std::atomic<i32> m_i32UnloadingSector = k_i32NoSector;
    u8 m_ui8SceneFlags = 0; // of this frame
};
