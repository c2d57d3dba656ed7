#include "hero/CKHkHeroBase.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"
#include "world/CDynamicGround.h"

// The layer that moves him, and the rows in which he is on his feet.

void CKHkHeroBase::RunMovementLayer()
{
    m_Flags.Set(HeroState::WasInAir, m_Flags.Has(HeroState::InAir));
    const bool bLandedLastFrame = m_Flags.Has(HeroState::Landed);
    m_Flags.Clear(HeroState::Landed);
    if (m_Flags.HasAny(HeroMode::OwnerPlaces, HeroBehaviour::PlacedByAnchor))
        return FollowAnchor();

    RideMovingGround(bLandedLastFrame);
    NoticeSteepSlope();
    m_MovementLayer.Choose(*this);

    m_vDisplacement = {};
    m_vSelfDisplacement = m_vCarry;
    m_vExternalDisplacement = m_vPushA + m_vPushB + m_vPushC;
    const bool bStood = m_fSpeed == 0.0f;
    if (!m_Flags.Has(HeroBehaviour::RowPaused))
        m_MovementLayer.Update(*this);
    m_pHeroGroup->m_Pair.LimitMove(*this);
    m_Flags.Set(HeroMode::StartedMoving, bStood && m_fSpeed != 0.0f);
    MoveBody();
    m_ui8SpeedLevel = SpeedLevelFor(m_fSpeed);
    UpdateSpeedColumn();
}

// Somebody else has put his model where it is.
void CKHkHeroBase::FollowAnchor()
{
    m_MovementLayer.Stop(*this);
    const CKMatrix place = FindRootPlace();
    const CKVector3 vBefore = m_vPosition;
    m_vPosition = place.position;
    m_vDirection = FlattenXZ(place.at);
    NormalizeVector3(m_vDirection);
    m_vDisplacement = m_vPosition - vBefore;
    TakeSpeedsFrom(m_vDisplacement);

    UpdateGroundFilter(0.0f, 0.0f);
    ApplyMove(m_vPosition);
    m_vPreviousPosition = vBefore;
    m_PathFinding.SetPosition(m_vPosition);
    m_ui8SpeedLevel = SpeedLevelFor(m_fSpeed);
}

void CKHkHeroBase::TakeSpeedsFrom(const CKVector3& a_vDisplacement)
{
    constexpr f32 k_fStands = 0.001f;
    const f32 time = GetFrameTime();
    m_fSpeed = time > 0.0f ? LengthVector3(FlattenXZ(a_vDisplacement)) / time : 0.0f;
    m_fVerticalSpeed = time > 0.0f ? a_vDisplacement.y / time : 0.0f;
    if (m_fSpeed < k_fStands)
        m_fSpeed = 0.0f;
}

void CKHkHeroBase::NoticeSteepSlope()
{
    const f32 angle = std::acos(std::min(m_vGroundNormal.y, 1.0f)) * k_fRadiansToDegrees;
    const bool bSteep = FlattenXZ(m_vGroundNormal) != CKVector3() && // or nothing would lead him down from there
                        ((m_Options.m_bSlipperySurfaceSlides && m_Flags.Has(HeroMode::GroundSlips)) ||
                         (m_Options.m_bSlopeSlide && angle >= m_Tuning.m_ui8MaxSlopeAngle));
    if (bSteep && !m_Flags.Has(HeroState::OnSteepSlope))
        m_fSteepSlopeSince = GetNow();
    m_Flags.Set(HeroState::OnSteepSlope, bSteep);
}

void CKHkHeroBase::MoveBody()
{
    m_vDisplacement = m_vSelfDisplacement + m_vExternalDisplacement;
    m_vLastDisplacement = m_vDisplacement;
    CKVector3 vWanted = m_vPosition + m_vDisplacement;
    if (m_Flags.Has(HeroBehaviour::NoCollision))
    {
        m_vPreviousPosition = m_vPosition;
        m_vPosition = vWanted;
        m_PathFinding.SetPosition(m_vPosition);
    }
    else
    {
        if (m_Options.m_bWallCollision && !m_Flags.HasAny(HeroSystem::HangSkipsWalls, HeroBehaviour::OwnerSkipsWalls))
            CollideWithWalls(m_vDisplacement, vWanted);
        KeepOnPathGraph(m_vDisplacement, vWanted);
        UpdateGroundFilter(m_vDisplacement.y, m_fSpeed);
        ApplyMove(vWanted);
    }

    // What has pushed him aside in one frame is made up for on the model, bit by bit.
    const bool bPushed = m_Flags.HasAny(HeroState::TouchesWall, HeroMode::PutOnPath) || m_vPushB != CKVector3() ||
                         m_vPushC != CKVector3();
    if (bPushed && m_pNode && m_Options.m_bNodeOffsetOnPush &&
        !m_Flags.HasAny(HeroMode::Placed, HeroMode::NodeOffset, HeroMode::NoNodeOffset))
    {
        m_vNodeOffset = FlattenXZ(m_pNode->GetWorldPosition() - m_vPosition);
        m_Flags.Set(HeroMode::NodeOffset);
    }
}

// --- Rows

void CKHkHeroBase::AddOwnMove(const CKLocomotionRequest& a_rRequest)
{
    CKVector3 vWay;
    IntegrateLocomotion(a_rRequest, vWay);
    if (m_Flags.Has(HeroState::InAir))
    {
        m_vExternalDisplacement.y += vWay.y;
        vWay.y = 0.0f;
    }
    m_vSelfDisplacement += vWay;
}

void CKHkHeroBase::MoveFree(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Update)
        AddOwnMove(BuildLocomotionRequest());
}

void CKHkHeroBase::SetForcedMove(bool a_bOn)
{
    m_Flags.Set(HeroState::ForcedMove, a_bOn);
    m_Flags.Set(HeroBehaviour::NoPitch, a_bOn);
    m_Flags.Set(HeroSystem::NoRoll, a_bOn);
    if (!a_bOn)
        m_vWantedDirection = m_vDirection;
}

bool CKHkHeroBase::IsForcedSlideDue()
{
    return IsMovedByAction() ||
           m_Flags.HasAny(HeroState::KnockedBack, HeroBehaviour::PushedOff, HeroSystem::LetGo, HeroSystem::EdgeRecoil);
}

void CKHkHeroBase::MoveForcedSlide(CKStatePhase a_ePhase)
{
    if (a_ePhase != CKStatePhase::Update)
        return SetForcedMove(a_ePhase == CKStatePhase::Enter);
    AddOwnMove({.m_vDirection = m_ForcedSlide.m_vDirection,
                .m_vWantedDirection = m_ForcedSlide.m_vWantedDirection,
                .m_fAcceleration = m_ForcedSlide.m_fBrake,
                .m_fVerticalRate = m_fGravity,
                .m_fVerticalTarget = m_Tuning.m_fFallSpeed,
                .m_fTurnRate = m_ForcedSlide.m_fTurnRate,
                .m_bFollowGround = m_ForcedSlide.m_bFollowGround});
}

bool CKHkHeroBase::IsDashRunning()
{
    const auto& [first, second, third] = m_Dash.m_afDurations;
    return m_Flags.Has(HeroAction::DashRequested) &&
           (m_Dash.m_fStart == k_fNoTime || GetNow() - m_Dash.m_fStart < first + second + third);
}

void CKHkHeroBase::MoveDash(CKStatePhase a_ePhase)
{
    constexpr f32 k_fAsFastAsItGets = 1000.0f;
    if (a_ePhase != CKStatePhase::Update)
    {
        const bool bBegins = a_ePhase == CKStatePhase::Enter;
        m_Dash.m_fStart = bBegins ? GetNow() : k_fNoTime;
        if (bBegins)
            m_fSpeed = m_Dash.m_fStartSpeed;
        else
            m_Flags.Clear(HeroAction::DashRequested);
        return SetForcedMove(bBegins);
    }

    CKLocomotionRequest request = {.m_vDirection = m_Dash.m_vDirection,
                                   .m_vWantedDirection = m_Dash.m_vWantedDirection,
                                   .m_fVerticalRate = m_fGravity,
                                   .m_fVerticalTarget = m_Tuning.m_fFallSpeed,
                                   .m_fTurnRate = f32(m_Tuning.m_ui16ActionTurnRate),
                                   .m_bFollowGround = true};
    const f32 time = GetNow() - m_Dash.m_fStart;
    if (time < m_Dash.m_afDurations[0])
    {
        request.m_fWantedSpeed = k_fAsFastAsItGets;
        request.m_fAcceleration = m_Dash.m_fAcceleration;
    }
    else if (time < m_Dash.m_afDurations[0] + m_Dash.m_afDurations[1])
        request.m_fWantedSpeed = m_fSpeed;
    else
        request.m_fAcceleration = m_Dash.m_fBrake;
    IntegrateLocomotion(request, m_vSelfDisplacement);
}

// He teeters at a deep drop. Whoever goes on pushing him there goes over it; otherwise he steps back.
bool CKHkHeroBase::IsEdgeStopDue()
{
    constexpr f32 k_fSinceLastEdge = 0.1f;
    if (m_Flags.Has(HeroState::InAir))
        return false;
    return (m_Flags.Has(HeroSystem::EdgeStop) && !m_Flags.Has(HeroSystem::EdgeStopOver)) ||
           (m_Flags.Has(HeroSystem::AtEdge) && GetNow() - m_fLastEdgeTime > k_fSinceLastEdge);
}

void CKHkHeroBase::MoveEdgeStop(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_fSpeed = m_fVerticalSpeed = 0.0f;
        m_fEdgeStopSince = GetNow();
        m_Flags.Set(HeroSystem::EdgeStop);
        break;
    case CKStatePhase::Update:
        Teeter();
        break;
    case CKStatePhase::Leave:
        if (m_Flags.Has(HeroSystem::EdgeRecoil))
        {
            m_ForcedSlide = {.m_vDirection = -m_vEdgeNormal,
                             .m_vWantedDirection = m_vEdgeNormal,
                             .m_fBrake = m_Tuning.m_fEdgeRecoilBrake,
                             .m_fTurnRate = GetTurnRate(),
                             .m_bFollowGround = true};
            m_fSpeed = m_Tuning.m_fEdgeRecoilSpeed;
            m_fVerticalSpeed = m_Tuning.m_fEdgeRecoilLift;
        }
        m_fEdgeStopSince = k_fNoTime;
        m_Flags.Clear(HeroSystem::EdgeStop);
        break;
    }
}

void CKHkHeroBase::Teeter()
{
    if (IsA<CDynamicGround>(m_GroundHit.m_pMesh))
        RotateAboutY(m_vEdgeNormal, m_fCarryYawDelta);
    IntegrateLocomotion({.m_vDirection = m_vEdgeNormal,
                         .m_vWantedDirection = m_vEdgeNormal,
                         .m_fAcceleration = GetAcceleration(),
                         .m_fVerticalRate = m_fGravity,
                         .m_fVerticalTarget = m_Tuning.m_fFallSpeed,
                         .m_fTurnRate = GetTurnRate()},
                        m_vExternalDisplacement);

    if (GetNow() - m_fEdgeStopSince >= m_Tuning.m_fEdgeStopTime)
    {
        m_Flags.Set(HeroSystem::EdgeStopOver);
        const bool bGoesOn = m_ui8InputSpeedLevel != 0 && DotVector3(m_vInputDirection, m_vDirection) > 0.0f;
        if (!bGoesOn && m_vPushA == CKVector3())
            m_Flags.Set(HeroSystem::EdgeRecoil);
        else
            m_fLastEdgeTime = GetNow();
    }
    if (m_Flags.Has(HeroState::TouchesWall) && !m_Flags.Has(HeroBehaviour::AgainstWall))
    {
        m_Flags.Set(HeroSystem::EdgeStopOver);
        m_fLastEdgeTime = GetNow();
    }
}
