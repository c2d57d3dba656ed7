#pragma once

// A contest of several attempts. Two players take turns, and the best attempt of each counts. The contest says how an
// attempt begins, and as soon as it is over it calls FinishTurn in every frame:
//
//     StartTurns ─> BeginTurn ─> the countdown ─> Begin ─> Play ─> FinishTurn ─> the page ─> BeginTurn, or TellWinner

#include "contests/CKHkVarnithGameBase.h"

class CKContestInTurns : public CKHkVarnithGameBase
{
public:
    enum Ending : u8 // the first event lists of each
    {
        k_Over,
        k_FirstIsAhead,
        k_SecondIsAhead,
        k_Draw,
        k_Won, // the goal
        k_EndingCount
    };

    using CKHkVarnithGameBase::CKHkVarnithGameBase;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void Update(const CKTimer& a_rTimer) override;
    bool GetResultMode() const override { return m_ui8Player == 1; }
    bool IsForOne() const override { return !m_Heroes.AreForTwo(); }

protected:
    void Conclude() override;
    virtual void BeginTurn() = 0; // his row is empty, no button is shown, and only he is seen
    virtual void Announce(Ending a_eEnding) = 0;
    virtual bool HasReachedGoal() const { return HasGoal() && f32(m_Results.GetPoints(GetPlayer())) >= m_fGoal; }

    virtual bool TellsEachMiss() const { return true; }    // of a goal, also while there are attempts left
    virtual bool AnnouncesAtOnce() const { return false; } // how it ends, before anybody has read the last result

    void StartTurns(u8 a_ui8Attempts);
    void FinishTurn(f32 a_fSeconds); // unscaled
    u32 GetPlayer() const { return m_ui8Player; }
    virtual u32 GetGauges() const { return m_ui8Player; } // beside his portrait

private:
    void Next();
    void LetFriendTry();
    bool IsLastTurn() const { return m_ui8Attempt >= m_ui8Attempts && (!m_Heroes.AreForTwo() || m_ui8Player == 1); }
    bool IsEnd() const { return IsLastTurn() || HasReachedGoal(); }
    i32 GetBestLead() const { return m_Results.GetBestPoints(0) - m_Results.GetBestPoints(1); }
    void EndTurn();
    void AnnounceEnd();

    u8 m_ui8Attempts = 1;
    u8 m_ui8Attempt = 0;
    u8 m_ui8Player = 0;
    bool m_bOver = false;
    bool m_bCounted = false;
    bool m_bShown = false;   // the result, on its page
    bool m_bReading = false; // whose turn it is
    f32 m_fPageTime = 0.0f;
};
