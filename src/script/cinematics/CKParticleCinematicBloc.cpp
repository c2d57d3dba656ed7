#include "script/cinematics/CKParticleCinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/nodes/CParticlesNodeFx.h"

static const CKClassDescriptor<CKParticleCinematicBloc> s_Descriptor;

void CKParticleCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apParticles);
    a_rIo.Fields(m_fDuration);
    if (a_rIo.IsReading())
        std::erase(m_apParticles, nullptr);
}

void CKParticleCinematicBloc::OnStart()
{
    m_fRemaining = m_fDuration;
    for (CParticlesNodeFx* pParticles : m_apParticles)
    {
        pParticles->SetFlags(CParticlesNodeFx::k_UpdateUnseen, true); // the camera may come later
        if (HasFlag(k_Burst))
            pParticles->StartBurst();
        else
            pParticles->SetEmitting(true);
    }
    if (m_apParticles.empty() || HasFlag(k_Burst | k_StaysOn))
        Finish();
}

void CKParticleCinematicBloc::OnUpdate(const CKTimer& a_rTimer)
{
    if (!HasFlag(k_Timed))
        return;
    if (!(m_fRemaining >= 0.0f))
        Stop();
    m_fRemaining -= a_rTimer.FrameTime();
}

void CKParticleCinematicBloc::OnEnd(End a_eEnd)
{
    if (a_eEnd == End::Finished)
        return;
    for (CParticlesNodeFx* pParticles : m_apParticles)
        pParticles->SetEmitting(false);
}
