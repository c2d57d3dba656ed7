#include "camera/CKCameraBoom.h"

#include "camera/CKCameraPose.h"
#include "core/CKApproach.h"
#include "core/CKYellowPages.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

namespace
{
// Together these two bring the eye back out in half a second, without overshooting.
constexpr f32 k_fOutRate = 5.0f;
constexpr f32 k_fSpeedRate = 20.0f;
constexpr f32 k_fAllOut = 0.9999f;  // of the line
constexpr f32 k_fShortest = 0.001f; // of lines

f32 GetTopShareSpeed(const CKSightLine& a_rLine)
{
    return CKCameraBoom::k_fTopSpeed / std::max(DistanceVector3(a_rLine.m_vSubject, a_rLine.m_vEye), k_fShortest);
}
} // namespace

// Only the eye needs elbow room: a wall beside the subject doesn't keep it from looking along.
f32 CKSightLine::FindFreeShare(f32 a_fRadius) const
{
    constexpr f32 k_afStarts[] = {0.0f, 0.15f, 0.3f, 0.5f};
    constexpr f32 k_fTouching = 0.01f; // of the line
    const f32 clear = FindFreeShare(0.0f, 0.0f);
    if (a_fRadius <= 0.0f)
        return clear;
    f32 nearest = 0.0f;
    for (const f32 start : k_afStarts)
    {
        if (start >= clear)
            break;
        const f32 share = std::min(FindFreeShare(start, a_fRadius), clear);
        if (share > start + k_fTouching)
            return share;
        if (start == 0.0f)
            nearest = share;
    }
    return nearest;
}

f32 CKSightLine::FindOpenShare() const
{
    constexpr f32 k_fWidth = 0.3f;
    return FindFreeShare(0.0f, k_fWidth, true);
}

f32 CKSightLine::FindFreeShare(f32 a_fStart, f32 a_fRadius, bool a_bGivesWay) const
{
    const CKSrvCollision* pCollision = Pages().m_pSrvCollision;
    const CKVector3 vStart = MixVector3(m_vSubject, m_vEye, a_fStart);
    const CKVector3 vWay = m_vEye - vStart;
    const f32 length = LengthVector3(vWay);
    if (!pCollision || !(length > k_fShortest))
        return 1.0f;

    const u32 ui32Include = a_bGivesWay ? CCollisionMeshBase::k_GivesWay : CCollisionMeshBase::k_Enabled;
    const u32 ui32Exclude = a_bGivesWay ? 0 : CCollisionMeshBase::k_Slender | CCollisionMeshBase::k_GivesWay;
    f32 share = 1.0f;
    if (CKEdgeHit hit;
        pCollision->CastSegmentAgainstEdges(vStart, vWay, a_fRadius, a_fRadius, hit, ui32Include, ui32Exclude))
        share = std::min(share, hit.m_fFraction);
    const f32 beyond = a_fRadius / length;
    const auto castAtGround = [&](f32 a_fRise)
    {
        if (CKRayHit hit;
            pCollision->RayCast(vStart, (vWay + k_vWorldUp * a_fRise) * (1.0f + beyond), hit, ui32Include, ui32Exclude))
            share = std::min(share, hit.m_fDistance * (1.0f + beyond) - beyond);
    };
    castAtGround(a_fRadius);
    if (a_fRadius > 0.0f)
        castAtGround(-a_fRadius);
    return std::lerp(a_fStart, 1.0f, std::max(share, 0.0f));
}

void CKCameraBoom::Settle(const CKSightLine& a_rLine)
{
    m_fShare = a_rLine.FindFreeShare(k_fClearance);
    m_fSpeed = 0.0f;
}

bool CKCameraBoom::Step(const Forecast& a_rForecast, f32 a_fSeconds)
{
    const CKSightLine& rLine = a_rForecast.front();
    const f32 topSpeed = GetTopShareSpeed(rLine);
    const f32 nearest = m_fShare - topSpeed * a_fSeconds;
    const f32 free = rLine.FindFreeShare(k_fClearance);
    Move(ChooseSpeed(a_rForecast, free), topSpeed, a_fSeconds);
    if (m_fShare <= free)
        return true;

    m_fShare = std::max(free, nearest);
    m_fSpeed = std::min(m_fSpeed, 0.0f);
    if (m_fShare <= rLine.FindFreeShare(k_fLeastClearance))
        return true;
    Settle(rLine);
    return false;
}

// Inwards as fast as the most pressing wall demands; otherwise out, as far as it will stay free.
f32 CKCameraBoom::ChooseSpeed(const Forecast& a_rForecast, f32 a_fFreeNow) const
{
    f32 speed = std::max(a_fFreeNow - m_fShare, 0.0f) * k_fOutRate;
    for (std::size_t i = 1; i < a_rForecast.size(); ++i)
    {
        if (!CKSightLine{a_rForecast[i - 1].m_vSubject, a_rForecast[i].m_vSubject}.IsFree(k_fClearance))
            break; // the subject won't get there
        const f32 room = a_rForecast[i].FindFreeShare(k_fClearance) - m_fShare;
        const f32 seconds = (f32(i) - 0.5f) * k_fForecastStep; // the wall comes at some time since the line before
        speed = std::min(speed, room > 0.0f ? room * k_fOutRate : room / seconds);
    }
    return speed;
}

bool CKCameraBoom::CanClear(const CKSightLine& a_rLine, f32 a_fSeconds) const
{
    return m_fShare - GetTopShareSpeed(a_rLine) * a_fSeconds <= a_rLine.FindFreeShare(k_fClearance);
}

void CKCameraBoom::LetOut(const CKSightLine& a_rLine, f32 a_fSeconds)
{
    Move((1.0f - m_fShare) * k_fOutRate, GetTopShareSpeed(a_rLine), a_fSeconds);
}

void CKCameraBoom::Move(f32 a_fWantedSpeed, f32 a_fTopSpeed, f32 a_fSeconds)
{
    m_fSpeed = std::lerp(m_fSpeed, a_fWantedSpeed, GetClosedShare(k_fSpeedRate, a_fSeconds));
    m_fSpeed = Confine(m_fSpeed, -a_fTopSpeed, a_fTopSpeed);
    m_fShare = std::max(m_fShare + m_fSpeed * a_fSeconds, 0.0f);
    if (m_fShare > k_fAllOut && m_fSpeed >= 0.0f)
        Reset();
}

CKVector3 CKCameraBoom::DrawIn(const CKVector3& a_vSubject, const CKVector3& a_vPoint) const
{
    return MixVector3(a_vPoint, a_vSubject, 1.0f - m_fShare);
}

u32 CKCameraBoom::CountSteps(f32 a_fSeconds)
{
    return static_cast<u32>(std::ceil(a_fSeconds / k_fLongestStep));
}
