// The level's ways: the view looks along the one that they are on, and shows where it goes on.

#include "camera/CKCameraFollow.h"

#include "camera/CKCameraTaskWay.h"
#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"

#include <algorithm>
#include <utility>

// Where ways part, he takes the one to what he has to do next, or stays on the one that he came by, unless he turns
// off.
void CKCameraFollow::FollowWay(CKSrvCamera& a_rService)
{
    constexpr f32 k_fLoyalty = 0.3f, k_fWanted = 0.6f, k_fSure = 0.5f, k_fVerySure = 0.9f;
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
    // Something is over: they may only run for what lies about.
    const f32 sure = a_rService.m_ui32Flags & CKSrvCamera::k_ShowsWayOn ? k_fVerySure : k_fSure;
    if (best > 0.0f && LengthVector3(m_State.m_vCourse) > sure)
    {
        a_rService.m_ui32Flags &= ~CKSrvCamera::k_ShowsWayOn; // they have found it
        m_State.m_pLastWay = m_State.m_pWay;
        m_State.m_fLastEnd = m_State.m_Lead.m_fEnd;
    }
}

// Where something is over, or they have run towards the eye, the way on may lie behind the view: it turns there while
// they rest, until they go on.
void CKCameraFollow::ShowWayOn(CKSrvCamera& a_rService, f32 a_fSeconds)
{
    const f32 k_fClearlyAside = std::cos(30.0f * k_fDegreesToRadians), k_fAhead = std::cos(12.0f * k_fDegreesToRadians);
    const bool bBegan = std::exchange(m_State.m_bShowsWayOn, false);
    m_State.m_bRanBlindly &= (a_rService.m_ui32Flags & CKSrvCamera::k_ShowsWayOn) != 0;
    if (HasRunBlindly(a_fSeconds))
    {
        m_State.m_bRanBlindly = true;
        a_rService.m_ui32Flags |= CKSrvCamera::k_ShowsWayOn;
    }
    if (!(a_rService.m_ui32Flags & CKSrvCamera::k_ShowsWayOn) || IsSteady())
        return;
    CKVector3 vWayOn;
    if (!a_rService.m_bYawTurned && (!bBegan || IsAtRest()))
    {
        if (!bBegan && !HasSettled())
            return;
        vWayOn = FindWayOn(a_rService);
    }
    const f32 turn = HeadingAngleFromZ(vWayOn) - m_State.m_fHeading;
    const auto seesBoth = [&](const CKVector3& a_vEye) { return !m_State.m_Second || FindPair().IsSeenFrom(a_vEye); };
    const bool bLosesFriend = seesBoth(DrawIn(GetSightLine())) && !seesBoth(GetSightLine(0.0f, turn).m_vEye);
    m_State.m_bShowsWayOn =
        vWayOn != CKVector3() && !bLosesFriend &&
        DotVector3(vWayOn, GetHeadingVector(m_State.m_fHeading)) < (bBegan ? k_fAhead : k_fClearlyAside);
    if (m_State.m_bShowsWayOn)
        m_State.m_Lead = {vWayOn, 1.0f};
    else
        a_rService.m_ui32Flags &= ~CKSrvCamera::k_ShowsWayOn;
}

// Along a way, if only in short bits, and now they rest.
bool CKCameraFollow::HasRunBlindly(f32 a_fSeconds)
{
    constexpr f32 k_fLong = 2.5f; // seconds
    const f32 ahead = IsAtRest() ? 0.0f : GetAhead();
    if (ahead > 0.0f)
        m_State.m_fBlindTime = 0.0f;
    else if (ahead < 0.0f && m_State.m_Lead.m_fFit > 0.0f)
        m_State.m_fBlindTime += a_fSeconds;
    const bool bBlindly = HasSettled() && m_State.m_fBlindTime > k_fLong;
    if (bBlindly)
        m_State.m_fBlindTime = 0.0f;
    return bBlindly;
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

// Along the nearest way, towards what is to do next. Without a task it goes on to its last point.
CKVector3 CKCameraFollow::FindWayOn(const CKSrvCamera& a_rService) const
{
    constexpr f32 k_fFarthest = 20.0f, k_fWanted = 6.0f; // metres
    const CKVector3& vPlace = m_State.m_vTarget;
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
        return pBest->FindWayOn(vPlace, 1.0f);
    if (itTask != a_rService.m_apWays.end())
        return pBest->FindWayOn(vPlace, FindEndTowards(*pBest, vPlace, (*itTask)->m_avPoints.front()));
    if (!m_State.m_bRanBlindly && !pBest->m_bRing)
        return pBest->FindWayOn(vPlace, 1.0f);
    const CKVector3 vView = GetHeadingVector(m_State.m_fHeading);
    const f32 end = pBest == m_State.m_pLastWay ? m_State.m_fLastEnd : pBest->FindEnd(vPlace, vView);
    return pBest->FindWayOn(vPlace, end);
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
