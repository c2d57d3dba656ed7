#pragma once

// Its actor walks to a beacon, around what is in his way, and may turn there to where it points.

#include "core/CKApproach.h"
#include "script/cinematics/CKActorBlocBase.h"
#include "world/CKBeaconRef.h"
#include "world/CKPathFindingCpnt.h"

class CKPathFindingCinematicBloc : public CKClass<CKPathFindingCinematicBloc, CKActorBlocBase, 8, 4>
{
public:
    enum Option : u8 // the other bits are kept from the file
    {
        k_TurnsAtEnd = 1 << 1,
        k_ShadowOnGround = 1 << 5,
    };

    CKPathFindingCinematicBloc() { SetUpAgent(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    bool ClaimsActor() const override { return true; }
    u32 GetActorAnimCount() const override { return 1; }
    i32 GetActorAnim(u32) const override { return m_i32Animation; }

    CKBeaconRef m_Beacon;
    f32 m_fWalkSpeed = 0.0f; // metres per second
    f32 m_fTurnSpeed = 0.0f; // radians per second
    f32 m_fArrivalDistance = 0.0f;
    i32 m_i32Animation = -1; // among the actor's
    u8 m_ui8Options = 0;     // Option
    CKPathFindingCpnt m_PathFinding;

protected:
    void BeginActing(CNode& a_rActor) override;
    void Act(CNode& a_rActor, const CKTimer& a_rTimer) override;
    void OnEnd(End) override { m_PathFinding.Stop(); }

private:
    void SetUpAgent();
    // These answer whether he gets on.
    bool Walk(CNode& a_rActor, f32 a_fFrameTime);
    bool TurnTo(CNode& a_rActor, f32 a_fHeading, f32 a_fFrameTime);
    f32 GetStep(const CKVector3& a_vWay, f32 a_fDistance, f32 a_fFrameTime) const;
    void PutOnGoal(CNode& a_rActor);
    bool IsAtEnd() const;
    void ShowHeading(CNode& a_rActor) const;

    CKVector3 m_vGoal;
    f32 m_fGoalHeading = 0.0f;
    CKVector3 m_vUp;      // his own, as he began
    CKApproach m_Heading; // radians
    bool m_bArrived = false;
    f32 m_fStuckTime = 0.0f;
};
