#pragma once

// Moves its actor along a path, whose flags tell scripts how far he is. They answer with messages: another speed, or
// wait a while.

#include "core/CKApproach.h"
#include "core/CKStateSwitch.h"
#include "script/cinematics/CKActorBlocBase.h"

#include <array>

class CKFlaggedPath;

class CKFlaggedPathCinematicBloc : public CKClass<CKFlaggedPathCinematicBloc, CKActorBlocBase, 8, 5>
{
public:
    enum Flag : u32
    {
        k_FacesAhead = 1 << 7, // else he goes on looking the way he did
        k_Turned = 1 << 8,     // by m_fYaw
        k_ShadowOnGround = 1 << 9,
    };
    enum State : u8
    {
        k_Waiting,
        k_Travelling,
        k_Arriving,
        k_StateCount,
    };
    enum Message : u16 // each with a number
    {
        k_MessageState = 0x502, // or k_ui8NoState: he goes on as he is
        k_MessageSpeed = 0x503, // of m_afSpeeds
        k_MessageAcceleration = 0x504,
    };

    CKFlaggedPathCinematicBloc();
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    bool ClaimsActor() const override { return true; }
    u32 GetActorAnimCount() const override { return k_StateCount; }
    i32 GetActorAnim(u32 a_ui32Index) const override;

    CKFlaggedPath* m_pPath = nullptr;
    f32 m_fTravelSpeed = 0.0f; // metres per second
    f32 m_fArrivalSpeed = 0.0f;
    f32 m_fWaitTime = 0.0f; // seconds; he waits only once, however often he plays
    f32 m_fTurnSpeed = 0.0f;
    std::array<i32, k_StateCount> m_ai32Animations = {-1, -1, -1};
    std::array<f32, 3> m_afSpeeds = {};
    std::array<f32, 3> m_afAccelerations = {};
    f32 m_fYaw = 0.0f; // degrees
    bool m_bOnGround = false;

protected:
    void BeginActing(CNode& a_rActor) override;
    void Act(CNode& a_rActor, const CKTimer& a_rTimer) override;

private:
    u8 Wait(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Travel(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Arrive(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    void Enter(State a_eState, f32 a_fSpeed);

    void Place(CNode& a_rActor, CKVector3 a_vPoint) const;
    void Face(CNode& a_rActor, const CKVector3& a_vAhead, f32 a_fFrameTime);

    CKStateSwitch<CKFlaggedPathCinematicBloc> m_States;
    f32 m_fDistance = 0.0f; // along the path
    CKApproach m_Speed;
    CKSmoothedPoint m_Facing;
    f32 m_fWaitLeft = 0.0f;
};
