#pragma once

// How fast somebody walks, turns and jumps, and how he finds his way among walls and others. Many may share one: what
// changes from frame to frame is in each one's own CKMoveState.

#include "core/CKCpntBase.h"
#include "core/CKMath.h"

class CKPathFindingCpnt;
struct CKAvoider;
struct CKPFPosition;

// Where he wants to go.
struct CKMoveOrder
{
    enum Gait : u32
    {
        k_Walk,
        k_Jog,
        k_Run,
    };

    CKVector3 m_vGoal;
    CKVector3 m_vFacing; // once he is there
    u32 m_ui32Gait = k_Walk;
    bool m_bMayJump = true;
    bool m_bSearchesAnew = false; // for a way
};

// Who walks. All of it is his own.
struct CKMoveSubject
{
    CKVector3& m_rvPosition;
    f32& m_rfHeading; // radians from z towards x, 0 to two pi
    CKVector3& m_rvVelocity;
    CKPathFindingCpnt& m_rAgent;
    const CKAvoider& m_rAvoider;
};

// How he moves just now.
struct CKMoveState
{
    enum Code : u8
    {
        k_Stands,
        k_TurnsALittle,
        k_TurnsAbout,
        k_Walks,
        k_Runs,
        k_SetsOff,
        k_TurnsLeft,
        k_TurnsRight,
        k_Crouches,
        k_Flies,
        k_ComesDown,
        k_Lands,
    };
    enum JumpPhase : u8
    {
        k_OnGround,
        k_Preparing,
        k_Rising,
        k_Falling,
        k_Landing,
    };

    bool IsInAir() const { return m_ui8JumpPhase != k_OnGround && m_ui8JumpPhase != k_Landing; }
    void EndJump() { m_ui8JumpPhase = k_OnGround; }

    u8 m_ui8Code = k_Stands;
    f32 m_fClipSpeed = 1.0f; // of the clip that belongs to the code
    f32 m_fSpeed = 0.0f;

    u8 m_ui8JumpPhase = k_OnGround;
    f32 m_fJumpTime = 0.0f;
    f32 m_fJumpLength = 0.0f;
    CKVector3 m_vTakeOff;
    CKVector3 m_vLanding;
};

class CKHkMoveCpnt : public CKClass<CKHkMoveCpnt, CKBaseObject, 12, 192>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void Step(const CKMoveSubject& a_rWho, CKMoveState& a_rState, const CKMoveOrder& a_rOrder, f32 a_fFrameTime) const;
    // Away from cells where the agent can't stand; at most 1 long.
    static CKVector3 ComputeGridPush(const CKVector3& a_vPosition, const CKPathFindingCpnt& a_rAgent);

    f32 m_fRadius = 0.4f;
    f32 m_fAvoidRadius = 0.6f;
    f32 m_fSlowAnimSpeed = 1.5f; // what the clips are made for
    f32 m_fFastAnimSpeed = 4.5f;
    f32 m_fTurnAnimSpeed = 5.0f; // radians per second
    f32 m_fRunSpeed = 4.5f;
    f32 m_fJogSpeed = 3.0f;
    f32 m_fWalkSpeed = 1.5f;
    f32 m_fRunAccel = 14.0f;
    f32 m_fJogAccel = 10.0f;
    f32 m_fWalkAccel = 8.0f;
    f32 m_fRunTurnRate = 7.0f;
    f32 m_fJogTurnRate = 6.0f;
    f32 m_fWalkTurnRate = 5.0f;
    f32 m_fStandThreshold = 0.1f; // of what he wants, 0 to 1
    f32 m_fJogThreshold = 0.4f;
    f32 m_fFastTurnLimit = 1.2f; // farther round he goes slowly
    f32 m_fSlowTurnLimit = 0.9f;
    f32 m_fArrivalRadius = 0.5f;
    f32 m_fRunDistance = 4.0f; // from here on he doesn't run any more
    f32 m_fRepathDistance = 1.0f;
    f32 m_fGridWeight = 1.0f;
    f32 m_fCrowdWeight = 2.0f;
    f32 m_fGoalWeight = 1.0f;
    f32 m_fJumpPrepareTime = 0.2f;
    f32 m_fJumpLandTime = 0.2f;
    f32 m_fJumpTimePerMetre = 0.12f;
    f32 m_fJumpHeight = 0.8f;
    f32 m_fJumpFlightFraction = 0.8f; // of the flight, until he comes down

private:
    struct Wish
    {
        CKVector3 m_vWish;
        f32 m_fWish = 0.0f;     // how long it is, at most 1; 0: he stays
        f32 m_fDistance = 0.0f; // to where he is heading
        f32 m_fHeading = 0.0f;
        u32 m_ui32Gait = 0;
        f32 m_fFrameTime = 0.0f;
    };
    struct Pace
    {
        f32 m_fSpeed = 0.0f;
        f32 m_fAccel = 0.0f;
        f32 m_fTurnRate = 0.0f;
    };

    static CKVector3 GiveWay(const CKAvoider& a_rAvoider, const CKVector3& a_vWanted);
    static void FindWay(const CKMoveSubject& a_rWho, const CKMoveOrder& a_rOrder);
    void Walk(const CKMoveSubject& a_rWho, CKMoveState& a_rState, const CKMoveOrder& a_rOrder, f32 a_fFrameTime) const;
    Pace GetPace(const Wish& a_rWish, f32 a_fSpeed, f32 a_fTurn) const;
    static u8 ClassifyTurn(f32 a_fTurn);
    void Move(const CKMoveSubject& a_rWho, CKMoveState& a_rState, const Wish& a_rWish) const;

    void BeginJump(const CKMoveSubject& a_rWho, CKMoveState& a_rState) const;
    void Fly(const CKMoveSubject& a_rWho, CKMoveState& a_rState, f32 a_fShare) const;
    void TurnToLanding(const CKMoveSubject& a_rWho, const CKMoveState& a_rState, f32 a_fFrameTime) const;
    void StepJump(const CKMoveSubject& a_rWho, CKMoveState& a_rState, f32 a_fFrameTime) const;
};
