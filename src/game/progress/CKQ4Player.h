#pragma once

// A player's profile: what has been earned in the adventure, and the records of the contests.

#include "engine/CKPlayerBase.h"
#include "game/progress/CKQ4RecordTable.h"

#include <vector>

struct CKQ4ProgressRecord;

// Each save slot keeps its own.
struct CKQ4Earnings
{
    static constexpr u8 k_ui8LeastHealth = 12; // the maximum that everybody begins with
    static constexpr u8 k_ui8MostHealth = 24;
    static constexpr i32 k_i32NoCluster = -1;

    i32 m_i32CurrentBirdCluster = k_i32NoCluster;
    u8 m_ui8Health = k_ui8LeastHealth;
    u8 m_ui8HealthMax = k_ui8LeastHealth;
    u8 m_ui8FightGaugeLevel = 0;
    u8 m_ui8SpecialGaugeLevel = 0;
    u32 m_ui32Money = 0;
    u32 m_ui32CoinsCollected = 0;
    u32 m_ui32BestCombo = 0;
    u32 m_ui32EnemyTally = 0;
    u8 m_ui8StoryProgress = 0;
    // A bit for each event, move and card:
    u16 m_ui16SeriesEventsOpen = 0;
    u16 m_ui16EventsDone = 0;
    u16 m_ui16MovesOffered = 0;
    u16 m_ui16MovesLearned = 0;
    u32 m_ui32PostcardsBought = 0;
};

class CKQ4Player : public CKClass<CKQ4Player, CKPlayerBase, 12, 336>, public CKQ4Earnings
{
public:
    struct BirdCounts
    {
        u32 m_ui32Freed = 0;
        u32 m_ui32Total = 0;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void CopyFrom(const CKPlayerBase& a_rOther) override;
    void Reset() override;
    void UpdateProfile() override;

    void SetDefaults(); // once, when the program starts
    void RefillHealth() { m_ui8Health = m_ui8HealthMax; }
    void MergeProgress(const CKQ4ProgressRecord& a_rProgress);
    void SetReachedStart(u32 a_ui32Index);

    u8 GetFightGaugeLevel() const; // the highest one for everybody outside the story
    u8 GetSpecialGaugeLevel() const { return m_ui8SpecialGaugeLevel; }
    BirdCounts GetCageBirdCounts() const;

    std::vector<u8> m_ReachedStarts; // 1: this start has been reached. One for each that the game marks

    // Of all profiles alike, and saved with the options. A bit for each event and character:
    u16 m_ui16EventsUnlocked = 0;
    u16 m_ui16CharactersUnlocked = 0;
    CKQ4RecordTable m_Records;

private:
    void WriteOptions(CKBodyIo& a_rIo);
    void ReadOptions(CKBodyIo& a_rIo);
};
