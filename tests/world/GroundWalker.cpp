#include "tests/world/GroundWalker.h"

#include "world/CDynamicGround.h"

#include <algorithm>

namespace
{
constexpr f32 k_fGroundSnap = 0.35f;
constexpr f32 k_fGravity = -25.0f;
constexpr f32 k_fFallSpeed = -20.0f;
constexpr f32 k_fLongestFallStep = 1.0f / 45.0f;
} // namespace

GroundWalker::GroundWalker(const CKSrvCollision& a_rService, const CKVector3& a_vPosition)
    : m_vPosition(a_vPosition), m_vGround(a_vPosition), m_rService(a_rService)
{
    m_rService.FindGroundBelowPoints({k_fGroundSnap, k_fHeight, 1, 0}, &m_Hit, &m_vPosition, 1);
}

void GroundWalker::Step(const CKVector3& a_vVelocity, f32 a_fFrameTime)
{
    const CKVector3 vFrom = m_vPosition + GetCarry();
    CKVector3 vTravel = a_vVelocity * a_fFrameTime;
    if (m_bInAir)
        vTravel.y += Fall(a_fFrameTime);
    else
        vTravel = FollowSlope(vTravel);

    CKVector3 vWanted = vFrom + vTravel;
    SlideAlongWalls(vFrom, vWanted);
    MeetGround(vWanted);
    m_vPosition = m_vGround = vWanted;
    if (m_bInAir && m_Hit.m_pMesh)
        m_Hit.GetWorldPoint(m_vGround);
}

CKVector3 GroundWalker::GetCarry() const
{
    if (m_bInAir || !IsA<CDynamicGround>(m_Hit.m_pMesh))
        return {};
    CKVector3 vPoint;
    m_Hit.GetWorldPoint(vPoint);
    return vPoint - m_vPosition;
}

CKVector3 GroundWalker::FollowSlope(const CKVector3& a_vTravel) const
{
    CKVector3 vNormal = k_vWorldUp;
    if (m_Hit.m_pMesh)
        m_Hit.GetWorldNormal(vNormal);
    CKVector3 vAlong = a_vTravel - vNormal * DotVector3(a_vTravel, vNormal);
    NormalizeVector3(vAlong);
    return vAlong * LengthVector3(a_vTravel);
}

f32 GroundWalker::Fall(f32 a_fFrameTime)
{
    f32 change = 0.0f;
    for (f32 left = a_fFrameTime; left > 0.0f; left -= k_fLongestFallStep)
    {
        const f32 step = std::min(left, k_fLongestFallStep);
        m_fVerticalSpeed = std::max(m_fVerticalSpeed + k_fGravity * step, k_fFallSpeed);
        change += m_fVerticalSpeed * step;
    }
    return change;
}

void GroundWalker::SlideAlongWalls(const CKVector3& a_vFrom, CKVector3& a_rvWanted)
{
    const CKVector3 vLift = {0.0f, k_fWallProbeBase, 0.0f};
    m_eWalls = m_rService.MoveCircleWithSlide(m_Walls, k_fRadius, k_fHeight - k_fWallProbeBase, a_vFrom + vLift,
                                              a_rvWanted + vLift);
    if (m_eWalls == MoveStepResult::k_Blocked)
        a_rvWanted = {m_vPosition.x, a_rvWanted.y, m_vPosition.z};
    else if (m_eWalls != MoveStepResult::k_Free)
        a_rvWanted += m_Walls.m_vPush;
}

void GroundWalker::MeetGround(CKVector3& a_rvWanted)
{
    const f32 drop = std::max(0.0f, m_vPosition.y - a_rvWanted.y);
    const CKCollisionFilter filter = {k_fGroundSnap + drop, k_fHeight + drop, 1, 0};
    const CKGroundHit before = m_Hit;
    if (!FindGround(filter, a_rvWanted, false) && !FindGround(filter, a_rvWanted, true))
        m_Hit = before;
}

// False: the way is barred, and the old place counts.
bool GroundWalker::FindGround(const CKCollisionFilter& a_rFilter, CKVector3& a_rvWanted, bool a_bKeepHeight)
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

void GroundWalker::Land()
{
    m_bInAir = false;
    m_fVerticalSpeed = 0.0f;
}
