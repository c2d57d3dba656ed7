#pragma once

// A place where the heroes can enter a level.

#include "engine/CKGameSpawnPoint.h"
#include "hero/CKHeroStartRecord.h"

#include <array>

class CKQ4GameSpawnPoint : public CKClass<CKQ4GameSpawnPoint, CKGameSpawnPoint, 12, 338>
{
public:
    static constexpr std::size_t k_StartCount = 3;

    // How the hero of this number begins there; null when the place says nothing of him.
    const CKHeroStartRecord* GetStartRecord(u32 a_ui32Index);

    bool m_bMarkedStart = false; // counts among the places that the player has reached
    // While the level is loaded:
    std::array<CKBeaconRef, k_StartCount> m_aStartBeacons;
    std::array<CKHeroStartRecord, k_StartCount> m_aStartRecords; // their places are those of the beacons
    CKBaseObject* m_pStartObject = nullptr;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ReleaseLevelData() override;
    void PlayArrival() override;
};
