#pragma once

// Keeps the beacons of a level: where each of them is, where it points, and a few bits of what has become of it. The
// bits outlive the beacon's sector, and those of kept kinds are saved with the level.

#include "core/CKMath.h"
#include "world/CKBeaconKluster.h"

#include <optional>

// One after the other, in bytes that begin with the lowest.
class CKBeaconBits
{
public:
    void TransferBody(CKBodyIo& a_rIo);

    void Resize(u32 a_ui32Count);
    u32 GetCount() const { return m_ui32Count; }
    u32 Get(u32 a_ui32First, u32 a_ui32Count) const;
    void Set(u32 a_ui32First, u32 a_ui32Count, u32 a_ui32Value); // past the end nothing is kept

private:
    u32 m_ui32Count = 0;
    std::vector<u8> m_aBytes;
};

// What the level's beacons of a kind have in common.
struct CKBeaconKind
{
    static constexpr u8 k_ui8None = 0xFF;

    void TransferBody(CKBodyIo& a_rIo);

    u8 m_ui8Slot = k_ui8None; // their set, in every kluster
    u8 m_ui8Kind = 0;
    bool m_bKept = false;
    CKBaseObject* m_pOwner = nullptr; // hears of sectors that come and go
};

struct CKBeaconSector
{
    void TransferBody(CKBodyIo& a_rIo);

    std::vector<CKBeaconKluster*> m_apKlusters;
    CKBeaconBits m_Bits;
    std::optional<CKBeaconBits> m_KeptBits; // of kept kinds, since the sector was last left or the level was saved
};

class CKSrvBeacon : public CKClass<CKSrvBeacon, CKSrvBase, 1, 11>
{
public:
    enum Message : u16 // to the owners of kinds, with the kind in the high byte and the sector in the low one
    {
        k_MsgStatesRestored = 0x1002,
        k_MsgSectorReset = 0x1003,
        k_MsgSectorUnloaded = 0x1004,
    };
    struct Place
    {
        CKVector3 m_vPosition;
        CKVector3 m_vDirection; // level and unit
        u8 m_ui8Value = 0;      // for the kind's owner
    };
    struct Found // nearest klusters first
    {
        std::vector<CKBeaconSet*> m_apVisible;
        std::vector<CKBeaconSet*> m_apOthers;
    };

    CKSrvBeacon();
    i32 Init() override;
    void Shutdown() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;

    // Nothing for a beacon that doesn't exist, or whose sector isn't loaded.
    std::optional<Place> FindPlace(const CKBeaconRef& a_rBeacon) const;
    u32 GetState(const CKBeaconRef& a_rBeacon) const;
    void SetState(const CKBeaconRef& a_rBeacon, u32 a_ui32State);

    // Of one kind, in all that is loaded. Good until the next call.
    const Found& FindBeacons(u8 a_ui8Kind, const CKVector3& a_vFrom);
    template <class Function>
    void ForBeaconsInSector(u8 a_ui8Kind, u32 a_ui32Sector, Function a_Function) const // (const CKBeaconRef&)
    {
        for (const CKBeaconSet* pSet : FindSetsInSector(a_ui8Kind, a_ui32Sector))
            for (u32 i = 0; i < pSet->m_ui32Count; ++i)
                a_Function(pSet->GetRef(i));
    }

    std::vector<CKBeaconKind> m_aKinds; // of two with the same number, the later one counts
    std::vector<CKBeaconSector> m_aSectors;

private:
    const CKBeaconKind* FindKind(u8 a_ui8Kind) const; // null when no beacon is of it
    std::vector<const CKBeaconSet*> FindSetsInSector(u8 a_ui8Kind, u32 a_ui32Sector) const;
    const CKBeaconSet* FindSet(const CKBeaconRef& a_rBeacon) const; // null: there is no such beacon
    template <class Function>
    void ForKeptSets(u32 a_ui32Sector, Function a_Function) const;
    u32 CountKeptBits(u32 a_ui32Sector) const;
    void StoreStates(u32 a_ui32Sector);
    void RestoreStates(u32 a_ui32Sector);
    void TellOwners(Message a_eMessage, u32 a_ui32Sector) const;
    void TransferLevelState(CKBodyIo& a_rIo);

    Found m_Found;
    std::array<std::vector<f32>, 2> m_aafDistances; // of what has been found
};
