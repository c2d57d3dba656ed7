#include "levelobjects/projectiles/CKProjectileTypeFromExplosion.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "engine/CKHkBase.h"
#include "fx/Chance.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKProjectileTypeFromExplosion> s_Descriptor;

void CKProjectileTypeFromExplosion::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fPursuitSpeed, m_fPursuitSpeedRange, m_fNearRadius, m_fFarRadius, m_fPush, m_pDefaultTarget);
}

void CKProjectileTypeFromExplosion::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_aSwings.assign(m_aProjectiles.size(), {});
}

bool CKProjectileTypeFromExplosion::Launch(const CKProjectileLaunch& a_rLaunch)
{
    CKProjectileLaunch launch = a_rLaunch;
    const CKGrpHeroBase* pHeroes = m_ui32Flags & k_AimsAtHero ? CKGrpHeroBase::Get() : nullptr;
    if (!launch.m_pTarget && pHeroes && !pHeroes->GetControlledHeroes().empty())
        launch.m_pTarget = pHeroes->GetControlledHeroes().front();
    if (!launch.m_pTarget)
        launch.m_pTarget = m_pDefaultTarget;
    return ThrowAround(launch, {});
}

bool CKProjectileTypeFromExplosion::LaunchToPoint(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vPoint)
{
    CKProjectileLaunch launch = a_rLaunch;
    launch.m_pTarget = nullptr;
    return ThrowAround(launch, a_vPoint);
}

bool CKProjectileTypeFromExplosion::ThrowAround(CKProjectileLaunch a_Launch, std::optional<CKVector3> a_Point)
{
    if (m_ui32Flags & k_OwnSpeed)
        a_Launch.m_fSpeed = RandAround(m_fPursuitSpeed, m_fPursuitSpeedRange);
    CKProjectile* pShot = ThrowAt(a_Launch);
    if (!pShot)
        return false;
    Swing& rSwing = m_aSwings[pShot->m_ui8Index] = {};
    rSwing.m_fAngle = RandAround(0.0f, 0.5f * k_fPi);
    rSwing.m_Point = a_Point;
    rSwing.m_vTarget = GetTargetPoint(*pShot);
    return true;
}

CKVector3 CKProjectileTypeFromExplosion::GetPointAhead() const
{
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    return rCamera.m_vEye + rCamera.m_vAt * m_fPush;
}

CKVector3 CKProjectileTypeFromExplosion::GetTargetPoint(const CKProjectile& a_rShot) const
{
    CKVector3 vSpot;
    if (a_rShot.m_Lock.m_pHotSpot && a_rShot.m_Lock.m_pHotSpot->GetWorldPosition(vSpot))
        return vSpot;
    const auto* pTarget = CastTo<CKHkBase>(a_rShot.m_Lock.m_pTarget);
    return pTarget && pTarget->m_pNode ? pTarget->m_pNode->GetWorldPosition()
                                       : m_aSwings[a_rShot.m_ui8Index].m_Point.value_or(GetPointAhead());
}

// --- From frame to frame

void CKProjectileTypeFromExplosion::UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (a_rShot.IsFlying())
    {
        Swing& rSwing = m_aSwings[a_rShot.m_ui8Index];
        const CKVector3 vTarget = GetTargetPoint(a_rShot);
        a_rShot.m_vPrevious = a_rShot.m_vPosition;
        if (rSwing.m_bFree)
        {
            FlyFreely(a_rShot, a_fSeconds);
            KeepOff(a_rShot, vTarget, a_fSeconds);
        }
        else
            Pursue(a_rShot, rSwing, vTarget, a_fSeconds);
        LeaveTraces(a_rShot);
        rSwing.m_vTarget = vTarget;
        rSwing.m_fFrame = a_fSeconds;
    }
    a_rShot.m_fAge += a_fSeconds;
}

// Turns as fast at every frame rate.
void CKProjectileTypeFromExplosion::Pursue(CKProjectile& a_rShot, Swing& a_rSwing, const CKVector3& a_vTarget,
                                           f32 a_fSeconds) const
{
    constexpr f32 k_fFramesPerSecond = 60.0f;
    const CKVector3 vAim = ChooseAim(a_rShot, a_rSwing, a_vTarget);
    CKVector3 vWay = vAim - a_rShot.m_vPosition;
    NormalizeVector3(vWay);
    const f32 kept = std::pow(0.5f, a_fSeconds * k_fFramesPerSecond);
    a_rShot.m_vDirection = MixVector3(vWay, a_rShot.m_vDirection, kept);
    NormalizeVector3(a_rShot.m_vDirection);
    a_rShot.m_vPosition += a_rShot.GetVelocity() * a_fSeconds;
    if (DistanceVector3(a_rShot.m_vPosition, vAim) <= m_fFarRadius)
        a_rSwing.m_bFree = true;
}

void CKProjectileTypeFromExplosion::KeepOff(CKProjectile& a_rShot, const CKVector3& a_vTarget, f32 a_fSeconds) const
{
    if (!a_rShot.m_Lock.m_pTarget)
        return;
    CKVector3 vAway = a_rShot.m_vPosition - a_vTarget;
    const f32 distance = NormalizeVector3(vAway);
    const f32 range = m_fFarRadius - m_fNearRadius;
    const f32 share = range > 0.0f ? std::max((distance - m_fNearRadius) / range, 0.0f) : f32(distance > m_fNearRadius);
    if (share < 1.0f)
        a_rShot.m_vPosition += vAway * (a_fSeconds * (1.0f - share) * m_fPush);
}

// When it can be there, if both go on like this.
static f32 GetMeetingTime(f32 a_fSpeed, f32 a_fTargetSpeed, f32 a_fDistance, f32 a_fAway)
{
    const f32 gain = a_fSpeed * a_fSpeed - a_fTargetSpeed * a_fTargetSpeed;
    if (std::abs(gain) < 0.001f)
        return a_fSpeed > 0.0f ? a_fDistance / a_fSpeed : 0.0f;
    const f32 b = 2.0f * a_fTargetSpeed * a_fDistance * a_fAway;
    const f32 root = b * b + 4.0f * gain * a_fDistance * a_fDistance;
    return root >= 0.0f ? std::max((std::sqrt(root) + b) / (2.0f * gain), 0.0f) : 0.0f;
}

// On a circle around where the target will be, so that it comes from the side.
CKVector3 CKProjectileTypeFromExplosion::ChooseAim(CKProjectile& a_rShot, Swing& a_rSwing,
                                                   const CKVector3& a_vTarget) const
{
    CKVector3 vRun =
        a_rSwing.m_fFrame > 0.0f ? (a_vTarget - a_rSwing.m_vTarget) * (1.0f / a_rSwing.m_fFrame) : CKVector3();
    const f32 run = NormalizeVector3(vRun);
    CKVector3 vWay = a_vTarget - a_rShot.m_vPosition;
    const f32 distance = NormalizeVector3(vWay);
    const f32 away = DotVector3(vRun, vWay);
    if (away > 0.0f && a_rShot.m_fSpeed < run)
        a_rShot.m_fSpeed += run;
    const CKVector3 vThere = a_vTarget + vRun * (run * GetMeetingTime(a_rShot.m_fSpeed, run, distance, away));

    CKVector3 vBack = a_rShot.m_vPosition - vThere;
    const f32 left = NormalizeVector3(vBack);
    if (left <= m_fNearRadius)
    {
        a_rSwing.m_bFree = true;
        return a_rShot.m_vPosition + a_rShot.m_vDirection;
    }
    const f32 cosine = m_fNearRadius / left;
    const f32 radius = m_fNearRadius * std::sqrt(1.0f - cosine * cosine);
    CKVector3 vSide = CrossVector3(vBack, k_vWorldUp);
    if (NormalizeVector3(vSide) == 0.0f)
        vSide = CrossVector3(vBack, {0.0f, 0.0f, 1.0f});
    const f32 angle = a_rSwing.m_fAngle + (DotVector3(vSide, vRun) > 0.0f ? 0.0f : k_fPi);
    return vThere + vBack * (m_fNearRadius * cosine) +
           (vSide * std::cos(angle) + CrossVector3(vBack, vSide) * std::sin(angle)) * radius;
}

void CKProjectileTypeFromExplosion::UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (!a_rShot.m_Lock.m_pTarget)
        Super::UpdateMovement(a_rShot, a_fSeconds);
}

void CKProjectileTypeFromExplosion::TellOwner(const CKProjectile& a_rEnded)
{
    if (m_ui8CollisionMode == 1)
        TellLockEnded(a_rEnded.m_pOwner, a_rEnded.m_Lock);
    Super::TellOwner(a_rEnded);
}
