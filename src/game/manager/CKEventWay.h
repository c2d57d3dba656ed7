#pragma once

// The way through a sports event, from the choice of its players to the way back. Pages, scripts and the contest tell
// it what has happened, and it decides what comes next: nobody else moves it on. What a player does on a page answers
// the page that follows; Screen::k_InPlay: the pause is over, or another level comes.

#include "game/manager/CKContestData.h"
#include "game/manager/CKEventResults.h"
#include "game/manager/CKEventSeries.h"

class CKEventWay
{
public:
    static constexpr u8 k_ui8NoEvent = 8; // also the last one, which is fought only once
    static constexpr u32 k_ui32EventCount = CKContestData::k_ui32EventCount;
    static constexpr u32 k_ui32AttemptCount = CKContestData::k_ui32AttemptCount;

    explicit CKEventWay(CKQ4GameManager& a_rGame) : m_rGame(a_rGame), m_Results(a_rGame) {}

    // What is played, and who competes.
    u8 GetEvent() const { return m_ui8Event; }
    bool HasEvent() const { return m_ui8Event < k_ui8NoEvent; }
    bool IsOfStory() const;                        // then one player competes, against the sleepiest others
    u8 GetAttempt() const { return m_ui8Attempt; } // the first one is 0
    u8 GetDifficulty() const { return IsOfStory() ? 0 : m_ui8Difficulty; }
    u8 GetHero(u32 a_ui32Player) const { return m_aui8Heroes[a_ui32Player == 0 ? 0 : 1]; }
    u8 GetWinner() const { return m_ui8Winner; }
    const CKEventResults& GetResults() const { return m_Results; }
    const CKEventSeries& GetSeries() const { return m_Series; }
    bool IsExplaining() const { return m_eStep == Step::Explaining; }
    bool IsPlaying() const { return m_eStep == Step::Playing; }
    bool IsOn() const { return m_eStep != Step::None; }

    // In the menus. The chosen event begins with its level.
    void SetHeroes(u8 a_ui8First, u8 a_ui8Second) { m_aui8Heroes = {a_ui8First, a_ui8Second}; }
    void SetDifficulty(u8 a_ui8Difficulty) { m_ui8Difficulty = a_ui8Difficulty; }
    u16 GetOpenEvents() const; // a bit for each that is unlocked and has a place
    void Choose(u8 a_ui8Event);
    void ChooseSeries(); // begins with the event that was chosen
    void ForgetStandings() { m_Series.Reset(); }

    // In the story, whose scripts lead to the event's level, and begin it there.
    void OpenList(); // of the events to choose from
    u8 ChooseFromList(u8 a_ui8Event);
    u8 LeaveList();
    void AskForHero();
    u8 ChooseHero(u8 a_ui8Hero);
    void Begin();

    // The event goes on.
    u8 EndExplanation();
    void EndScene(const CKBaseObject* a_pScene);
    void SetWinner(u8 a_ui8Winner) { m_ui8Winner = a_ui8Winner; } // of an attempt: he is being cheered
    void EndAttempt();                                            // he has been cheered
    void ShowTurn();                                              // the result of one player, while the contest goes on
    std::u16string& GetSignature() { return m_Results.GetSignature(); }
    void SignRecord() { m_Results.Sign(); }
    void SignAll() { m_Results.SignAll(); }
    u8 EndResult(); // of the player who is shown

    // Its players decide what comes next.
    u8 GoOn();      // after the standings
    u8 PlayAgain(); // what the standings have counted last

    // The game manager's frame.
    void Update(); // in play
    void OnLevelStart();
    void OnLevelRestart();
    void OnPauseOver();
    void TellScripts(); // what has been decided, as soon as play goes on

private:
    // Whom a story's player may meet; the last event is fought against the champion.
    static constexpr std::array<u8, 5> k_aui8Opponents = {2, 7, 6, 5, 9};
    static constexpr u8 k_ui8Champion = 8;
    enum class Step : u8
    {
        None,
        Begins,
        Explaining, // waits for its page
        Explained,
        Starting, // until the level has begun anew
        Scene,    // waits for its end
        Goal,     // between the attempts, too
        Playing,  // waits for the contest
        Cheering, // waits for the display
        Results,  // waits for their pages
        Over,     // outside the story the standings lead on
    };

    void Explain();
    void StartOver();
    void StartScene();
    void TellGoal() const;
    void Prepare();
    void ShowResults();
    void BeginNextAttempt();
    static u8 DrawFirstOpponent(u8 a_ui8Event);
    void DrawOpponent();
    void EndLostAttempt();
    u8 BeginAtPlace(Step a_eStep);
    void Decide(CKContestData::EventListIndex a_eList) { m_ui32Decisions |= 1u << a_eList; }

    CKQ4GameManager& m_rGame;
    Step m_eStep = Step::None;
    u8 m_ui8Event = 0;
    u8 m_ui8Attempt = 0;
    u8 m_ui8Winner = 0;
    u8 m_ui8Difficulty = 0; // outside the story
    std::array<u8, 2> m_aui8Heroes = {0, 1};
    u8 m_ui8PreviousOpponent = 0; // of the first attempt, as an index of those who may come
    u8 m_ui8Opponent = 0;         // of the last one
    bool m_bListOpen = false;     // in an event's level: somebody wants another event
    bool m_bGoesThere = false;    // when the pause is over, by the script of the event
    bool m_bHeroChosen = false;   // for the last event, which is explained then
    u32 m_ui32Decisions = 0;      // a bit for each event list of the level that is still to be sent
    CKEventResults m_Results;
    CKEventSeries m_Series;
};
