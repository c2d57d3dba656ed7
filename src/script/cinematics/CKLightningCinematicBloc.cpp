#include "script/cinematics/CKLightningCinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/CKSrvFx.h"
#include "world/CKSrvBeacon.h"

#include <utility>

static const CKClassDescriptor<CKLightningCinematicBloc> s_Descriptor;

void CKLightningCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_From, m_To, m_Looks, m_fRepeatTime);
}

void CKLightningCinematicBloc::OnStart()
{
    m_fRemaining = m_fRepeatTime;
    const auto from = Pages().m_pSrvBeacon->FindPlace(m_From);
    const auto to = Pages().m_pSrvBeacon->FindPlace(m_To);
    if (!from || !to)
        return Finish();
    m_Looks.m_vStart = from->m_vPosition;
    m_Looks.m_vEnd = to->m_vPosition;
    Strike();
}

void CKLightningCinematicBloc::OnUpdate(const CKTimer& a_rTimer)
{
    const bool bOver = m_pBolt->IsIdle();
    if (!HasFlag(k_Repeats))
    {
        if (bOver)
            Finish();
        return;
    }
    if (!(m_fRemaining > 0.0f))
        return Finish();
    m_fRemaining -= a_rTimer.FrameTime();
    if (bOver)
        Strike();
}

void CKLightningCinematicBloc::Strike()
{
    if (m_pBolt)
        m_pBolt->Release(this);
    m_Looks.m_ui8Mode = CKLightningObjectFxData::k_RandomPhase | CKLightningObjectFxData::k_BetweenPoints;
    m_pBolt = Pages().m_pSrvFx->Take<CKLightningObjectNodeFx>(&m_Looks, this);
    if (!m_pBolt)
        Finish();
}

void CKLightningCinematicBloc::OnEnd(End a_eEnd)
{
    CKLightningObjectNodeFx* pBolt = std::exchange(m_pBolt, nullptr);
    if (pBolt && a_eEnd == End::Aborted)
        pBolt->Release(this); // it ends by itself
    else if (pBolt)
        pBolt->ReleaseAndStop(this);
}
