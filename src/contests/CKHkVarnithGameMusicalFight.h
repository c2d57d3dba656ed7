#pragma once

// Two play the same melody, each at an organ of his own, on the hats of those who come to fight. Whoever has played it
// whole has won.

#include "contests/CKHkVarnithGameBase.h"
#include "contests/CKMusicOpponent.h"
#include "events/CKEventList.h"
#include "levelobjects/CKHkQ4SoundActivator.h"

class CKHkVarnithGameMusicalFight : public CKClass<CKHkVarnithGameMusicalFight, CKHkVarnithGameBase, 2, 144>,
                                    public CKMelodyListener
{
public:
    static constexpr u32 k_ui32MelodyNumber = 176; // a condition for scripts
    enum Comment : u8
    {
        k_FirstPraise, // three of each; the first ones only outside the story
        k_FirstComfort = 3,
        k_LastComfort = 6,
        k_CommentCount
    };

    CKHkVarnithGameMusicalFight();
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStart() override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    i32 GetMelody() const { return m_ui8Melody; }
    void OnNoteHit(CKHkQ4SoundActivator& a_rOrgan) override;
    void OnNoteMissed(CKHkQ4SoundActivator& a_rOrgan) override;
    void OnSequenceCompleted(CKHkQ4SoundActivator& a_rOrgan) override;

    // --- From the level's file
    CKVector3 m_vStage; // below it: whoever is so low has fallen off
    f32 m_fTimeLimit = 90.0f;
    std::array<CKVector3, 8> m_avSpots; // where the computer's hero waits
    std::array<CKMusicOpponent::Row, k_DifficultyCount> m_aRows = {
        CKMusicOpponent::Row{}, CKMusicOpponent::Row{2, 47, 50, 40.0f, 1.7f, 35, 0.8f},
        CKMusicOpponent::Row{3, 35, 40, 30.0f, 1.15f, 50, 0.5f}};
    std::array<CKHkQ4SoundActivator*, 2> m_apOrgans = {}; // by player
    u16 m_ui16MelodyPoints = 200;
    CKEventList m_Over;
    std::array<CKEventList, 3> m_aOutcomes; // the first player has won, the second one, nobody
    CKEventList m_Prepared;
    CKEventList m_BothFallen;

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void OnTimeUp() override;
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;
    void Conclude() override;

private:
    struct Musician
    {
        bool m_bFallen = false;
        u32 m_ui32Streak = 0; // of right notes
    };

    u32 GetPlayer(const CKHkQ4SoundActivator& a_rOrgan) const { return &a_rOrgan == m_apOrgans[0] ? 0 : 1; }
    void Gather();
    void ChooseMelody();
    void ShowNotes(u32 a_ui32Player) const;
    void EndStreak(u32 a_ui32Player);
    void TakeFalls();
    void StopPlaying();
    void End();
    void StopOrgans() const;

    CKMusicOpponent m_Computer;
    bool m_bRunning = false;
    bool m_bCompleted = false; // it is heard once more, then that was it
    bool m_bChosen = false;    // the melody, for as long as the level goes on
    u8 m_ui8Melody = 255;
    std::array<Musician, 2> m_aMusicians;
};
