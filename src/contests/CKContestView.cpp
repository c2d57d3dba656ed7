#include "contests/CKContestView.h"

#include "camera/CKCamera.h"
#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKClock.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "render/CViewManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{
// How far the view has to draw back for this point to be seen above what is written at the lower edge.
f32 FindStepBack(const CKVector3& a_vPoint, const CKVector3& a_vEye, const CKVector3& a_vAt)
{
    constexpr f32 k_fLowest = -0.45f; // of half the picture
    const CViewManager* pView = Pages().m_pViewManager;
    if (!pView)
        return 0.0f;
    const CKVector3 vAhead = GetLevelWay({}, a_vAt), v = a_vPoint - a_vEye;
    const f32 cosine = DotVector3(a_vAt, vAhead), sine = -a_vAt.y, lowest = k_fLowest * pView->GetViewWindow().y;
    const f32 up = DotVector3(v, vAhead * sine + k_vWorldUp * cosine);
    return std::max(lowest * DotVector3(v, a_vAt) - up, 0.0f) / (sine - lowest * cosine);
}
} // namespace

// It takes the picture back from whoever has had it meanwhile.
void CKContestView::Show(const CKVector3& a_vEye, const CKVector3& a_vTarget, f32 a_fRoll, bool a_bCut)
{
    m_vEye = a_vEye;
    m_vTarget = a_vTarget;
    CKSrvCamera* pCameras = Pages().m_pSrvCamera;
    if (!m_pCamera || !pCameras)
        return;
    constexpr u32 k_ui32Smooth = CKCamera::k_SmoothEye | CKCamera::k_SmoothTarget;
    m_pCamera->m_ui32Flags = a_bCut ? m_pCamera->m_ui32Flags & ~k_ui32Smooth : m_pCamera->m_ui32Flags | k_ui32Smooth;
    m_pCamera->m_v3Eye = a_vEye;
    m_pCamera->m_v3TargetPoint = a_vTarget;
    m_pCamera->m_fRoll = a_fRoll;
    m_bShown = true;
    pCameras->m_Holders.Set(m_rContest, true);
    if (pCameras->m_pCurrentCamera != m_pCamera)
        pCameras->RequestCamera(m_pCamera, 0.0f);
}

bool CKContestView::IsThere() const
{
    constexpr f32 k_fNear = 0.1f;
    const CKSrvCamera* pCameras = Pages().m_pSrvCamera;
    return pCameras && IsWithinDistance(pCameras->m_vEye, m_vEye, k_fNear) &&
           IsWithinDistance(pCameras->m_vTargetPoint, m_vTarget, k_fNear);
}

void CKContestView::ShowRunUp(const RunUp& a_rRunUp, const CKVector3& a_vRunner, f32 a_fShare, f32 a_fStep)
{
    const CKVector3 vEye = m_vEye + a_rRunUp.m_vDirection * a_fStep;
    const bool bFollows = DistanceVector3(vEye, a_rRunUp.m_vEye) < a_rRunUp.m_fFollows;
    const f32 lead = std::lerp(a_rRunUp.m_fLeadStart, a_rRunUp.m_fLeadLine, a_fShare);
    Show(bFollows ? vEye : m_vEye, a_vRunner + a_rRunUp.m_vDirection * lead + k_vWorldUp * a_rRunUp.m_fHeight,
         a_rRunUp.m_fRoll * (2.0f * a_fShare - 1.0f));
}

void CKContestView::ShowFight(std::span<const CKVector3> a_avPoints, f32 a_fSeconds)
{
    constexpr f32 k_fWide = 9.0f, k_fRoom = 2.5f; // metres that the level's view shows to either side, and around them
    constexpr f32 k_fNearest = 0.6f, k_fPerSecond = 1.5f;
    constexpr f32 k_fBeyond = 0.12f; // or the displays hide those behind
    if (!m_pCamera && Pages().m_pSrvCamera)
        m_pCamera = CastTo<CKCamera>(Pages().m_pSrvCamera->m_pCurrentCamera); // the level's, which stands still
    if (!m_pCamera)
        return;
    if (!m_Fight)
        m_Fight = {m_pCamera->m_v3Eye, m_pCamera->m_v3TargetPoint, m_pCamera->m_v3TargetPoint, 1.0f};
    CKVector3 vLow = a_avPoints.front(), vHigh = vLow;
    const auto include = [&](const CKVector3& v)
    {
        vLow = {std::min(vLow.x, v.x), 0, std::min(vLow.z, v.z)};
        vHigh = {std::max(vHigh.x, v.x), 0, std::max(vHigh.z, v.z)};
    };
    std::ranges::for_each(a_avPoints, include);
    if (const CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get())
        for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
            if (auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
                pEnemy && pEnemy->IsTargetable() &&
                DistanceXZ(pEnemy->m_vPosition, m_Fight->m_vWideTarget) < k_fWide + k_fRoom) // others wait elsewhere
                include(pEnemy->m_vPosition);
    const f32 reach = 0.5f * std::max(vHigh.x - vLow.x, vHigh.z - vLow.z) + k_fRoom;
    const f32 share = std::clamp(reach / k_fWide, k_fNearest, 1.0f), step = std::min(a_fSeconds * k_fPerSecond, 1.0f);
    CKVector3 vMiddle = (vLow + vHigh) * 0.5f + (m_Fight->m_vWideTarget - m_Fight->m_vWideEye) * k_fBeyond;
    vMiddle.y = m_Fight->m_vWideTarget.y;
    m_Fight->m_fShare += (share - m_Fight->m_fShare) * step;
    m_Fight->m_vMiddle += (vMiddle - m_Fight->m_vMiddle) * step;
    const f32 near = (1.0f - m_Fight->m_fShare) / (1.0f - k_fNearest);
    CKVector3 vTarget = m_Fight->m_vWideTarget + (m_Fight->m_vMiddle - m_Fight->m_vWideTarget) * near;
    const CKVector3 vBack = (m_Fight->m_vWideEye - m_Fight->m_vWideTarget) * m_Fight->m_fShare;
    CKVector3 vAt = -vBack;
    NormalizeVector3(vAt);
    f32 back = 0.0f;
    for (const CKVector3& vHero : a_avPoints.first(2)) // at once, however far he leaps
        back = std::max(back, FindStepBack({vHero.x, vTarget.y, vHero.z}, vTarget + vBack, vAt));
    vTarget -= GetLevelWay({}, vAt) * back;
    m_pCamera->m_Seen = {a_avPoints[0], a_avPoints[1]};
    Show(vTarget + vBack, vTarget);
}

void CKContestView::SetFieldOfView(f32 a_fDegrees)
{
    if (!m_pCamera || a_fDegrees <= 0.0f)
        return;
    if (m_fFieldOfView <= 0.0f)
        m_fFieldOfView = m_pCamera->m_Lens.m_fFieldOfView;
    m_pCamera->m_Lens.m_fFieldOfView = a_fDegrees;
}

void CKContestView::ResetFieldOfView()
{
    if (const f32 former = std::exchange(m_fFieldOfView, 0.0f); m_pCamera && former > 0.0f)
        m_pCamera->m_Lens.m_fFieldOfView = former;
}

void CKContestView::GiveBack()
{
    ResetFieldOfView();
    if (m_Fight && m_pCamera)
    {
        m_pCamera->m_v3Eye = m_Fight->m_vWideEye;
        m_pCamera->m_v3TargetPoint = m_Fight->m_vWideTarget;
        m_pCamera->m_Seen.reset();
    }
    m_Fight.reset();
    if (std::exchange(m_bShown, false) && Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->m_Holders.Set(m_rContest, false);
}

void CKSlowMotion::Begin(f32 a_fScale)
{
    m_bOn = true;
    Pages().m_pClock->m_fTimeScale = std::clamp(a_fScale, 0.0f, 1.0f);
}

void CKSlowMotion::End()
{
    if (std::exchange(m_bOn, false))
        Pages().m_pClock->m_fTimeScale = 1.0f;
}
