#include "enemies/CKHkMovableCharacter.h"

#include "camera/CKCameraPose.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKPathStepCpnt.h"
#include "render/CKFlaggedPath.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

// How he gets about: steps, legs and paths.

using Character = CKHkMovableCharacter;

// For his wanderings. Whoever he walks up to, he reaches as heroes do.
constexpr CKPFPassability k_Wanderer = {.m_ui32Flags = CKPFPassability::k_AvoidsBlocked | 1 << 1, .m_fWidth = 0.0f};

f32 Character::RollBetween(f32 a_fLow, f32 a_fHigh)
{
    return std::lerp(a_fLow, a_fHigh, RandFraction());
}

CKVector3 Character::GetForward() const
{
    return GetLevelWay({}, m_pNode->m_Frame.m_Modelling.at);
}

void Character::Face(const CKVector3& a_vForward)
{
    m_pNode->AlignUpAxisWithRight(m_Run.m_vUp, a_vForward);
}

bool Character::TurnTowards(const CKVector3& a_vDirection, f32 a_fRate, f32 a_fFrameTime)
{
    const CKVector3 vWanted = GetLevelWay({}, a_vDirection);
    if (vWanted == CKVector3())
        return true;
    CKApproach heading = {HeadingAngleFromZ(vWanted), a_fRate, HeadingAngleFromZ(GetForward())};
    ApproachAngle(heading, a_fFrameTime);
    Face(GetHeadingVector(heading.current));
    return heading.current == heading.target;
}

f32 Character::Accelerate(f32 a_fTarget, f32 a_fAcceleration, f32 a_fFrameTime)
{
    m_Run.m_Speed.target = a_fTarget;
    m_Run.m_Speed.speed = a_fAcceleration;
    return ApproachValue(m_Run.m_Speed, a_fFrameTime);
}

// --- Steps

// As far as nothing is in the way.
CKVector3 Character::Advance(f32 a_fFrameTime)
{
    if (!Has(k_OnGround))
    {
        Fly(a_fFrameTime);
        return {};
    }
    const CKVector3 vFrom = m_pNode->GetPosition(), vForward = GetForward();
    CKVector3 vTo = vFrom + vForward * (m_Run.m_Speed.current * a_fFrameTime);
    CKVector3 vAway;
    if (!Has(k_KeepsToFloor))
    {
        const CKVector3 vStep = k_vWorldUp * m_Values.m_fStepHeight;
        MoveStepResult move;
        if (Pages().m_pSrvCollision->MoveCircleWithSlide(move, m_Values.m_fRadius, 2.0f * m_Values.m_fRadius,
                                                         vFrom + vStep, vTo + vStep) != MoveStepResult::k_Free)
            vAway = move.m_vNormal;
        vTo = {move.m_vPosition.x, vTo.y, move.m_vPosition.z};
    }

    if (const CKVector3 vInside = FindBorder(vFrom, vTo); vInside != CKVector3())
    {
        StandStill();
        return vInside;
    }
    if (const CKVector3 vOpen = FindClosedCell(vFrom, vTo); vOpen != CKVector3())
        return vOpen;
    if (Has(k_KeepsToFloor))
        vTo.y = m_Area.minimum.y;
    else if (!FindGround(vTo, m_Values.m_fStepHeight) || std::abs(vTo.y - vFrom.y) > m_Values.m_fStepHeight)
        return -vForward;
    m_pNode->SetPosition(vTo);
    return vAway;
}

// Only his targets keep him in his area.
void Character::Fly(f32 a_fFrameTime)
{
    constexpr f32 k_fClimb = 0.6f; // for each metre ahead
    const f32 step = m_Run.m_Speed.current * a_fFrameTime;
    CKVector3 vTo = m_pNode->GetPosition() + GetForward() * step;
    vTo.y = MoveTowards(vTo.y, m_Run.m_vTarget.y, k_fClimb * step);
    m_pNode->SetPosition(vTo);
}

// Whoever is outside may come in.
CKVector3 Character::FindBorder(const CKVector3& a_vFrom, const CKVector3& a_vTo) const
{
    const auto getWayIn = [](f32 a_f, f32 a_fMinimum, f32 a_fMaximum)
    { return std::clamp(a_f, a_fMinimum, std::max(a_fMinimum, a_fMaximum)) - a_f; };
    const auto getInside = [&](f32 a_fOld, f32 a_fNew, f32 a_fMinimum, f32 a_fMaximum)
    {
        const f32 way = getWayIn(a_fNew, a_fMinimum, a_fMaximum);
        return std::abs(way) > std::abs(getWayIn(a_fOld, a_fMinimum, a_fMaximum)) ? std::copysign(1.0f, way) : 0.0f;
    };
    if (IsFree())
        return {};
    return GetLevelWay({}, {getInside(a_vFrom.x, a_vTo.x, m_Area.minimum.x, m_Area.maximum.x), 0.0f,
                            getInside(a_vFrom.z, a_vTo.z, m_Area.minimum.z, m_Area.maximum.z)});
}

// Whoever stands in one may leave it.
CKVector3 Character::FindClosedCell(const CKVector3& a_vFrom, const CKVector3& a_vTo) const
{
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    CKPFPosition from = {a_vFrom}, to = {a_vTo};
    if (!Has(k_AvoidsCells) || !rGraph.LocateNode(from) || !rGraph.LocateNode(to))
        return {};
    const CKPFPlace place = rGraph.GetPlace(to);
    if (place == rGraph.GetPlace(from) || rGraph.GetNode(to.m_ui16Node)->m_Area.m_Grid.IsOpen(place.m_Cell, k_Wanderer))
        return {};
    const CKVector3 vOut = a_vFrom - rGraph.GetCentre(place).m_vPoint;
    return std::abs(vOut.x) > std::abs(vOut.z) ? CKVector3{std::copysign(1.0f, vOut.x), 0.0f, 0.0f}
                                               : CKVector3{0.0f, 0.0f, std::copysign(1.0f, vOut.z)};
}

bool Character::FindGround(CKVector3& a_rvPoint, f32 a_fReach)
{
    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints({.m_fTolerance1 = a_fReach}, &hit, &a_rvPoint, 1);
    if (hit.m_ui32Status > CKGroundHit::k_AboveWithin1)
        return false;
    hit.GetWorldPoint(a_rvPoint);
    if (!Has(k_Upright))
        hit.GetWorldNormal(m_Run.m_vUp);
    return true;
}

bool Character::HasRoom(const CKVector3& a_vWay) const
{
    const CKVector3 vFrom = m_pNode->GetPosition(), vStep = k_vWorldUp * m_Values.m_fStepHeight;
    return FindBorder(vFrom, vFrom + a_vWay) == CKVector3() && FindClosedCell(vFrom, vFrom + a_vWay) == CKVector3() &&
           (Has(k_KeepsToFloor) ||
            Pages().m_pSrvCollision->SweepCircleAgainstEdges(m_Values.m_fRadius, 2.0f * m_Values.m_fRadius,
                                                             vFrom + vStep, vFrom + vStep + a_vWay) >= 1.0f);
}

// Away from there, or past it where that way is shut. False: he is cornered, and bears it.
bool Character::ChooseFlight(const CKVector3& a_vThreat)
{
    constexpr f32 k_fRoom = 1.5f;
    for (const f32 turn : {0.0f, 0.6f, -0.6f, 1.2f, -1.2f, 1.8f, -1.8f, 2.4f, -2.4f})
    {
        m_Run.m_vFlight = GetLevelWay(a_vThreat, m_pNode->GetPosition());
        RotateAboutY(m_Run.m_vFlight, turn);
        if (HasRoom(m_Run.m_vFlight * k_fRoom))
            return true;
    }
    return false;
}

// Along what is in the way, and a little off it, by the shorter turn.
CKVector3 Character::TurnAside(const CKVector3& a_vAway) const
{
    constexpr f32 k_fOff = 0.35f, k_fHeadOn = 0.05f;
    CKVector3 vAlong = GetForward() - a_vAway * DotVector3(GetForward(), a_vAway);
    if (LengthVector3(vAlong) < k_fHeadOn)
        vAlong = CrossVector3(a_vAway, k_vWorldUp);
    NormalizeVector3(vAlong);
    return GetLevelWay({}, vAlong + a_vAway * k_fOff);
}

// False: there is no way.
bool Character::FollowRoute(const CKVector3& a_vGoal, CKVector3& a_rvPosition, f32 a_fFrameTime)
{
    const u32 ui32Result =
        m_PathFinding.SetDestination(a_vGoal) ? m_PathFinding.Update(a_rvPosition) : CKPathFindingCpnt::k_NoRoute;
    if (ui32Result & CKPathFindingCpnt::k_NoRoute)
        return false;
    if (!(ui32Result & CKPathFindingCpnt::k_HasWaypoint))
        return true;
    const f32 step =
        Accelerate(m_Values.m_fApproachSpeed, m_Values.m_fApproachAcceleration, a_fFrameTime) * a_fFrameTime;
    a_rvPosition = MoveTowards(a_rvPosition, m_PathFinding.m_Waypoint.m_vPoint, step);
    FindGround(a_rvPosition, m_Values.m_fGroundReach);
    return true;
}

// --- Legs

void Character::SetTarget(const CKVector3& a_vTarget)
{
    m_Run.m_vLegStart = m_pNode->GetPosition();
    m_Run.m_vTarget = a_vTarget;
}

void Character::PickTarget(CKVector3 a_vDirection)
{
    RotateAboutY(a_vDirection, RollBetween(-m_Values.m_fWanderAngle, m_Values.m_fWanderAngle));
    const CKVector3 vTarget =
        m_pNode->GetPosition() + a_vDirection * RollBetween(m_Values.m_fLegMinimum, m_Values.m_fLegMaximum);
    SetTarget(IsFree() ? vTarget : Has(k_OnGround) ? KeepOnGround(vTarget) : KeepInSky(vTarget));
}

// Before the border he turns along it; out of a corner, towards the middle.
CKVector3 Character::KeepOnGround(const CKVector3& a_vTarget) const
{
    const CKVector3& vFrom = m_pNode->GetPosition();
    CKVector3 vTarget = a_vTarget;
    if (const CKVector3 vInside = FindBorder(vFrom, vTarget); vInside != CKVector3())
        vTarget = vFrom + TurnAside(vInside) * m_Values.m_fLegMinimum;
    if (FindBorder(vFrom, vTarget) != CKVector3())
        vTarget = vFrom + GetLevelWay(vFrom, (m_Area.minimum + m_Area.maximum) * 0.5f) * m_Values.m_fLegMinimum;
    return vTarget;
}

// Birds aim for an inner box, so that they can still turn in time.
CKVector3 Character::KeepInSky(const CKVector3& a_vTarget) const
{
    const CKVector3 vMargin = CKVector3{1.0f, 1.0f, 1.0f} * GetTurnMargin();
    const CKVector3 vMiddle = (m_Area.minimum + m_Area.maximum) * 0.5f;
    CKBox inner = {m_Area.maximum - vMargin, m_Area.minimum + vMargin};
    for (f32 CKVector3::*pAxis : {&CKVector3::x, &CKVector3::y, &CKVector3::z})
        if (inner.minimum.*pAxis > inner.maximum.*pAxis)
            inner.minimum.*pAxis = inner.maximum.*pAxis = vMiddle.*pAxis;

    const CKVector3& vFrom = m_pNode->GetPosition();
    const f32 rise = 0.5f * std::min(inner.maximum.y - inner.minimum.y, vMargin.y);
    CKVector3 vTarget = a_vTarget + k_vWorldUp * RollBetween(-rise, rise);
    const auto isBeyond = [&](f32 CKVector3::*a_pAxis)
    { return vTarget.*a_pAxis < inner.minimum.*a_pAxis || vTarget.*a_pAxis > inner.maximum.*a_pAxis; };
    const bool bBeyondX = isBeyond(&CKVector3::x), bBeyondZ = isBeyond(&CKVector3::z);
    if (bBeyondX || bBeyondZ)
    {
        const CKVector3 vWay = a_vTarget - vFrom;
        const bool bAlongZ = bBeyondX && (!bBeyondZ || std::abs(vWay.x) > std::abs(vWay.z));
        f32 CKVector3::*pAxis = bAlongZ ? &CKVector3::z : &CKVector3::x;
        vTarget.*pAxis = vFrom.*pAxis + std::copysign(vMargin.x, vMiddle.*pAxis - vFrom.*pAxis);
    }
    ClampPointToBox(inner, vTarget, vTarget);
    return vTarget;
}

f32 Character::GetTurnMargin() const
{
    constexpr f32 k_fTurn = 2.35619f; // three eighths of a circle
    return m_Values.m_fTurnRate > 0.0f ? k_fTurn / m_Values.m_fTurnRate * m_Values.m_fMoveSpeed : 0.0f;
}

bool Character::IsTargetWithin(f32 a_fDistance) const
{
    return DistanceXZ(m_pNode->GetPosition(), m_Run.m_vTarget) <= a_fDistance;
}

// There, past it, or standing before it because he is going to pause.
bool Character::HasArrived() const
{
    const f32 near = Has(k_OnGround) ? 0.2f : 0.01f * m_Values.m_fLegMinimum;
    const CKVector3 vLeft = FlattenXZ(m_Run.m_vTarget - m_pNode->GetPosition());
    return IsTargetWithin(near) || DotVector3(vLeft, m_Run.m_vTarget - m_Run.m_vLegStart) <= 0.0f ||
           (Is(k_WillPause) && m_Run.m_Speed.current == 0.0f);
}

void Character::DecideToPause()
{
    if (Has(k_MayPause) && !Is(k_HasDecided))
        Set(k_WillPause, RandFraction() <= m_Values.m_fPauseChance);
    Set(k_HasDecided);
}

// --- Paths

// Also ahead of time, past a station that he hasn't reached.
void Character::GoOn()
{
    if (CountReleased() == std::numeric_limits<i8>::max())
        return;
    ++m_Run.m_ui8ReleasedSteps;
    if (CountReleased() == 0)
        Set(k_IsPausing | k_WillPause, false);
}

void Character::StepAlongPath(f32 a_fSpeed, f32 a_fAcceleration, f32 a_fFrameTime)
{
    constexpr u32 k_ui32MostParts = 4; // of a step, from end to end
    const f32 length = m_pPath->GetLength();
    if (length <= 0.0f)
        return;
    const f32 speed = Accelerate(Is(k_WillPause | k_IsPausing) ? 0.0f : a_fSpeed, a_fAcceleration, a_fFrameTime);
    f32 way = std::min(speed * a_fFrameTime, length);
    if (Is(k_WillPause) && m_Run.m_Speed.current == 0.0f)
    {
        Set(k_IsPausing);
        Set(k_WillPause, false);
    }
    for (u32 i = 0; i < k_ui32MostParts && way > 0.0f && !Is(k_IsPausing); ++i)
        way -= MoveAlongPath(way);
    PlaceOnPath();

    m_Run.m_fTimer -= a_fFrameTime;
    if (!Has(k_MayPause) || HasStations() || m_Run.m_fTimer > 0.0f || GetState() == k_Flees)
        return;
    DecideToPause();
    if (Is(k_WillPause))
        return;
    m_Run.m_fTimer = RollBetween(m_Values.m_fLegMinimum, m_Values.m_fLegMaximum);
    Set(k_HasDecided, false);
}

// Up to a station that holds him, or to the path's end. Answers how far he has come.
f32 Character::MoveAlongPath(f32 a_fWay)
{
    constexpr f32 k_fPast = 0.001f;
    const f32 length = m_pPath->GetLength(), from = m_Run.m_fPathDistance;
    const bool bBack = Is(k_GoesBack);
    const f32 end = bBack ? 0.0f : length;
    f32 to = MoveTowards(from, end, a_fWay);
    u32 ui32Met = 0;
    if (const std::optional<f32> station = FindStation(from, to, ui32Met))
    {
        to = MoveTowards(*station, end, k_fPast);
        Set(k_IsPausing);
        StandStill();
    }
    m_Run.m_ui8PassedSteps = static_cast<u8>(m_Run.m_ui8PassedSteps + ui32Met);

    CKVector3 vPoint;
    m_pPath->m_fCurrentDistance = from; // others may use the path as well
    m_pPath->Evaluate(vPoint, to == length ? std::nextafter(length, 2.0f * length) : to);
    m_Run.m_fPathDistance = to;
    if (to != end)
        return std::abs(to - from);
    if (Has(k_AvoidsCells))
        Set(k_GoesBack, !bBack);
    m_Run.m_fPathDistance = bBack ? k_fPast : Has(k_AvoidsCells) ? length : 0.0f;
    return std::abs(to - from);
}

bool Character::HasStations() const
{
    return m_pPath && m_pPathSteps && !m_pPathSteps->m_afSteps.empty();
}

// The first one that holds him, and how many he meets up to there.
std::optional<f32> Character::FindStation(f32 a_fFrom, f32 a_fTo, u32& a_rui32Met) const
{
    if (!Has(k_MayPause) || !HasStations())
        return std::nullopt;
    const f32 length = m_pPath->GetLength();
    const bool bBack = a_fTo < a_fFrom;
    const f32 low = std::min(a_fFrom, a_fTo);
    const f32 high = !bBack && a_fTo >= length ? std::nextafter(length, 2.0f * length) : std::max(a_fFrom, a_fTo);
    const u32 ui32Met = m_pPathSteps->CountStepsInRange(low, high);
    const u32 ui32Free = static_cast<u32>(std::max<i32>(CountReleased(), 0));
    a_rui32Met = std::min(ui32Met, ui32Free + 1);
    if (ui32Met <= ui32Free)
        return std::nullopt;
    return m_pPathSteps->m_afSteps[bBack ? m_pPathSteps->CountStepsBefore(high) - 1 - ui32Free
                                         : m_pPathSteps->CountStepsBefore(low) + ui32Free];
}

void Character::PlaceOnPath()
{
    if (!m_pPath || !m_pNode)
        return;
    CKVector3 vPoint, vAhead, vUp;
    m_pPath->EvaluateQuiet(vPoint, m_Run.m_fPathDistance, &vAhead, &vUp);
    if (Has(k_OnGround))
        FindGround(vPoint, m_Values.m_fGroundReach);
    m_Run.m_vUp = Has(k_Upright) ? k_vWorldUp : vUp;
    m_pNode->SetPosition(vPoint);
    Face(Is(k_GoesBack) ? -vAhead : vAhead);
}
