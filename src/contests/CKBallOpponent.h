#pragma once

// Plays the ball game against a lone player, with a hero who does nothing that a player couldn't: he runs to a ball,
// takes it where one of two throws clears the net, turns, and throws. With none about he waits where most of them lie.

#include "contests/CKGameBalls.h"
#include "core/CKBodyIo.h"

#include <span>

class CKBallOpponent
{
public:
    struct Row // by difficulty
    {
        f32 m_fShiftChance = 0.4f;  // he stands where the throw falls short
        f32 m_fKeepChance = 0.55f;  // of the throw that fits the place
        f32 m_fRandomChance = 0.5f; // he doesn't take the next ball
        f32 m_fTolerance = 30.0f;   // of his aim, in degrees
    };
    struct Tuning
    {
        f32 m_fNetHeight = 1.0f;
        f32 m_fPickHeight = 1.2f; // of balls that he runs to, in the world
        std::array<Row, 3> m_aRows = {{{0.3f, 0.8f, 0.5f, 30}, {0.1f, 0.9f, 0.15f, 12.2f}, {0, 1, 0, 12}}};
        f32 m_fBallWeight = 1.0f; // of places to wait at
        f32 m_fDistanceWeight = 0.3f;
        f32 m_fTurnTime = 0.72f;
        f32 m_fPickRange = 4.0f; // after a throw
    };
    struct Field
    {
        const CKBallPool* m_pPool = nullptr; // his own
        CKVector3 m_vAhead;                  // towards the other one
        CKVector3 m_vNet;                    // in the middle between them, on the ground
    };

    void Begin(CKHeroAccess& a_rHero, const Field& a_rField, std::span<CKHkHeroBall* const> a_apBalls,
               const Tuning& a_rTuning, const Row& a_rRow); // all of them stay
    void End() { m_pHero = nullptr; }
    void Update(f32 a_fSeconds);

private:
    enum class State : u8
    {
        Seek,
        Approach,
        Position,
        AimLow, // with the shortest throw
        AimHigh,
        Regroup,
    };
    struct Range // of a throw that clears the net, from the net
    {
        f32 m_fFrom = 0.0f;
        f32 m_fTo = 0.0f;
    };

    bool IsFree(const CKHkHeroBall& a_rBall) const;
    void FindRanges(const CKHkHeroBall& a_rBall);
    void Stand(const CKVector3& a_vFacing);
    void WalkTo(const CKVector3& a_vPoint, const CKVector3& a_vFacing);
    void Approach(CKHkHeroBall& a_rBall);
    CKHkHeroBall* FindCarried() const;
    CKHkHeroBall* FindNearest() const;
    CKHkHeroBall* FindNext();
    CKVector3 FindWaitingPlace() const;

    void Seek();
    void KeepApproaching(f32 a_fSeconds);
    void ChoosePlace();
    void Aim(bool a_bArrived, f32 a_fSeconds);
    void Regroup(f32 a_fSeconds);

    f32 GetDistanceToNet() const;

    CKHeroAccess* m_pHero = nullptr;
    Field m_Field;
    const Tuning* m_pTuning = nullptr;
    const Row* m_pRow = nullptr;
    std::span<CKHkHeroBall* const> m_apBalls;

    State m_eState = State::Seek;
    std::array<Range, 2> m_aRanges;
    CKHkHeroBall* m_pTarget = nullptr;
    f32 m_fRetargetTimer = 0.0f;
    f32 m_fWaitTimer = 0.0f;
    bool m_bWaits = false;  // on the way to where most balls lie
    f32 m_fOnTheWay = 0.0f; // to where he throws from
    bool m_bArrived = false;
    bool m_bTurns = false;
    CKVector3 m_vTurnStart;
    f32 m_fTurnElapsed = 0.0f;
};
template <>
inline constexpr bool k_bPlainInFile<CKBallOpponent::Row> = true;
