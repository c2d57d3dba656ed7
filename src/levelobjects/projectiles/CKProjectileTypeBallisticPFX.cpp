#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKUtils.h"
#include "engine/CKMessages.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKFireBallFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "hero/CKHitRecords.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKProjectileTypeBallisticPFX> s_Descriptor;

void CKProjectileTypeBallisticPFX::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fGravity, m_fBounce, m_fDrag, m_fLifetime, m_fGroundOffset, m_fSpeedThreshold, m_fTrailHalfWidth,
                 m_fSpinRate, m_fRadius, m_ui8CollisionMode, m_bGroundTest, m_pImpactParticles, m_pSpeedParticles,
                 m_pTrails, m_pExplosionFx, m_pSparkFx, m_pFireBallFx, m_ui16VolumeMask, m_ui8VolumeKind);
    TransferNodes(a_rIo);
    a_rIo.Fields(m_ui32HitDefinition, m_pFlyBySounds, m_fFlyByRadius);
    a_rIo.Unused<u8>();
}

i32 CKProjectileTypeBallisticPFX::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    return a_ui16Message == k_MsgGetHit ? AnswerHit(a_rPayload, m_ui32HitDefinition) : k_NotHandled;
}

// --- Launch

CKProjectile* CKProjectileTypeBallisticPFX::Throw(const CKProjectileLaunch& a_rLaunch)
{
    CKProjectile* pShot = Begin(a_rLaunch);
    if (!pShot)
        return nullptr;
    if (Has(k_RandomTurn))
        TurnAtRandom(*pShot);
    if (Has(k_FireBall) && Pages().m_pSrvFx)
        if ((pShot->m_pFireBall = Pages().m_pSrvFx->Take<CKFireBallNodeFx>(m_pFireBallFx, this)))
            pShot->m_pFireBall->SetTarget(pShot->m_pNode, this);
    if (Has(k_Trail) && m_pTrails)
    {
        m_pTrails->SetRecording(pShot->m_ui8Index, false);
        SetTrail(*pShot);
        m_pTrails->SetRecording(pShot->m_ui8Index, true);
    }
    if (Has(k_FlyBySound) && m_fFlyByRadius <= 0.0f)
        PlaySound(*pShot);
    UpdateNode(*pShot, 0.0f);
    if (m_ui8CollisionMode == 1)
        TakeSphere(*pShot, {m_fRadius, m_ui8VolumeKind, m_ui16VolumeMask, a_rLaunch.m_ui32Attack});
    return pShot;
}

bool CKProjectileTypeBallisticPFX::LaunchWith(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget,
                                              const CKVector3&, f32)
{
    CKProjectile* pShot = Throw(a_rLaunch);
    if (pShot)
        pShot->SetVelocity(GetVelocityTo(a_rLaunch, a_vTarget, m_fGravity));
    return pShot != nullptr;
}

// --- From frame to frame

void CKProjectileTypeBallisticPFX::UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (a_rShot.IsFlying())
    {
        a_rShot.m_vPrevious = a_rShot.m_vPosition;
        FlyFreely(a_rShot, a_fSeconds);
        LeaveTraces(a_rShot);
    }
    a_rShot.m_fAge += a_fSeconds;
}

void CKProjectileTypeBallisticPFX::LeaveTraces(CKProjectile& a_rShot)
{
    if (Has(k_SpeedParticles) && a_rShot.m_fSpeed > m_fSpeedThreshold)
        EmitSpeedParticle(a_rShot);
    if (Has(k_Trail))
        SetTrail(a_rShot);
    if (Has(k_FlyBySound) && !a_rShot.m_bHeard &&
        DistanceVector3(Pages().m_pSrvCamera->m_vEye, a_rShot.m_vPosition) < m_fFlyByRadius)
        PlaySound(a_rShot);
}

void CKProjectileTypeBallisticPFX::UpdateContacts(CKProjectile& a_rShot)
{
    if (Has(k_IgnoresTargets) || !a_rShot.IsFlying())
        return;
    for (CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(a_rShot.m_pSphere))
    {
        if (!pContact->IsActive())
            continue;
        pContact->Acknowledge();
        const u8 ui8Kind = pContact->GetOther(a_rShot.m_pSphere)->m_ui8VolumeKind;
        if (Has(k_Bounces))
        {
            if (FliesInto(a_rShot, *pContact))
                BounceOff(a_rShot, *pContact, m_fRadius, m_fBounce);
        }
        else if ((ui8Kind == VolumeKind::k_Thing && Has(k_EndsAtThing)) ||
                 (ui8Kind == VolumeKind::k_Enemy && Has(k_EndsAtEnemy)) ||
                 (ui8Kind == VolumeKind::k_Hero && Has(k_EndsAtHero)))
            a_rShot.m_eState = CKProjectile::k_Over;
        ShowImpact(a_rShot);
    }
}

void CKProjectileTypeBallisticPFX::UpdateMovement(CKProjectile& a_rShot, f32)
{
    if (!m_bGroundTest || !a_rShot.IsFlying())
        return;
    FindGround(a_rShot, m_fGroundOffset, Has(k_MeetsCeilings) ? 0 : CCollisionMeshBase::k_Ceiling);
    const u32 ui32Status = a_rShot.m_Ground.m_ui32Status;
    const bool bDeep = ui32Status == CKGroundHit::k_AboveWithin2;
    Wall wall;
    if (ui32Status == CKGroundHit::k_AboveWithin1 || (bDeep && !Has(k_Bounces) && !Has(k_Sticks)))
        Land(a_rShot);
    else if (FindWall(a_rShot, m_fGroundOffset, wall))
        MeetWall(a_rShot, wall);
    else if (bDeep && !Has(k_Bounces)) // inside something
        MeetWall(a_rShot, {a_rShot.m_vPrevious, {}});
}

void CKProjectileTypeBallisticPFX::Land(CKProjectile& a_rShot)
{
    CKVector3 vGround, vNormal;
    a_rShot.m_Ground.GetWorldPoint(vGround);
    a_rShot.m_Ground.GetWorldNormal(vNormal);
    if (Has(k_Bounces))
    {
        a_rShot.m_vPosition += vNormal * (a_rShot.m_Ground.m_fDistance * vNormal.y * (1.0f + m_fBounce));
        Bounce(a_rShot, vNormal);
        ShowImpact(a_rShot);
    }
    else if (Has(k_Sticks))
    {
        a_rShot.m_vPosition.y += a_rShot.m_Ground.m_fDistance;
        Stick(a_rShot);
    }
    else
    {
        a_rShot.m_eState = CKProjectile::k_Over;
        a_rShot.m_vPosition = a_rShot.m_vPrevious;
        ShowImpact(a_rShot);
    }
    if (Has(k_SparksAtGround))
        PlaySparks(vGround);
}

void CKProjectileTypeBallisticPFX::MeetWall(CKProjectile& a_rShot, const Wall& a_rWall)
{
    if (Has(k_Bounces))
    {
        const f32 depth = DotVector3(a_rWall.m_vPlace - a_rShot.m_vPosition, a_rWall.m_vNormal);
        a_rShot.m_vPosition += a_rWall.m_vNormal * (depth * (1.0f + m_fBounce));
        Bounce(a_rShot, a_rWall.m_vNormal);
        ShowImpact(a_rShot);
    }
    else if (Has(k_Sticks) && !Has(k_EndsAtWall))
    {
        a_rShot.m_vPosition = a_rWall.m_vPlace;
        Stick(a_rShot);
    }
    else
    {
        a_rShot.m_eState = CKProjectile::k_Over;
        a_rShot.m_vPosition = a_rShot.m_vPrevious;
        ShowImpact(a_rShot);
    }
    if (Has(k_SparksAtGround) && (Has(k_Bounces) || Has(k_Sticks)))
        PlaySparks(a_rShot.m_vPosition);
}

void CKProjectileTypeBallisticPFX::Bounce(CKProjectile& a_rShot, const CKVector3& a_vNormal) const
{
    const f32 into = DotVector3(a_rShot.m_vDirection, a_vNormal);
    if (into >= 0.0f)
        return; // on its way out
    const f32 speed = a_rShot.m_fSpeed * (1.0f - (1.0f - m_fBounce) * std::abs(into));
    a_rShot.SetVelocity((a_rShot.m_vDirection - a_vNormal * ((1.0f + m_fBounce) * into)) * speed);
    if (a_rShot.m_pOwner)
        SendRecord(*a_rShot.m_pOwner, k_MsgBounced, a_rShot.m_vPosition);
}

void CKProjectileTypeBallisticPFX::Stick(CKProjectile& a_rShot) const
{
    a_rShot.m_fSpeed = 0.0f;
    a_rShot.m_eState = CKProjectile::k_Stuck;
    StopHitting(a_rShot);
    if (a_rShot.m_pOwner)
        SendRecord(*a_rShot.m_pOwner, k_MsgStuck, a_rShot.m_vPosition);
}

void CKProjectileTypeBallisticPFX::UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds)
{
    Turn(a_rShot, a_fSeconds);
    a_rShot.m_pNode->SetPosition(a_rShot.m_vPosition);
    if (a_rShot.m_pFireBall)
        a_rShot.m_pFireBall->SetDirection(a_rShot.m_vDirection, this);
}

void CKProjectileTypeBallisticPFX::Turn(CKProjectile& a_rShot, f32 a_fSeconds) const
{
    CNode& rNode = *a_rShot.m_pNode;
    const CKVector3& vWay = a_rShot.m_vDirection;
    const auto spin = [&](f32 a_fDegrees, const CKVector3& a_vRight, const CKVector3& a_vUp, const CKVector3& a_vAt)
    {
        if (Has(k_SpinsAboutRight))
            rNode.RotateInPlace(a_vRight, a_fDegrees);
        if (Has(k_SpinsAboutUp))
            rNode.RotateInPlace(a_vUp, a_fDegrees);
        if (Has(k_SpinsAboutAt))
            rNode.RotateInPlace(a_vAt, a_fDegrees);
    };
    if (!Has(k_FacesFlight))
        spin(a_fSeconds * m_fSpinRate, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    else if (Has(k_RandomTurn))
        Roll(a_rShot, m_fRadius, a_fSeconds);
    else
    {
        rNode.ResetMatrix();
        rNode.RotateInPlace({1, 0, 0}, -std::asin(std::clamp(vWay.y, -1.0f, 1.0f)) * k_fRadiansToDegrees);
        rNode.RotateInPlace({0, 1, 0}, std::atan2(vWay.x, vWay.z) * k_fRadiansToDegrees);
        const CKMatrix facing = rNode.m_Frame.m_Modelling;
        spin(a_rShot.m_fAge * m_fSpinRate, facing.right, facing.up, facing.at);
    }
}

// --- The end

bool CKProjectileTypeBallisticPFX::IsFinished(const CKProjectile& a_rShot) const
{
    return Super::IsFinished(a_rShot) || (Has(k_EndsWhenSlow) && a_rShot.m_fSpeed < k_fAtRest) ||
           (Has(k_EndsWithAge) && a_rShot.m_fAge > m_fLifetime);
}

void CKProjectileTypeBallisticPFX::Remove(CKProjectile& a_rShot)
{
    if (Has(k_ExplodesAtEnd))
        PlayBlast(a_rShot, m_pExplosionFx, a_rShot.m_vPosition, m_ui8VolumeKind, m_ui16VolumeMask);
    if (Has(k_SparksAtEnd))
        PlaySparks(a_rShot.m_vPosition);
    Stop(a_rShot);
}

void CKProjectileTypeBallisticPFX::Stop(CKProjectile& a_rShot)
{
    if (CKFireBallNodeFx* pFireBall = std::exchange(a_rShot.m_pFireBall, nullptr))
    {
        pFireBall->SetTarget(nullptr, this); // the node may fly again before it has faded
        pFireBall->Release(this);
    }
    if (Has(k_Trail) && m_pTrails)
        m_pTrails->SetRecording(a_rShot.m_ui8Index, false);
    if (CKSound* pSound = a_rShot.m_bHeard ? GetListItem(m_pFlyBySounds, a_rShot.m_ui8Index) : nullptr)
    {
        pSound->Stop(false);
        pSound->AttachToNode(nullptr);
    }
    Super::Stop(a_rShot);
    const CKProjectile ended = a_rShot; // its owner may throw it again
    TellOwner(ended);
}

void CKProjectileTypeBallisticPFX::TellOwner(const CKProjectile& a_rEnded)
{
    CKVector3 vPlace = a_rEnded.m_vPosition;
    if (a_rEnded.m_pOwner)
        SendRecord(*a_rEnded.m_pOwner, k_MsgEnded, vPlace);
}

// --- Targets

CKProjectile* CKProjectileTypeBallisticPFX::ThrowAt(const CKProjectileLaunch& a_rLaunch)
{
    const CKProjectileLock lock = {a_rLaunch.m_pTarget, a_rLaunch.m_pHotSpot, a_rLaunch.m_ui8AimKey};
    CKProjectile* pShot = Throw(a_rLaunch);
    if (pShot)
        pShot->m_Lock = lock;
    else
        TellLockEnded(a_rLaunch.m_pOwner, lock);
    return pShot;
}

void CKProjectileTypeBallisticPFX::MeetTarget(CKProjectile& a_rShot)
{
    if (!a_rShot.m_Lock.m_pTarget)
        return;
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(a_rShot.m_pSphere))
        if (pContact->IsActive() && pContact->GetOther(a_rShot.m_pSphere)->m_pOwner == a_rShot.m_Lock.m_pTarget)
        {
            a_rShot.m_bReachedTarget = true;
            StopHitting(a_rShot);
            CKProjectileLock lock = std::exchange(a_rShot.m_Lock, {});
            if (a_rShot.m_pOwner)
                SendRecord(*a_rShot.m_pOwner, k_MsgTargetReached, lock);
            return;
        }
}

// An owner who answers with another launch that is refused hears nothing more.
void CKProjectileTypeBallisticPFX::TellLockEnded(CKBaseObject* a_pOwner, CKProjectileLock a_Lock)
{
    if (!a_pOwner || std::exchange(m_bTellsLockEnded, true))
        return;
    SendRecord(*a_pOwner, k_MsgLockEnded, a_Lock);
    m_bTellsLockEnded = false;
}

// --- What is seen and heard

void CKProjectileTypeBallisticPFX::EmitSpeedParticle(const CKProjectile& a_rShot)
{
    if (m_pSpeedParticles)
        m_pSpeedParticles->AddTrailParticle(a_rShot.m_vPosition);
}

void CKProjectileTypeBallisticPFX::ShowImpact(const CKProjectile& a_rShot)
{
    if (Has(k_ImpactParticles) && m_pImpactParticles && a_rShot.m_fSpeed > m_fSpeedThreshold)
        m_pImpactParticles->StartBurst(a_rShot.m_vPosition);
}

void CKProjectileTypeBallisticPFX::PlaySparks(const CKVector3& a_vPoint)
{
    auto* pSparks = CastTo<CKSparkFxData>(m_pSparkFx);
    if (!pSparks || !Pages().m_pSrvFx)
        return;
    SetMatrixPosition(pSparks->m_Placement, a_vPoint);
    Pages().m_pSrvFx->AcquireEffect(pSparks, this);
}

void CKProjectileTypeBallisticPFX::SetTrail(const CKProjectile& a_rShot)
{
    if (!m_pTrails)
        return;
    CKVector3 vSide;
    if (Has(k_TrailFromNode))
    {
        a_rShot.m_pNode->UpdateWorldMatrix();
        const CKMatrix& rPlace = a_rShot.m_pNode->GetWorldMatrix();
        vSide = Has(k_TrailOtherSide) ? rPlace.right : rPlace.up;
    }
    else if (const CKSrvCamera* pCamera = Pages().m_pSrvCamera)
        vSide = CrossVector3(a_rShot.m_vDirection, Has(k_TrailOtherSide) ? pCamera->m_vUp : pCamera->m_vAt);
    vSide *= m_fTrailHalfWidth;
    m_pTrails->SetPoints(a_rShot.m_ui8Index, a_rShot.m_vPosition - vSide, a_rShot.m_vPosition + vSide);
}

void CKProjectileTypeBallisticPFX::PlaySound(CKProjectile& a_rShot)
{
    a_rShot.m_bHeard = true;
    if (CKSound* pSound = GetListItem(m_pFlyBySounds, a_rShot.m_ui8Index))
    {
        pSound->AttachToNode(a_rShot.m_pNode);
        pSound->Play();
    }
}
