#pragma once

// Base of the sports contests. It takes part in the game's frame around them, and takes and gives back whatever a
// contest needs: heroes, view, buttons, slow motion, sounds, words, displays. So a contest only tells its rules:
//
//     SetUp ─> Prepare ─> the countdown ─> Begin ─> Play, in every frame ─> TellWinner
//
// It may end at any moment: a pause leads away, a scene wants a hero. Then everything comes back, and TidyUp is called.

#include "contests/CKContestHeroes.h"
#include "contests/CKContestResults.h"
#include "contests/CKContestView.h"
#include "contests/CKContestVoice.h"
#include "contests/CKInputRow.h"
#include "mechanisms/CKHkMecaBase.h"

class CKLocTextAccessor;
class CKQ4GameManager;
class CKSoundList;
class CParticlesNodeFx;

// What a frame covers. Slow motion and pictures that stand still hold up the game, but no player.
struct CKContestTime
{
    f32 m_fGame = 0.0f;      // seconds; figures and all that flies go by it
    f32 m_fUnscaled = 0.0f;  // buttons, needles, and the computer
    u32 m_ui32Sixtieths = 0; // of a second, unscaled: for whatever is counted or drawn again and again
};

class CKHkVarnithGameBase : public CKClass<CKHkVarnithGameBase, CKHkMecaBase, 2, 148>
{
    enum class Stage : u8
    {
        Away,
        Calling,
        Gathering, // waits for its heroes
        Ready,
        Running, // from Prepare up to the winner
        Told,
        Honours, // somebody else has the heroes
        Over,
    };

public:
    enum Message : u16
    {
        k_Begin = 0x952,
        k_TimeUp = 0x953,
        k_NextAttempt = 0x954,
        k_Prepare = 0x955, // the goal, a number; none outside the story
    };
    enum Event : u8 // as the game counts them
    {
        k_Jump,
        k_Race,
        k_Rope,
        k_Balls,
        k_Arena,
        k_Hammer,
        k_Javelin,
        k_Music,
        k_Chariots,
    };
    static constexpr std::size_t k_DifficultyCount = 3;

    explicit CKHkVarnithGameBase(Event a_eEvent = k_Jump);

    // Asked by pages and displays.
    virtual f32 GetResult(u32 a_ui32Player, u32 a_ui32Category) const;
    virtual bool GetResultMode() const { return false; } // it was the second player's turn
    virtual bool IsFinished() const { return m_Voice.IsSilent() && m_eStage != Stage::Honours; }

    // Whoever honours the winner gets heroes and view. What is said and shown of the result stays.
    i32 GetLead() const { return m_Results.GetLead(); } // of the first player, in points
    virtual bool IsForOne() const { return false; }     // nobody has competed with him
    bool HasToldWinner() const { return m_eStage >= Stage::Told; }
    void BeginHonours();
    void EndHonours();
    void HideDisplays() const;

    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void OnRestartBegin() override { GiveBack(); }
    void OnLevelRestart() override { OnLevelStart(); }
    void OnLevelStop() override { GiveBack(); }
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    // Parts of each contest. What they need of the level's file stands where the contest's own list has it.
    CKContestHeroes m_Heroes{*this};
    CKContestView m_View{*this};
    CKContestVoice m_Voice;
    CKSoundList* m_pSounds = nullptr;
    CKLocTextAccessor* m_pPrompts = nullptr;

protected:
    // --- The rules
    virtual void SetUp() {}   // the heroes have come: everybody and everything to his place
    virtual void Prepare() {} // an attempt is due; it ends with StartCountdown or ShowAttempt
    virtual void Begin() {}   // "Go!"
    virtual void OnTimeUp() {}
    virtual void Play(const CKContestTime& a_rTime) {} // from SetUp on
    virtual void TidyUp() {}                           // what only this contest has taken
    virtual void Conclude() {} // somebody wants its heroes: a result that stands already is told now
    static constexpr u32 k_ui32NoPrompt = 0xFFFFFFFF;
    virtual u32 GetPromptText(u32 a_ui32Player) const { return 0; } // while it claims his hero

    // --- What they call
    static CKQ4GameManager& Game();
    bool HasGoal() const { return m_fGoal > 0.0f; }
    bool IsRunning() const { return m_eStage == Stage::Running; }
    void StartCountdown();
    void ShowAttempt(u8 a_ui8Attempt, u8 a_ui8Attempts);
    void TellWinner(u8 a_ui8Player);   // the contest is over as soon as nobody speaks any more
    void LeaveStage(u32 a_ui32Player); // he is out, and soon out of the water
    void HideIcons();
    void PassTurn();    // to the other friend, whose hero takes the first one's part
    void LetHeroesGo(); // somebody else wants one of them
    static void EmitAt(CParticlesNodeFx* a_pParticles, const CKVector3& a_vPoint); // once
    template <class Row>
    const Row& GetRow(const std::array<Row, k_DifficultyCount>& a_raRows) const
    {
        return a_raRows[m_ui8Difficulty];
    }

    CKSlowMotion m_SlowMotion;
    CKContestResults m_Results;
    std::array<CKInputRow, 12> m_aIcons; // the contest's own numbers
    f32 m_fGoal = 0.0f;                  // points; 0: none
    u8 m_ui8Difficulty = 0;

private:
    void GiveBack();
    void GiveWay();
    CKContestTime Measure(const CKTimer& a_rTimer);
    void TakeOutOfWater(f32 a_fSeconds);

    Stage m_eStage = Stage::Away;
    bool m_bDue = false; // an attempt has been asked for
    f32 m_fSixtieths = 0.0f;
    std::array<f32, 2> m_afInWater = {}; // seconds that are left
};
