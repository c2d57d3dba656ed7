#pragma once

// The top of the game's progress.

#include "engine/CKGameStructureBase.h"

class CKQ4GameBirdCluster;
class CKQ4GameBirdZone;
class CKQ4GamePickup;

class CKQ4GameStructure : public CKClass<CKQ4GameStructure, CKGameStructureBase, 12, 337>
{
public:
    static constexpr i32 k_i32NoCluster = -1;

    void TransferBody(CKBodyIo& a_rIo) override;
    void ReleaseLinks() override;
    void Unload() override;

    void SetCurrentSpawnPoint(CKGameSpawnPoint* a_pSpawnPoint) override;
    void RestorePlayerState(CKPlayerBase& a_rPlayer) override;
    void UpdateLevels() override;
    void ApplyCurrentLevel() override;

    CKQ4GameBirdCluster* FindClusterOfCage(const CKQ4GameBirdZone& a_rZone) const; // null: it counts for none
    u32 CountBirdClusters(std::optional<bool> a_bResident = {}) const;
    void ResetCurrent();                          // for a new game: no place to go on
    void SetCurrentBirdCluster(i32 a_i32Cluster); // k_i32NoCluster for one that isn't there
    u32 CountMarkedStarts() const;

    std::vector<CKQ4GameBirdCluster*> m_BirdClusters;
    std::vector<CKQ4GamePickup*> m_GaugeUpgradePickups;
    std::vector<CKQ4GamePickup*> m_HealthMaxPickups;
    std::vector<CKQ4GamePickup*> m_SpecialItemPickups;
    std::vector<CKGameSpawnPoint*> m_Starts;
    i32 m_i32CurrentBirdCluster = k_i32NoCluster;

private:
    void MarkReachedStart(const CKGameSpawnPoint& a_rSpawnPoint) const;
    template <class Function>
    void ForEachList(Function a_Function);
};
