#include "camera/CKCameraWay.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>
#include <limits>

static const CKClassDescriptor<CKCameraWay> s_Descriptor;

void CKCameraWay::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_avPoints);
    a_rIo.Fields(m_fHalfWidth, m_bRing);
}

void CKCameraWay::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level && Pages().m_pSrvCamera && m_avPoints.size() > 1)
        Pages().m_pSrvCamera->m_apWays.push_back(this);
}

void CKCameraWay::Unload()
{
    if (Pages().m_pSrvCamera)
        std::erase(Pages().m_pSrvCamera->m_apWays, this);
}

static constexpr f32 k_fAhead = 6.0f; // metres

CKCameraWay::Lead CKCameraWay::FindLead(const CKVector3& a_vPlace, const CKVector3& a_vCourse) const
{
    constexpr f32 k_fKept = 0.7f;
    constexpr f32 k_fAcross = 0.2f, k_fAlong = 0.6f; // cosines of the angle between him and the way
    const f32 at = FindNearest(a_vPlace);
    CKVector3 vAside = FlattenXZ(a_vPlace - GetPoint(at));
    const f32 aside = LengthVector3(vAside);
    if (aside >= 2.0f * m_fHalfWidth)
        return {};
    vAside *= k_fKept * m_fHalfWidth / std::max(aside, m_fHalfWidth); // he may run at its side
    const f32 end = FindEnd(a_vPlace, a_vCourse);
    CKVector3 vAhead = FlattenXZ(GetPoint(at + end * k_fAhead / k_fSpacing) + vAside - a_vPlace);
    if (NormalizeVector3(vAhead) < 1.0f) // its end
        return {};
    const auto ease = [](f32 a_fFrom, f32 a_fTo, f32 a_f)
    { return std::clamp((a_f - a_fFrom) / (a_fTo - a_fFrom), 0.0f, 1.0f); };
    return {vAhead,
            ease(k_fAcross, k_fAlong, DotVector3(vAhead, a_vCourse)) * ease(2.0f * m_fHalfWidth, m_fHalfWidth, aside),
            end};
}

CKVector3 CKCameraWay::FindWayOn(const CKVector3& a_vPlace, f32 a_fEnd) const
{
    constexpr f32 k_fThere = 2.0f, k_fGate = 4.0f;
    const f32 at = FindNearest(a_vPlace);
    const auto getPoint = [&](f32 a_fAhead) // at his height
    {
        const CKVector3 vPoint = GetPoint(at + a_fEnd * a_fAhead / k_fSpacing);
        return CKVector3{vPoint.x, a_vPlace.y, vPoint.z};
    };
    constexpr f32 k_fElbowRoom = 0.35f, k_fHeight = 1.0f;
    constexpr CKVector3 k_vKnee = {0.0f, 0.6f, 0.0f};
    const bool bShut = Pages().m_pSrvCollision->SweepCircleAgainstEdges(
                           k_fElbowRoom, k_fHeight, getPoint(0.0f) + k_vKnee, getPoint(k_fGate) + k_vKnee) < 1.0f;
    CKVector3 vAhead = getPoint(k_fAhead) - a_vPlace;
    return !bShut && NormalizeVector3(vAhead) >= k_fThere ? vAhead : CKVector3();
}

f32 CKCameraWay::FindEnd(const CKVector3& a_vPlace, const CKVector3& a_vCourse) const
{
    constexpr f32 k_fBend = 0.5f; // points
    const f32 at = FindNearest(a_vPlace);
    return std::copysign(1.0f, DotVector3(GetPoint(at + k_fBend) - GetPoint(at - k_fBend), a_vCourse));
}

f32 CKCameraWay::FindDistance(const CKVector3& a_vPlace) const
{
    return DistanceXZ(GetPoint(FindNearest(a_vPlace)), a_vPlace);
}

f32 CKCameraWay::FindNearest(const CKVector3& a_vPlace) const
{
    f32 nearest = 0.0f, least = std::numeric_limits<f32>::max();
    for (std::size_t i = m_bRing ? 0 : 1; i < m_avPoints.size(); ++i)
    {
        const CKVector3& vFrom = m_avPoints[i == 0 ? m_avPoints.size() - 1 : i - 1];
        const CKVector3 vWay = FlattenXZ(m_avPoints[i] - vFrom);
        const f32 length = std::max(LengthSquaredVector3(vWay), 0.0001f);
        const f32 share = std::clamp(DotVector3(FlattenXZ(a_vPlace - vFrom), vWay) / length, 0.0f, 1.0f);
        if (const f32 distance = DistanceXZ(vFrom + vWay * share, a_vPlace); distance < least)
        {
            least = distance;
            nearest = f32(i) - 1.0f + share;
        }
    }
    return nearest;
}

CKVector3 CKCameraWay::GetPoint(f32 a_fAt) const
{
    const f32 count = f32(m_avPoints.size());
    const f32 at = m_bRing ? a_fAt - std::floor(a_fAt / count) * count : std::clamp(a_fAt, 0.0f, count - 1.0f);
    const std::size_t i = std::min(std::size_t(at), m_avPoints.size() - 1);
    const std::size_t next = i + 1 < m_avPoints.size() ? i + 1 : m_bRing ? 0 : i;
    return MixVector3(m_avPoints[i], m_avPoints[next], at - f32(i));
}
