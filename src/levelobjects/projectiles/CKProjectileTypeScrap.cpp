#include "levelobjects/projectiles/CKProjectileTypeScrap.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKProjectileTypeScrap> s_Descriptor;

void CKProjectileTypeScrap::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fGravity, m_fBounce, m_fLifetimeBase, m_fSpinRate, m_fGroundOffset, m_fLifetimeRange, m_fFadeTime,
                 m_fDrag, m_fScaleMin, m_fScaleMax);
    TransferNodes(a_rIo);
    a_rIo.Fields(m_pEndParticles, m_pFlightParticles);
}

void CKProjectileTypeScrap::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_afLifetimes.assign(m_aProjectiles.size(), 0.0f);
}

bool CKProjectileTypeScrap::Launch(const CKProjectileLaunch& a_rLaunch)
{
    CKProjectile* pShot = Begin(a_rLaunch);
    if (!pShot)
        return false;
    m_afLifetimes[pShot->m_ui8Index] = RandAround(m_fLifetimeBase, m_fLifetimeRange);
    CNode& rNode = *pShot->m_pNode;
    const f32 scale = m_fScaleMin + RandFraction() * (m_fScaleMax - m_fScaleMin);
    if (scale != 1.0f)
        rNode.ScaleLocalXYZ(scale, scale, scale);
    if (m_ui32Flags & k_RandomTurn)
        TurnAtRandom(*pShot);
    if (m_ui32Flags & k_Fades)
        SetChildrenAlpha(&rNode, 255);
    return true;
}

void CKProjectileTypeScrap::UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds)
{
    constexpr f32 k_fHundredth = 0.01f;
    a_rShot.m_vPrevious = a_rShot.m_vPosition;
    Fly(a_rShot, m_fGravity, m_fDrag * k_fHundredth, a_fSeconds);
    a_rShot.m_fAge += a_fSeconds;
    if (m_ui32Flags & k_FlightParticles && m_pFlightParticles)
        m_pFlightParticles->AddTrailParticle(a_rShot.m_vPosition);
}

void CKProjectileTypeScrap::UpdateMovement(CKProjectile& a_rShot, f32)
{
    if (!(m_ui32Flags & k_MeetsGround))
        return;
    if (m_ui32Flags & k_Bounces)
        return BounceOnGround(a_rShot);
    FindGround(a_rShot, m_fGroundOffset, 0);
    if (a_rShot.m_Ground.m_ui32Status != CKGroundHit::k_Below)
        a_rShot.m_eState = CKProjectile::k_Over;
}

// Where there is no ground it turns back once.
void CKProjectileTypeScrap::BounceOnGround(CKProjectile& a_rShot)
{
    const u32 before = a_rShot.m_Ground.m_ui32Status;
    FindGround(a_rShot, m_fGroundOffset, 0);
    const u32 now = a_rShot.m_Ground.m_ui32Status;
    if (now == CKGroundHit::k_Below)
        return;
    const CKVector3 vVelocity = a_rShot.GetVelocity();
    if (now == CKGroundHit::k_AboveWithin1)
    {
        CKVector3 vNormal;
        a_rShot.m_Ground.GetWorldNormal(vNormal);
        a_rShot.m_vPosition += vNormal * (a_rShot.m_Ground.m_fDistance * vNormal.y * (1.0f + m_fBounce));
        if (const f32 into = DotVector3(vVelocity, vNormal); into < 0.0f)
            a_rShot.SetVelocity(vVelocity - vNormal * ((1.0f + m_fBounce) * into));
        return;
    }
    a_rShot.SetVelocity({-m_fBounce * vVelocity.x, vVelocity.y, -m_fBounce * vVelocity.z});
    if (before == CKGroundHit::k_AboveWithin2 || before == CKGroundHit::k_None)
        a_rShot.m_eState = CKProjectile::k_Over;
    else
        a_rShot.m_vPosition = a_rShot.m_vPrevious;
}

void CKProjectileTypeScrap::UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds)
{
    constexpr f32 k_fShrinks = 0.99f;
    CNode& rNode = *a_rShot.m_pNode;
    const f32 life = m_afLifetimes[a_rShot.m_ui8Index];
    const f32 age = std::min(a_rShot.m_fAge, life);
    if (m_ui32Flags & k_Shrinks && life > 0.0f)
    {
        const f32 size =
            (1.0f - k_fShrinks * age / life) / (1.0f - k_fShrinks * std::max(a_rShot.m_fAge - a_fSeconds, 0.0f) / life);
        rNode.ScaleLocalXYZ(size, size, size);
    }
    if (m_ui32Flags & k_Spins)
    {
        CKVector3 vAxis = CrossVector3(k_vWorldUp, FlattenXZ(a_rShot.m_vDirection));
        if (NormalizeVector3(vAxis) == 0.0f)
        {
            vAxis = rNode.m_Frame.m_Modelling.right;
            NormalizeVector3(vAxis);
        }
        rNode.RotateInPlace(vAxis, a_fSeconds * m_fSpinRate * k_fRadiansToDegrees);
    }
    rNode.SetPosition(a_rShot.m_vPosition);
    if (m_ui32Flags & k_Fades)
        FadeOut(a_rShot, life, m_fFadeTime);
}

bool CKProjectileTypeScrap::IsFinished(const CKProjectile& a_rShot) const
{
    return Super::IsFinished(a_rShot) || a_rShot.m_fAge > m_afLifetimes[a_rShot.m_ui8Index];
}

void CKProjectileTypeScrap::Remove(CKProjectile& a_rShot)
{
    if (m_ui32Flags & k_EndParticle && m_pEndParticles)
        m_pEndParticles->StartBurst(a_rShot.m_vPosition);
    Stop(a_rShot);
}
