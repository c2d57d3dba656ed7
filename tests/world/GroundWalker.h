#pragma once

// Somebody who walks, falls and rides the way heroes do: walls first, then the ground under where they got to.

#include "world/CKSrvCollision.h"

class GroundWalker
{
public:
    static constexpr f32 k_fRadius = 0.4f;
    static constexpr f32 k_fHeight = 1.8f;
    static constexpr f32 k_fWallProbeBase = 0.3f; // steps up to here are climbed

    GroundWalker(const CKSrvCollision& a_rService, const CKVector3& a_vPosition);
    void Step(const CKVector3& a_vVelocity, f32 a_fFrameTime);

    CKVector3 m_vPosition;
    CKVector3 m_vGround;
    f32 m_fVerticalSpeed = 0.0f;
    bool m_bInAir = false;
    CKGroundHit m_Hit;
    MoveStepResult m_Walls;
    MoveStepResult::Code m_eWalls = MoveStepResult::k_Free;

private:
    CKVector3 GetCarry() const; // how far the ground has taken the walker along since the last step
    CKVector3 FollowSlope(const CKVector3& a_vTravel) const;
    f32 Fall(f32 a_fFrameTime); // the change of height
    void SlideAlongWalls(const CKVector3& a_vFrom, CKVector3& a_rvWanted);
    void MeetGround(CKVector3& a_rvWanted);
    bool FindGround(const CKCollisionFilter& a_rFilter, CKVector3& a_rvWanted, bool a_bKeepHeight);
    void Land();

    const CKSrvCollision& m_rService;
};
