#include "script/cinematics/CKManageCameraCinematicBloc.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CNode.h"
#include "script/cinematics/CKCinematicScene.h"

static const CKClassDescriptor<CKManageCameraCinematicBloc> s_Descriptor;

void CKManageCameraCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pCamera, m_fCameraBlendTime, m_bLinearBlend, m_pTarget, m_fDuration);
}

void CKManageCameraCinematicBloc::OnStart()
{
    m_bTaken = false;
    if (IsActorMissing())
        Finish();
}

void CKManageCameraCinematicBloc::OnUpdate(const CKTimer& a_rTimer)
{
    if (IsActorMissing())
        return Finish();
    if (!m_bTaken)
        return TakeView();
    m_fTimeLeft -= a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime];
    if ((HasFlag(k_EndsWithTime) && !(m_fTimeLeft >= 0.0f)) || (HasFlag(k_EndsWithTrack) && IsTrackOver()))
        Finish();
}

void CKManageCameraCinematicBloc::TakeView()
{
    m_bTaken = true;
    m_fTimeLeft = m_fDuration;
    CKSrvCamera& rView = *Pages().m_pSrvCamera;
    if (m_pCamera)
    {
        m_pCamera->RestartTrack();
        rView.m_Holders.Set(*m_pScene, true); // or it would choose another one in the next frame
        if (m_pCamera != rView.m_pCurrentCamera)
        {
            rView.RequestCamera(m_pCamera, m_fCameraBlendTime);
            if (!(rView.m_ui32Flags & CKSrvCamera::k_SwitchLocked))
                rView.m_bPendingBlendLinear = m_bLinearBlend;
        }
    }
    if (CNode* pTarget = m_pActor ? GetActorNode() : m_pTarget)
        rView.SwitchCamera(pTarget, 0.0f, false);
}

void CKManageCameraCinematicBloc::OnEnd(End a_eEnd)
{
    if (a_eEnd == End::Aborted && m_pCamera)
        m_pCamera->RestartTrack();
}

// A camera that has lost the view stands still, and would never arrive.
bool CKManageCameraCinematicBloc::IsTrackOver() const
{
    return m_pCamera && (m_pCamera->IsTrackFinished() || m_pCamera != Pages().m_pSrvCamera->m_pCurrentCamera);
}
