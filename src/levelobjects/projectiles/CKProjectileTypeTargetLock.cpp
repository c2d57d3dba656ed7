#include "levelobjects/projectiles/CKProjectileTypeTargetLock.h"

#include "core/CKClass.h"

#include <algorithm>

static const CKClassDescriptor<CKProjectileTypeTargetLock> s_Descriptor;

void CKProjectileTypeTargetLock::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fFarTurnRate, m_fNearTurnRate, m_fLockRange, m_bGroundTestWhileLocked);
}

void CKProjectileTypeTargetLock::UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (a_rShot.IsFlying() && a_rShot.m_Lock.IsTargetable())
    {
        a_rShot.m_vPrevious = a_rShot.m_vPosition;
        Follow(a_rShot, a_fSeconds);
        LeaveTraces(a_rShot);
        a_rShot.m_fAge += a_fSeconds;
        return;
    }
    a_rShot.m_Lock = {};
    Super::UpdateMotion(a_rShot, a_fSeconds);
}

void CKProjectileTypeTargetLock::Follow(CKProjectile& a_rShot, f32 a_fSeconds)
{
    CKVector3 vWay = a_rShot.m_Lock.GetAim(*this) - a_rShot.m_vPosition;
    const f32 distance = NormalizeVector3(vWay);
    const f32 nearness = m_fLockRange > 0.0f ? std::max(1.0f - distance / m_fLockRange, 0.0f) : 0.0f;
    const f32 step = a_fSeconds * (m_fFarTurnRate + (m_fNearTurnRate - m_fFarTurnRate) * nearness);
    const CKVector3 vBefore = a_rShot.m_vDirection;
    const CKVector3 vTurn = vWay - vBefore;
    const f32 turn = LengthVector3(vTurn);
    a_rShot.m_vDirection = turn <= step ? vWay : vBefore + vTurn * (step / turn);
    a_rShot.m_vPosition += (vBefore + a_rShot.m_vDirection) * (0.5f * a_fSeconds * a_rShot.m_fSpeed);
}

void CKProjectileTypeTargetLock::UpdateContacts(CKProjectile& a_rShot)
{
    Super::UpdateContacts(a_rShot);
    MeetTarget(a_rShot);
}

void CKProjectileTypeTargetLock::UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (!a_rShot.m_Lock.m_pTarget || m_bGroundTestWhileLocked)
        Super::UpdateMovement(a_rShot, a_fSeconds);
}

bool CKProjectileTypeTargetLock::IsFinished(const CKProjectile& a_rShot) const
{
    return Super::IsFinished(a_rShot) || a_rShot.m_bReachedTarget || a_rShot.m_Lock.IsGone();
}

void CKProjectileTypeTargetLock::TellOwner(const CKProjectile& a_rEnded)
{
    TellLockEnded(a_rEnded.m_pOwner, a_rEnded.m_Lock);
    Super::TellOwner(a_rEnded);
}
