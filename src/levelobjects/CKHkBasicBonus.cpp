#include "levelobjects/CKHkBasicBonus.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKGrpBonusPool.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkBasicBonus> s_Descriptor;

static constexpr f32 k_fGravity = 12.0f;

using Motion = CKBonusCpnt::Motion;

void CKHkBonusBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Unused<CKHkBonusBase*>(); // the next one in a list of the pool, which makes its lists anew
}

void CKHkBasicBonus::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPool, m_pData, m_pCollector, m_fLifetime, m_fHeight, m_fAge, m_fPickupDelay, m_vVelocity);
}

bool CKHkBasicBonus::IsHidden() const
{
    return m_pNode->IsHidden();
}

CKVector3 CKHkBasicBonus::GetPlace() const
{
    if (!m_bOnMovingGround)
        return m_pNode->GetPosition();
    m_pNode->UpdateWorldMatrix();
    return m_pNode->GetWorldPosition();
}

// --- Into the world and out of it

void CKHkBasicBonus::Begin(const CKVector3& a_vPlace, f32 a_fLifetime, f32 a_fPickupDelay)
{
    LeaveGround();
    m_pCollector = nullptr;
    m_Beacon.Clear();
    m_fLifetime = a_fLifetime;
    m_fPickupDelay = a_fPickupDelay;
    m_fAge = 0.0f;
    m_fHeight = m_pData->m_fHeightOffset;
    m_vVelocity = {};
    m_eMotion = m_pData->m_Modes.m_eMotion;
    m_pNode->SetPosition(a_vPlace + k_vWorldUp * m_pData->m_fHeightOffset);
    m_pNode->SetHidden(false);
}

void CKHkBasicBonus::PlaceAtBeacon(const CKVector3& a_vBeacon)
{
    Begin(a_vBeacon, -1.0f, -1.0f);
}

void CKHkBasicBonus::Spawn(const CKVector3& a_vPlace, f32 a_fLifetime)
{
    constexpr f32 k_fOnItsWay = 0.3f;
    Begin(a_vPlace, a_fLifetime, k_fOnItsWay);
}

void CKHkBasicBonus::Hide()
{
    m_pNode->SetHidden(true);
    LeaveGround();
}

void CKHkBasicBonus::ResetBonus()
{
    if (m_bOnMovingGround)
        Hide();
}

void CKHkBasicBonus::LeaveGround()
{
    if (std::exchange(m_bOnMovingGround, false))
        Pages().m_pSceneRoot->AddChildKeepWorld(*m_pNode);
}

void CKHkBasicBonus::PlayCollectEffect()
{
    m_pPool->ShowVanishing(GetPlace());
    Hide();
}

// --- Thrown

void CKHkBasicBonus::Stay(Motion a_eMotion, const CKVector3& a_vVelocity)
{
    m_eMotion = a_eMotion;
    m_vVelocity = a_vVelocity;
}

void CKHkBasicBonus::Launch(const CKVector3& a_vLaunch, const CKGroundHit* a_pGround)
{
    constexpr CKCollisionFilter k_Ground = {.m_fTolerance1 = 2.0f, .m_fTolerance2 = 2.0f};
    const CKVector3 vStart = GetPlace();
    const CKVector3 vTarget = vStart + CKVector3{a_vLaunch.x, 0.0f, a_vLaunch.z};
    CKVector3 vLaunch = a_vLaunch;
    CKGroundHit ground;
    if (a_pGround)
        ground = *a_pGround;
    else
        Pages().m_pSrvCollision->FindGroundBelowPoints(k_Ground, &ground, &vTarget, 1);
    if (ground.m_ui32Status == CKGroundHit::k_None || !m_pPool->AcceptsGround(ground.m_pMesh))
    {
        Pages().m_pSrvCollision->FindGroundBelowPoints(k_Ground, &ground, &vStart, 1);
        vLaunch = {0.0f, a_vLaunch.y, 0.0f};
        if (ground.m_ui32Status != CKGroundHit::k_Below || !m_pPool->AcceptsGround(ground.m_pMesh))
        {
            m_fHeight = m_fPickupDelay = 0.0f;
            return Stay(Motion::Bob, {});
        }
    }
    const bool bMoving = IsA<CDynamicGround>(ground.m_pMesh);
    if (bMoving && (ground.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_CarriesNothing))
    {
        m_fHeight = m_fPickupDelay = 0.0f;
        return Stay(Motion::Fling, a_vLaunch);
    }

    CKVector3 vGround;
    ground.GetWorldPoint(vGround);
    m_fHeight = vStart.y - vGround.y;
    const f32 drop = std::max(m_fHeight - std::min(m_fHeight, m_pData->GetHover()), 0.0f);
    const f32 root = std::sqrt(2.0f * k_fGravity * drop + vLaunch.y * vLaunch.y);
    const f32 time = std::max((root + vLaunch.y) / k_fGravity, 0.1f);
    Stay(Motion::Hop, {vLaunch.x / time, vLaunch.y, vLaunch.z / time});
    if (auto* pCarrier = bMoving ? CastTo<CSGBranch>(ground.m_pMesh->m_pReferenceNode) : nullptr)
    {
        pCarrier->UpdateWorldMatrix();
        CKMatrix toCarrier;
        InvertMatrix(toCarrier, pCarrier->GetWorldMatrix());
        m_vVelocity = TransformVector(toCarrier, m_vVelocity);
        pCarrier->AddChildKeepWorld(*m_pNode);
        m_bOnMovingGround = true;
    }
}

// Gravity is exact, however long the frame is: every hop is as high, and lands where the throw was meant to.
CKVector3 CKHkBasicBonus::Hop(CKVector3 a_vPlace, f32 a_fSeconds)
{
    constexpr u32 k_ui32MostHops = 4; // in a frame; one without height would never end
    for (u32 i = 0; i < k_ui32MostHops && a_fSeconds > 0.0f; ++i)
    {
        const f32 above = m_fHeight - m_pData->GetHover();
        const f32 root = std::sqrt(std::max(m_vVelocity.y * m_vVelocity.y + 2.0f * k_fGravity * above, 0.0f));
        const f32 untilLanding = std::max((m_vVelocity.y + root) / k_fGravity, 0.0f);
        const f32 step = std::min(a_fSeconds, untilLanding);
        const f32 climb = (m_vVelocity.y - 0.5f * k_fGravity * step) * step;
        a_vPlace += CKVector3{m_vVelocity.x * step, climb, m_vVelocity.z * step};
        m_fHeight += climb;
        m_vVelocity.y -= k_fGravity * step;
        a_fSeconds -= step;
        if (step == untilLanding)
            m_vVelocity = {0.0f, m_pData->m_fRiseSpeed, 0.0f};
    }
    return a_vPlace;
}

// False: it has left the land.
bool CKHkBasicBonus::Fling(CKVector3& a_rvPlace, f32 a_fSeconds)
{
    constexpr f32 k_fFall = 2.0f * k_fGravity, k_fBounce = 0.5f;
    constexpr CKCollisionFilter k_Ground = {.m_fTolerance2 = 2.0f};
    const CKVector3 vFrom = a_rvPlace;
    a_rvPlace += (m_vVelocity - k_vWorldUp * (0.5f * k_fFall * a_fSeconds)) * a_fSeconds;
    m_vVelocity.y -= k_fFall * a_fSeconds;
    CKGroundHit ground;
    Pages().m_pSrvCollision->FindGroundBelowPoints(k_Ground, &ground, &a_rvPlace, 1);
    if (ground.m_ui32Status != CKGroundHit::k_Below && ground.m_ui32Status != CKGroundHit::k_AboveWithin2)
        return false;
    const bool bMoving = IsA<CDynamicGround>(ground.m_pMesh);
    CKEdgeHit edge;
    if (ground.m_ui32Status == CKGroundHit::k_AboveWithin2 && (bMoving || vFrom.y < ground.m_vPoint.y))
    {
        if (!Pages().m_pSrvCollision->CastSegmentAgainstEdges(vFrom, a_rvPlace - vFrom, 0.0f, 0.0f, edge))
            return bMoving;
        m_vVelocity -= edge.m_vNormal * ((1.0f + k_fBounce) * DotVector3(edge.m_vNormal, m_vVelocity));
        a_rvPlace = vFrom;
        return true;
    }
    if (bMoving)
        return true;
    m_fHeight = a_rvPlace.y - ground.m_vPoint.y;
    if (m_fHeight > m_pData->GetHover())
        return true;
    a_rvPlace.y += m_pData->GetHover() - m_fHeight;
    m_fHeight = m_pData->GetHover();
    Stay(Motion::Hop, {0.0f, m_pData->m_fRiseSpeed, 0.0f});
    return true;
}

// --- From frame to frame

void CKHkBasicBonus::Step(const CKTimer& a_rTimer)
{
    if (m_pCollector || !m_pPool->IsFrozen())
        m_fAge += a_rTimer.FrameTime();
    if (m_pCollector)
        StepCollected(a_rTimer.FrameTime());
    else
        StepFree(a_rTimer.FrameTime());
    if (!IsHidden())
        m_pPool->AddTrail(GetPlace());
}

static CKMatrix MakeScale(f32 a_fScale)
{
    CKMatrix scale;
    ScaleMatrixAxes(scale, a_fScale);
    return scale;
}

void CKHkBasicBonus::SetPlace(const CKMatrix& a_rTurn, const CKVector3& a_vPlace)
{
    CKMatrix place = a_rTurn;
    SetMatrixPosition(place, a_vPlace);
    m_pNode->SetModellingMatrix(place);
}

CKMatrix CKHkBasicBonus::GetFreeTurn() const
{
    const CKBonusCpnt::Modes& rModes = m_pData->m_Modes;
    if (rModes.m_bShared)
        return m_pData->GetSharedMatrix();
    return rModes.m_eScaling == CKBonusCpnt::Scaling::Constant ? MakeScale(m_pData->m_fScale) : CKMatrix();
}

void CKHkBasicBonus::StepFree(f32 a_fSeconds)
{
    if (m_fLifetime > 0.0f && m_fAge >= m_fLifetime)
        return PlayCollectEffect();
    CKVector3 vPlace = m_pNode->GetPosition();
    if (m_eMotion == Motion::Bob)
    {
        const f32 height = m_pData->GetSharedMatrix().position.y;
        vPlace.y += height - std::exchange(m_fHeight, height);
    }
    else if (m_eMotion == Motion::Hop)
        vPlace = Hop(vPlace, a_fSeconds);
    else if (m_eMotion == Motion::Fling && !Fling(vPlace, a_fSeconds))
        return PlayCollectEffect();
    SetPlace(GetFreeTurn(), vPlace);
}

// --- Picked up

bool CKHkBasicBonus::Collect(CKHeroAccess& a_rCollector, const CKBeaconRef& a_rBeacon)
{
    if (m_fAge <= m_fPickupDelay)
        return false;
    LeaveGround();
    m_Beacon = a_rBeacon;
    FlyTo(k_vWorldUp * m_pData->m_fPopSpeed, a_rCollector);
    return true;
}

void CKHkBasicBonus::FlyTo(const CKVector3& a_vVelocity, CKHeroAccess& a_rCollector)
{
    m_pCollector = &a_rCollector;
    m_vVelocity = a_vVelocity;
    m_fAge = 0.0f;
}

CKMatrix CKHkBasicBonus::GetFlyingTurn() const
{
    const CKBonusCpnt::Modes& rModes = m_pData->m_Modes;
    CKMatrix turn;
    if (rModes.m_eFlight == CKBonusCpnt::Flight::Unchanged)
        turn = m_pNode->m_Frame.m_Modelling;
    else if (rModes.m_eFlight != CKBonusCpnt::Flight::Plain)
        turn = m_pData->GetSharedMatrix();
    else if (rModes.m_eScaling == CKBonusCpnt::Scaling::Constant)
        turn = MakeScale(m_pData->m_fScale);
    if (rModes.m_eFlight == CKBonusCpnt::Flight::SharedAndSpinning)
    {
        CKMatrix spin;
        RotateMatrixAboutUp(spin, m_pData->m_fSpinRate * m_fAge);
        ConcatMatrixAfter(turn, spin);
    }
    if (rModes.m_eScaling == CKBonusCpnt::Scaling::Grow && m_pData->m_fGrowTime > 0.0f &&
        rModes.m_eFlight != CKBonusCpnt::Flight::Unchanged)
        ScaleMatrixAxes(turn, 1.0f + (m_pData->m_fScale - 1.0f) * m_fAge / m_pData->m_fGrowTime);
    return turn;
}

void CKHkBasicBonus::StepCollected(f32 a_fSeconds)
{
    using Collection = CKBonusCpnt::Collection;
    const Collection eCollection = m_pData->m_Modes.m_eCollection;
    CKVector3 vPlace = m_pNode->GetPosition();
    bool bArrived = true;
    if (eCollection == Collection::Fly)
        bArrived = FlyOn(vPlace, a_fSeconds);
    else if (eCollection == Collection::Rise && m_fAge <= m_pData->m_fGrowTime)
    {
        vPlace.y += m_pData->m_fPopSpeed * a_fSeconds;
        bArrived = false;
    }
    SetPlace(GetFlyingTurn(), vPlace);
    if (bArrived)
        Arrive();
}

// True: it has reached him.
bool CKHkBasicBonus::FlyOn(CKVector3& a_rvPlace, f32 a_fSeconds)
{
    constexpr f32 k_fChest = 0.5f, k_fFramesPerSecond = 60.0f;
    const CKVector3 vWay = m_pCollector->GetPosition() + k_vWorldUp * k_fChest - a_rvPlace;
    const f32 distance = LengthVector3(vWay);
    const f32 speed = m_pData->m_fHomingAcceleration * m_fAge;
    if (distance <= speed * a_fSeconds)
        return true;
    const f32 kept = std::pow(std::clamp(1.0f - m_pData->m_fSteering, 0.0f, 1.0f), a_fSeconds * k_fFramesPerSecond);
    const CKVector3 vWanted = vWay * (speed / distance);
    m_vVelocity = vWanted + (m_vVelocity - vWanted) * kept;
    a_rvPlace += m_vVelocity * a_fSeconds;
    return false;
}

void CKHkBasicBonus::Arrive()
{
    using Collection = CKBonusCpnt::Collection;
    const CKBonusCpnt::Modes& rModes = m_pData->m_Modes;
    const bool bTravels = rModes.m_eCollection == Collection::Fly || rModes.m_eCollection == Collection::Rise;
    if (CKHeroAccess* pOther = bTravels ? m_pPool->RedirectCollector(*m_pCollector) : nullptr)
        return FlyTo(k_vWorldUp * m_pData->m_fPopSpeed, *pOther);
    m_pPool->OnCollected(*m_pCollector, *this);
    if (!rModes.m_bSoundAtPickup && rModes.m_eCollection != Collection::AtOnceSilently)
        m_pPool->CountPickupSound();
    PlayCollectEffect();
}
