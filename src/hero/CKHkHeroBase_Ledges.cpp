#include "hero/CKHkHeroBase.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

// Where hands find hold: what he feels of walls and their tops, and the ways off a ledge. Hands rest beyond the wall's
// face by their reach.

static bool IsMarkedLedge(const CCollisionMeshBase* a_pMesh)
{
    return a_pMesh && a_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_MarkedLedge;
}

// To his right.
CKVector3 CKHkHeroBase::GetHangSide(bool a_bToRight) const
{
    const CKVector3 vRight = {-m_vHangFacing.z, 0.0f, m_vHangFacing.x};
    return a_bToRight ? vRight : -vRight;
}

CKVector3 CKHkHeroBase::HangPointFromBody(const CKVector3& a_vBody, const CKVector3& a_vFacing) const
{
    return a_vBody + a_vFacing * (m_Tuning.m_fHangReach + m_Tuning.m_fCollisionRadius) +
           k_vWorldUp * m_Tuning.m_fHangHandHeight;
}

CKVector3 CKHkHeroBase::BodyFromHangPoint(const CKVector3& a_vHangPoint, const CKVector3& a_vFacing) const
{
    return a_vHangPoint - a_vFacing * (m_Tuning.m_fHangReach + m_Tuning.m_fCollisionRadius) -
           k_vWorldUp * m_Tuning.m_fHangHandHeight;
}

// --- Walls

bool CKHkHeroBase::SweepBody(const CKVector3& a_vStart, const CKVector3& a_vMove, bool a_bCornersCount,
                             CKVector3* a_pvNormal, CKVector3* a_pvDisplacement) const
{
    MoveStepResult result;
    const MoveStepResult::Code code = Pages().m_pSrvCollision->MoveCircleWithSlide(
        result, m_Tuning.m_fCollisionRadius, m_fHeight, a_vStart, a_vStart + a_vMove);
    if (code != MoveStepResult::k_OneWall && !(a_bCornersCount && code == MoveStepResult::k_Corner))
        return false;
    if (a_pvNormal)
        *a_pvNormal = result.m_vNormal;
    if (a_pvDisplacement)
        *a_pvDisplacement = a_vMove + result.m_vPush;
    return true;
}

bool CKHkHeroBase::FindWallAhead(const CKVector3& a_vBody, const CKVector3& a_vDirection, CKVector3& a_rvFacing,
                                 CKVector3* a_pvDisplacement) const
{
    CKVector3 vNormal;
    if (!SweepBody(a_vBody, a_vDirection * m_Tuning.m_fHangReach, true, &vNormal, a_pvDisplacement) ||
        DotVector3(vNormal, m_vDirection) >= 0.0f)
        return false;
    a_rvFacing = -vNormal;
    return true;
}

// In a corner, the wall beside him isn't the one that he hangs from.
void CKHkHeroBase::AimAtWall(const CKVector3& a_vHangPoint, CKVector3& a_rvFacing) const
{
    constexpr f32 k_fLeastAhead = 0.5f;
    CKVector3 vFacing;
    if (FindWallAhead(BodyFromHangPoint(a_vHangPoint, a_rvFacing), a_rvFacing, vFacing, nullptr) &&
        DotVector3(vFacing, a_rvFacing) > k_fLeastAhead)
        a_rvFacing = vFacing;
}

// --- Tops

// The point goes onto the top that the hands have passed since the last frame; while they hold on, also a little down.
bool CKHkHeroBase::FindLedgeTop(CKVector3& a_rvPoint, CKGroundHit& a_rHit, bool a_bMarkedOnly)
{
    constexpr f32 k_fHold = 0.1f;
    constexpr f32 k_fSlack = 0.002f; // what the service counts as level was missed in both frames
    const bool bHangs = m_Flags.Has(HeroBehaviour::Hanging);
    m_HangFilter.m_fTolerance1 = bHangs ? k_fHold : std::abs(m_vDisplacement.y) + k_fSlack;
    m_HangFilter.m_fTolerance2 = m_HangFilter.m_fTolerance1 + 0.001f;
    Pages().m_pSrvCollision->FindGroundBelowPoints(m_HangFilter, &a_rHit, &a_rvPoint, 1);
    const bool bFound = a_rHit.m_ui32Status == CKGroundHit::k_AboveWithin1 ||
                        (bHangs && a_rHit.m_ui32Status == CKGroundHit::k_Below && a_rHit.m_fDistance < k_fHold);
    if (!bFound || (a_bMarkedOnly && !IsMarkedLedge(a_rHit.m_pMesh)))
        return false;
    a_rHit.GetWorldPoint(a_rvPoint);
    return true;
}

bool CKHkHeroBase::TryGrabLedge(const CKVector3& a_vFacing, CKVector3& a_rvHangPoint, CKGroundHit& a_rHit,
                                bool a_bMarkedOnly)
{
    const CKVector3 vBody = BodyFromHangPoint(a_rvHangPoint, a_vFacing);
    CKVector3 vToWall;
    if (!SweepBody(vBody, a_vFacing * m_Tuning.m_fHangReach, true, nullptr, &vToWall))
        return false;
    a_rvHangPoint = HangPointFromBody(vBody + vToWall, a_vFacing);
    return FindLedgeTop(a_rvHangPoint, a_rHit, a_bMarkedOnly);
}

// Both hands need room. True: one had none, and the move leads away from there.
bool CKHkHeroBase::KeepHandsOnLedge(CKVector3& a_rvMove, bool* a_pbEndToRight)
{
    for (const bool bRight : {false, true})
    {
        CKVector3 vHand = m_vHangPoint + GetHangSide(bRight) * m_Tuning.m_fCollisionRadius;
        if (FindLedgeTop(vHand, m_HangProbeHit, true))
            continue;
        a_rvMove -= GetShuffle(bRight);
        if (a_pbEndToRight)
            *a_pbEndToRight = bRight;
        return true;
    }
    return false;
}

CKVector3 CKHkHeroBase::GetShuffle(bool a_bToRight) const
{
    return GetHangSide(a_bToRight) * (GetFrameTime() * m_Tuning.m_fHangMoveSpeed);
}

void CKHkHeroBase::SetHangPose(const CKVector3& a_vHangPoint, const CKVector3& a_vFacing, const CKGroundHit& a_rHit)
{
    m_vHangPoint = a_vHangPoint;
    m_vHangFacing = a_vFacing;
    RememberLedgeGround(a_rHit);
    m_vPosition = BodyFromHangPoint(m_vHangPoint, m_vHangFacing);
    m_fHeadingAngle = HeadingAngle(m_vHangFacing);
    m_vDirection = m_vHangFacing;
}

void CKHkHeroBase::RememberLedgeGround(const CKGroundHit& a_rHit)
{
    m_pLedgeGround = IsA<CDynamicGround>(a_rHit.m_pMesh) ? a_rHit.m_pMesh : nullptr;
    m_fLedgeGroundYaw = m_pLedgeGround ? HeadingAngle(m_pLedgeGround->m_CurrentMatrix.right) : 0.0f;
}

// --- Where it goes on from here

// Down from the edge that he stands at: he turns round and lowers himself.
bool CKHkHeroBase::StartClimbDown(bool a_bApply)
{
    constexpr f32 k_fBeforeEdge = 0.01f;
    if (a_bApply)
    {
        SetHangPose(m_vHangPoint, m_vHangFacing, m_LedgeHit);
        return false;
    }
    if (!IsMarkedLedge(m_GroundHit.m_pMesh))
        return false;
    CKVector3 vOutwards = m_vEdgeNormal;
    RotateAboutY(vOutwards, m_fCarryYawDelta);
    m_vHangFacing = -vOutwards;
    m_vHangPoint = m_vPosition + m_vCarry + m_vHangFacing * (m_Tuning.m_fHangReach - k_fBeforeEdge);
    m_Flags.Set(HeroBehaviour::Hanging);
    TryGrabLedge(m_vHangFacing, m_vHangPoint, m_LedgeHit, true);
    return true;
}

bool CKHkHeroBase::FindStandPoint(CKVector3* a_pvPoint)
{
    CKVector3 vPoint = m_vHangPoint + m_vHangFacing * (m_Tuning.m_fCollisionRadius - m_Tuning.m_fHangReach);
    const bool bFound = FindLedgeTop(vPoint, m_HangProbeHit, false);
    if (a_pvPoint)
        *a_pvPoint = vPoint;
    return bFound;
}

bool CKHkHeroBase::FindHigherLedge(bool a_bApply)
{
    CKVector3 vPoint = m_vHangPoint + k_vWorldUp * m_Tuning.m_fHigherLedgeStep;
    const bool bFound = TryGrabLedge(m_vHangFacing, vPoint, m_HangProbeHit, true);
    if (a_bApply)
        SetHangPose(vPoint, m_vHangFacing, m_HangProbeHit);
    return bFound;
}

// Below a ledge that leads on into something solid, there is no ground, or it is in his way.
bool CKHkHeroBase::HasRoomToHang(const CKVector3& a_vBody) const
{
    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints({.m_fTolerance2 = m_fHeight}, &hit, &a_vBody, 1);
    return hit.m_ui32Status == CKGroundHit::k_Below;
}

// The move becomes what the wall allows.
bool CKHkHeroBase::TryInnerCorner(bool a_bToRight, bool a_bApply, CKVector3& a_rvMove)
{
    constexpr f32 k_fOffWall = 0.01f;
    CKVector3 vBody = BodyFromHangPoint(m_vHangPoint - m_vHangFacing * k_fOffWall, m_vHangFacing);
    const bool bHit = SweepBody(vBody, a_rvMove, true, nullptr, &a_rvMove);
    m_Flags.Set(HeroBehaviour::HandsCorrected, bHit);
    const CKVector3 vFacing = GetHangSide(a_bToRight);
    CKVector3 vHangPoint = HangPointFromBody(vBody + a_rvMove, vFacing);
    const bool bGrabbed = TryGrabLedge(vFacing, vHangPoint, m_HangProbeHit, true) &&
                          HasRoomToHang(BodyFromHangPoint(vHangPoint, vFacing));
    if (a_bApply)
        SetHangPose(vHangPoint, vFacing, m_HangProbeHit);
    return bHit && bGrabbed;
}

// From round the corner he feels back for the wall's side.
bool CKHkHeroBase::TryOuterCorner(bool a_bToRight, bool a_bApply, CKVector3& a_rvMove, CKVector3* a_pvBody)
{
    constexpr f32 k_fPastWall = 0.01f;
    const CKVector3 vFacing = GetHangSide(!a_bToRight);
    const f32 way = 2.0f * m_Tuning.m_fCollisionRadius;
    CKVector3 vBody =
        BodyFromHangPoint(m_vHangPoint, m_vHangFacing) - vFacing * way + m_vHangFacing * (way + k_fPastWall) + a_rvMove;
    CKVector3 vToWall;
    const bool bHit = SweepBody(vBody, -a_rvMove, false, nullptr, &vToWall);
    vBody += vToWall;
    a_rvMove += vToWall;
    CKVector3 vHangPoint = HangPointFromBody(vBody, vFacing);
    const bool bGrabbed = TryGrabLedge(vFacing, vHangPoint, m_HangProbeHit, true) &&
                          HasRoomToHang(BodyFromHangPoint(vHangPoint, vFacing));
    if (a_bApply)
        SetHangPose(vHangPoint, vFacing, m_HangProbeHit);
    if (a_pvBody)
        *a_pvBody = BodyFromHangPoint(vHangPoint, vFacing);
    return bHit && bGrabbed;
}

HeroHang CKHkHeroBase::ChooseSideStep(const CKVector3& a_vMove, bool a_bToRight)
{
    constexpr f32 k_fOffWall = 0.01f;
    const f32 length = m_Tuning.m_fSideStepLength;
    const CKVector3 vStart = BodyFromHangPoint(m_vHangPoint, m_vHangFacing) - m_vHangFacing * k_fOffWall + a_vMove;
    const CKVector3 vStep = GetHangSide(a_bToRight) * (length + k_fOffWall);
    if (SweepBody(vStart, vStep, true, nullptr, nullptr))
    {
        m_fSideStepDistance = length * Pages().m_pSrvCollision->SweepCircleAgainstEdges(
                                           m_Tuning.m_fCollisionRadius, m_fHeight, vStart, vStart + vStep);
        return HeroHang::SideStep;
    }
    m_fSideStepDistance = length;
    const bool bWallGoesOn = SweepBody(vStart + vStep, m_vHangFacing * m_Tuning.m_fHangReach, true, nullptr, nullptr);
    return bWallGoesOn ? HeroHang::SideStep : HeroHang::SideStepOff;
}

// --- Off it

void CKHkHeroBase::LeaveLedge(const CKVector3& a_vDirection, const CKVector3& a_vWantedDirection, f32 a_fSpeed,
                              f32 a_fVerticalSpeed)
{
    m_ForcedSlide = {.m_vDirection = a_vDirection,
                     .m_vWantedDirection = a_vWantedDirection,
                     .m_fBrake = m_Tuning.m_fLedgeLeaveBrake,
                     .m_fTurnRate = GetTurnRate()};
    m_fSpeed = a_fSpeed;
    m_fVerticalSpeed = a_fVerticalSpeed;
}

void CKHkHeroBase::PushOffLedge()
{
    m_Flags.Set(HeroBehaviour::PushedOff);
    LeaveLedge(-m_vHangFacing, -m_vHangFacing, m_Tuning.m_fPushOffSpeed, m_Tuning.m_fPushOffLift);
    NoteTakeOff(BodyFromHangPoint(m_vHangPoint, m_vHangFacing));
}

void CKHkHeroBase::DropOffLedgeSideways(bool a_bToRight)
{
    m_Flags.Set(HeroSystem::LetGo);
    m_fLetGoTime = GetNow();
    const f32 duration = GetClipDuration();
    LeaveLedge(GetHangSide(a_bToRight), m_vHangFacing, duration > 0.0f ? m_Tuning.m_fSideStepLength / duration : 0.0f,
               0.0f);
    NoteTakeOff(m_vPosition);
}

void CKHkHeroBase::LetGoOfLedge()
{
    m_Flags.Set(HeroSystem::LetGo);
    LeaveLedge(m_vDirection, m_vDirection, 0.0f, 0.0f);
    NoteTakeOff(m_vPosition);
}
