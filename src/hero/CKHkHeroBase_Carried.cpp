#include "hero/CKHkHeroBase.h"

#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"

// The movement layer's rows in which something else than his legs moves him: slopes, bouncing ground, owners, water.

bool CKHkHeroBase::IsSlideDue()
{
    return m_Flags.Has(HeroState::OnSteepSlope) && !m_Flags.Has(HeroState::InAir) &&
           GetNow() - m_fSteepSlopeSince > m_Tuning.m_fSlideDelay;
}

void CKHkHeroBase::MoveSlopeSlide(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_fSpeed = m_fVerticalSpeed = 0.0f;
        m_SlopeSlide = {};
        m_SlopeSlide.m_fHeadingAngle = m_fHeadingAngle;
        m_SlopeSlide.m_avHeadings.fill(m_vDirection);
        m_SlopeSlide.m_vHeadingSum = m_vDirection * f32(m_SlopeSlide.m_avHeadings.size());
        m_Flags.Set(HeroAux::NoFooting);
        m_Flags.Set(HeroMode::Sliding);
        SetSlopeTilt(true);
        break;
    case CKStatePhase::Update:
        SlideDown();
        break;
    case CKStatePhase::Leave:
        m_vWantedDirection = m_vDirection;
        m_fVerticalSpeed -= m_fSpeed;
        m_fSpeed = 0.0f;
        m_Flags.Clear(HeroAux::NoFooting, HeroMode::Sliding);
        SetSlopeTilt(false);
        const bool bInAir = m_Flags.Has(HeroState::InAir);
        m_Flags.Set(HeroState::NoMoreJumps, bInAir);
        m_Flags.Clear(HeroSystem::NoSteering);
        if (bInAir)
            StopSteering();
        break;
    }
}

void CKHkHeroBase::SlideDown()
{
    CKVector3 vDownhill = FlattenXZ(m_vGroundNormal);
    NormalizeVector3(vDownhill);
    CKVector3 vSide;
    if (m_vInputDirection != CKVector3())
    {
        vSide = vDownhill;
        RotateAboutY(vSide, k_fPi * 0.5f);
        if (DotVector3(vSide, m_vWantedDirection) < 0.0f)
            vSide = -vSide;
    }

    CKVector3& rvVelocity = m_SlopeSlide.m_vVelocity;
    const f32 slideSpeed = m_Tuning.m_fSlideSpeed;
    const CKVector3 vTarget = ProjectOnPlane(vDownhill, m_vGroundNormal, slideSpeed);
    if (slideSpeed > 0.0f)
        vSide *= LengthVector3(rvVelocity) * m_Tuning.m_fSlideSteerSpeed / slideSpeed;
    CKVector3 vWay;
    ForSubSteps(GetFrameTime(),
                [&](f32 a_fStep)
                {
                    const CKVector3 vBefore = rvVelocity;
                    rvVelocity = MoveTowards(rvVelocity, vTarget, m_Tuning.m_fSlideAcceleration * a_fStep);
                    vWay += ((vBefore + rvVelocity) * 0.5f + vSide) * a_fStep;
                });
    m_vExternalDisplacement += vWay;
    TakeSpeedsFrom(vWay);
    FaceSlide(vWay);
}

// He faces the mean of the last frames' ways.
void CKHkHeroBase::FaceSlide(const CKVector3& a_vWay)
{
    CKHeroSlopeSlide& rSlide = m_SlopeSlide;
    if (FlattenXZ(a_vWay) != CKVector3())
    {
        CKApproach heading = {HeadingAngle(a_vWay), m_Tuning.m_ui16SlideTurnRate * k_fDegreesToRadians,
                              rSlide.m_fHeadingAngle};
        rSlide.m_fHeadingAngle = ApproachAngle(heading, GetFrameTime());
    }
    CKVector3& rvOldest = rSlide.m_avHeadings[rSlide.m_ui8Next];
    rSlide.m_vHeadingSum -= rvOldest;
    rvOldest = {std::cos(rSlide.m_fHeadingAngle), 0.0f, std::sin(rSlide.m_fHeadingAngle)};
    rSlide.m_vHeadingSum += rvOldest;
    rSlide.m_ui8Next = static_cast<u8>((rSlide.m_ui8Next + 1) % rSlide.m_avHeadings.size());
    SetHeading(HeadingAngle(rSlide.m_vHeadingSum));
    rSlide.m_vGroundNormal = m_vGroundNormal;
}

// Back on his feet, his model rights itself from where it is.
void CKHkHeroBase::SetSlopeTilt(bool a_bOn)
{
    if (!a_bOn && m_Flags.Has(HeroSystem::Tilted) && m_pNode)
    {
        CKVector3 vUp = m_pNode->m_Frame.m_Modelling.up;
        NormalizeVector3(vUp);
        const f32 forwards = DotVector3(vUp, m_vDirection);
        const f32 sideways = vUp.x * m_vDirection.z - vUp.z * m_vDirection.x;
        m_fTiltPitch = std::asin(std::clamp(forwards, -1.0f, 1.0f)) * k_fRadiansToDegrees;
        m_fTiltRoll = std::atan2(-sideways, vUp.y) * k_fRadiansToDegrees;
    }
    m_Flags.Set(HeroSystem::Tilted, a_bOn);
}

// --- Bouncing ground

bool CKHkHeroBase::IsLaunched()
{
    return m_Flags.Has(HeroMode::Launched);
}

void CKHkHeroBase::MoveLaunch(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Leave)
        return m_Flags.Clear(HeroMode::Launched, HeroAux::NoFooting);
    if (a_ePhase == CKStatePhase::Enter)
    {
        StartJump(true);
        m_Flags.Set(HeroBehaviour::LaunchBegan);
        return m_Flags.Set(HeroAux::NoFooting);
    }

    CKVector3 vWay;
    ForSubSteps(GetFrameTime(),
                [&](f32 a_fStep)
                {
                    const CKVector3 vBefore = m_vLaunchVelocity;
                    m_vLaunchVelocity = MoveTowards(m_vLaunchVelocity, {}, m_fGravity * a_fStep);
                    vWay += (vBefore + m_vLaunchVelocity) * (0.5f * a_fStep);
                });
    if (IsControlled())
        vWay += m_vInputDirection * (m_Tuning.m_fLaunchAirControl * GetFrameTime());
    m_vSelfDisplacement += vWay;
    TakeSpeedsFrom(vWay);
    TurnTowards(HeadingAngle(m_vWantedDirection), m_Tuning.m_ui16LaunchTurnRate);
    m_Flags.Set(HeroMode::Launched, m_vLaunchVelocity != CKVector3());
}

// --- An owner's curve

bool CKHkHeroBase::IsOwnerTrajectoryActive()
{
    return m_Flags.Has(HeroMode::OwnerTrajectory);
}

void CKHkHeroBase::MoveOwnerTrajectory(CKStatePhase a_ePhase)
{
    CKHeroTrajectory& rCurve = m_OwnerTrajectory;
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        if (rCurve.m_bJump)
            StartJump(true);
        rCurve.m_fProgress = 0.0f;
        rCurve.m_fTurnAngle = CKHeroTrajectory::k_fNoTurn;
        break;
    case CKStatePhase::Update:
        FollowTrajectory();
        break;
    case CKStatePhase::Leave:
        if (std::exchange(rCurve.m_bPlaceAtEnd, false)) // placing him leaves the row once more
            PlaceOnGround(rCurve.m_avPoints.back(), m_vDirection, true);
        m_vWantedDirection = m_vDirection;
        if (m_Flags.Has(HeroState::InAir))
            Land();
        m_Flags.Clear(HeroMode::OwnerTrajectory);
        break;
    }
}

void CKHkHeroBase::FollowTrajectory()
{
    CKHeroTrajectory& rCurve = m_OwnerTrajectory;
    const f32 step = rCurve.m_fDuration > 0.0f ? GetFrameTime() / rCurve.m_fDuration : 1.0f;
    rCurve.m_fProgress = std::clamp(rCurve.m_fProgress + step, 0.0f, 1.0f);
    m_Flags.Set(HeroMode::OwnerTrajectory, rCurve.m_fProgress != 1.0f);
    const auto& [v0, v1, v2, v3] = rCurve.m_avPoints;
    CKVector3 vPoint;
    CubicBezierPoint(vPoint, v0, v1, v2, v3, rCurve.m_fProgress);
    const CKVector3 vWay = vPoint - m_vPosition;
    m_vExternalDisplacement += vWay;
    TakeSpeedsFrom(vWay);

    if (rCurve.m_fTurnStart == CKHeroTrajectory::k_fNoTurn || rCurve.m_fProgress < rCurve.m_fTurnStart)
    {
        if (FlattenXZ(vWay) != CKVector3())
            SetHeading(HeadingAngle(vWay));
        return;
    }
    const f32 end = HeadingAngle(rCurve.m_vEndDirection);
    if (rCurve.m_fTurnAngle == CKHeroTrajectory::k_fNoTurn)
        rCurve.m_fTurnAngle = WrapAngleSigned(end - m_fHeadingAngle);
    const f32 left = rCurve.m_fTurnStart < 1.0f ? (1.0f - rCurve.m_fProgress) / (1.0f - rCurve.m_fTurnStart) : 0.0f;
    SetHeading(end - left * rCurve.m_fTurnAngle);
}

// --- Water

bool CKHkHeroBase::IsInDeepWater()
{
    const bool bDives = m_Flags.Has(HeroBehaviour::Swimming) && !m_Flags.Has(HeroBehaviour::AtSurface);
    const CCollisionMeshBase* pGround = m_GroundHit.m_pMesh;
    const bool bFliesUp = m_Flags.Has(HeroState::InAir) && m_fVerticalSpeed > 0.0f;
    const bool bDeep = !bFliesUp && pGround && pGround->m_ui16Flags & CCollisionMeshBase::k_Water &&
                       pGround->m_fSurfaceHeight - m_vGroundPosition.y > m_Tuning.m_fSwimDepth &&
                       pGround->m_fSurfaceHeight >= m_vPosition.y;
    return m_Options.m_bCanSwim && (bDives || bDeep);
}

void CKHkHeroBase::MoveSwim(CKStatePhase a_ePhase)
{
    const u32 first = m_pHeroGroup->GetSwimSpeedRow(m_ui8HeroIndex);
    const std::span<CKHeroSpeedRow> aRows = std::span(m_aSpeedRows).subspan(first, m_abRowsBeforeSwim.size());
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        BlockSpeedRowsExcept(first, first + 1);
        for (std::size_t i = 0; i < aRows.size(); ++i)
            m_abRowsBeforeSwim[i] = std::exchange(aRows[i].m_bEnabled, true);
        m_Flags.Set(HeroBehaviour::AtSurface, !m_Flags.Has(HeroState::InAir));
        m_Flags.Set(HeroAux::NoFooting, m_Flags.Has(HeroState::InAir));
        m_Flags.Set(HeroBehaviour::SwimRows);
        TellCameraAirborne(false);
        m_Flags.Set(HeroBehaviour::Swimming);
        break;
    case CKStatePhase::Update:
        Swim();
        break;
    case CKStatePhase::Leave:
        UnblockSpeedRows();
        for (std::size_t i = 0; i < aRows.size(); ++i)
            aRows[i].m_bEnabled = m_abRowsBeforeSwim[i];
        m_Flags.Clear(HeroBehaviour::Swimming, HeroBehaviour::AtSurface, HeroBehaviour::SwimRows, HeroAux::NoFooting);
        break;
    }
}

void CKHkHeroBase::Swim()
{
    const f32 surface = m_GroundHit.m_pMesh ? m_GroundHit.m_pMesh->m_fSurfaceHeight : m_vPosition.y;
    const f32 depth = surface - m_vPosition.y;
    CKLocomotionRequest request = BuildLocomotionRequest();
    if (m_Flags.Has(HeroBehaviour::AtSurface))
        m_vSelfDisplacement.y += depth - m_Tuning.m_fSwimDepth;
    else
    {
        request.m_fVerticalTarget = depth * m_Tuning.m_fBuoyancySpeed;
        request.m_fVerticalRate = std::max(0.0f, depth * m_Tuning.m_fBuoyancyRate);
        if (m_GroundHit.m_ui32Status == CKGroundHit::k_AboveWithin1)
            m_fVerticalSpeed = std::max(0.0f, m_fVerticalSpeed);
    }
    IntegrateLocomotion(request, m_vSelfDisplacement);

    if (!m_Flags.Has(HeroBehaviour::AtSurface) && m_fVerticalSpeed >= 0.0f &&
        surface < m_vPosition.y + m_vSelfDisplacement.y + m_Tuning.m_fSwimDepth)
    {
        m_Flags.Set(HeroBehaviour::AtSurface);
        m_Flags.Clear(HeroAux::NoFooting);
        Land();
        m_fVerticalSpeed = 0.0f;
    }
}
