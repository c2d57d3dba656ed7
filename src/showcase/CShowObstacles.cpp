#include "showcase/CShowObstacles.h"

#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"
#include "render/CKGraphic.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CShowObstacles> s_Descriptor;

static constexpr f32 k_fBefore = 0.5f; // so much nearer to the eye than whom it watches

void CShowObstacles::Obstacle::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fHeading, m_ui32First, m_ui32Count, m_bLeavesFoot, m_fThins, m_bSlight, m_bStays, m_bCrown);
    a_rIo.Counted<u32>(m_aBoxes);
}

void CShowObstacles::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
    {
        a_rIo.Fields(m_bGoesWithHouse);
        a_rIo.Counted<u32>(m_aObstacles);
    }
}

void CShowObstacles::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    m_aPieces.clear();
    for (const Obstacle& r : m_aObstacles)
        m_aPieces.push_back({r.m_ui32First, r.m_ui32Count, r.m_bLeavesFoot});
}

CKVector3 CShowObstacles::Obstacle::ToBoxes(const CKVector3& a_vPoint) const
{
    const f32 sine = std::sin(m_fHeading), cosine = std::cos(m_fHeading);
    return {cosine * a_vPoint.x - sine * a_vPoint.z, a_vPoint.y, sine * a_vPoint.x + cosine * a_vPoint.z};
}

bool CShowObstacles::Obstacle::IsBetween(const CKVector3& a_vPoint, const CKVector3& a_vEye, f32 a_fLength,
                                         f32 a_fMargin) const
{
    const CKVector3 vEye = ToBoxes(a_vEye), vMargin = {a_fMargin, a_fMargin, a_fMargin};
    const CKVector3 vWay = (ToBoxes(a_vPoint) - vEye) * (a_fLength / DistanceVector3(a_vPoint, a_vEye));
    const auto isCrossed = [&](const CKBox& a_r) {
        return SegmentIntersectsBox({a_r.maximum + vMargin, a_r.minimum - vMargin}, {vEye, vWay});
    };
    return !m_aBoxes.empty() && isCrossed(m_aBoxes.front()) &&
           (m_aBoxes.size() == 1 || std::any_of(m_aBoxes.begin() + 1, m_aBoxes.end(), isCrossed));
}

// Whoever leans on its near side isn't hidden. A post covers him only while it is nearer to the eye than to him.
bool CShowObstacles::Obstacle::Hides(const CKVector3& a_vPoint, const CKVector3& a_vEye, f32 a_fMargin) const
{
    constexpr f32 k_fSlimmer = 0.25f;
    const f32 distance = DistanceVector3(a_vPoint, a_vEye);
    if (m_bSlight)
        return IsBetween(a_vPoint, a_vEye, 0.5f * distance, a_fMargin - k_fSlimmer);
    return distance > k_fBefore && IsBetween(a_vPoint, a_vEye, distance - k_fBefore, a_fMargin);
}

// From beside the line, too, unless it is a thing that he may be about to use: that also stays longer, as a veil. What
// is slight has to be nearer to the lens than to him.
bool CShowObstacles::Obstacle::FillsPicture(const CKVector3& a_vPoint, const CKVector3& a_vEye, f32 a_fMargin) const
{
    constexpr f32 k_fNear = 3.0f, k_fNearThing = 2.0f, k_fWider = 0.5f;
    if (m_bCrown && !m_aBoxes.empty())
    {
        CKVector3 vNearest;
        ClampPointToBox(m_aBoxes.front(), ToBoxes(a_vEye), vNearest);
        return IsWithinDistance(vNearest, ToBoxes(a_vEye), k_fNear + a_fMargin);
    }
    const f32 distance = DistanceVector3(a_vPoint, a_vEye);
    const f32 near = m_fThins == 1.0f || m_bStays ? k_fNear : k_fNearThing;
    const f32 length = m_bSlight ? std::min(0.5f * distance, k_fNearThing) : std::min(distance - k_fBefore, near);
    const f32 wider = m_bSlight || m_fThins == 1.0f ? k_fWider : 0.0f;
    return length > 0.0f && IsBetween(a_vPoint, a_vEye, length, a_fMargin + wider);
}

bool CShowObstacles::Obstacle::Carries(const CKVector3& a_vPoint) const
{
    if (m_aBoxes.empty())
        return false;
    CKBox upperHalf = m_aBoxes.front();
    upperHalf.minimum.y = 0.5f * (upperHalf.minimum.y + upperHalf.maximum.y);
    upperHalf.maximum.y = CKBox::k_fLargest;
    return IsPointInBox(upperHalf, ToBoxes(a_vPoint));
}

void CShowObstacles::Draw(const CKTimer& a_rTimer)
{
    constexpr f32 k_fSeconds = 0.25f;
    const u16 ui16Before = std::exchange(m_ui16Drawn, CKGraphic::GetFrameStamp());
    const bool bAtOnce = u16(m_ui16Drawn - ui16Before) > 1 || Pages().m_pSrvCamera->m_bCut;
    if (const gfx::Camera* pCamera = gfx::Camera::GetCurrent())
        GiveWay(*pCamera, bAtOnce ? 1.0f : a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime] / k_fSeconds);
    Super::Draw(a_rTimer);
}

void CShowObstacles::GiveWay(const gfx::Camera& a_rCamera, f32 a_fStep)
{
    constexpr f32 k_fMargin = 0.4f, k_fStays = 0.2f; // what has gone waits until he is well past its edge
    constexpr f32 k_fToChest = 0.5f; // a stage that hides only his legs shows that he stands behind it, not on it
    if (!m_pAtomic || !a_rCamera.m_pFrame)
        return;
    const gfx::Frame* pFrame = m_pAtomic->GetFrame();
    const CKMatrix place = pFrame && !m_bGoesWithHouse ? pFrame->m_World : CKMatrix();
    const CKVector3 vEye = InverseTransformPoint(place, a_rCamera.m_pFrame->m_World.position);
    std::array<CKVector3, 2> avWatched;
    std::ranges::transform(a_rCamera.m_aPeepholes, avWatched.begin(),
                           [&](const CKSphere& a_r) { return InverseTransformPoint(place, a_r.centre); });
    for (std::size_t i = 0; i < m_aPieces.size(); ++i)
    {
        gfx::Piece& rPiece = m_aPieces[i];
        const Obstacle& rObstacle = m_aObstacles[i];
        const f32 margin = k_fMargin + (rPiece.IsWhole() ? 0.0f : k_fStays);
        const auto isSo = [&](auto a_pTest)
        {
            return [&, a_pTest](const CKVector3& a_v)
            { return a_rCamera.m_fClearing > 0.0f && (rObstacle.*a_pTest)(a_v, vEye, margin); };
        };
        const auto hides = isSo(&Obstacle::Hides), fillsPicture = isSo(&Obstacle::FillsPicture);
        const auto follow = [&](f32& a_rfShare, bool a_bGone)
        { a_rfShare = std::clamp(a_rfShare + (a_bGone ? a_fStep : -a_fStep), 0.0f, 1.0f); };
        const bool bStays = rObstacle.m_bStays && std::ranges::any_of(avWatched, [&](const CKVector3& a_v)
                                                                      { return rObstacle.Carries(a_v); });
        f32 missing = !rObstacle.m_bStays && std::ranges::any_of(avWatched, hides) ? rObstacle.m_fThins : 0.0f;
        if (!bStays && std::ranges::any_of(avWatched, fillsPicture))
            missing = rObstacle.m_bStays ? rObstacle.m_fThins : 1.0f; // others may stand on it
        rPiece.m_fMissing = MoveTowards(rPiece.m_fMissing, missing, a_fStep);
        for (std::size_t hero = 0; hero < avWatched.size() && rObstacle.m_bStays; ++hero)
            follow(rPiece.m_afHoles[hero], hides(avWatched[hero] + k_vWorldUp * k_fToChest));
    }
}

void CShowObstacles::DrawAtomic()
{
    const gfx::ScopedPieces pieces(m_aPieces);
    Super::DrawAtomic();
}
