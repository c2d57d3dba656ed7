#pragma once

// The level that is played and its sectors. The first sector is always there. Of the others one at a time is loaded,
// beside the play, as airlocks on the player's way ask for it; then it joins the scene and everybody hears of it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "core/CKThread.h"

#include <atomic>
#include <vector>

class CKSector;
class CKTriggerSynchro;

class CKLevel : public CKClass<CKLevel, CKUpdatableBase, 12, 5>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;
    static constexpr i32 k_i32NoSector = -2;
    static constexpr u8 k_ui8SceneChanged = 1 << 0; // for the mesh klusters: what they show to queries has changed

    const CKUniqueId* GetUid() const override { return &m_Uid; }
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    // After the level's file has been read. Without a sector, the level begins in its own start sector.
    void StartAtSector(i32 a_i32Sector);
    i32 GetStartSector() const { return m_i32StartSector; }
    i32 GetLevelNumber() const;

    // The sector takes the place of the loaded one, as soon as it has been read. 0: only that one goes.
    void RequestSector(i32 a_i32Sector, bool a_bSynchronous);
    void RequestSectorWithMessage(i32 a_i32Sector); // the game stands until then

    // From null through the loaded sectors: the streamed one, then the first one, then null.
    CKSector* GetNextLoadedSector(const CKSector* a_pPrevious) const;
    bool IsSectorLoaded(i32 a_i32Sector) const;
    CKSector* GetSector(i32 a_i32Sector) const; // null: there is none of this number
    i32 GetSectorFile(i32 a_i32Sector) const { return m_ui8SectorFileBase + a_i32Sector - 1; }

    void Update(const CKTimer& a_rTimer) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void OnSectorLoadedEarly(u32 a_ui32Sector) override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void OnSectorUnloadedLate(u32 a_ui32Sector) override;

    CKTriggerSynchro* m_pTriggerSynchro = nullptr; // by sector
    std::vector<CKSector*> m_apSectors;
    i32 m_i32StartSector = 0;
    u8 m_ui8SectorFileBase = 0; // sector 1 is in this file
    CKUniqueId m_Uid;

    // Held by the streaming thread while it reports a sector, and by the main thread while it cancels or takes one.
    CKMutex m_StreamingLock;
    // Written under that lock, read without it.
    std::atomic<i32> m_i32CurrentSector = 0; // the streamed one; 0: none
    std::atomic<i32> m_i32LoadingSector = k_i32NoSector;
    std::atomic<i32> m_i32UnloadingSector = k_i32NoSector; // or the one whose reading was cancelled
    u8 m_ui8SceneFlags = 0;                                // of this frame

private:
    void StreamByPosition(const CKVector3& a_vPosition);
    void StartStreaming(i32 a_i32Sector, bool a_bSynchronous);
    void OnSectorStreamed(bool a_bLoaded);
    bool CancelStreaming(); // false: no sector is being read
    void UnloadCurrentSector();
    bool IsLoading(i32 a_i32Sector) const;

    i32 TakeArrivedSector(); // 0: the level has started without one
    void EnterSector(i32 a_i32Sector);
    void LeaveSector();
    void AttachSectorScene(const CKSector& a_rSector);
    void DetachSectorScene(const CKSector& a_rSector);
    void BroadcastSectorLoaded(i32 a_i32Sector);
    void BroadcastSectorUnloaded(i32 a_i32Sector);
    void SetTriggersActive(u32 a_ui32Sector, bool a_bActive);

    i32 m_i32RequestedSector = k_i32NoSector;   // the last one
    std::atomic<bool> m_bSwitchPending = false; // a sector has been read, or the level has started
    bool m_bGlobalSectorPending = false;        // the first sector has yet to be announced
    bool m_bSwitching = false;                  // somebody is being told of a sector
};
