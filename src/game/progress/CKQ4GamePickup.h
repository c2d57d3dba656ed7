#pragma once

// Remembers that one of the upgrades that lie about only once has been collected: one record for each place.

#include "engine/CKGameDataItemBase.h"
#include "events/CKEventList.h"
#include "world/CKBeaconRef.h"

class CKQ4GamePickup : public CKClass<CKQ4GamePickup, CKGameDataItemBase, k_ui32AbstractCategory, 1001>
{
public:
    static constexpr u32 k_ui32IsCollected = 20; // a condition for scripts

    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    void ApplyData() override; // sets the first bit of its beacon when nothing lies there any more

    void MarkCollected();

    CKBeaconRef m_Beacon; // where it lies
    CKEventList m_CollectedEvents;

protected:
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ReleaseLevelData() override;
};

class CKQ4GameBirdlime : public CKClass<CKQ4GameBirdlime, CKQ4GamePickup, 12, 342> // of the fight gauge
{
};

class CKQ4GameShield : public CKClass<CKQ4GameShield, CKQ4GamePickup, 12, 343> // of health
{
};

class CKQ4GameTalc : public CKClass<CKQ4GameTalc, CKQ4GamePickup, 12, 344> // of the special gauge
{
};
