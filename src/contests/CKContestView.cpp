#include "contests/CKContestView.h"

#include "camera/CKCamera.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "core/CKYellowPages.h"

#include <algorithm>
#include <utility>

// It takes the picture back from whoever has had it meanwhile.
void CKContestView::Show(const CKVector3& a_vEye, const CKVector3& a_vTarget)
{
    CKSrvCamera* pCameras = Pages().m_pSrvCamera;
    if (!m_pCamera || !pCameras)
        return;
    m_pCamera->m_v3Eye = a_vEye;
    m_pCamera->m_v3TargetPoint = a_vTarget;
    m_bShown = true;
    pCameras->m_Holders.Set(m_rContest, true);
    if (pCameras->m_pCurrentCamera != m_pCamera)
        pCameras->RequestCamera(m_pCamera, 0.0f);
}

void CKContestView::GiveBack()
{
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
