#pragma once

// Remembers the bird cages of one zone of a level, and who still sits in them.

#include "engine/CKGameDataItemBase.h"
#include "world/CKBeaconRef.h"

#include <algorithm>
#include <vector>

class CKQ4GameBirdZone : public CKClass<CKQ4GameBirdZone, CKGameDataItemBase, 12, 115>
{
public:
    u32 CountFreed() const { return m_ui32BirdTotal - std::min(m_ui32BirdsCaged, m_ui32BirdTotal); }
    void FreeAll();
    u8* FindBirdsAt(const CKBeaconRef& a_rCage); // in one of its cages; null for any other beacon

    u32 m_ui32BirdsCaged = 1;
    u32 m_ui32BirdTotal = 1;
    std::vector<CKBeaconRef> m_BirdBeacons; // of the cages, while the level is loaded
    std::vector<u8> m_CurrentBirdStates;    // birds in each cage
    std::vector<u8> m_InitialBirdStates;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ResetData() override;
    void ReleaseLevelData() override;
};
