#pragma once

// How far a profile has come: also who has been freed, and which upgrades have been found.

#include "engine/CKGameState.h"
#include "game/progress/CKQ4ProgressRecord.h"

class CKQ4GameBirdZone;
enum class CKGameDataPart : bool;

class CKQ4GameState : public CKClass<CKQ4GameState, CKGameState, 12, 341>
{
public:
    struct CageState
    {
        void Reset();

        CKQ4GameBirdZone* m_pObject = nullptr;
        u32 m_ui32BirdsFreed = 0;
        std::vector<u8> m_aui8Cages = {}; // birds in each of them; empty: as in a new game
    };
    enum Pickups : u8
    {
        k_GaugeUpgrades,
        k_HealthMaxima,
        k_SpecialItems,
        k_PickupListCount
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    void CaptureStates() override;
    void RestoreStates() override;
    void ClearStates() override;
    void CopyFrom(const CKGameState& a_rOther) override;

    void MergeProgressIntoProfile() const; // the current one, which begins here
    void SetCageRemaining(const CKQ4GameBirdZone& a_rZone, u32 a_ui32Birds);
    u32 CountFreedBirds() const;
    u32 CountBirds() const;

    std::vector<CageState> m_CageStates;
    std::array<std::vector<Entry>, k_PickupListCount> m_aPickupStates;
    CKQ4ProgressRecord m_Progress;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ResetData() override;
    void ReleaseLevelData() override;

private:
    void TransferEntryLists(CKBodyIo& a_rIo, CKGameDataPart a_ePart);
};
