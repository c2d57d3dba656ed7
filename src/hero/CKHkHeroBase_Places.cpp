#include "hero/CKHkHeroBase.h"

#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "events/CKSrvDetect.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKGroundProbe.h"
#include "world/CKSrvPathFinding.h"

// He is put somewhere at once, and his model follows him.

bool CKHkHeroBase::PlaceOnGround(const CKVector3& a_vPosition, const CKVector3& a_vDirection, bool a_bReleaseFromOwner,
                                 bool a_bSnap, bool a_bKeepMovementRow)
{
    CKGroundHit hit;
    CKPFPosition place = {a_vPosition};
    if (a_bSnap && !SnapToGroundAt(hit, place, m_PathAgent, false))
        return false;
    if (a_bReleaseFromOwner)
        AskOwnerToRelease();

    const CKVector3 vWay = place.m_vPoint - m_vPosition;
    m_vPosition = place.m_vPoint;
    m_GroundHit = m_PreviousGroundHit = hit;
    m_vDirection = a_vDirection;
    m_fHeadingAngle = HeadingAngle(m_vDirection);
    m_fSpeed = m_fVerticalSpeed = 0.0f;
    NoteTakeOff(m_vPosition);
    MoveCollisionVolumesBy(vWay);
    if (m_pNode && !m_Flags.HasAny(HeroMode::OwnerPlaces, HeroBehaviour::PlacedByAnchor))
    {
        PlaceNodeAtHero();
        if (CKSrvDetect* pZones = Pages().m_pSrvDetect)
            pZones->NotePlaced(*m_pNode);
    }
    if (!IsControlled() || m_Flags.Has(HeroAction::Rejoins))
        m_PathFinding.SetPosition(m_vPosition);

    m_vPushA = m_vPushB = m_vPushC = {};
    m_Flags.Clear(HeroState::TouchesWall, HeroState::TouchesHero, HeroMode::PutOnPath, HeroMode::OwnerTrajectory);
    m_OwnerTrajectory.m_bPlaceAtEnd = false;
    if (!a_bKeepMovementRow)
        m_MovementLayer.Stop(*this);
    m_Flags.Set(HeroMode::Placed);
    return true;
}

bool CKHkHeroBase::SnapToGroundAt(CKGroundHit& a_rHit, CKPFPosition& a_rPosition, const CKPFPassability& a_rAgent,
                                  bool a_bSameNodeOnly) const
{
    if (!LocateWalkable(a_rPosition, a_rAgent, a_bSameNodeOnly))
        return false;
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    const u16 node = a_rPosition.m_ui16Node;
    a_rPosition.m_vPoint.y = rGraph.GetNode(node)->m_Box.maximum.y;
    if (!ProbeGround(a_rHit, a_rPosition.m_vPoint) || !rGraph.LocateNode(a_rPosition) || a_rPosition.m_ui16Node != node)
        return false;
    const CCollisionMeshBase& rMesh = *a_rHit.m_pMesh;
    if (rMesh.m_ui16StateFlags & m_pHeroGroup->m_ui16PlacementExcludeMask)
        return false;
    if (rMesh.m_ui16Flags & CCollisionMeshBase::k_Water)
        a_rPosition.m_vPoint.y = std::max(a_rPosition.m_vPoint.y, rMesh.m_fSurfaceHeight);
    return true;
}

bool CKHkHeroBase::LocateWalkable(CKPFPosition& a_rPosition, const CKPFPassability& a_rAgent, bool a_bSameNodeOnly)
{
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    const u16 node = a_rPosition.m_ui16Node;
    return rGraph.LocateNode(a_rPosition) && (!a_bSameNodeOnly || a_rPosition.m_ui16Node == node) &&
           rGraph.IsWalkable(a_rPosition, a_rAgent);
}

void CKHkHeroBase::PlaceHero(const CKVector3* a_pPosition, const CKVector3* a_pDirection)
{
    if (a_pPosition || m_pNode)
        m_vPosition = m_vPreviousPosition = a_pPosition ? *a_pPosition : m_pNode->GetWorldPosition();
    if (a_pDirection || m_pNode)
        m_vDirection = FlattenXZ(a_pDirection ? *a_pDirection : m_pNode->GetWorldMatrix().at);
    NormalizeVector3(m_vDirection);
    m_fHeadingAngle = HeadingAngle(m_vDirection);
}

// Where his feet are, though somebody may just have moved his model.
CKMatrix CKHkHeroBase::FindRootPlace() const
{
    CKMatrix place;
    SetMatrixPosition(place, m_vPosition);
    SetMatrixAtAxis(place, m_vDirection);
    if (m_pNode)
        m_pNode->UpdateWorldMatrix();
    if (const CSGHotSpot* pRoot = FindAnchor(HeroAnchor::Root))
        pRoot->GetWorldMatrix(place);
    return place;
}

void CKHkHeroBase::PlaceAtAnchor(const CKVector3* a_pPosition, const CKVector3* a_pDirection)
{
    const CKMatrix place = FindRootPlace();
    PlaceHero(a_pPosition ? a_pPosition : &place.position, a_pDirection ? a_pDirection : &place.at);
    m_vWantedDirection = m_vDirection;
    m_vPushA = {};
    m_vGroundPosition.y = m_vPreviousGroundPosition.y = m_vPosition.y;
}

void CKHkHeroBase::HoldInForcedSlide()
{
    Push({});
}

// --- His model

static CKMatrix MakeTurn(f32 a_fHeading)
{
    CKMatrix turn;
    MakeAxisRotation(turn, k_AxisY, k_fPi * 0.5f - a_fHeading);
    return turn;
}

void CKHkHeroBase::PlaceNodeAtHero()
{
    m_vNodeOffset = {};
    m_Flags.Clear(HeroMode::NodeOffset);
    if (!m_pNode)
        return;
    CKMatrix place = MakeTurn(m_fHeadingAngle);
    SetMatrixPosition(place, m_vPosition);
    m_pNode->SetModellingMatrix(place);
}

void CKHkHeroBase::PlaceNode()
{
    if (!m_pNode || m_Flags.HasAny(HeroMode::OwnerPlaces, HeroBehaviour::PlacedByAnchor))
        return;
    if (m_Flags.Has(HeroMode::NodeOffset) && !m_Flags.Has(HeroMode::NoNodeOffset))
        m_vNodeOffset = MoveTowards(m_vNodeOffset, {}, GetFrameTime() * m_Tuning.m_fCorrectionSpeed);
    else
        m_vNodeOffset = {};
    m_Flags.KeepIf(m_vNodeOffset != CKVector3(), HeroMode::NodeOffset);

    LeanBody();
    CKMatrix place;
    CKMatrix roll;
    MakeAxisRotation(place, k_AxisX, m_fTiltPitch * k_fDegreesToRadians);
    MakeAxisRotation(roll, k_AxisZ, m_fTiltRoll * k_fDegreesToRadians);
    ConcatMatrixAfter(place, roll);
    ConcatMatrixAfter(place, m_Flags.Has(HeroSystem::Tilted) ? TiltToSlope() : MakeTurn(m_fHeadingAngle));
    SetMatrixPosition(place, m_vPosition + m_vNodeOffset);
    m_pNode->SetModellingMatrix(place);
}

CKMatrix CKHkHeroBase::TiltToSlope() const
{
    CKVector3 vUp = MoveTowards(m_pNode->m_Frame.m_Modelling.up, m_SlopeSlide.m_vGroundNormal,
                                m_Tuning.m_fTiltSpeed * k_fDegreesToRadians * GetFrameTime());
    NormalizeVector3(vUp);
    CKMatrix tilt = MakeTurn(m_fHeadingAngle);
    MakeFrameFromUpByRight(tilt, vUp, m_vDirection);
    return tilt;
}

// Against slopes, and into turns.
void CKHkHeroBase::LeanBody()
{
    const f32 time = GetFrameTime();
    f32 pitch = 0.0f;
    if (!m_Flags.Has(HeroBehaviour::NoPitch) &&
        m_aSpeedRows[m_ui8SpeedLevel].m_aui8Leans[static_cast<std::size_t>(m_eSlope)])
        pitch = m_eSlope == HeroSlope::Downhill ? m_Tuning.m_ui8LeanPitch : -f32(m_Tuning.m_ui8LeanPitch);
    m_fTiltPitch = MoveTowards(m_fTiltPitch, pitch, m_Tuning.m_ui16PitchRate * time);

    f32 roll = 0.0f;
    if (m_Options.m_bLeanInTurns && IsMoving() && time > 0.0f &&
        !m_Flags.HasAny(HeroSystem::NoRoll, HeroState::InAir, HeroMode::Sliding))
    {
        const f32 turn = WrapAngleSigned(m_fHeadingAngle - HeadingAngle(m_vWantedDirection));
        const f32 reference = m_Tuning.m_fLeanReferenceSpeed;
        const f32 pace = reference > 0.0f ? std::min(m_fSpeed / reference, 1.0f) : 1.0f;
        roll = m_Tuning.m_ui8LeanRoll * pace * std::min(1.0f, std::abs(turn) / (time * k_fPi * 0.5f));
        if (turn >= 0.0f)
            roll = -roll;
    }
    m_fTiltRoll = MoveTowards(m_fTiltRoll, roll, m_Tuning.m_ui16RollRate * time);
}

void CKHkHeroBase::MoveNodeToSceneRoot()
{
    if (m_pNode && m_pNode->m_pParent != Pages().m_pSceneRoot)
        Pages().m_pSceneRoot->AddChild(*m_pNode);
}
