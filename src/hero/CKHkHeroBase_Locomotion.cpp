#include "hero/CKHkHeroBase.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

// What all movement is made of: speeds and headings that follow a wish, gaits, and jumps.

// The way covered meanwhile. With the mean of both speeds, jumps are as high at every frame rate.
static f32 AdvanceSpeed(CKApproach& a_rSpeed, f32 a_fTime)
{
    const f32 before = a_rSpeed.current;
    return (before + ApproachValue(a_rSpeed, a_fTime)) * 0.5f * a_fTime;
}

bool CKHkHeroBase::IgnoresSteering() const
{
    return m_Flags.HasAny(HeroState::IgnoresWish, HeroState::Holding, HeroBehaviour::TurningLocked,
                          HeroSystem::NoSteering);
}

CKLocomotionRequest CKHkHeroBase::BuildLocomotionRequest() const
{
    const bool bObeys = m_Options.m_bUseWantedMove && !IgnoresSteering();
    CKLocomotionRequest request = {.m_vDirection = m_vDirection,
                                   .m_vWantedDirection = bObeys ? m_vWantedDirection : m_vDirection,
                                   .m_fWantedSpeed = bObeys ? m_Move.m_fWantedSpeed : 0.0f,
                                   .m_fAcceleration = GetAcceleration(),
                                   .m_fVerticalRate = m_fGravity,
                                   .m_fVerticalTarget = m_Tuning.m_fFallSpeed,
                                   .m_fTurnRate = GetTurnRate(),
                                   .m_bFollowGround = !m_Flags.Has(HeroState::InAir)};
    if (IsControlled())
        return request;

    // Who catches up turns faster, and does so on the spot where he is to stop.
    const CKHeroSpeedRow& row = m_aSpeedRows[m_ui8SpeedLevel];
    if (const f32 range = row.m_fTopSpeed - row.m_afFrom.front(); range != 0.0f)
    {
        const f32 factor = std::max(0.0f, m_fSpeed - row.m_afFrom.front()) / range + 1.0f;
        const bool bCrosses = m_ui32MoveStatus & CKPathFindingCpnt::k_Crossing;
        request.m_fTurnRate *= bCrosses ? factor * m_Tuning.m_fHoldTurnFactor : factor;
    }
    constexpr u32 k_ui32Way = CKPathFindingCpnt::k_HasWaypoint | CKPathFindingCpnt::k_AtLastWaypoint;
    const f32 distance = DistanceXZ(m_Move.m_vTarget, m_vPosition);
    if (m_fSpeed != 0.0f && (m_ui32MoveStatus & k_ui32Way) == CKPathFindingCpnt::k_HasWaypoint &&
        distance < (IsSeen() ? m_Tuning.m_fArriveDistanceSeen : m_Tuning.m_fArriveDistanceUnseen))
    {
        request.m_fArriveDistance = distance;
        request.m_bUseWantedDirection = true;
    }
    return request;
}

f32 CKHkHeroBase::GetTurnRate() const
{
    const CKHeroSpeedRow& row = m_aSpeedRows[m_ui8SpeedLevel];
    return m_Flags.Has(HeroState::InAir) ? row.m_ui16AirTurnRate : row.m_ui16GroundTurnRate;
}

f32 CKHkHeroBase::GetAcceleration() const
{
    return m_Flags.Has(HeroState::InAir) ? m_Tuning.m_fAirAcceleration : m_Tuning.m_fGroundAcceleration;
}

void CKHkHeroBase::IntegrateLocomotion(const CKLocomotionRequest& a_rRequest, CKVector3& a_rvDisplacement)
{
    CKApproach speed = {a_rRequest.m_fWantedSpeed, a_rRequest.m_fAcceleration, m_fSpeed};
    CKApproach vertical = {a_rRequest.m_fVerticalTarget, a_rRequest.m_fVerticalRate, m_fVerticalSpeed};
    const f32 heading = HeadingAngle(a_rRequest.m_vWantedDirection);
    if (m_Options.m_bTurnSlowdown && !m_Flags.Has(HeroState::ForcedMove))
    {
        // 2: he runs the way he wants to. 1: it lies at his side, or behind him; then he turns first.
        const f32 alignment = std::abs(k_fPi - WrapAnglePositive(m_fHeadingAngle - heading)) * 2.0f / k_fPi;
        if (alignment <= 1.0f)
            speed.target = 0.0f;
        else
            speed.speed *= alignment;
    }

    const bool bFalls = m_Flags.Has(HeroState::InAir) && !m_Flags.Has(HeroState::KeepsHeight);
    if (!bFalls)
        vertical.current = 0.0f;
    f32 distance = 0.0f;
    f32 height = 0.0f;
    ForSubSteps(GetFrameTime(),
                [&](f32 a_fStep)
                {
                    distance += AdvanceSpeed(speed, a_fStep);
                    if (bFalls)
                        height += AdvanceSpeed(vertical, a_fStep);
                });
    if (a_rRequest.m_fArriveDistance != 0.0f)
        distance = std::min(distance, a_rRequest.m_fArriveDistance);

    const CKVector3& vWay = a_rRequest.m_bUseWantedDirection ? a_rRequest.m_vWantedDirection : a_rRequest.m_vDirection;
    a_rvDisplacement += a_rRequest.m_bFollowGround ? ProjectOnPlane(vWay, m_vGroundNormal, distance) : vWay * distance;
    a_rvDisplacement.y += height;
    m_fSpeed = speed.current;
    m_fVerticalSpeed = vertical.current;
    TurnTowards(heading, a_rRequest.m_fTurnRate);
}

void CKHkHeroBase::TurnTowards(f32 a_fHeading, f32 a_fTurnRate)
{
    CKApproach heading = {WrapAnglePositive(a_fHeading), a_fTurnRate * k_fDegreesToRadians, m_fHeadingAngle};
    SetHeading(ApproachAngle(heading, GetFrameTime()));
}

void CKHkHeroBase::SetHeading(f32 a_fHeading)
{
    m_fHeadingAngle = WrapAnglePositive(a_fHeading);
    m_vDirection = {std::cos(m_fHeadingAngle), 0.0f, std::sin(m_fHeadingAngle)};
}

CKVector3 CKHkHeroBase::ProjectOnPlane(const CKVector3& a_vDirection, const CKVector3& a_vNormal, f32 a_fLength)
{
    CKVector3 vAlong = a_vDirection - a_vNormal * DotVector3(a_vDirection, a_vNormal);
    NormalizeVector3(vAlong);
    return vAlong * a_fLength;
}

// --- Gaits

u8 CKHkHeroBase::SpeedLevelFor(f32 a_fSpeed) const
{
    u8 level = 0;
    for (u8 i = 0; i < m_aSpeedRows.size(); ++i)
        if (m_aSpeedRows[i].IsUsable() && (a_fSpeed >= m_aSpeedRows[i].m_afFrom[static_cast<std::size_t>(m_eSlope)] ||
                                           (a_fSpeed != 0.0f && level == 0)))
            level = i;
    return level;
}

void CKHkHeroBase::BlockSpeedRowsExcept(u32 a_ui32RowA, u32 a_ui32RowB)
{
    for (u32 i = 0; i < m_aSpeedRows.size(); ++i)
        m_aSpeedRows[i].m_bBlocked = i != a_ui32RowA && i != a_ui32RowB;
}

void CKHkHeroBase::UnblockSpeedRows()
{
    for (CKHeroSpeedRow& row : m_aSpeedRows)
        row.m_bBlocked = false;
}

void CKHkHeroBase::UpdateSpeedColumn()
{
    m_fSlopePitch = 0.0f;
    m_eSlope = HeroSlope::Flat;
    if (!m_Options.m_bSlopeSpeedColumns || m_Flags.HasAny(HeroState::NoSlopeSpeeds, HeroState::InAir) ||
        m_fSpeed == 0.0f)
        return;
    const f32 lean = std::clamp(DotVector3(m_vGroundNormal, m_vDirection), -1.0f, 1.0f);
    m_fSlopePitch = std::asin(lean) * k_fRadiansToDegrees;
    if (std::abs(m_fSlopePitch) >= m_Tuning.m_ui8SlopeColumnAngle)
        m_eSlope = m_fSlopePitch >= 0.0f ? HeroSlope::Downhill : HeroSlope::Uphill;
}

// --- Jumps

u8 CKHkHeroBase::NextJumpRow(u8 a_ui8Row) const
{
    for (std::size_t i = a_ui8Row == k_ui8NoJump ? 0 : a_ui8Row + 1; i < m_aJumpRows.size(); ++i)
        if (m_aJumpRows[i].m_bEnabled)
            return static_cast<u8>(i);
    return k_ui8NoJump;
}

void CKHkHeroBase::StartJump(bool a_bForced)
{
    if (!m_Options.m_bCanJump)
        return;
    const bool bInAir = m_Flags.Has(HeroState::InAir);
    const bool bFalls = !bInAir && !a_bForced;
    if (!bFalls && !MayJump())
        return;

    // Who has just run off an edge still has the jump that he would have had there.
    const bool bLate = bInAir && GetNow() - m_fFallStart <= m_Tuning.m_fJumpGraceTime;
    const u8 row = bLate ? m_ui8JumpRow : NextJumpRow(m_ui8JumpRow);
    if (row == k_ui8NoJump)
        return;
    if (!bInAir)
        NoteTakeOff(bFalls ? m_vPreviousPosition : m_vPosition);
    if (!bFalls)
        m_fVerticalSpeed = m_aJumpRows[row].m_fLaunchSpeed;
    else if (!m_Flags.Has(HeroMode::Sliding))
        m_fVerticalSpeed = 0.0f;
    m_fFallStart = bFalls ? GetNow() : k_fNoTime;
    m_ui8JumpRow = row;
    SetAirborne(true);
    if (!bFalls)
        m_Flags.Set(HeroState::JumpStarted);
}

bool CKHkHeroBase::MayJump() const
{
    if (m_Flags.HasAny(HeroState::NoMoreJumps, HeroState::Busy, HeroAux::NoFooting, HeroBehaviour::JumpsLocked))
        return false;
    if (!IsControlled() || m_Flags.Has(HeroState::InAir) || !m_GroundHit.m_pMesh ||
        IsA<CDynamicGround>(m_GroundHit.m_pMesh))
        return true;
    // There must be no other ground right above his head.
    const CKVector3 vAbove = m_vPosition + k_vWorldUp * m_Tuning.m_fJumpClearance;
    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints({.m_ui32Exclude = 0}, &hit, &vAbove, 1);
    return hit.m_pMesh == m_GroundHit.m_pMesh;
}

void CKHkHeroBase::NoteTakeOff(const CKVector3& a_vPosition)
{
    m_vTakeOffPosition = a_vPosition;
    m_Flags.Set(HeroAux::SeenAtTakeOff, IsSeen());
}

void CKHkHeroBase::Land()
{
    SetLanded(true);
}

void CKHkHeroBase::SetLanded(bool a_bLanded)
{
    m_Flags.Set(HeroState::Landed, a_bLanded);
    if (a_bLanded)
        SetAirborne(false);
}

void CKHkHeroBase::SetAirborne(bool a_bInAir)
{
    TellCameraAirborne(a_bInAir);
    m_Flags.Set(HeroState::InAir, a_bInAir);
    if (a_bInAir)
        return m_Flags.Clear(HeroState::Landed);
    m_Flags.Clear(HeroState::JumpStarted, HeroState::NoMoreJumps, HeroAction::FellOffLedge);
    m_ui8JumpRow = k_ui8NoJump;
}

void CKHkHeroBase::SetJumpImpulse(bool a_bOn)
{
    m_Flags.Set(HeroState::JumpStarted, a_bOn);
    if (a_bOn && !m_Flags.Has(HeroState::InAir))
        SetAirborne(true);
}

// Before the flag changes. Of two players, the view only stays level with the one whom it follows.
void CKHkHeroBase::TellCameraAirborne(bool a_bInAir)
{
    if (!IsLeader() || m_Flags.HasAny(HeroBehaviour::Hanging, HeroMode::OwnerPlaces) ||
        m_Flags.Has(HeroState::InAir) == a_bInAir)
        return;
    if (a_bInAir)
        Pages().m_pSrvCamera->StartJumpTracking();
    else
        Pages().m_pSrvCamera->ClearJumpTracking();
}
