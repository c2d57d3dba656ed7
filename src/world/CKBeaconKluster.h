#pragma once

// The beacons of a part of a sector: marks that tell where things belong, such as bonuses.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "world/CKBeaconRef.h"

#include <vector>

// The beacons of one kind in a kluster. Each begins with its position, three i16 in tenths of a unit, and a u16 for its
// owner; in memory more may follow that the owner keeps there.
class CKBeaconSet
{
public:
    static constexpr u32 k_ui32BeaconSizeInFile = 8;

    void TransferBody(CKBodyIo& a_rIo);

    CKBeaconRef GetRef(u32 a_ui32Index) const;
    CKVector3 GetPosition(u32 a_ui32Index) const;
    std::array<i8, 2> GetOwnerBytes(u32 a_ui32Index) const; // what follows the position

    u32 m_ui32Count = 0;
    u8 m_ui8ElementSize = k_ui32BeaconSizeInFile; // in memory
    u8 m_ui8BitsPerBeacon = 0;                    // of what the level remembers of each
    u8 m_ui8Format = 5;
    u16 m_ui16Sector = 0;
    u16 m_ui16Kluster = 0;
    u16 m_ui16Kind = 0;
    u16 m_ui16FirstBit = 0;
    CKBaseObject* m_pOwner = nullptr;
    std::vector<u8> m_aBeacons;
};

class CKBeaconKluster : public CKClass<CKBeaconKluster, CKBaseObject, 12, 73>
{
public:
    static constexpr u8 k_ui8FileOwned = 2;
    static constexpr u8 k_ui8NoSet = 0xFF;

    bool IsScenery() const override { return true; }
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;

    CKBeaconSet* FindSet(u32 a_ui32Kind); // null when there are none of this kind

    CKBeaconKluster* m_pNext = nullptr; // of the sector
    CKSphere m_Bounds;
    std::vector<CKBeaconSet> m_aSets;
    std::vector<u8> m_aKindIndex; // by kind: its set, or k_ui8NoSet
};
