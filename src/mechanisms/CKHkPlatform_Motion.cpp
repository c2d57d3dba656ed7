#include "mechanisms/CKHkPlatform.h"

#include "core/CKBits.h"
#include "core/CKQuaternion.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CKSplineBase.h"
#include "render/CNode.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

// How much of the way to a goal lies behind after some seconds, at any frame rate.
static f32 GetShare(f32 a_fRate, f32 a_fSeconds)
{
    return 1.0f - std::exp(-std::max(a_fRate, 0.0f) * a_fSeconds);
}

void CKHkPlatform::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return;
    const f32 seconds = a_rTimer.FrameTime();
    if (m_ui32Flags & k_HoldsFollowers)
        CarryFollowers(seconds);
    if (m_eMode == Mode::Stopped && !Tilts())
        return BlockCells(true);

    BlockCells(false);
    Travel(seconds);
    PlayLoop(k_Moves, m_eMode != Mode::Stopped && m_fWaitTime <= 0.0f); // also when it was left, or told, under way
    const CKVector3 vWay = PlaceOnWay();
    if (m_ui32Flags & k_TurnsAlongPath)
    {
        SlerpQuat(m_qOrientation, m_qOrientation, GetOrientationAlong(vWay), GetShare(m_fTurnRate, seconds));
        NormalizeQuat(m_qOrientation);
    }
    if (Tilts())
        Tilt(seconds);
    PoseNode();
    PlaceMeshes();
    BlockCells(true);
}

// --- Along its way

// In steps so short that it takes equally long at any frame rate.
void CKHkPlatform::Travel(f32 a_fSeconds)
{
    constexpr f32 k_fStep = 0.005f;
    for (f32 left = a_fSeconds; left > 0.0f && m_eMode != Mode::Stopped;)
    {
        const bool bWaits = m_fWaitTime > 0.0f;
        const f32 step = std::min(left, bWaits ? m_fWaitTime : k_fStep);
        left -= step;
        if (bWaits)
        {
            m_fWaitTime -= step;
            if (m_fWaitTime <= 0.0f)
                PlayStart();
            continue;
        }
        m_fDistance += step * GetRamp() * (m_bBackward ? -m_fBackwardSpeed : m_fForwardSpeed);
        if (m_bBackward ? !IsAtStart() : !IsAtEnd())
            continue;
        m_bBackward ? OnStart() : OnEnd();
        if (m_fWaitTime <= 0.0f)
            return; // one end a frame, however short the way
    }
}

f32 CKHkPlatform::GetRamp() const
{
    constexpr f32 k_fSlowest = 0.1f; // or it never got there
    f32 ramp = 1.0f;
    if (m_fDistance < m_fAccelDistance)
        ramp = m_fDistance / m_fAccelDistance;
    else if (m_fLength - m_fDistance < m_fBrakeDistance)
        ramp = (m_fLength - m_fDistance) / m_fBrakeDistance;
    return std::clamp(ramp, k_fSlowest, 1.0f);
}

void CKHkPlatform::OnStart()
{
    m_fDistance = 0.0f;
    if (m_eMode == Mode::BackAndForth)
    {
        PlayStop();
        m_bBackward = false;
        m_fWaitTime = m_fEndPause;
    }
    else
        Halt();
    m_StartEvents.Send(this);
}

void CKHkPlatform::OnEnd()
{
    m_fDistance = m_fLength;
    if (m_eMode == Mode::ToEnd)
        Halt();
    else
    {
        m_fWaitTime = m_fEndPause;
        if (m_eMode == Mode::Loop)
            PlaceAt(0.0f);
        else
        {
            PlayStop();
            m_bBackward = true;
        }
    }
    m_EndEvents.Send(this);
}

// At once, and turned as it will be there.
void CKHkPlatform::PlaceAt(f32 a_fDistance)
{
    BlockCells(false);
    m_fDistance = a_fDistance;
    const CKVector3 vWay = PlaceOnWay();
    if (m_ui32Flags & k_TurnsAlongPath)
        m_qOrientation = GetOrientationAlong(vWay);
    if (IsDormant() || !m_pNode)
        return;
    PoseNode();
    PlaceMeshes();
    BlockCells(true);
}

// Answers where the way leads from there.
CKVector3 CKHkPlatform::PlaceOnWay()
{
    CKVector3 vWay = m_vTravel;
    if (m_ui32Flags & k_HasPath && m_pPath)
        m_vPosition = m_pPath->GetPointAt(m_fDistance, &vWay);
    else
        m_vPosition = m_vStart + m_vTravel * (m_fLength > 0.0f ? m_fDistance / m_fLength : 0.0f);
    m_vPosition += m_vOffset;
    if (m_ui32Flags & k_FollowsGround && !IsDormant())
        Float();
    return vWay;
}

// On water or on land, but not on itself. All its meshes are enabled while its sector is there.
void CKHkPlatform::Float()
{
    constexpr CKCollisionFilter k_Filter = {1.0f, 0.5f};
    CKGroundHit hit;
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        pMesh->m_ui16Flags &= u16(~CCollisionMeshBase::k_Enabled);
    Pages().m_pSrvCollision->FindGroundBelowPoints(k_Filter, &hit, &m_vPosition, 1);
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        pMesh->m_ui16Flags |= CCollisionMeshBase::k_Enabled;
    if (hit.m_ui32Status > CKGroundHit::k_AboveWithin1 || IsA<CDynamicGround>(hit.m_pMesh))
        return;
    m_vPosition.y = hit.m_vPoint.y;
    if (hit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_Water)
        m_vPosition.y = std::max(m_vPosition.y, hit.m_pMesh->m_fSurfaceHeight);
}

CKQuaternion CKHkPlatform::GetOrientationAlong(const CKVector3& a_vWay) const
{
    CKMatrix frame;
    CKVector3 vAt = m_ui32Flags & k_Pitches ? a_vWay : FlattenXZ(a_vWay);
    CKVector3 vRight = CrossVector3(k_vWorldUp, vAt);
    if (NormalizeVector3(vAt) == 0.0f || NormalizeVector3(vRight) == 0.0f)
        return m_qOrientation; // straight up or down
    SetMatrixRight(frame, vRight);
    SetMatrixUp(frame, CrossVector3(vAt, vRight));
    SetMatrixAtAxis(frame, vAt);
    CKQuaternion qAlong;
    QuatFromMatrix(qAlong, frame);
    return qAlong;
}

// --- Under the heroes' feet

void CKHkPlatform::Tilt(f32 a_fSeconds)
{
    constexpr f32 k_fQuiet = 0.06f; // it creaks while it tilts faster
    const CKQuaternion qBefore = m_qTilt;
    SlerpQuat(m_qTilt, m_qTilt, Weigh(), GetShare(m_fTiltRate, a_fSeconds));
    NormalizeQuat(m_qTilt);
    const f32 change = std::max({std::abs(m_qTilt.x - qBefore.x), std::abs(m_qTilt.y - qBefore.y),
                                 std::abs(m_qTilt.z - qBefore.z), std::abs(m_qTilt.w - qBefore.w)});
    PlayLoop(k_Creaks, change > k_fQuiet * a_fSeconds);
}

// Where their weight would turn it to.
CKQuaternion CKHkPlatform::Weigh() const
{
    constexpr f32 k_fWetWeight = 0.95f;
    CKQuaternion qTilt;
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes || m_apMeshes.empty())
        return qTilt;
    const CKMatrix& rPose = m_pNode->m_Frame.m_Modelling;
    const bool bOwnAxes = m_ui32Flags & k_OwnAxes;
    const CKVector3 vA = bOwnAxes ? rPose.at : CKVector3{0, 0, 1}, vB = bOwnAxes ? rPose.right : CKVector3{1, 0, 0};
    f32 alongA = 0.0f, alongB = 0.0f;
    for (const CKHeroAccess* pHero : pHeroes->GetAllHeroes())
    {
        if (pHero->GetStandingObject() != m_apMeshes.front() || pHero->IsClimbing() ||
            (m_ui32Flags & k_OnlyPlayersTilt && !pHero->IsControlled()))
            continue;
        const CKVector3 vHero = pHero->GetPosition();
        f32 weight = 1.0f;
        if (const f32 depth = m_apMeshes.front()->m_fSurfaceHeight - vHero.y; pHero->IsInWater())
            weight = (1.0f - depth / std::max(pHero->GetStepHeight(), 0.1f)) * k_fWetWeight;
        alongA += weight * DotVector3(FlattenXZ(vHero - m_vPosition), FlattenXZ(vA));
        alongB -= weight * DotVector3(FlattenXZ(vHero - m_vPosition), FlattenXZ(vB));
    }
    const auto limit = [](f32 a_fAngle, f32 a_fLimit) { return std::max(std::min(a_fAngle, a_fLimit), -a_fLimit); };
    if (m_ui32Flags & k_TiltsAboutB)
        RotateQuat(qTilt, vB, limit(alongA * m_fTiltFactorB, m_fTiltLimitB));
    if (m_ui32Flags & k_TiltsAboutA)
        RotateQuat(qTilt, vA, limit(alongB * m_fTiltFactorA, m_fTiltLimitA));
    return qTilt;
}

// They stay on it, and get off once there is a way from where their player is. Whoever leaves it otherwise is free.
void CKHkPlatform::CarryFollowers(f32 a_fSeconds)
{
    constexpr f32 k_fPatience = 0.25f;
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes || m_apMeshes.empty() || pHeroes->GetControlledHeroes().empty())
        return;
    const bool bBetween = !IsAtStart() && !IsAtEnd();
    m_fAskTime -= a_fSeconds;
    const bool bAsks = m_fAskTime <= 0.0f;
    if (bAsks)
        m_fAskTime = k_fPatience;
    for (CKHeroAccess* pHero : pHeroes->GetAllHeroes())
    {
        const CCollisionMeshBase* pGround = pHero->GetStandingObject();
        if (pGround && (pGround != m_apMeshes.front() || pHero->IsControlled()))
            Free(*pHero);
        if (pGround != m_apMeshes.front() || pHero->IsControlled() || pHero->IsFollowerHolding() == bBetween)
            continue;
        CKPFPosition from = pHeroes->GetControlledHeroes().front()->GetPathCell(), to = pHero->GetPathCell();
        if (bBetween || (bAsks && Pages().m_pSrvPathFinding->CanReach(from, to, pHero->GetPathAgent())))
        {
            pHero->SetFollowerHold(bBetween);
            SetBits(m_ui32HeldHeroes, bBetween, pHero->GetHeroIndex(), 1);
        }
    }
}

void CKHkPlatform::Free(CKHeroAccess& a_rFollower)
{
    const u32 ui32Hero = 1u << a_rFollower.GetHeroIndex();
    if (m_ui32HeldHeroes & ui32Hero)
        a_rFollower.SetFollowerHold(false);
    m_ui32HeldHeroes &= ~ui32Hero;
}

void CKHkPlatform::PoseNode()
{
    CKQuaternion qPose;
    MultiplyQuat(qPose, m_qTilt, m_qOrientation);
    CKMatrix pose;
    QuatToMatrix(qPose, pose);
    SetMatrixPosition(pose, m_vPosition);
    m_pNode->SetModellingMatrix(pose);
}

void CKHkPlatform::PlaceMeshes()
{
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        pMesh->UpdateFromNode();
    if (m_apMeshes.empty())
        return;
    CCollisionMeshBase& rTop = *m_apMeshes.front();
    const f32 slope = std::acos(std::clamp(m_pNode->GetWorldMatrix().up.y, -1.0f, 1.0f)) * k_fRadiansToDegrees;
    rTop.m_ui16StateFlags = u16(slope >= m_fMaxWalkTilt ? rTop.m_ui16StateFlags | CCollisionMeshBase::k_Steep
                                                        : rTop.m_ui16StateFlags & ~CCollisionMeshBase::k_Steep);
}

// Followers go round the cells that lie below it.
void CKHkPlatform::BlockCells(bool a_bOn)
{
    CKSrvPathFinding* pGraph = Pages().m_pSrvPathFinding;
    if (a_bOn == m_bCellsBlocked || !pGraph || (a_bOn && (IsDormant() || !(m_ui32Flags & k_BlocksCells))))
        return;
    if (a_bOn)
    {
        CKPFPosition here = {m_vPosition};
        if (!pGraph->LocateNode(here))
            return;
        m_ui16BlockedNode = here.m_ui16Node;
        const CKMatrix& rPose = m_pNode->m_Frame.m_Modelling;
        const CKVector3 vAhead = rPose.at * m_fBlockHalfLength, vAside = rPose.right * m_fBlockHalfWidth;
        const CKVector3 avCorners[] = {m_vPosition + vAhead + vAside, m_vPosition + vAhead - vAside,
                                       m_vPosition - vAhead + vAside, m_vPosition - vAhead - vAside};
        m_Blocked = {};
        GrowBoxByPoints(m_Blocked, avCorners, u32(std::size(avCorners)));
        m_Blocked.minimum.y = m_Blocked.maximum.y;
    }
    m_bCellsBlocked = a_bOn;
    if (m_ui32Flags & k_BlocksAllNodes)
        pGraph->MarkCellsInRectangle(m_ui16BlockedNode, m_Blocked.minimum, m_Blocked.maximum, a_bOn);
    else if (CKPFGraphNode* pNode = pGraph->GetNode(m_ui16BlockedNode))
        pNode->m_Area.MarkCellsInRectangle(m_Blocked.minimum, m_Blocked.maximum, a_bOn);
}
