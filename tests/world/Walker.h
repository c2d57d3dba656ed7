#pragma once

// Somebody who walks, falls and rides the way heroes do: walls first, then the ground under where they got to.

#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

class Walker
{
public:
    static constexpr f32 k_fRadius = 0.4f;
    static constexpr f32 k_fHeight = 1.8f;
    static constexpr f32 k_fGroundSnap = 0.35f;
    static constexpr f32 k_fWallProbeBase = 0.3f; // steps up to here are climbed
    static constexpr f32 k_fGravity = -25.0f;
    static constexpr f32 k_fFallSpeed = -20.0f;

    Walker(const CKSrvCollision& a_rService, const CKVector3& a_vPosition)
        : m_rService(a_rService), m_vPosition(a_vPosition), m_vGround(a_vPosition)
    {
        const CKCollisionFilter filter = {k_fGroundSnap, k_fHeight, 1, 0};
        m_rService.FindGroundBelowPoints(filter, &m_Hit, &m_vPosition, 1);
    }

    void Walk(const CKVector3& a_vVelocity, f32 a_fSeconds, f32 a_fFrameTime)
    {
        for (f32 left = a_fSeconds; left > a_fFrameTime * 0.5f; left -= a_fFrameTime)
            Step(a_vVelocity, a_fFrameTime);
    }
    void Step(const CKVector3& a_vVelocity, f32 a_fFrameTime);

    const CKSrvCollision& m_rService;
    CKVector3 m_vPosition;
    CKVector3 m_vGround;
    f32 m_fVerticalSpeed = 0.0f;
    bool m_bInAir = false;
    CKGroundHit m_Hit;
    MoveStepResult m_Walls;
    MoveStepResult::Code m_eWalls = MoveStepResult::k_Free;

private:
    CKVector3 GetCarry(f32 a_fFrameTime);
    bool FindGround(const CKCollisionFilter& a_rFilter, CKVector3& a_rvWanted, bool a_bKeepHeight);
    void Land()
    {
        m_bInAir = false;
        m_fVerticalSpeed = 0.0f;
    }
};

inline CKVector3 Walker::GetCarry(f32 a_fFrameTime)
{
    if (m_bInAir || !IsA<CDynamicGround>(m_Hit.m_pMesh))
        return {};
    CKVector3 vPoint;
    m_Hit.GetWorldPoint(vPoint);
    return vPoint - m_vPosition;
}

inline void Walker::Step(const CKVector3& a_vVelocity, f32 a_fFrameTime)
{
    const CKVector3 vCarry = GetCarry(a_fFrameTime);
    CKVector3 vNormal = {0.0f, 1.0f, 0.0f};
    if (m_Hit.m_pMesh)
        m_Hit.GetWorldNormal(vNormal);

    CKVector3 vTravel = a_vVelocity * a_fFrameTime;
    if (!m_bInAir)
    {
        const f32 distance = LengthVector3(vTravel);
        vTravel -= vNormal * DotVector3(vTravel, vNormal);
        NormalizeVector3(vTravel);
        vTravel *= distance;
    }
    else
        for (f32 left = a_fFrameTime; left > 0.0f; left -= 1.0f / 45.0f)
        {
            const f32 step = std::min(left, 1.0f / 45.0f);
            m_fVerticalSpeed = std::max(m_fVerticalSpeed + k_fGravity * step, k_fFallSpeed);
            vTravel.y += m_fVerticalSpeed * step;
        }
    CKVector3 vWanted = m_vPosition + vCarry + vTravel;

    const CKVector3 vLift = {0.0f, k_fWallProbeBase, 0.0f};
    m_eWalls = m_rService.MoveCircleWithSlide(m_Walls, k_fRadius, k_fHeight - k_fWallProbeBase,
                                              m_vPosition + vCarry + vLift, vWanted + vLift);
    if (m_eWalls == MoveStepResult::k_Blocked)
        vWanted = {m_vPosition.x, vWanted.y, m_vPosition.z};
    else if (m_eWalls != MoveStepResult::k_Free)
        vWanted += m_Walls.m_vPush;

    CKCollisionFilter filter = {k_fGroundSnap, k_fHeight, 1, 0};
    const f32 drop = std::max(0.0f, m_vPosition.y - vWanted.y);
    filter.m_fTolerance1 += drop;
    filter.m_fTolerance2 += drop;
    const CKGroundHit before = m_Hit;
    if (!FindGround(filter, vWanted, false) && !FindGround(filter, vWanted, true))
        m_Hit = before;
    m_vPosition = vWanted;
    m_vGround = m_vPosition;
    if (m_bInAir && m_Hit.m_pMesh)
        m_Hit.GetWorldPoint(m_vGround);
}

// False: the way is barred, and the old place counts.
inline bool Walker::FindGround(const CKCollisionFilter& a_rFilter, CKVector3& a_rvWanted, bool a_bKeepHeight)
{
    m_rService.FindGroundBelowPoints(a_rFilter, &m_Hit, &a_rvWanted, 1);
    CKVector3 vPoint;
    m_Hit.GetWorldPoint(vPoint);
    switch (m_Hit.m_ui32Status)
    {
    case CKGroundHit::k_AboveWithin1:
        a_rvWanted = vPoint;
        Land();
        return true;
    case CKGroundHit::k_Below:
        if (!m_bInAir && m_Hit.m_fDistance < a_rFilter.m_fTolerance1)
            a_rvWanted = vPoint;
        else
            m_bInAir = true;
        return true;
    case CKGroundHit::k_AboveWithin2:
        a_rvWanted.x = m_vPosition.x;
        a_rvWanted.z = m_vPosition.z;
        if (!a_bKeepHeight)
            return false;
        a_rvWanted.y -= a_rFilter.m_fTolerance2 + 0.01f - m_Hit.m_fDistance;
        if (m_vGround.y + k_fGroundSnap > a_rvWanted.y)
        {
            a_rvWanted.y = vPoint.y <= m_vGround.y + k_fHeight ? vPoint.y : m_vGround.y;
            Land();
        }
        else
            m_fVerticalSpeed = std::min(0.0f, m_fVerticalSpeed);
        return false;
    default:
        a_rvWanted = {m_vPosition.x, a_bKeepHeight ? m_vPosition.y : a_rvWanted.y, m_vPosition.z};
        return false;
    }
}
