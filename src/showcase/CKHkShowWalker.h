#pragma once

// Walks its node from goal to goal and round again, along paths and out of the way of others. It jumps where a
// transition asks for it. The node hangs from something that doesn't move, and faces along its `at`.

#include "engine/CKHkBase.h"
#include "world/CKPathFindingCpnt.h"
#include "world/CKSrvAvoidance.h"

class CKHkShowWalker : public CKClass<CKHkShowWalker, CKHkBase, 2, 310>
{
public:
    CKHkShowWalker();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsJumping() const { return m_fJumpTimeLeft > 0.0f; }

    std::vector<CKVector3> m_avGoals;
    f32 m_fSpeed = 1.6f;
    f32 m_fRestTime = 1.5f; // at every goal, and before giving up one that can't be reached
    CKPathFindingCpnt m_PathFinding;
    CKAvoider m_Avoider;

    u32 m_ui32GoalsPassed = 0;
    CKVector3 m_vVelocity;

private:
    CKVector3 FollowPath(f32 a_fFrameTime); // which way it wants to go, at most 1 long
    CKVector3 GiveWay(const CKVector3& a_vWanted) const;
    void Walk(const CKVector3& a_vDirection, f32 a_fFrameTime);
    bool MayEnter(CKPFPosition& a_rPosition) const;
    void Jump(f32 a_fFrameTime);
    void FaceForward(f32 a_fFrameTime);

    f32 m_fRestLeft = 0.0f;
    f32 m_fJumpTimeLeft = 0.0f;
    CKVector3 m_vTakeOff;
};
