#include "levelobjects/projectiles/CKProjectileTypeBase.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "enemies/CKGrpEnemyBase.h"
#include "engine/CKSectorObjectBase.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "hero/CKHitRecords.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>
#include <utility>

void CKProjectileTypeBase::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsReading())
        m_ui8Capacity = static_cast<u8>(std::min<std::size_t>(m_aProjectiles.size(), 0xFF));
    a_rIo.Fields(m_ui8Capacity, m_ui32Flags);
}

void CKProjectileTypeBase::TransferNodes(CKBodyIo& a_rIo)
{
    a_rIo.Records(m_aProjectiles, m_ui8Capacity,
                  [](CKBodyIo& a_rIo, CKProjectile& a_rShot) { a_rIo.Fields(a_rShot.m_pNode); });
}

void CKProjectileTypeBase::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    m_LiveCount = 0;
    m_apRecords.clear();
    for (std::size_t i = 0; i < m_aProjectiles.size(); ++i)
        if (CKProjectile& rShot = m_aProjectiles[i]; rShot.m_pNode)
        {
            rShot.m_ui8Index = static_cast<u8>(i);
            rShot.m_pNode->SetHidden(true);
            m_apRecords.push_back(&rShot);
        }
}

void CKProjectileTypeBase::Unload()
{
    m_LiveCount = 0;
    m_apRecords.clear();
    m_aProjectiles.clear();
}

void CKProjectileTypeBase::Add(CNode& a_rNode)
{
    m_aProjectiles.emplace_back().m_pNode = &a_rNode;
}

i32 CKProjectileTypeBase::AnswerHit(const CKMessagePayload& a_rPayload, u32 a_ui32HitDefinition)
{
    auto* pHit = a_rPayload.GetRecord<CKHitQuery>();
    if (!pHit)
        return k_BadPayload;
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    const CKEnemyHitDefinition* pBlow =
        pEnemies ? pEnemies->GetHitDefinition(static_cast<i32>(a_ui32HitDefinition)) : nullptr;
    if (!pBlow)
        return k_NotHandled;
    pBlow->Describe(*pHit);
    if (pHit->m_pVolume)
        pHit->m_vSource = pHit->m_pVolume->GetWorldPosition();
    return k_Handled;
}

// --- From the launch to the end

CKProjectile* CKProjectileTypeBase::Begin(const CKProjectileLaunch& a_rLaunch)
{
    if (m_bClosed || m_LiveCount == m_apRecords.size())
        return nullptr;
    CKProjectile& rShot = *m_apRecords[m_LiveCount++];
    CNode& rNode = *rShot.m_pNode;
    rShot = {.m_pNode = &rNode,
             .m_ui8Index = rShot.m_ui8Index,
             .m_eState = CKProjectile::k_Flying,
             .m_pOwner = a_rLaunch.m_pOwner,
             .m_vPosition = a_rLaunch.m_vStart,
             .m_vPrevious = a_rLaunch.m_vStart,
             .m_vDirection = a_rLaunch.m_vDirection,
             .m_fSpeed = a_rLaunch.m_fSpeed,
             .m_fStartHeight = a_rLaunch.m_vStart.y};
    if (a_rLaunch.m_pMatrix)
        rNode.SetModellingMatrix(*a_rLaunch.m_pMatrix);
    else
        rNode.ResetMatrix();
    rNode.SetPosition(rShot.m_vPosition);
    rNode.SetHidden(false);
    return &rShot;
}

void CKProjectileTypeBase::Update(f32 a_fSeconds)
{
    for (std::size_t i = 0; i < m_LiveCount;)
    {
        CKProjectile& rShot = *m_apRecords[i];
        UpdateMotion(rShot, a_fSeconds);
        UpdateContacts(rShot);
        UpdateMovement(rShot, a_fSeconds);
        UpdateNode(rShot, a_fSeconds);
        if (IsFinished(rShot) || IsLost(rShot))
            Remove(rShot); // another one takes its place
        else
            ++i;
    }
}

// What has left the land would fall for ever.
bool CKProjectileTypeBase::IsLost(const CKProjectile& a_rShot) const
{
    constexpr f32 k_fDeepest = 60.0f, k_fLongest = 30.0f;
    return a_rShot.IsFlying() && (a_rShot.m_vPosition.y < a_rShot.m_fStartHeight - k_fDeepest ||
                                  (a_rShot.m_fAge > k_fLongest && !HasLifetime()));
}

void CKProjectileTypeBase::Stop(CKProjectile& a_rShot)
{
    a_rShot.m_eState = CKProjectile::k_Waiting;
    a_rShot.m_pNode->SetHidden(true);
    ReleaseSphere(a_rShot);
    const auto live = m_apRecords.begin() + static_cast<std::ptrdiff_t>(m_LiveCount);
    if (const auto place = std::find(m_apRecords.begin(), live, &a_rShot); place != live)
    {
        std::iter_swap(place, live - 1);
        --m_LiveCount;
    }
}

void CKProjectileTypeBase::StopAll()
{
    m_bClosed = true;
    while (m_LiveCount != 0)
        Stop(*m_apRecords.front());
    m_bClosed = false;
}

void CKProjectileTypeBase::ForgetSector(u32 a_ui32Sector)
{
    const auto goes = [=](const CKBaseObject* a_pObject)
    {
        const auto* pObject = CastTo<CKSectorObjectBase>(a_pObject);
        return pObject && pObject->m_ui32Sector == a_ui32Sector;
    };
    for (std::size_t i = 0; i < m_LiveCount; ++i)
    {
        CKProjectile& rShot = *m_apRecords[i];
        if (goes(rShot.m_Lock.m_pTarget))
            rShot.m_Lock = {};
        if (!goes(rShot.m_pOwner))
            continue;
        rShot.m_pOwner = nullptr;
        if (rShot.m_pSphere)
            rShot.m_pSphere->m_pOwner = this;
    }
}

// --- Flight, ground and walls

// Gravity is exact, however long the frame is.
void CKProjectileTypeBase::Fly(CKProjectile& a_rShot, f32 a_fGravity, f32 a_fDrag, f32 a_fSeconds)
{
    if (a_fDrag != 0.0f)
        a_rShot.m_fSpeed *= std::exp(-a_fDrag * a_fSeconds);
    const CKVector3 vBefore = a_rShot.GetVelocity();
    if (a_fGravity != 0.0f)
        a_rShot.SetVelocity(vBefore - k_vWorldUp * (a_fGravity * a_fSeconds));
    a_rShot.m_vPosition += (vBefore + a_rShot.GetVelocity()) * (0.5f * a_fSeconds);
}

CKVector3 CKProjectileTypeBase::GetVelocityTo(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget,
                                              f32 a_fGravity)
{
    constexpr f32 k_fFastest = 999.0f;
    const CKVector3 vWay = a_vTarget - a_rLaunch.m_vStart;
    const f32 distance = LengthVector3(FlattenXZ(vWay));
    if (distance == 0.0f || !(a_rLaunch.m_fSpeed > 0.0f))
        return k_vWorldUp * (vWay.y < 0.0f ? -a_rLaunch.m_fSpeed : a_rLaunch.m_fSpeed);
    const f32 time = distance / a_rLaunch.m_fSpeed;
    CKVector3 vVelocity = vWay * (1.0f / time) + k_vWorldUp * (0.5f * a_fGravity * time);
    const f32 speed = LengthVector3(vVelocity);
    return speed > k_fFastest ? vVelocity * (k_fFastest / speed) : vVelocity;
}

void CKProjectileTypeBase::FindGround(CKProjectile& a_rShot, f32 a_fOffset, u32 a_ui32Exclude)
{
    const f32 fall = std::max(a_rShot.m_vPrevious.y - a_rShot.m_vPosition.y, 0.0f);
    const CKCollisionFilter filter = {
        .m_fTolerance1 = fall + a_fOffset, .m_fTolerance2 = fall + 2.0f * a_fOffset, .m_ui32Exclude = a_ui32Exclude};
    const CKVector3 vPoint = a_rShot.m_vPosition - k_vWorldUp * a_fOffset;
    Pages().m_pSrvCollision->FindGroundBelowPoints(filter, &a_rShot.m_Ground, &vPoint, 1);
}

bool CKProjectileTypeBase::FindWall(const CKProjectile& a_rShot, f32 a_fRadius, Wall& a_rWall)
{
    const CKVector3 vMotion = a_rShot.m_vPosition - a_rShot.m_vPrevious;
    CKEdgeHit edge;
    if (!Pages().m_pSrvCollision->CastSegmentAgainstEdges(a_rShot.m_vPrevious, vMotion, a_fRadius, 0.0f, edge))
        return false;
    a_rWall = {a_rShot.m_vPrevious + vMotion * edge.m_fFraction,
               DotVector3(edge.m_vNormal, vMotion) > 0.0f ? -edge.m_vNormal : edge.m_vNormal};
    return true;
}

void CKProjectileTypeBase::Roll(const CKProjectile& a_rShot, f32 a_fRadius, f32 a_fSeconds)
{
    constexpr f32 k_fUpright = 0.99f;
    if (!(a_fRadius > 0.0f))
        return;
    CKVector3 vAxis = CrossVector3(k_vWorldUp, a_rShot.m_vDirection);
    if (std::abs(a_rShot.m_vDirection.y) > k_fUpright || NormalizeVector3(vAxis) == 0.0f)
        vAxis = {1.0f, 0.0f, 0.0f};
    a_rShot.m_pNode->RotateInPlace(vAxis, a_rShot.m_fSpeed / a_fRadius * a_fSeconds * k_fRadiansToDegrees);
}

void CKProjectileTypeBase::TurnAtRandom(const CKProjectile& a_rShot)
{
    for (const CKVector3& vAxis : {CKVector3{1, 0, 0}, CKVector3{0, 1, 0}, CKVector3{0, 0, 1}})
        a_rShot.m_pNode->RotateInPlace(vAxis, RandFraction() * 360.0f);
}

void CKProjectileTypeBase::PlayBlast(const CKProjectile& a_rShot, CKFxDataBase* a_pBlast, const CKVector3& a_vPlace,
                                     u8 a_ui8Kind, u16 a_ui16Mask)
{
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    auto* pBlast = pEffects ? pEffects->Take<CKExplosionNodeFx>(a_pBlast, this) : nullptr;
    if (!pBlast)
        return;
    pBlast->SetPosition(a_vPlace, this);
    pBlast->SetVolumeOwner(a_rShot.m_pOwner ? a_rShot.m_pOwner : this, this);
    pBlast->SetVolumeKind(a_ui8Kind, this);
    pBlast->SetVolumeMask(a_ui16Mask, this);
    pBlast->Start(this);
    pBlast->Release(this);
}

void CKProjectileTypeBase::FadeOut(const CKProjectile& a_rShot, f32 a_fLifetime, f32 a_fFadeTime)
{
    const f32 left = a_fLifetime - a_rShot.m_fAge;
    if (left < a_fFadeTime)
        SetChildrenAlpha(a_rShot.m_pNode, static_cast<u8>(std::clamp(left / a_fFadeTime, 0.0f, 1.0f) * 255.0f));
}

// --- Hitting

void CKProjectileTypeBase::TakeSphere(CKProjectile& a_rShot, const Sphere& a_rSphere)
{
    constexpr f32 k_fLeastRadius = 0.001f;
    a_rShot.m_pSphere = Pages().m_pSrvCollision->TakeProjectileSphere();
    if (!a_rShot.m_pSphere)
        return;
    CKDynBSphereProjectile& rVolume = *a_rShot.m_pSphere;
    a_rShot.m_pNode->AddChild(rVolume);
    rVolume.ResetMatrix();
    rVolume.UpdateWorldMatrix();
    rVolume.ResetMotion();
    rVolume.m_fRadius = a_rSphere.m_fRadius > 0.0f ? a_rSphere.m_fRadius : k_fLeastRadius;
    rVolume.m_pOwner = a_rShot.m_pOwner ? a_rShot.m_pOwner : this;
    rVolume.m_ui8VolumeKind = a_rSphere.m_ui8Kind;
    rVolume.m_ui16VolumeMask = a_rSphere.m_ui16Mask;
    rVolume.m_ui32Runtime = a_rSphere.m_ui32Attack;
    rVolume.m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
}

void CKProjectileTypeBase::ReleaseSphere(CKProjectile& a_rShot)
{
    CKDynBSphereProjectile* pSphere = std::exchange(a_rShot.m_pSphere, nullptr);
    if (!pSphere)
        return;
    if (pSphere->m_pParent)
        pSphere->m_pParent->RemoveChild(*pSphere);
    Pages().m_pSrvCollision->ReleaseProjectileSphere(pSphere);
}

void CKProjectileTypeBase::StopHitting(CKProjectile& a_rShot)
{
    if (a_rShot.m_pSphere)
        a_rShot.m_pSphere->m_ui8VolumeFlags &= static_cast<u8>(~CKBoundingVolumeBase::k_Target);
}

bool CKProjectileTypeBase::FliesInto(const CKProjectile& a_rShot, const CKContactAccessorBase& a_rContact)
{
    return DotVector3(a_rShot.GetVelocity(), a_rContact.GetNormalFor(a_rShot.m_pSphere)) < 0.0f;
}

void CKProjectileTypeBase::BounceOff(CKProjectile& a_rShot, const CKContactAccessorBase& a_rContact, f32 a_fRadius,
                                     f32 a_fBounce)
{
    const CKVector3 vNormal = a_rContact.GetNormalFor(a_rShot.m_pSphere);
    a_rShot.m_vPosition = a_rContact.GetPoint() + vNormal * a_fRadius;
    a_rShot.m_pNode->SetPosition(a_rShot.m_vPosition);
    a_rShot.m_pSphere->UpdateWorldMatrix();
    a_rShot.m_pSphere->ResetMotion();
    const CKVector3 vVelocity = a_rShot.GetVelocity();
    a_rShot.SetVelocity((vVelocity - vNormal * (2.0f * DotVector3(vVelocity, vNormal))) * a_fBounce);
}
