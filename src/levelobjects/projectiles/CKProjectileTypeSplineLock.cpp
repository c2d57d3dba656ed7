#include "levelobjects/projectiles/CKProjectileTypeSplineLock.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "engine/CKHkBase.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKProjectileTypeSplineLock> s_Descriptor;

void CKProjectileTypeSplineLock::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fFlightTime, m_fFlightTimeSpread, m_fFlightSpeed, m_fStartTangent, m_fEndTangent, m_fScreenDepth,
                 m_fScreenAngle, m_fScreenScale);
    a_rIo.Unused<f32>();
}

void CKProjectileTypeSplineLock::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    m_aGuides.assign(m_aProjectiles.size(), {});
    if (!(m_ui32Flags & k_DrawnFlat))
        return;
    for (const CKProjectile& rShot : m_aProjectiles)
    {
        if (!rShot.m_pNode)
            continue;
        for (CGeometry* pGeometry = rShot.m_pNode->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
            pGeometry->SetPass(CGeometry::Pass::Flat);
        if (Pages().m_pPersistentSceneRoot)
            Pages().m_pPersistentSceneRoot->AddChild(*rShot.m_pNode);
    }
}

// --- Launch

bool CKProjectileTypeSplineLock::ThrowAlong(const CKProjectileLaunch& a_rLaunch, const Guide& a_rGuide)
{
    CKProjectile* pShot = ThrowAt(a_rLaunch);
    if (!pShot)
        return false;
    Guide& rGuide = GetGuide(*pShot) = a_rGuide;
    rGuide.m_vStart = a_rLaunch.m_vStart;
    rGuide.m_vTangent = a_rLaunch.m_vDirection;
    if (rGuide.m_eGoal == Goal::ScreenPoint)
        rGuide.m_vEnd = GetPointInView(rGuide.m_vScreenPoint);
    if (!(m_ui32Flags & k_TimeFromDistance))
        rGuide.m_fTime = RandAround(m_fFlightTime, m_fFlightTimeSpread);
    else if (m_fFlightSpeed > 0.0f)
        rGuide.m_fTime = DistanceVector3(rGuide.m_vStart, GetEnd(*pShot)) / m_fFlightSpeed;
    return true;
}

bool CKProjectileTypeSplineLock::Launch(const CKProjectileLaunch& a_rLaunch)
{
    return ThrowAlong(a_rLaunch, {});
}

bool CKProjectileTypeSplineLock::LaunchToPoint(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vPoint)
{
    return ThrowAlong(a_rLaunch, {.m_eGoal = Goal::Point, .m_vScreenPoint = {}, .m_vEnd = a_vPoint});
}

bool CKProjectileTypeSplineLock::LaunchToScreenPoint(const CKProjectileLaunch& a_rLaunch, const CKVector2& a_vPoint)
{
    return ThrowAlong(a_rLaunch, {.m_eGoal = Goal::ScreenPoint, .m_vScreenPoint = a_vPoint});
}

// --- From frame to frame

CKVector3 CKProjectileTypeSplineLock::GetPointInView(const CKVector2& a_vPoint) const
{
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const CKVector2 vPicture = rView.GetPictureSize();
    const CKRay ray = rView.ScreenPointToRay({a_vPoint.x * vPicture.x, a_vPoint.y * vPicture.y});
    const f32 along = DotVector3(ray.m_vDirection, rCamera.m_vAt);
    const CKVector3 vMiddle = rCamera.m_vEye + rCamera.m_vAt * m_fScreenDepth;
    return along > 0.0f
               ? ray.m_vOrigin + ray.m_vDirection * (DotVector3(vMiddle - ray.m_vOrigin, rCamera.m_vAt) / along)
               : vMiddle;
}

CKVector3 CKProjectileTypeSplineLock::GetEnd(const CKProjectile& a_rShot)
{
    const Guide& rGuide = GetGuide(a_rShot);
    return rGuide.m_eGoal == Goal::Target ? a_rShot.m_Lock.GetAim(*this) : rGuide.m_vEnd;
}

// The camera moves after it. What is drawn flat doesn't mind; the others aim where the point will be.
CKVector3 CKProjectileTypeSplineLock::FollowEnd(const CKProjectile& a_rShot)
{
    Guide& rGuide = GetGuide(a_rShot);
    if (rGuide.m_eGoal != Goal::ScreenPoint)
        return GetEnd(a_rShot);
    const CKVector3 vBefore = std::exchange(rGuide.m_vEnd, GetPointInView(rGuide.m_vScreenPoint));
    return m_ui32Flags & k_DrawnFlat ? rGuide.m_vEnd : rGuide.m_vEnd * 2.0f - vBefore;
}

CKVector3 CKProjectileTypeSplineLock::GetEndTangent(const Guide& a_rGuide, const CKVector3& a_vEnd) const
{
    if (a_rGuide.m_eGoal == Goal::ScreenPoint)
    {
        const f32 angle = m_fScreenAngle * k_fDegreesToRadians;
        const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
        return rCamera.m_vRight * std::cos(angle) + rCamera.m_vUp * std::sin(angle);
    }
    if (m_ui32Flags & k_ArrivesFromAbove)
        return k_vWorldUp;
    const CKVector3 vWay = a_vEnd - a_rGuide.m_vStart;
    CKVector3 vAside = CrossVector3(CrossVector3(vWay, a_rGuide.m_vTangent), vWay);
    NormalizeVector3(vAside);
    return vAside;
}

CKVector3 CKProjectileTypeSplineLock::GetPointOnCurve(const Guide& a_rGuide, const CKVector3& a_vEnd,
                                                      f32 a_fShare) const
{
    if (m_ui32Flags & k_Straight)
        return MixVector3(a_rGuide.m_vStart, a_vEnd, a_fShare);
    CKVector3 vPoint;
    CubicBezierPoint(vPoint, a_rGuide.m_vStart, a_rGuide.m_vStart + a_rGuide.m_vTangent * m_fStartTangent,
                     a_vEnd + GetEndTangent(a_rGuide, a_vEnd) * m_fEndTangent, a_vEnd, a_fShare);
    return vPoint;
}

void CKProjectileTypeSplineLock::UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds)
{
    Guide& rGuide = GetGuide(a_rShot);
    if (rGuide.m_eGoal == Goal::Target && !a_rShot.m_Lock.IsTargetable())
    {
        a_rShot.m_Lock = {};
        return Super::UpdateMotion(a_rShot, a_fSeconds);
    }
    a_rShot.m_fAge += a_fSeconds;
    if (!a_rShot.IsFlying())
        return;
    const f32 share = rGuide.m_fTime > 0.0f ? std::min(a_rShot.m_fAge / rGuide.m_fTime, 1.0f) : 1.0f;
    if (const auto* pOwner = CastTo<CKHkBase>(a_rShot.m_pOwner);
        m_ui32Flags & k_StartFollowsOwner && pOwner && pOwner->m_pNode)
        rGuide.m_vStart = pOwner->m_pNode->GetWorldPosition();
    a_rShot.m_vPrevious = a_rShot.m_vPosition;
    a_rShot.m_vPosition = GetPointOnCurve(rGuide, FollowEnd(a_rShot), share);
    if (a_fSeconds > 0.0f) // with which it flies on if it loses its target
        a_rShot.SetVelocity((a_rShot.m_vPosition - a_rShot.m_vPrevious) * (1.0f / a_fSeconds));
    LeaveTraces(a_rShot);
    if (share >= 1.0f)
        a_rShot.m_eState = CKProjectile::k_Over;
}

void CKProjectileTypeSplineLock::UpdateContacts(CKProjectile& a_rShot)
{
    Super::UpdateContacts(a_rShot);
    MeetTarget(a_rShot);
}

bool CKProjectileTypeSplineLock::IsFinished(const CKProjectile& a_rShot) const
{
    return Super::IsFinished(a_rShot) || a_rShot.m_bReachedTarget || a_rShot.m_Lock.IsGone();
}

void CKProjectileTypeSplineLock::TellOwner(const CKProjectile& a_rEnded)
{
    GetGuide(a_rEnded) = {}; // LaunchWith sets none
    TellLockEnded(a_rEnded.m_pOwner, a_rEnded.m_Lock);
    Super::TellOwner(a_rEnded);
}

// --- Over the picture

// False behind the camera.
static bool FindOnScreen(const CKVector3& a_vPoint, CKVector3& a_rvPlace)
{
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    CKVector2 vScreen;
    if (DotVector3(a_vPoint - rCamera.m_vEye, rCamera.m_vAt) <= 0.0f ||
        !Pages().m_pViewManager->ProjectToScreen(a_vPoint, vScreen, false))
        return false;
    a_rvPlace = {vScreen.x, 1.0f - vScreen.y, 0.0f};
    return true;
}

void CKProjectileTypeSplineLock::UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (!(m_ui32Flags & k_DrawnFlat))
        return Super::UpdateNode(a_rShot, a_fSeconds);
    CNode& rNode = *a_rShot.m_pNode;
    CKVector3 vPlace;
    const bool bSeen = FindOnScreen(a_rShot.m_vPosition, vPlace);
    rNode.SetHidden(!bSeen);
    if (!bSeen)
        return;
    const f32 distance = DistanceVector3(Pages().m_pSrvCamera->m_vEye, a_rShot.m_vPosition);
    const f32 scale = distance > 0.0f ? m_fScreenScale * m_fScreenDepth / distance : m_fScreenScale;
    rNode.SetScale(scale * Pages().m_pViewManager->m_fAspect, scale, scale);
    rNode.SetPosition(vPlace);
}

void CKProjectileTypeSplineLock::EmitSpeedParticle(const CKProjectile& a_rShot)
{
    CKVector3 vPlace;
    if (!(m_ui32Flags & k_DrawnFlat))
        Super::EmitSpeedParticle(a_rShot);
    else if (m_pSpeedParticles && FindOnScreen(a_rShot.m_vPosition, vPlace))
        m_pSpeedParticles->AddTrailParticle(vPlace);
}
