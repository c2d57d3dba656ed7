// What walls do to the view: it turns away from them, yields to corners, and rises where they push it close to him.

#include "camera/CKCameraFollow.h"

#include "core/CKApproach.h"
#include "core/CKShapes.h"

#include <algorithm>

namespace
{
constexpr f32 k_fLiftRate = 6.0f; // per second

constexpr f32 k_fLoneDodge = 0.25f;   // of the speed, while only one of two players moves...
constexpr f32 k_fAcrossDodge = 0.25f; // ...or they run across the picture

constexpr f32 k_fFeelerAngle = 20.0f * k_fDegreesToRadians;
constexpr f32 k_fLeastRoom = 0.2f; // of a feeler: with less on both sides, the difference means little
constexpr f32 k_fWidestTurn = 120.0f * k_fDegreesToRadians; // out of a corner
constexpr f32 k_fNeed = 3.0f;                               // of room, for a share of the line that is missing
constexpr f32 k_fWayOut = 0.3f;                             // more of the line than now is worth a wide turn
constexpr f32 k_fLeastYield = 0.25f * k_fDegreesToRadians;
constexpr f32 k_fMostYield = 40.0f * k_fDegreesToRadians;

constexpr f32 k_fMostLift = 1.2f;
constexpr f32 k_fSteepestLift = 0.85f; // per metre away from the target
} // namespace

// Towards the side where the eye has more room, if it needs some. This lines the view up with a passage, and leads it
// out of corners: the faster, the closer the eye would have to come. Without motion, only that.
f32 CKCameraFollow::FindDodge(f32 a_fMotion) const
{
    const CKSightLine way = {GetSightLine().m_vSubject, GetSightLine(k_fFeelerAhead).m_vSubject};
    const f32 ahead = k_fFeelerAhead * way.FindFreeShare(CKCameraBoom::k_fClearance);
    const auto feel = [&](f32 a_fTurn)
    { return GetSightLine(ahead, a_fTurn - m_State.m_fTurnSpeed * ahead).FindFreeShare(CKCameraBoom::k_fClearance); };
    const f32 free = feel(0.0f);
    if (free == 1.0f)
        return 0.0f;
    f32 left = feel(k_fFeelerAngle);
    f32 right = feel(-k_fFeelerAngle);
    const f32 closeness = std::max(1.0f - free * GetArmLength() / k_fCloseDistance, 0.0f);
    if (closeness > 0.0f)
        for (f32 angle = 1.5f * k_fFeelerAngle; angle <= k_fWidestTurn && std::max(left, right) < free + k_fWayOut;
             angle += 0.5f * k_fFeelerAngle)
        {
            left = feel(angle);
            right = feel(-angle);
        }
    const f32 motion = m_State.m_Second && a_fMotion > 0.0f
                           ? std::max(LengthVector3(GetCommonWay()), k_fLoneDodge * a_fMotion)
                           : a_fMotion;
    const f32 along = a_fMotion > 0.0f ? std::max(std::abs(GetAhead()), k_fAcrossDodge) : 1.0f;
    const f32 calm = k_fDodgeSpeed * std::min((1.0f - free) * k_fNeed, 1.0f) * motion * along;
    const f32 most = std::lerp(k_fPairSpeed, k_fDodgeSpeed, std::min(LengthVector3(m_State.m_vCourse), 1.0f));
    const f32 speed = m_State.m_Second ? std::lerp(std::min(calm, most), k_fPairYieldSpeed, closeness)
                                       : std::lerp(calm, k_fYieldSpeed, closeness);
    return speed * (left - right) / std::max({left, right, k_fLeastRoom});
}

// After a sharp turn the boom needs a moment to draw the eye in. Until then, the line of sight pivots on the corner.
void CKCameraFollow::YieldToCorner(f32 a_fSeconds)
{
    if (m_State.m_Boom.CanClear(GetSightLine(), a_fSeconds))
        return;
    const f32 speed = m_State.m_Second ? k_fPairYieldSpeed : k_fYieldSpeed;
    const f32 most = speed * k_fDegreesToRadians * a_fSeconds;
    for (f32 angle = k_fLeastYield; angle <= k_fMostYield; angle *= 2.0f)
        for (const f32 turn : {angle, -angle})
            if (m_State.m_Boom.CanClear(GetSightLine(0.0f, turn), a_fSeconds))
            {
                m_State.m_fHeading += std::clamp(turn, -most, most);
                return;
            }
}

bool CKCameraFollow::AvoidWalls(f32 a_fSeconds)
{
    CKCameraBoom::Forecast forecast;
    for (std::size_t i = 0; i < forecast.size(); ++i)
        forecast[i] = GetSightLine(f32(i) * CKCameraBoom::k_fForecastStep);
    const bool bSmooth = m_State.m_Boom.Step(forecast, a_fSeconds);
    m_State.m_fLift = std::lerp(m_State.m_fLift, FindLift(), bSmooth ? GetClosedShare(k_fLiftRate, a_fSeconds) : 1.0f);
    return bSmooth;
}

// As far as ceilings let it: above the eye, and above where the target is about to be.
f32 CKCameraFollow::FindLift() const
{
    const CKSightLine line = GetSightLine();
    const CKVector3 vEye = DrawIn(line);
    const f32 closeness = 1.0f - DistanceVector3(vEye, line.m_vSubject) / k_fCloseDistance;
    if (m_State.m_Boom.IsOut() || closeness <= 0.0f)
        return 0.0f;
    const f32 away = DistanceXZ(vEye, line.m_vSubject);
    f32 lift = std::min(k_fMostLift * closeness, std::max(away * k_fSteepestLift, k_fLeastDistance - away));
    for (const CKVector3& vFoot : {vEye, vEye + m_State.m_vVelocity * k_fFeelerAhead})
        lift *= CKSightLine{vFoot, vFoot + k_vWorldUp * lift}.FindFreeShare(CKCameraBoom::k_fClearance);
    return lift;
}

// Towards the height that the camera looks at, so that it never comes close to a face.
CKVector3 CKCameraFollow::DrawIn(const CKSightLine& a_rLine) const
{
    const f32 rise = m_fLookHeight - std::min(m_fLookHeight, k_fSubjectHeight);
    return m_State.m_Boom.DrawIn(a_rLine.m_vSubject + k_vWorldUp * rise, a_rLine.m_vEye);
}
