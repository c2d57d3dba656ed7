// How a cable car and its doors move, and how it sways.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKYellowPages.h"
#include "fx/shadow/CKSrvShadow.h"
#include "levelobjects/CKHkTelepher.h"
#include "render/CKFlaggedPath.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKMarkerBeacon.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

// --- One speed for all that moves: never do two things at once

f32 CKHkTelepher::Accelerate(f32 a_fSpeed, f32 a_fRate, f32 a_fSeconds)
{
    m_Ramp.target = a_fSpeed;
    m_Ramp.speed = a_fRate;
    const f32 before = m_Ramp.current;
    return 0.5f * (before + ApproachValue(m_Ramp, a_fSeconds)) * a_fSeconds;
}

bool CKHkTelepher::Move(f32& a_rfValue, f32 a_fEnd, f32 a_fSpeed, f32 a_fRate, f32 a_fSeconds)
{
    m_Ramp.current = std::max(m_Ramp.current, 0.0f);
    a_rfValue = MoveTowards(a_rfValue, a_fEnd, Accelerate(a_fSpeed, a_fRate, a_fSeconds));
    if (a_rfValue != a_fEnd)
        return false;
    m_Ramp.current = 0.0f;
    return true;
}

constexpr f32 k_fLeafSpeed = 1000.0f, k_fLeafRate = 500.0f; // degrees

bool CKHkTelepher::SwingGate(f32 a_fEnd, f32 a_fSeconds)
{
    const bool bThere = Move(m_fGateAngle, a_fEnd, k_fLeafSpeed, k_fLeafRate, a_fSeconds);
    PlaceGate();
    return bThere;
}

bool CKHkTelepher::SwingDoor(f32 a_fEnd, f32 a_fSeconds)
{
    const bool bThere = Move(m_fDoorAngle, a_fEnd, k_fLeafSpeed, k_fLeafRate, a_fSeconds);
    PlaceDoor();
    return bThere;
}

bool CKHkTelepher::RollHome(f32 a_fSeconds)
{
    constexpr f32 k_fSpeed = 20.0f, k_fRate = 10.0f;
    return Move(m_fDistance, 0.0f, k_fSpeed, k_fRate, a_fSeconds);
}

static void PlaceLeaf(CNode* a_pNode, const CKMarkerBeacon* a_pPlace, f32 a_fAngle)
{
    if (!a_pNode)
        return;
    if (a_pPlace)
        a_pNode->SetModellingMatrix(a_pPlace->GetMatrix());
    else
        a_pNode->SetRotation(k_vWorldUp, 0.0f);
    a_pNode->RotateInPlace(k_vWorldUp, a_fAngle);
}

void CKHkTelepher::PlaceGate()
{
    PlaceLeaf(m_pGateNode, m_pGatePlace, m_fGateAngle);
}

void CKHkTelepher::PlaceDoor()
{
    PlaceLeaf(m_pDoorNode, m_pDoorPlace, m_fDoorAngle);
}

// --- On the cable

f32 CKHkTelepher::GetFirstFlag() const
{
    const std::vector<f32>& rFlags = m_pCable->m_aFlagDistances;
    return rFlags.empty() ? 0.0f : std::min(rFlags.front(), m_pCable->GetLength());
}

f32 CKHkTelepher::GetStationEnd() const
{
    constexpr f32 k_fBeyondFlag = 1.2f;
    return std::min(GetFirstFlag() + k_fBeyondFlag, m_pCable->GetLength());
}

void CKHkTelepher::AdvanceAlongCable(f32 a_fSeconds)
{
    m_fDistance += Accelerate(m_fTravelSpeed, m_fTravelAccel, a_fSeconds);
    BrakeAtEnd();
}

void CKHkTelepher::BrakeAtEnd()
{
    constexpr f32 k_fSlowest = 0.2f; // it does arrive
    const f32 length = m_pCable->GetLength();
    if (m_fDistance > length - m_fBrakeDistance)
        m_Ramp.current = std::max(m_fArrivalSpeed, k_fSlowest);
    if (m_fDistance < length)
        return;
    m_fDistance = length;
    m_Ramp.current = 0.0f;
}

void CKHkTelepher::PlaceAtStation()
{
    m_fDistance = m_fPrevDistance = 0.0f;
    m_Ramp.current = 0.0f;
    CKVector3 vPlace = m_pNode->GetPosition();
    m_pCable->EvaluateQuiet(vPlace, 0.0f, &m_vCableTangent);
    m_pNode->SetPosition(vPlace);
    m_pNode->AlignUpAxisWithRight(k_vWorldUp, m_vCableTangent);
    m_pNode->UpdateWorldMatrix();
    if (m_bInService)
        m_fGateAngle = 0.0f;
    m_fDoorAngle = 0.0f;
    PlaceGate();
    PlaceDoor();
    ResetSway();
}

// Only on its way the flags on the cable are passed.
void CKHkTelepher::UpdateCarPose(f32 a_fSeconds)
{
    const CKVector3 vFrom = m_pNode->GetPosition();
    CKVector3 vPlace = vFrom;
    const bool bTravels = GetState() == k_Travelling;
    if (bTravels)
        m_pCable->Evaluate(vPlace, m_fDistance, &m_vCableTangent);
    else
        m_pCable->EvaluateQuiet(vPlace, m_fDistance, &m_vCableTangent);
    if (bTravels && !CanMoveTo(vPlace))
    {
        m_fDistance = m_fPrevDistance;
        m_vCableTangent = m_pNode->GetWorldMatrix().at;
        vPlace = vFrom;
    }
    m_pNode->SetPosition(vPlace);

    m_UpSmoother.target = k_vWorldUp;
    if (m_fDistance > 0.0f)
    {
        Sway(vFrom, vPlace, a_fSeconds);
        m_UpSmoother.target = {vPlace.x - m_vSwayPoint.x, 1.0f, vPlace.z - m_vSwayPoint.y};
        NormalizeVector3(m_UpSmoother.target);
    }
    m_UpSmoother.Advance(a_fSeconds);
    NormalizeVector3(m_UpSmoother.current);
    m_HeadingSmoother.current = m_pNode->m_Frame.m_Modelling.at;
    m_HeadingSmoother.target = m_vCableTangent;
    CKVector3 vHeading = m_HeadingSmoother.Advance(a_fSeconds);
    NormalizeVector3(vHeading);
    m_pNode->AlignUpAxisWithRight(m_UpSmoother.current, vHeading);
    m_pNode->UpdateWorldMatrix();
}

// --- Sway. Second coordinates are z.

void CKHkTelepher::ResetSway()
{
    m_vSwayPoint = {m_pNode->GetPosition().x, m_pNode->GetPosition().z};
    m_vSwayVelocity = m_vSwayImpulse = {};
    m_UpSmoother = {k_vWorldUp, k_vWorldUp, m_fUpSmoothSpeed};
    const CKVector3 vHeading = m_pNode->m_Frame.m_Modelling.at;
    m_HeadingSmoother = {vHeading, vHeading, m_fHeadingSmoothSpeed};
}

// In short steps, so that it leans alike at any frame rate.
void CKHkTelepher::Sway(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fSeconds)
{
    constexpr f32 k_fLongestStep = 1.0f / 60.0f;
    const f32 stiffness = m_fSwayStiffness + (m_pRider ? m_fRiderStiffness : 0.0f);
    const CKVector2 vTravel = CKVector2{m_vCableTangent.x, m_vCableTangent.z} * m_Ramp.current;
    const f32 steps = std::max(std::ceil(a_fSeconds / k_fLongestStep), 1.0f), time = a_fSeconds / steps;
    for (f32 i = 1.0f; i <= steps; ++i)
    {
        const CKVector3 vOnCable = MixVector3(a_vFrom, a_vTo, i / steps);
        const CKVector2 vHere = {vOnCable.x, vOnCable.z};
        const CKVector2 vPush = (m_vSwayPoint - vHere) * stiffness - m_vSwayVelocity * m_fSwayDamping + m_vSwayImpulse;
        m_vSwayVelocity = m_vSwayVelocity + vPush * time;
        m_vSwayPoint = m_vSwayPoint + (m_vSwayVelocity + vTravel * m_fTravelDrag) * time;
        LimitSway(vHere);
    }
}

// At its limit it comes back, unless that is where the car goes.
void CKHkTelepher::LimitSway(const CKVector2& a_vHere)
{
    const CKVector2 vOff = a_vHere - m_vSwayPoint;
    const CKVector2 vKept = {Confine(vOff.x, -m_fSwayLimit, m_fSwayLimit),
                             Confine(vOff.y, -m_fSwayLimit, m_fSwayLimit)};
    if (vKept == vOff)
        return;
    m_vSwayPoint = a_vHere - vKept;
    const CKVector2 vTravel = CKVector2{m_vCableTangent.x, m_vCableTangent.z} * m_Ramp.current;
    const f32 length = LengthVector2(vOff);
    if (length <= 0.0f || DotVector2(vOff, m_vSwayVelocity) >= 0.0f || DotVector2(m_vSwayVelocity, vTravel) > 0.0f)
        return;
    const CKVector2 vNormal = vOff * (1.0f / length);
    m_vSwayVelocity = m_vSwayVelocity - vNormal * (2.0f * DotVector2(vNormal, m_vSwayVelocity));
}

// --- What is heard and seen of it

void CKHkTelepher::UpdateTravelSound() const
{
    constexpr f32 k_fIdle = 0.5f, k_fDeepest = 1.25f, k_fRise = 0.25f;
    CKSound* pSound = GetListItem(m_pSounds, k_TravelSound);
    if (!pSound)
        return;
    if (m_fPrevDistance == m_fDistance)
        return StopListSound(m_pSounds, k_TravelSound);
    const f32 share = m_fTravelSpeed > 0.0f ? std::min(std::abs(m_Ramp.current) / m_fTravelSpeed, 1.0f) : 1.0f;
    const f32 force = GetState() == k_Travelling ? share : k_fIdle;
    pSound->SetPitch(k_fDeepest + k_fRise * force);
    pSound->SetVolume(std::min(force * m_fSoundVolume, 1.0f));
    LoopListSound(m_pSounds, k_TravelSound);
}

// Not its own floor. Its flag alone is changed, since the lists of meshes are long.
bool CKHkTelepher::FindGround(const CKVector3& a_vFrom, const CKCollisionFilter& a_rFilter, CKGroundHit& a_rHit) const
{
    CCollisionMeshBase* pFloor = m_apMeshes[k_CarFloor];
    const u16 ui16Flags = pFloor ? pFloor->m_ui16Flags : 0;
    if (pFloor)
        pFloor->m_ui16Flags &= u16(~CCollisionMeshBase::k_Enabled);
    Pages().m_pSrvCollision->FindGroundBelowPoints(a_rFilter, &a_rHit, &a_vFrom, 1);
    if (pFloor)
        pFloor->m_ui16Flags = ui16Flags;
    return a_rHit.m_pMesh && a_rHit.m_ui32Status <= CKGroundHit::k_AboveWithin1;
}

void CKHkTelepher::UpdateShadow()
{
    constexpr CKCollisionFilter k_Filter = {.m_fTolerance1 = 1.0f, .m_fTolerance2 = -2.0f};
    if (!m_pShadow || !Pages().m_pSrvShadow)
        return;
    CKGroundHit hit;
    if (!FindGround(m_pNode->GetWorldPosition(), k_Filter, hit) ||
        hit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_NoShadow)
        return RemoveShadow();
    hit.GetWorldPoint(m_ShadowRecord.m_vPoint);
    hit.GetWorldNormal(m_ShadowRecord.m_vNormal);
    m_ShadowRecord.m_fHeight = hit.m_fDistance;
    Pages().m_pSrvShadow->AddCaster(m_pShadow, m_pNode, m_ShadowRecord);
}

void CKHkTelepher::RemoveShadow()
{
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->RemoveCaster(m_ShadowRecord);
}
