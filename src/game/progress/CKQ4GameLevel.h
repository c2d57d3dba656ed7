#pragma once

// What there is to do and to find in one level.

#include "engine/CKGameLevel.h"

struct CKBeaconRef;
class CKQ4GameBirdZone;
class CKQ4GamePickup;

class CKQ4GameLevel : public CKClass<CKQ4GameLevel, CKGameLevel, 12, 354>
{
public:
    using Pickups = std::vector<CKQ4GamePickup*>;

    void ApplyData() override;
    void MarkAllDone() override;

    // The record with this id; null when there is none.
    CKQ4GameBirdZone* FindBirdCageRecord(const CKUniqueId& a_rUid) const;
    // Marks the one that lies there.
    void CollectPickup(const Pickups& a_rapPickups, const CKBeaconRef& a_rBeacon);
    void ApplyPickups(); // what has been collected doesn't lie there any more

    std::vector<CKQ4GameBirdZone*> m_BirdZones;
    Pickups m_GaugeUpgradePickups;
    Pickups m_HealthMaxPickups;
    Pickups m_SpecialItemPickups;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ResetData() override;
    void ReleaseLevelData() override;

private:
    template <class Function>
    void ForEachList(Function a_Function);
};
