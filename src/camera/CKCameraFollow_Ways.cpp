// The level's ways: the view looks along the one that they are on, and shows whoever is lost where it goes on.

#include "camera/CKCameraFollow.h"

#include "camera/CKCameraTaskWay.h"
#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"

#include <algorithm>
#include <utility>

// Where ways part, he takes the one to what he has to do next, or stays on the one that he came by, unless he turns
// off.
void CKCameraFollow::FollowWay(const CKSrvCamera& a_rService)
{
    constexpr f32 k_fLoyalty = 0.3f, k_fWanted = 0.6f, k_fSure = 0.5f;
    CKVector3 vCourse = m_State.m_vCourse;
    const CKCameraWay* pBefore = std::exchange(m_State.m_pWay, nullptr);
    m_State.m_Lead = {};
    if (IsSteady() || !(NormalizeVector3(vCourse) > 0.0f))
        return;
    f32 best = 0.0f;
    for (const CKCameraWay* pWay : a_rService.m_apWays)
    {
        const CKCameraWay::Lead lead = pWay->FindLead(m_State.m_vTarget, vCourse);
        const auto* pToTask = CastTo<CKCameraTaskWay>(pWay);
        if (!(lead.m_fFit > 0.0f) || (pToTask && pToTask->IsOver()))
            continue;
        const bool bWanted = pToTask && pToTask->IsWanted(m_State.m_vTarget, lead);
        const f32 fit = lead.m_fFit + (pWay == pBefore ? k_fLoyalty : 0.0f) + (bWanted ? k_fWanted : 0.0f);
        if (fit > best)
        {
            best = fit;
            m_State.m_Lead = lead;
            m_State.m_pWay = pWay;
        }
    }
    const bool bWanders = m_State.m_fWonderTime > 0.0f; // for what lies about after a fight
    if (best > 0.0f && LengthVector3(m_State.m_vCourse) > k_fSure && !bWanders)
    {
        m_State.m_pLastWay = m_State.m_pWay;
        m_State.m_fLastEnd = m_State.m_Lead.m_fEnd;
    }
}

// Whoever holds his keys and gets nowhere looks at a wall, and the way may lie behind the view. So it may for whoever
// has lifted a treasure, or rests after a fight.
void CKCameraFollow::ShowWayOn(CKSrvCamera& a_rService, f32 a_fSeconds)
{
    constexpr f32 k_fPatience = 1.0f, k_fTurned = 2.0f, k_fAtRest = 5.0f * k_fDegreesToRadians, k_fWonders = 5.0f;
    const f32 k_fClearlyAside = std::cos(30.0f * k_fDegreesToRadians), k_fAhead = std::cos(12.0f * k_fDegreesToRadians);
    const CKVector3 vView = GetHeadingVector(m_State.m_fHeading);
    const bool bHeldUp = a_rService.m_ui32Flags & CKSrvCamera::k_PlayersHeldUp;
    const bool bComesBack = !bHeldUp && std::min(DotVector3(m_State.m_vVelocity, vView),
                                                 DotVector3(m_State.m_vSecondVelocity, vView)) < -k_fWalkingSpeed;
    m_State.m_fHeldUpTime = std::max(m_State.m_fHeldUpTime + (bHeldUp ? a_fSeconds : -a_fSeconds), 0.0f);
    const bool bRanBlindly = HasRunBlindly(a_fSeconds);
    const bool bOnGuard = a_rService.IsOnGuard();
    m_State.m_fWonderTime = bOnGuard ? k_fWonders : std::max(m_State.m_fWonderTime - a_fSeconds, 0.0f);
    const bool bWonders = !bOnGuard && HasSettled() && m_State.m_fWonderTime > 0.0f;
    const bool bAcross = !bHeldUp && RunsAcross();              // the turn would lead him off...
    const bool bGoesOn = m_State.m_bTurnsAtRest && !IsAtRest(); // ...or in a circle
    if (bWonders || bRanBlindly || a_rService.m_ui32Flags & CKSrvCamera::k_ShowsWayOn)
        m_State.m_fHeldUpTime = k_fPatience;
    if (!bAcross)
        a_rService.m_ui32Flags &= ~CKSrvCamera::k_ShowsWayOn;
    if (IsSteady() || a_rService.m_bYawTurned || bComesBack || bGoesOn || bAcross)
    {
        m_State.m_fHeldUpTime = 0.0f;
        m_State.m_bShowsWayOn = m_State.m_bTurnsAtRest = false;
    }
    if (m_State.m_fHeldUpTime == 0.0f && !m_State.m_bShowsWayOn)
        m_State.m_ui32ShownInVain = 0;
    if (m_State.m_fHeldUpTime < k_fPatience && !m_State.m_bShowsWayOn)
        return;
    CKVector3 vWayOn = FindWayOn(a_rService);
    const f32 turn = HeadingAngleFromZ(vWayOn) - m_State.m_fHeading;
    const auto seesBoth = [&](const CKVector3& a_vEye) { return !m_State.m_Second || FindPair().IsSeenFrom(a_vEye); };
    if (seesBoth(DrawIn(GetSightLine())) && !seesBoth(GetSightLine(0.0f, turn).m_vEye))
        vWayOn = {}; // it doesn't lose one of them for that
    const bool bInVain = m_State.m_fHeldUpTime > k_fTurned && std::abs(m_State.m_fTurnSpeed) < k_fAtRest;
    const f32 start = bRanBlindly ? 0.0f : k_fClearlyAside; // behind the view, where he was going
    m_State.m_bShowsWayOn =
        vWayOn != CKVector3() && !bInVain && DotVector3(vWayOn, vView) < (m_State.m_bShowsWayOn ? k_fAhead : start);
    m_State.m_bTurnsAtRest = m_State.m_bShowsWayOn && (bWonders || bRanBlindly || m_State.m_bTurnsAtRest);
    if (m_State.m_bShowsWayOn)
        m_State.m_Lead = {vWayOn, 1.0f};
    else if (vWayOn != CKVector3()) // he looks there, and has another go
    {
        m_State.m_ui32ShownInVain += bHeldUp;
        m_State.m_fHeldUpTime = 0.5f * k_fPatience;
    }
    else
        m_State.m_fHeldUpTime = k_fPatience;
}

// Along a way towards the eye, if only in short bits, and now they rest: they don't see where they have got.
bool CKCameraFollow::HasRunBlindly(f32 a_fSeconds)
{
    constexpr f32 k_fLong = 2.5f; // seconds
    if (IsAtRest())
    {
        const bool bBlindly = HasSettled() && m_State.m_fBlindTime > k_fLong;
        if (bBlindly)
            m_State.m_fBlindTime = 0.0f;
        return bBlindly;
    }
    const f32 ahead = GetAhead();
    if (ahead > 0.0f)
        m_State.m_fBlindTime = 0.0f;
    else if (ahead < 0.0f && m_State.m_Lead.m_fFit > 0.0f)
        m_State.m_fBlindTime += a_fSeconds;
    return false;
}

// To which end of a way the goal lies.
static f32 FindEndTowards(const CKCameraWay& a_rWay, const CKVector3& a_vPlace, const CKVector3& a_vGoal)
{
    const auto find = [&](const CKVector3& a_vPoint)
    {
        const auto getDistance = [&](const CKVector3& a_v) { return DistanceXZ(a_v, a_vPoint); };
        return f32(std::ranges::min_element(a_rWay.m_avPoints, {}, getDistance) - a_rWay.m_avPoints.begin());
    };
    const f32 way = find(a_vGoal) - find(a_vPlace);
    return std::copysign(1.0f, a_rWay.m_bRing ? std::remainder(way, f32(a_rWay.m_avPoints.size())) : way);
}

// Along the nearest way, towards what is to do next. Without a task they go on, not back.
CKVector3 CKCameraFollow::FindWayOn(const CKSrvCamera& a_rService) const
{
    constexpr f32 k_fFarthest = 20.0f, k_fWanted = 6.0f; // metres
    const CKVector3& vPlace = m_State.m_vTarget;
    const u32 ui32InVain = m_State.m_ui32ShownInVain;
    const auto isWanted = [&](const CKCameraWay* a_pWay)
    {
        const auto* pToTask = CastTo<CKCameraTaskWay>(a_pWay);
        return pToTask && pToTask->IsWanted(vPlace, {pToTask->m_avPoints.back() - vPlace});
    };
    const auto itTask = std::ranges::find_if(a_rService.m_apWays, isWanted);
    const CKCameraWay* pBest = nullptr;
    f32 least = k_fFarthest;
    for (const CKCameraWay* pWay : a_rService.m_apWays)
        if (const f32 distance = pWay->FindDistance(vPlace) - (isWanted(pWay) ? k_fWanted : 0.0f);
            distance < least && (isWanted(pWay) || !IsA<CKCameraTaskWay>(pWay)))
        {
            least = distance;
            pBest = pWay;
        }
    if (!pBest)
        return {};
    if (isWanted(pBest))
        return pBest->FindWayOn(vPlace, 1.0f, ui32InVain);
    if (itTask != a_rService.m_apWays.end())
        return pBest->FindWayOn(vPlace, FindEndTowards(*pBest, vPlace, (*itTask)->m_avPoints.front()), ui32InVain);
    const CKVector3 vView = GetHeadingVector(m_State.m_fHeading);
    const f32 end = pBest == m_State.m_pLastWay ? m_State.m_fLastEnd : pBest->FindEnd(vPlace, vView);
    return pBest->FindWayOn(vPlace, end, ui32InVain);
}

// 0 to 1: how far the way that they are on leads the view. Whoever holds the stick ahead is led round the bends; the
// others would be led off.
f32 CKCameraFollow::FindGuidance() const
{
    constexpr f32 k_fAside = 0.8f, k_fStraight = 0.95f; // cosines
    if (m_State.m_bShowsWayOn)
        return 1.0f;
    return m_State.m_Lead.m_fFit * std::clamp((GetAhead() - k_fAside) / (k_fStraight - k_fAside), 0.0f, 1.0f);
}

f32 CKCameraFollow::FindTurnAlongWay() const
{
    constexpr f32 k_fRate = 3.5f, k_fReach = 6.0f; // per second, metres
    CKVector3 vAhead = m_State.m_Lead.m_vAhead * k_fReach;
    if (m_State.m_Second && !m_State.m_bShowsWayOn) // from the one behind, past the one before him; not across the way
    {
        const CKVector3 vApart = FlattenXZ(m_State.m_vTarget - *m_State.m_Second);
        CKVector3 vToFirst = vApart;
        NormalizeVector3(vToFirst);
        vAhead += vApart * DotVector3(vToFirst, m_State.m_Lead.m_vAhead);
    }
    const f32 aside = std::remainder(HeadingAngleFromZ(vAhead) - m_State.m_fHeading, k_fTwoPi);
    const f32 along = m_State.m_Second ? k_fPairTurnSpeed : k_fWaySpeed;
    const f32 most = m_State.m_bShowsWayOn ? k_fWayOnSpeed : along;
    const f32 turn = std::clamp(aside * k_fRadiansToDegrees * k_fRate, -most, most);
    if (m_State.m_bShowsWayOn)
        return turn;
    const f32 share = std::min(LengthVector3(m_State.m_vCourse) / k_fShortCourse, 1.0f);
    return turn * GetMotion() * share;
}
