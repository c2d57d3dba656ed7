#include "levelobjects/projectiles/CKBomb.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "fx/CKFxDataBase.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CNode.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKBomb> s_Descriptor;

void CKBomb::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fGravity, m_fBounce, m_fDrag, m_fRadius, m_fSpeedThreshold, m_fFuseTime);
    a_rIo.Unused<f32>();
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_apFuseParticles, m_pSpeedParticles, m_pExplosionFx, m_pShadow);
    TransferNodes(a_rIo);
    a_rIo.Fields(m_ui32HitDefinition);
}

void CKBomb::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_aFuses.assign(m_aProjectiles.size(), {});
}

void CKBomb::Unload()
{
    Super::Unload();
    m_pShadow = nullptr;
}

i32 CKBomb::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    return a_ui16Message == k_MsgGetHit ? AnswerHit(a_rPayload, m_ui32HitDefinition) : k_NotHandled;
}

CKProjectile* CKBomb::Throw(const CKProjectileLaunch& a_rLaunch)
{
    CKProjectile* pShot = Begin(a_rLaunch);
    if (!pShot)
        return nullptr;
    Fuse& rFuse = GetFuse(*pShot) = {};
    rFuse.m_Shadow.m_vPoint = pShot->m_vPosition;
    if (m_pShadow && Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->AddCaster(m_pShadow, pShot->m_pNode, rFuse.m_Shadow);
    TakeSphere(*pShot, {m_fRadius, VolumeKind::k_Enemy, 0, a_rLaunch.m_ui32Attack});
    return pShot;
}

bool CKBomb::LaunchWith(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget,
                        const CKVector3& a_vTargetVelocity, f32 a_fLead)
{
    CKProjectile* pShot = Throw(a_rLaunch);
    if (!pShot)
        return false;
    const f32 time = a_rLaunch.m_fSpeed > 0.0f ? DistanceXZ(a_vTarget, a_rLaunch.m_vStart) / a_rLaunch.m_fSpeed : 0.0f;
    pShot->SetVelocity(GetVelocityTo(a_rLaunch, a_vTarget + a_vTargetVelocity * (time * a_fLead), m_fGravity));
    return true;
}

// --- From frame to frame

void CKBomb::UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds)
{
    a_rShot.m_vPrevious = a_rShot.m_vPosition;
    if (a_rShot.m_fSpeed > k_fAtRest)
        Fly(a_rShot, m_fGravity, m_fDrag, a_fSeconds);
    if (a_rShot.m_fSpeed > m_fSpeedThreshold && m_pSpeedParticles)
        m_pSpeedParticles->AddTrailParticle(a_rShot.m_vPosition);
    PlaceShadow(a_rShot);
    if (GetFuse(a_rShot).m_bBurns)
        Burn(a_rShot, a_fSeconds);
}

void CKBomb::PlaceShadow(const CKProjectile& a_rShot)
{
    CKShadowCasterInfo& rShadow = GetFuse(a_rShot).m_Shadow;
    const CKGroundHit& rGround = a_rShot.m_Ground;
    if (rGround.m_ui32Status == CKGroundHit::k_AboveWithin2 || rGround.m_ui32Status == CKGroundHit::k_None)
    {
        rShadow.m_vPoint = a_rShot.m_vPosition;
        rShadow.m_vNormal = k_vWorldUp;
    }
    else
    {
        rGround.GetWorldPoint(rShadow.m_vPoint);
        rGround.GetWorldNormal(rShadow.m_vNormal);
    }
    rShadow.m_fHeight = rGround.m_fDistance;
}

void CKBomb::Burn(CKProjectile& a_rShot, f32 a_fSeconds)
{
    f32& rfAge = GetFuse(a_rShot).m_fAge;
    if (rfAge > m_fFuseTime)
        return Explode(a_rShot);
    const f32 quarter = m_fFuseTime > 0.0f ? 4.0f * rfAge / m_fFuseTime : 0.0f;
    if (CParticlesNodeFx* pFuse = m_apFuseParticles[std::min<std::size_t>(static_cast<std::size_t>(quarter), 3)])
        pFuse->AddTrailParticle(a_rShot.m_vPosition);
    rfAge += a_fSeconds;
}

void CKBomb::Explode(CKProjectile& a_rShot)
{
    ReleaseSphere(a_rShot);
    a_rShot.m_eState = CKProjectile::k_Over;
    PlayBlast(a_rShot, m_pExplosionFx, a_rShot.m_vPosition - k_vWorldUp * m_fRadius, VolumeKind::k_Thing,
              VolumeMask::k_Presses | VolumeMask::k_Shoves | VolumeMask::k_HurtsHeroes);
}

void CKBomb::UpdateContacts(CKProjectile& a_rShot)
{
    for (CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(a_rShot.m_pSphere))
    {
        if (!pContact->IsActive())
            continue;
        pContact->Acknowledge();
        const u8 ui8Kind = pContact->GetOther(a_rShot.m_pSphere)->m_ui8VolumeKind;
        if (ui8Kind == VolumeKind::k_Thing && m_ui32Flags & k_ui32ExplodesAtThings)
            return Explode(a_rShot);
        if (ui8Kind == VolumeKind::k_Thing || ui8Kind == VolumeKind::k_Hero)
            MeetTarget(a_rShot, *pContact);
    }
}

void CKBomb::MeetTarget(CKProjectile& a_rShot, const CKContactAccessorBase& a_rContact)
{
    constexpr f32 k_fKick = 10.0f, k_fNearlyStill = 2.0f;
    GetFuse(a_rShot).m_bBurns = true;
    const CKVector3 vVelocity = a_rShot.GetVelocity();
    if (!FliesInto(a_rShot, a_rContact) && a_rShot.m_fSpeed >= k_fAtRest)
        return; // it is on its way out
    BounceOff(a_rShot, a_rContact, m_fRadius, m_fBounce);
    const auto* pHero = CastTo<CKHeroAccess>(a_rContact.GetOther(a_rShot.m_pSphere)->m_pOwner);
    if (!pHero || !pHero->IsControlled())
        return;
    CKVector3 vWay = FlattenXZ(a_rContact.GetNormalFor(a_rShot.m_pSphere));
    NormalizeVector3(vWay);
    vWay += k_vWorldUp;
    NormalizeVector3(vWay);
    const f32 speed = LengthVector3(vVelocity);
    a_rShot.SetVelocity(vWay * (speed < k_fNearlyStill ? k_fKick : speed * m_fBounce)); // away from his feet
}

void CKBomb::UpdateMovement(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (a_rShot.m_eState == CKProjectile::k_Over)
        return;
    FindGround(a_rShot, m_fRadius, 0);
    const CKGroundHit& rGround = a_rShot.m_Ground;
    Wall wall;
    if (rGround.m_ui32Status == CKGroundHit::k_AboveWithin1)
    {
        CKVector3 vGround, vNormal;
        rGround.GetWorldPoint(vGround);
        rGround.GetWorldNormal(vNormal);
        if (a_rShot.m_fSpeed > k_fAtRest)
            Bounce(a_rShot, vNormal, rGround.m_fDistance * vNormal.y);
        // What gravity adds in a long frame would let it tremble for ever.
        if (a_rShot.m_fSpeed > std::max(k_fAtRest, 2.0f * m_fGravity * a_fSeconds))
            return;
        a_rShot.m_vPosition = vGround + k_vWorldUp * m_fRadius;
        a_rShot.m_fSpeed = 0.0f;
    }
    else if (FindWall(a_rShot, m_fRadius, wall))
        Bounce(a_rShot, wall.m_vNormal, DotVector3(wall.m_vPlace - a_rShot.m_vPosition, wall.m_vNormal));
    else if (rGround.m_ui32Status != CKGroundHit::k_Below)
        a_rShot.m_eState = CKProjectile::k_Over;
}

void CKBomb::Bounce(CKProjectile& a_rShot, const CKVector3& a_vNormal, f32 a_fDepth)
{
    GetFuse(a_rShot).m_bBurns = true;
    a_rShot.m_vPosition += a_vNormal * (a_fDepth * (1.0f + m_fBounce));
    if (DotVector3(a_rShot.m_vDirection, a_vNormal) >= 0.0f) // it has been kicked
        return;
    a_rShot.m_vDirection -= a_vNormal * ((1.0f + m_fBounce) * DotVector3(a_rShot.m_vDirection, a_vNormal));
    NormalizeVector3(a_rShot.m_vDirection);
    a_rShot.m_fSpeed *= m_fBounce;
}

void CKBomb::UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds)
{
    if (a_rShot.m_fSpeed > k_fAtRest)
        Roll(a_rShot, m_fRadius, a_fSeconds);
    else
        Right(a_rShot, a_fSeconds);
    a_rShot.m_pNode->SetPosition(a_rShot.m_vPosition);
}

// Its fuse comes up again.
void CKBomb::Right(CKProjectile& a_rShot, f32 a_fSeconds) const
{
    constexpr f32 k_fRate = 5.0f;
    const CKMatrix place = a_rShot.m_pNode->m_Frame.m_Modelling;
    const f32 step = k_fRate * a_fSeconds;
    CKVector3 vUp = place.up;
    if (vUp.y >= 1.0f)
        return;
    vUp.y = std::min(vUp.y + step, 1.0f);
    if (vUp.y > 0.0f)
        for (f32* pfAside : {&vUp.x, &vUp.z})
            *pfAside = std::copysign(std::max(std::abs(*pfAside) - step, 0.0f), *pfAside);
    if (NormalizeVector3(vUp) != 0.0f)
        a_rShot.m_pNode->AlignUpAxisWithAt(vUp, place.right);
}

void CKBomb::Stop(CKProjectile& a_rShot)
{
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->RemoveCaster(GetFuse(a_rShot).m_Shadow);
    Super::Stop(a_rShot);
}
