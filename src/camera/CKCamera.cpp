#include "camera/CKCamera.h"

#include "camera/CKCameraBoom.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "render/CNode.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CKCamera> s_Descriptor;

static constexpr f32 k_fFramingRate = 3.0f; // per second

void CKCamera::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_v3Eye, m_v3TargetPoint, m_fRoll);
}

void CKCamera::Enter(CKSrvCamera& a_rService, const CKCameraTrackBase*)
{
    m_fRetreat = m_fSecondShare = m_fHiddenTime = 0.0f;
    TakeInSecond(a_rService, 1.0f);
    m_Eye.Follow(m_v3Eye, false, 0.0f);
    m_Target.Follow(GetWantedTarget(a_rService), false, 0.0f);
}

void CKCamera::Advance(CKSrvCamera& a_rService, const CKTimer& a_rTimer)
{
    const f32 seconds = a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime];
    m_Eye.Follow(m_v3Eye, m_ui32Flags & k_SmoothEye, seconds);
    m_Target.Follow(GetWantedTarget(a_rService), m_ui32Flags & k_SmoothTarget, seconds);
    TakeInSecond(a_rService, GetClosedShare(k_fFramingRate, seconds));
    m_fHiddenTime = m_bFramesTwo && !SeesBoth(a_rService, m_fRetreat) ? m_fHiddenTime + seconds : 0.0f;
}

CKCameraPose CKCamera::GetPose(const CKSrvCamera& a_rService) const
{
    const CKVector3 vEye = StepBack(m_Eye.m_vShown, m_fRetreat);
    CKCameraPose pose =
        m_ui32Flags & k_WatchesTarget ? MakeWatchingPose(vEye, m_Target.m_vGoal) : MakePose(vEye, m_Target.m_vGoal);
    pose.m_vTargetPoint = m_Target.m_vShown;
    if (m_ui32Flags & k_KeepsTarget)
    {
        pose.m_vSubject = GetSubject(a_rService);
        pose.m_bKeepsSubject = true;
    }
    pose.m_vSecond = MixVector3(pose.m_vSubject, m_vSecond, m_fSecondShare);
    if (m_ui32Flags & k_WatchesTarget && a_rService.m_pCurrentSector && m_fSecondShare > 0.0f)
        pose.m_vTargetPoint = MixVector3(
            pose.m_vTargetPoint, FindMiddle(vEye, pose.m_vSubject, m_vSecond, a_rService.m_pCurrentSector->m_Box),
            m_fSecondShare);
    pose.m_fRoll = std::clamp(m_fRoll, -k_fMostRoll, k_fMostRoll);
    return pose;
}

bool CKCamera::CanShow(const CKVector3& a_vTarget) const
{
    return !IsWithinDistance(m_v3Eye, a_vTarget, k_fLeastDistance);
}

bool CKCamera::LooksElsewhere(const CKSrvCamera& a_rService) const
{
    return a_rService.IsOtherWay(GetWantedTarget(a_rService) - m_v3Eye);
}

std::optional<f32> CKCamera::FindRetreat(const CKSrvCamera& a_rService, const CKBox& a_rBox) const
{
    constexpr f32 k_fMostBeforeTurning = 3.5f;
    const bool bCurrent = a_rService.m_pCurrentCamera == this; // it doesn't give up at once
    const f32 farthest = bCurrent ? 11.0f : 9.0f;
    const f32 mostTurn = (bCurrent ? 10.0f : 5.0f) * k_fDegreesToRadians; // from what it was made to show
    const CNode* pSecond = a_rService.GetSecondTarget();
    if (!pSecond || !(m_ui32Flags & (k_WatchesTarget | k_KeepsTarget)))
        return std::nullopt;
    const CKVector2 vReach = Pages().m_pViewManager->GetViewWindow() * CKSrvCamera::k_fReach;
    const CKVector3 vFirst = GetSubject(a_rService);
    const CKVector3 vSecond = pSecond->GetWorldPosition() + k_vWorldUp * k_fLookHeight;
    const auto fits = [&](f32 a_fRetreat, bool a_bTurns)
    {
        const CKVector3 vEye = StepBack(m_v3Eye, a_fRetreat);
        const CKVector3 avWays[] = {vFirst - vEye, vSecond - vEye, FindMiddle(vEye, vFirst, vSecond, a_rBox) - vEye};
        const auto getTurn = [&](u32 a_ui32A, u32 a_ui32B) {
            return std::abs(
                std::remainder(HeadingAngleFromZ(avWays[a_ui32A]) - HeadingAngleFromZ(avWays[a_ui32B]), k_fTwoPi));
        };
        const auto getPitch = [](const CKVector3& a_v) { return std::atan2(a_v.y, std::hypot(a_v.x, a_v.z)); };
        const f32 aside = std::atan(vReach.x);
        // Towards whoever passes below the eye, the view would whip round, and the players' sticks with it.
        const auto getOwnTurn = [&](const CKVector3& a_vWay)
        { return std::remainder(HeadingAngleFromZ(a_vWay) - HeadingAngleFromZ(m_v3TargetPoint - m_v3Eye), k_fTwoPi); };
        const auto [left, right] = std::minmax({getOwnTurn(avWays[0]), getOwnTurn(avWays[1])});
        const f32 ownTurn = std::max({right - aside, -(left + aside), 0.0f});
        return ownTurn <= mostTurn &&
               std::min(LengthVector3(avWays[0]), LengthVector3(avWays[1])) >= k_fLeastDistance &&
               std::abs(getPitch(avWays[0]) - getPitch(avWays[1])) <= 2.0f * std::atan(vReach.y) &&
               (a_bTurns ? getTurn(0, 1) <= 2.0f * aside : std::max(getTurn(0, 2), getTurn(1, 2)) <= aside);
    };
    const auto findLeast = [&](f32 a_fLow, f32 a_fHigh, bool a_bTurns)
    {
        for (u32 i = 0; i < 9; ++i)
        {
            const f32 middle = 0.5f * (a_fLow + a_fHigh);
            (fits(middle, a_bTurns) ? a_fHigh : a_fLow) = middle;
        }
        return a_fHigh;
    };
    if (fits(0.0f, false))
        return 0.0f;
    const f32 most =
        farthest * CKSightLine{m_v3Eye, StepBack(m_v3Eye, farthest)}.FindFreeShare(CKCameraBoom::k_fClearance);
    const f32 least = std::min(most, k_fMostBeforeTurning);
    if (fits(least, false))
        return findLeast(0.0f, least, false);
    if (fits(least, true))
        return least;
    return fits(most, true) ? std::optional(findLeast(least, most, true)) : std::nullopt;
}

// Between both as they are seen from there, but no farther aside than somebody in its sector may be: a player's stick
// turns with the view, and what he does there asks for straight ways.
CKVector3 CKCamera::FindMiddle(const CKVector3& a_vEye, const CKVector3& a_vFirst, const CKVector3& a_vSecond,
                               const CKBox& a_rBox)
{
    const f32 distance = DistanceVector3(a_vEye, a_vFirst);
    const f32 both = distance + DistanceVector3(a_vEye, a_vSecond);
    const CKVector3 vMiddle = MixVector3(a_vFirst, a_vSecond, distance / std::max(both, k_fLeastDistance));
    return {Confine(vMiddle.x, a_rBox.minimum.x, a_rBox.maximum.x), vMiddle.y,
            Confine(vMiddle.z, a_rBox.minimum.z, a_rBox.maximum.z)};
}

// Away from what it looks at, and a little upwards.
CKVector3 CKCamera::StepBack(const CKVector3& a_vEye, f32 a_fRetreat) const
{
    constexpr f32 k_fRise = 0.25f;
    CKVector3 vBack = FlattenXZ(m_v3Eye - m_v3TargetPoint);
    NormalizeVector3(vBack);
    return a_vEye + (vBack + k_vWorldUp * k_fRise) * a_fRetreat;
}

bool CKCamera::CanShowBoth(const CKSrvCamera& a_rService, const CKBox& a_rBox) const
{
    constexpr f32 k_fPatience = 1.0f;
    const std::optional<f32> retreat = FindRetreat(a_rService, a_rBox);
    return retreat &&
           (a_rService.m_pCurrentCamera == this ? m_fHiddenTime < k_fPatience : SeesBoth(a_rService, *retreat));
}

bool CKCamera::SeesBoth(const CKSrvCamera& a_rService, f32 a_fRetreat) const
{
    constexpr f32 k_fBeforeEye = 3.0f; // it may stand in a wall that is only seen from the other side
    const CKVector3 vEye = StepBack(m_v3Eye, a_fRetreat);
    const auto sees = [&](const CKVector3& a_v) {
        return (1.0f - CKSightLine{a_v, vEye}.FindFreeShare(0.0f)) * DistanceVector3(a_v, vEye) < k_fBeforeEye;
    };
    return sees(GetSubject(a_rService)) &&
           sees(a_rService.GetSecondTarget()->GetWorldPosition() + k_vWorldUp * k_fLookHeight);
}

void CKCamera::TakeInSecond(const CKSrvCamera& a_rService, f32 a_fClosed)
{
    const CKCameraSector* pSector = a_rService.m_pCurrentSector;
    const std::optional<f32> retreat = pSector ? FindRetreat(a_rService, pSector->m_Box) : std::nullopt;
    m_bFramesTwo = retreat.has_value();
    if (m_bFramesTwo)
        m_vSecond = a_rService.GetSecondTarget()->GetWorldPosition() + k_vWorldUp * k_fLookHeight;
    m_fRetreat = std::lerp(m_fRetreat, retreat.value_or(0.0f), a_fClosed);
    m_fSecondShare = std::lerp(m_fSecondShare, m_bFramesTwo ? 1.0f : 0.0f, a_fClosed);
}

CKVector3 CKCamera::GetWantedTarget(const CKSrvCamera& a_rService) const
{
    return m_ui32Flags & k_WatchesTarget ? GetSubject(a_rService) : m_v3TargetPoint;
}

// The goal counts as having moved evenly during the frame, so that the lag is the same at every frame rate.
void CKCamera::Follower::Follow(const CKVector3& a_vGoal, bool a_bSmooth, f32 a_fSeconds)
{
    constexpr f32 k_fRate = 5.0f;
    if (!a_bSmooth)
        m_vShown = a_vGoal;
    else if (a_fSeconds > 0.0f)
    {
        const f32 closed = GetClosedShare(k_fRate, a_fSeconds);
        const CKVector3 vOldLag = (m_vGoal - m_vShown) * (1.0f - closed);
        const CKVector3 vNewLag = (a_vGoal - m_vGoal) * (closed / (k_fRate * a_fSeconds));
        m_vShown = a_vGoal - vOldLag - vNewLag;
    }
    m_vGoal = a_vGoal;
}
