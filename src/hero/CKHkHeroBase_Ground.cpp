#include "hero/CKHkHeroBase.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "world/CDynamicGround.h"
#include "world/CKGroundProbe.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

// What the world makes of a move: the ground under it, edges and walls.

void CKHkHeroBase::UpdateGroundFilter(f32 a_fVerticalDisplacement, f32 a_fSpeed)
{
    const f32 fall = std::max(0.0f, -a_fVerticalDisplacement);
    const f32 reference = m_Tuning.m_fSnapReferenceSpeed;
    m_GroundFilter.m_fTolerance1 = m_Tuning.m_fGroundSnap + fall;
    m_GroundFilter.m_fTolerance2 = m_fHeight + fall;
    if (!m_Flags.Has(HeroState::InAir) && reference > 0.0f && a_fSpeed > reference)
        m_GroundFilter.m_fTolerance1 += (a_fSpeed - reference) / reference * m_Tuning.m_fGroundSnap;
}

void CKHkHeroBase::ApplyMove(CKVector3 a_vWanted)
{
    m_Flags.Clear(HeroBehaviour::NoGround, HeroAction::GroundTooHigh, HeroSystem::AtEdge, HeroSystem::HeldAtEdge);
    m_PreviousGroundHit = m_GroundHit;
    if (!FindGround(a_vWanted, m_vPosition, false))
    {
        if (!m_Flags.Has(HeroSystem::HeldAtEdge) || m_Flags.Has(HeroSystem::AtEdge))
            m_fSpeed = 0.0f;
        const u32 status = m_GroundHit.m_ui32Status;
        if (!FindGround(a_vWanted, m_vPosition, true))
        {
            const bool bSame = status == m_GroundHit.m_ui32Status;
            m_Flags.Set(HeroBehaviour::NoGround, bSame && status == CKGroundHit::k_None);
            m_Flags.Set(HeroAction::GroundTooHigh, bSame && status == CKGroundHit::k_AboveWithin2);
            m_GroundHit = m_PreviousGroundHit;
        }
    }

    m_vPreviousPosition = m_vPosition;
    m_vPosition = a_vWanted;
    m_vGroundNormal = k_vWorldUp;
    if (m_GroundHit.m_pMesh && m_GroundHit.m_ui32Status != CKGroundHit::k_None)
        m_GroundHit.GetWorldNormal(m_vGroundNormal);
    m_vPreviousGroundPosition = m_vGroundPosition;
    const bool bStands = !m_Flags.HasAny(HeroState::InAir, HeroBehaviour::SwimRows);
    m_vGroundPosition = bStands ? m_vPosition : GetGroundHitPoint(m_GroundHit, m_vGroundPosition);
}

// False: he can't go there. The second time, from where he stands, his height may change instead.
bool CKHkHeroBase::FindGround(CKVector3& a_rvWanted, const CKVector3& a_vOld, bool a_bKeepHeight)
{
    Pages().m_pSrvCollision->FindGroundBelowPoints(m_GroundFilter, &m_GroundHit, &a_rvWanted, 1);
    const CKVector3 vBack = {a_vOld.x, a_rvWanted.y, a_vOld.z};
    const bool bOtherMesh = m_GroundHit.m_pMesh != m_PreviousGroundHit.m_pMesh;
    switch (m_GroundHit.m_ui32Status)
    {
    case CKGroundHit::k_Below:
    case CKGroundHit::k_AboveWithin1:
        if (m_Flags.Has(HeroState::KeepsGround) && bOtherMesh)
        {
            a_rvWanted = vBack;
            return false;
        }
        return m_GroundHit.m_ui32Status == CKGroundHit::k_Below ? StayAbove(a_rvWanted, a_vOld, a_bKeepHeight)
                                                                : StepUp(a_rvWanted);
    case CKGroundHit::k_AboveWithin2:
        a_rvWanted = vBack;
        if (a_bKeepHeight)
            DuckUnder(a_rvWanted);
        return false;
    default:
        a_rvWanted = a_bKeepHeight ? a_vOld : vBack;
        return false;
    }
}

// The ground is a little above his feet.
bool CKHkHeroBase::StepUp(CKVector3& a_rvWanted)
{
    if (m_Flags.Has(HeroState::InAir))
    {
        if (m_GroundHit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_Ceiling)
        {
            m_fVerticalSpeed = 0.0f;
            m_Flags.Set(HeroState::NoMoreJumps);
            return true;
        }
        if (m_Flags.Has(HeroBehaviour::SwimRows))
            return true;
        Land();
    }
    m_GroundHit.GetWorldPoint(a_rvWanted);
    return true;
}

bool CKHkHeroBase::StayAbove(CKVector3& a_rvWanted, const CKVector3& a_vOld, bool a_bKeepHeight)
{
    if (m_Flags.HasAny(HeroState::InAir, HeroBehaviour::SwimRows))
        return true;
    if (m_GroundHit.m_fDistance < m_GroundFilter.m_fTolerance1)
    {
        m_GroundHit.GetWorldPoint(a_rvWanted);
        return true;
    }
    if (!m_Options.m_bCanJump || m_Flags.Has(HeroState::KeepsHeight))
    {
        a_rvWanted = {a_vOld.x, a_bKeepHeight ? a_vOld.y : a_rvWanted.y, a_vOld.z};
        return false;
    }
    if (IsHeldAtEdge(a_rvWanted, a_vOld))
        return false;
    StartJump(false);
    if (m_Flags.Has(HeroBehaviour::AgainstWall))
        StopSteering();
    return true;
}

bool CKHkHeroBase::IsTooDeep(const CKGroundHit& a_rGround, f32 a_fBelow) const
{
    constexpr u32 k_ui32StopAbove =
        CCollisionMeshBase::k_Deadly | CCollisionMeshBase::k_Bottomless | CCollisionMeshBase::k_EdgeStop;
    return a_fBelow > m_Tuning.m_fEdgeBumpDrop || a_rGround.m_pMesh->m_ui16StateFlags & k_ui32StopAbove;
}

// He is about to run off an edge. For a frame he stays there: he may want to climb down, or to stop.
bool CKHkHeroBase::IsHeldAtEdge(CKVector3& a_rvWanted, const CKVector3& a_vOld)
{
    constexpr f32 k_fSinceLastEdge = 0.1f;
    constexpr f32 k_fBeforeEdge = 0.01f;
    constexpr f32 k_fPastEdge = 0.002f; // the ground still counts as under him there
    if (!IsControlled() || GetNow() - m_fLastEdgeTime <= k_fSinceLastEdge)
        return false;
    CKVector3 vStart = a_vOld + m_vCarry;
    CKVector3 vBack = vStart - a_rvWanted;
    NormalizeVector3(vBack);
    vStart += vBack * k_fPastEdge;
    const CKVector3 vMove = a_rvWanted - k_vWorldUp * m_Tuning.m_fGroundSnap - vStart;
    CKEdgeHit edge;
    if (!Pages().m_pSrvCollision->CastSegmentAgainstEdges(vStart, vMove, 0.0f, m_Tuning.m_fGroundSnap, edge))
        return false;

    const bool bStops = m_Options.m_bEdgeBump &&
                        !m_Flags.HasAny(HeroBehaviour::NoEdgeStop, HeroState::OnSteepSlope, HeroState::KnockedBack) &&
                        IsTooDeep(m_GroundHit, m_GroundHit.m_fDistance);
    if (!bStops && (!m_Options.m_bCanHang || m_Flags.Has(HeroState::KnockedBack)))
        return false;
    a_rvWanted = MixVector3(vStart, a_rvWanted, edge.m_fFraction) + vBack * k_fBeforeEdge;
    m_vEdgeNormal = FlattenXZ(edge.m_vNormal);
    NormalizeVector3(m_vEdgeNormal);
    m_Flags.Set(HeroSystem::AtEdge, bStops);
    m_Flags.Set(HeroSystem::HeldAtEdge);
    return true;
}

// Something is in his body: a ceiling pushes him down, a block carries him if it isn't too high.
void CKHkHeroBase::DuckUnder(CKVector3& a_rvWanted)
{
    constexpr f32 k_fBelow = 0.01f;
    const CCollisionMeshBase& rMesh = *m_GroundHit.m_pMesh;
    const CKVector3 vUp = IsA<CDynamicGround>(&rMesh) ? rMesh.m_CurrentMatrix.up : k_vWorldUp;
    a_rvWanted -= vUp * (m_GroundFilter.m_fTolerance2 + k_fBelow - m_GroundHit.m_fDistance);

    if (m_vGroundPosition.y + m_Tuning.m_fGroundSnap <= a_rvWanted.y)
    {
        m_fVerticalSpeed = std::min(0.0f, m_fVerticalSpeed);
        if (m_Flags.Has(HeroState::InAir))
            m_Flags.Set(HeroState::NoMoreJumps);
        return;
    }
    if (rMesh.m_ui16Flags & CCollisionMeshBase::k_Ceiling)
        return;
    const f32 height = GetGroundHitPoint(m_GroundHit, a_rvWanted).y;
    a_rvWanted.y = height - m_vGroundPosition.y <= m_Tuning.m_fStandingHeight ? height : m_vGroundPosition.y;
    Land();
}

void CKHkHeroBase::StopSteering()
{
    m_Flags.Set(HeroSystem::NoSteering);
    m_fNoSteeringSince = GetNow();
}

// --- Moving ground

static f32 GetYaw(const CCollisionMeshBase& a_rMesh)
{
    return HeadingAngle(a_rMesh.m_CurrentMatrix.right);
}

void CKHkHeroBase::RideMovingGround(bool a_bLandedLastFrame)
{
    constexpr f32 k_fJump = 150.0f; // the ground has been put elsewhere
    m_vCarry = {};
    m_fCarryYawDelta = 0.0f;
    CCollisionMeshBase* pMesh = m_GroundHit.m_pMesh;
    if (!m_Options.m_bRideMovingGround || m_GroundHit.m_ui32Status == CKGroundHit::k_None ||
        !IsA<CDynamicGround>(pMesh))
    {
        m_pCarryGround = nullptr;
        return;
    }
    const CKVector3 vPoint = GetGroundHitPoint(m_GroundHit, m_vPosition);
    const f32 snap = m_GroundFilter.m_fTolerance1;
    if (m_Flags.Has(HeroState::InAir) && vPoint.y >= m_vPosition.y + snap)
        Land();

    const bool bNewGround = m_pCarryGround != pMesh || a_bLandedLastFrame;
    m_pCarryGround = pMesh;
    const f32 yaw = GetYaw(*pMesh);
    const f32 turn = bNewGround ? 0.0f : yaw - m_fCarryGroundYaw;
    m_fCarryGroundYaw = yaw;
    if (m_Flags.HasAny(HeroState::InAir, HeroBehaviour::SwimRows))
        return;
    if (DistanceVector3(m_vPosition, vPoint) > k_fJump * GetFrameTime())
    {
        m_pCarryGround = nullptr;
        return;
    }
    if (m_vPosition.y >= vPoint.y + snap)
        StartJump(false);
    else
        m_vCarry = vPoint - m_vPosition;
    m_fCarryYawDelta = turn;
    SetHeading(m_fHeadingAngle + turn);
    RotateAboutY(m_vWantedDirection, turn);
}

// --- Walls

void CKHkHeroBase::CollideWithWalls(CKVector3& a_rvDisplacement, CKVector3& a_rvWanted)
{
    m_Flags.Clear(HeroState::TouchesWall, HeroBehaviour::AgainstWall);
    const f32 bottom = m_Tuning.m_fWallProbeBase - m_fWallProbeLift;
    const CKVector3 vRaise = k_vWorldUp * bottom;
    MoveStepResult result;
    const MoveStepResult::Code code = Pages().m_pSrvCollision->MoveCircleWithSlide(
        result, m_fCollisionRadiusNow, m_fHeight - bottom, m_vPosition + m_vCarry + vRaise, a_rvWanted + vRaise);
    if (code == MoveStepResult::k_Free)
        return;
    m_Flags.Set(HeroState::TouchesWall);
    if (code == MoveStepResult::k_Blocked)
    {
        a_rvWanted = {m_vPosition.x, a_rvWanted.y, m_vPosition.z};
        a_rvDisplacement = {0.0f, a_rvDisplacement.y, 0.0f};
        return LoseSpeedAtWall(1.0f);
    }

    CKVector3 vPush = FlattenXZ(result.m_vPush);
    if (!m_Flags.HasAny(HeroState::InAir, HeroMode::Sliding))
        vPush = ProjectOnPlane(vPush, m_vGroundNormal, LengthVector3(vPush));
    a_rvWanted += vPush;
    a_rvDisplacement = a_rvWanted - m_vPosition;

    const f32 facing = DotVector3(result.m_vNormal, m_vDirection);
    m_Flags.Set(HeroBehaviour::AgainstWall, facing <= 0.0f);
    if (facing < 0.0f)
        LoseSpeedAtWall(-facing);
    if (result.m_ui32Flags & MoveStepResult::k_Cornered)
    {
        LoseSpeedAtWall(1.0f);
        m_Flags.Set(HeroBehaviour::AgainstWall);
    }
}

// The level's loss is for a sixtieth of a second.
void CKHkHeroBase::LoseSpeedAtWall(f32 a_fShare)
{
    constexpr f32 k_fPerSecond = 60.0f;
    const f32 left = 1.0f - std::min(m_Tuning.m_ui8WallSpeedLossPercent * 0.01f * a_fShare, 1.0f);
    m_fSpeed *= std::pow(left, GetFrameTime() * k_fPerSecond);
}
