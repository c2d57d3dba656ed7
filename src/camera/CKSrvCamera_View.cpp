// From the pose to the picture, and what others ask about it.

#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "render/CNode.h"
#include "render/CViewManager.h"
#include "render/curves/CKQuakeCpntUpdater.h"

#include <algorithm>

namespace
{
constexpr CKCameraFog k_FogWithoutCamera = {{}, 0.01f, 0.01f, {}, 100.0f, 0.01f, 100.0f};
constexpr f32 k_fNarrowestView = 1.0f; // degrees
constexpr f32 k_fWidestView = 170.0f;
constexpr f32 k_fNearPlane = 0.2f; // its corners stay within the clearance that the eye keeps from walls
} // namespace

// The view turns after whoever is about to run out of it, no farther than it has to.
void CKSrvCamera::KeepSubjectInPicture()
{
    if (!m_Pose.m_bKeepsSubject)
        return;
    constexpr f32 k_fAboveSubtitles = 0.4f; // where there is room enough
    for (const f32 down : {k_fAboveSubtitles, k_fReach})
    {
        if (m_Pose.m_vSecond != m_Pose.m_vSubject)
            KeepInPicture(m_Pose.m_vSecond, down);
        KeepInPicture(m_Pose.m_vSubject, down);
    }
}

void CKSrvCamera::KeepInPicture(const CKVector3& a_vPoint, f32 a_fDown)
{
    const CKVector2& vWindow = Pages().m_pViewManager->GetViewWindow();
    const CKVector2 vReach = vWindow * k_fReach;
    const f32 down = vWindow.y * a_fDown;
    const CKMatrix view = MakeViewFrame();
    const CKVector3 vWay = a_vPoint - m_Pose.m_vEye;
    const f32 depth = DotVector3(vWay, view.at);
    const f32 height = DotVector3(vWay, view.up);
    if (std::abs(DotVector3(vWay, view.right)) <= vReach.x * depth && height <= vReach.y * depth &&
        height >= -down * depth)
        return;

    const auto turn = [](f32 a_fFrom, f32 a_fTo, f32 a_fLeast, f32 a_fMost)
    {
        const f32 way = std::remainder(a_fTo - a_fFrom, k_fTwoPi);
        return a_fFrom + way - Confine(way, -std::atan(a_fLeast), std::atan(a_fMost));
    };
    const auto getPitch = [](const CKVector3& a_v) { return std::atan2(a_v.y, std::hypot(a_v.x, a_v.z)); };
    const f32 heading = turn(HeadingAngleFromZ(view.at), HeadingAngleFromZ(vWay), vReach.x, vReach.x);
    const f32 pitch = turn(getPitch(view.at), getPitch(vWay), down, vReach.y);
    m_Pose.m_vTargetPoint =
        m_Pose.m_vEye + (GetHeadingVector(heading) * std::cos(pitch) + k_vWorldUp * std::sin(pitch)) *
                            DistanceVector3(m_Pose.m_vEye, m_Pose.m_vTargetPoint);
}

// Where the pose doesn't tell a direction, the last one holds.
CKMatrix CKSrvCamera::MakeViewFrame() const
{
    constexpr f32 k_fNoLength = 0.0001f;
    CKVector3 vAt = m_Pose.m_vTargetPoint - m_Pose.m_vEye;
    if (!(NormalizeVector3(vAt) > k_fNoLength))
        vAt = m_vAt;
    CKVector3 vRight = CrossVector3(k_vWorldUp, vAt);
    if (NormalizeVector3(vRight) < k_fNoLength)
        vRight = GetHeadingVector(HeadingAngleFromZ(m_vRight));

    CKMatrix view;
    SetMatrixRight(view, vRight);
    SetMatrixUp(view, CrossVector3(vAt, vRight));
    SetMatrixAtAxis(view, vAt);
    SetMatrixPosition(view, m_Pose.m_vEye);
    if (m_Pose.m_fRoll != 0.0f)
        RotateMatrixAboutAt(view, m_Pose.m_fRoll);
    return view;
}

void CKSrvCamera::StartQuake(CKQuakeCpntUpdater& a_rQuake, f32 a_fFactor)
{
    auto it = std::ranges::find(m_aQuakes, &a_rQuake, &Quake::m_pUpdater);
    if (it == m_aQuakes.end())
        it = std::ranges::find(m_aQuakes, nullptr, &Quake::m_pUpdater);
    if (it == m_aQuakes.end())
        return;
    *it = {&a_rQuake, a_fFactor};
    a_rQuake.Start();
}

void CKSrvCamera::AddQuakes(CKMatrix& a_rView, f32 a_fSeconds)
{
    for (Quake& rQuake : m_aQuakes)
    {
        if (!rQuake.m_pUpdater)
            continue;
        CKQuakeChannels afChannels;
        rQuake.m_pUpdater->Evaluate(afChannels, a_fSeconds, rQuake.m_fFactor);
        if (!rQuake.m_pUpdater->m_bActive)
            rQuake = {};

        CKMatrix shake; // about the eye, not about the world's origin
        CKQuakeCpntUpdater::ApplyToMatrix(afChannels, shake, &a_rView);
        const CKVector3 vEye = a_rView.position + shake.position;
        ConcatMatrixAfter(a_rView, shake);
        SetMatrixPosition(a_rView, vEye);
        OrthonormalizeMatrix(a_rView);
    }
}

void CKSrvCamera::StopQuakes()
{
    for (Quake& rQuake : m_aQuakes)
        if (CKQuakeCpntUpdater* pUpdater = std::exchange(rQuake.m_pUpdater, nullptr))
            pUpdater->Stop();
}

// What stays below it hides nobody from an eye above him, and he sees what he would run into.
static f32 FindKneeHeight(const CKSrvCamera& a_rService)
{
    constexpr f32 k_fKnee = 0.45f;
    f32 feet = a_rService.GetTargetPosition().y;
    if (a_rService.m_ui32Flags & CKSrvCamera::k_JumpTracking)
        feet = std::min(feet, a_rService.m_fTakeOffHeight);
    if (a_rService.m_ui32Flags & CKSrvCamera::k_FramesTwo)
        feet = std::min(feet, a_rService.m_pFocusNode->GetWorldPosition().y);
    return feet + k_fKnee;
}

void CKSrvCamera::Show(const CKMatrix& a_rView)
{
    CViewManager& rViewManager = *Pages().m_pViewManager;
    rViewManager.m_pCameraNode->SetModellingMatrix(a_rView);
    rViewManager.SetFieldOfView(std::clamp(m_Pose.m_Lens.m_fFieldOfView, k_fNarrowestView, k_fWidestView), false, true);
    rViewManager.SetClipPlanes(m_Pose.m_Lens.m_fFarPlane, false, k_fNearPlane);
    gfx::Camera& rCamera = *rViewManager.m_pMainCamera;
    constexpr f32 k_fPeephole = 1.4f, k_fBelowEye = 0.9f;
    rCamera.m_fClearing = m_fClearing;
    rCamera.m_fKeptBelow = std::min(FindKneeHeight(*this), a_rView.position.y - k_fBelowEye);
    constexpr CKVector3 k_vBelowSubject = {0.0f, 0.3f, 0.0f}; // it reaches from his hat to his feet
    rCamera.m_aPeepholes = {
        {{m_Pose.m_vSubject - k_vBelowSubject, k_fPeephole}, {m_Pose.m_vSecond - k_vBelowSubject, k_fPeephole}}};
    if (m_ui32Flags & k_FramesTwo)
        rCamera.m_aPeepholes.back().centre = m_pFocusNode->GetWorldPosition() + k_vWorldUp;
}

// A tent doesn't vanish in a moment, unless the picture changes anyway.
void CKSrvCamera::FollowClearing(const CKMatrix& a_rView, f32 a_fSeconds)
{
    constexpr f32 k_fRate = 14.0f, k_fNone = 0.05f;
    const f32 clearing = FindClearing(a_rView);
    m_fClearing = std::lerp(m_fClearing, clearing, m_bCut ? 1.0f : GetClosedShare(k_fRate, a_fSeconds));
    if (clearing == 0.0f && m_fClearing < k_fNone)
        m_fClearing = 0.0f; // a scene's picture has no peepholes either
}

// Leaves, awnings and passers-by between the eye and whom it watches aren't drawn, nor is a tent behind him. An eye
// that stays where it is has been put there with all that it sees: there the peepholes do.
f32 CKSrvCamera::FindClearing(const CKMatrix& a_rView) const
{
    constexpr f32 k_fInto = 0.7f;
    constexpr f32 k_fShare = 0.6f;     // of the way to him...
    constexpr f32 k_fPairShare = 0.8f; // ...or to the nearer of two: the crowns' lower halves hang there
    constexpr f32 k_fLeast = 0.9f;     // or he would fill the picture himself
    constexpr f32 k_fMost = 3.5f;
    if (!m_Pose.m_bKeepsSubject && !m_Pose.m_bClearsView)
        return 0.0f;
    const auto getDepth = [&](const CKVector3& a_vPoint)
    { return DotVector3(a_vPoint - a_rView.position, a_rView.at); };
    f32 nearest = getDepth(m_Pose.m_vSubject);
    if (m_ui32Flags & k_FramesTwo)
        nearest = std::min(nearest, getDepth(m_pFocusNode->GetWorldPosition()));
    const f32 still = std::clamp(nearest * k_fShare, k_fLeast, k_fMost);
    // The eye steps back from two, or rises over them, through gateways and the trees' crowns.
    const f32 usual = m_ui32Flags & k_FramesTwo ? std::max(nearest * k_fPairShare, k_fLeast) : still;
    const CKSightLine line = {m_Pose.m_vSubject, a_rView.position};
    const f32 covered = 1.0f - line.FindOpenShare();
    const f32 behind = covered > 0.0f ? getDepth(m_Pose.m_vSubject) * covered + k_fInto : 0.0f;
    // What a second player hangs on or stands before stays, though the first one is behind a wall.
    const f32 carried = std::max(usual, m_ui32Flags & k_FramesTwo ? std::min(behind, nearest - k_fInto) : behind);
    return std::lerp(still, carried, m_Pose.m_fCarried);
}

void CKSrvCamera::StoreView()
{
    const CViewManager& rViewManager = *Pages().m_pViewManager;
    const CKMatrix& rView = rViewManager.m_pCameraNode->m_Frame.m_Modelling;
    m_vEye = rView.position;
    m_vTargetPoint = m_Pose.m_vTargetPoint;
    m_vRight = rView.right;
    m_vUp = rView.up;
    m_vAt = rView.at;
    m_fFieldOfView = rViewManager.m_fFieldOfView;

    const gfx::Camera& rCamera = *rViewManager.m_pMainCamera;
    const auto makePlane = [&](CKVector3 a_vNormal, f32 a_fDepth)
    {
        NormalizeVector3(a_vNormal);
        return CKFrustumPlane{a_vNormal, -DotVector3(a_vNormal, m_vEye + m_vAt * a_fDepth)};
    };
    m_aPlanes[k_NearPlane] = makePlane(-m_vAt, rCamera.m_fNear);
    m_aPlanes[k_LeftPlane] = makePlane(m_vRight - m_vAt * rCamera.m_vWindow.x, 0.0f);
    m_aPlanes[k_RightPlane] = makePlane(-m_vRight - m_vAt * rCamera.m_vWindow.x, 0.0f);
    m_aPlanes[k_BottomPlane] = makePlane(-m_vUp - m_vAt * rCamera.m_vWindow.y, 0.0f);
    m_aPlanes[k_TopPlane] = makePlane(m_vUp - m_vAt * rCamera.m_vWindow.y, 0.0f);
    m_aPlanes[k_FarPlane] = makePlane(m_vAt, rCamera.m_fFar);
}

bool CKSrvCamera::IsPointOccluded(const CKVector3& a_vPoint) const
{
    return !CKSightLine{a_vPoint, m_vEye}.IsFree();
}

CKSrvCamera::Overlap CKSrvCamera::TestSphereInFrustum(const CKSphere& a_rSphere, u32 a_ui32LastPlane) const
{
    Overlap eOverlap = k_Inside;
    for (u32 i = 0; i <= std::min<u32>(a_ui32LastPlane, k_FarPlane); ++i)
    {
        const f32 distance = m_aPlanes[i].GetDistance(a_rSphere.centre);
        if (distance > a_rSphere.radius)
            return k_Outside;
        if (distance > -a_rSphere.radius)
            eOverlap = k_Crossing;
    }
    return eOverlap;
}

u32 CKSrvCamera::GetFrustumPlaneMask(const CKSphere& a_rSphere) const
{
    u32 ui32Mask = 0;
    for (u32 i = 0; i < k_PlaneCount; ++i)
        if (m_aPlanes[i].GetDistance(a_rSphere.centre) > -a_rSphere.radius)
            ui32Mask |= 1u << i;
    return ui32Mask;
}

CKVector3 CKSrvCamera::GetFrustumPlaneDirection(u32 a_ui32Plane) const
{
    CKVector3 vDirection = FlattenXZ(m_aPlanes[a_ui32Plane].m_vNormal);
    NormalizeVector3(vDirection);
    return vDirection;
}

const CKCameraFog& CKSrvCamera::GetFog() const
{
    return m_pCurrentCamera ? m_Pose.m_Lens.m_Fog : k_FogWithoutCamera;
}
