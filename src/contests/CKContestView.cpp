#include "contests/CKContestView.h"

#include "camera/CKCamera.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"

#include <algorithm>
#include <cmath>
#include <utility>

// It takes the picture back from whoever has had it meanwhile.
void CKContestView::Show(const CKVector3& a_vEye, const CKVector3& a_vTarget, f32 a_fRoll, bool a_bCut)
{
    m_vEye = a_vEye;
    m_vTarget = a_vTarget;
    m_fRoll = a_fRoll;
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
    KeepHeroesApart(true);
    if (pCameras->m_pCurrentCamera != m_pCamera)
        pCameras->RequestCamera(m_pCamera, m_fBlendTime);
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
    if (!std::exchange(m_bShown, false))
        return;
    if (Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->m_Holders.Set(m_rContest, false);
    KeepHeroesApart(false);
}

// Whoever gets out of the picture would run to the other one.
void CKContestView::KeepHeroesApart(bool a_bOn) const
{
    if (CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get())
        pHeroes->SetAutoFocusDisabled(m_rContest, a_bOn);
}

void CKSlowMotion::Begin(f32 a_fScale)
{
    constexpr f32 k_fFastest = 10.0f; // whatever a level says
    m_bOn = true;
    Pages().m_pClock->m_fTimeScale = std::clamp(a_fScale, 0.0f, k_fFastest);
}

void CKSlowMotion::End()
{
    if (std::exchange(m_bOn, false))
        Pages().m_pClock->m_fTimeScale = 1.0f;
}
