#pragma once

// Drives a cart when nobody else does. It presses what a player would press, and the cart does the rest.

#include "core/CKMath.h"

#include <array>

class CKBodyIo;
class CKHkChar;
struct CKContestTime;

// What somebody presses in a frame.
struct CKChariotInput
{
    enum Button : u8 // as their blocks follow each other
    {
        k_JumpUpX, // aside, towards higher x
        k_JumpDownX,
        k_Catch,
        k_Shove,
        k_Attack,
        k_Lash,
        k_ButtonCount
    };
    f32 m_fSteering = 0.0f; // towards x: -1 to 1
    std::array<bool, k_ButtonCount> m_abButtons = {};
    std::array<bool, 4> m_abSigns = {}; // of what flies about
};

class CKChariotDriver
{
public:
    struct Row // seconds, metres, and chances in percent
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fDodgePause = 0.7f; // the least time from one to the next, whether it was done or not
        f32 m_fItemPause = 2.0f;
        f32 m_fAttackPause = 4.0f;
        f32 m_fJumpPause = 5.0f;
        f32 m_fCounterHold = 0.1f;
        f32 m_fCatchPause = 1.0f;
        f32 m_fLashPause = 0.5f;
        u8 m_ui8Dodges = 65;
        u8 m_ui8TakesItems = 50;
        u8 m_ui8Attacks = 40;
        u8 m_ui8Jumps = 50;
        u8 m_ui8Counters = 30;
        u8 m_ui8Catches = 40;
        u8 m_ui8Shoves = 50;
        f32 m_fDodgeTime = 0.4f;
        f32 m_fItemTime = 0.8f;
        f32 m_fAttackRange = 5.0f;
        f32 m_fAttackTime = 0.6f;
        f32 m_fCatchDelay = 0.5f;
        f32 m_fWhipPatience = 1.0f;
        f32 m_fAfterLash = 0.4f;
        f32 m_fShoveTime = 0.5f;
        f32 m_fItemView = 20.0f;
    };

    explicit CKChariotDriver(const CKHkChar& a_rChariot) : m_rChariot(a_rChariot) {}

    void Begin(); // a race
    void Reset(); // whatever he was about: the cart does something else now
    CKChariotInput Drive(const CKContestTime& a_rTime);

private:
    enum class State : u8
    {
        Idle,
        ToItem,
        Attack,
        Jump,
        Counter,
        Whip,
        Lash,
        Shove,
    };
    enum Habit : u8 // that has its time
    {
        k_Dodge,
        k_Item,
        k_Fight,
        k_Leap,
        k_Parry,
        k_Catch,
        k_Strike,
        k_Push,
        k_HabitCount
    };

    void LookAround();
    bool JumpsAtRival();
    bool ParriesRival();
    void TakeItem();
    void CatchPrompt();
    void GoOn(u32 a_ui32Sixtieths);
    void Attack();
    void Whip();
    void Push(u32 a_ui32Sixtieths);
    void Dodge();
    bool FindWayRound(f32 a_fObstacle, f32& a_rfSide) const;
    void BreakThrough();

    const Row& GetRow() const;
    f32 GetGap() const; // from the rival to him, along x
    f32 GetSteeringTo(f32 a_fX) const;
    void JumpTowardsRival();
    void Enter(State a_eState, Habit a_eHabit);
    bool Draw(Habit a_eHabit, f32 a_fPause, u8 a_ui8Chance); // false also before its time has come

    const CKHkChar& m_rChariot;
    State m_eState = State::Idle;
    CKChariotInput m_Input;
    f32 m_fNow = 0.0f;
    std::array<f32, k_HabitCount> m_afLast = {};
    f32 m_fSteering = 0.0f; // that he keeps for a while
    bool m_bDodges = false;
    bool m_bRivalInAir = false; // he has made up his mind about this jump
};
