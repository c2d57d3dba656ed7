#include "script/cinematics/CKSekensorCinematicBloc.h"

#include "core/CKClass.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

static const CKClassDescriptor<CKSekensorCinematicBloc> s_Descriptor;

static CKSrvSekensor& Speech()
{
    return *Pages().m_pSrvSekensor;
}

void CKSekensorCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSekens);
}

void CKSekensorCinematicBloc::OnStart()
{
    m_bAccepted = false;
    if (m_pSekens)
        Ask();
    else
        Finish();
}

void CKSekensorCinematicBloc::OnUpdate(const CKTimer&)
{
    if (!m_bAccepted)
        Ask();
    else if (m_pSekens->IsIdle())
        Finish();
}

void CKSekensorCinematicBloc::Ask()
{
    Speech().RequestPlay(m_pSekens);
    m_bAccepted = !m_pSekens->IsIdle();
    if (!m_bAccepted && !CanEverSpeak())
        Finish();
}

// In the foreground. Whoever speaks in the background does so whenever he can, and nobody waits for him.
bool CKSekensorCinematicBloc::CanEverSpeak() const
{
    const bool bAllSaid = m_pSekens->HasFlag(CKSekens::k_Once) && m_pSekens->HasFlag(CKSekens::k_Played);
    return !bAllSaid && !m_pSekens->HasFlag(CKSekens::k_Background) && !m_pSekens->m_apElements.empty();
}

// The links come first: those whom they let speak wait for the end of the line, and would be told to wait longer.
void CKSekensorCinematicBloc::Stop()
{
    const bool bSpeaks = IsActive();
    Super::Stop();
    if (bSpeaks)
        Speech().StopAtEndOfLine(m_pSekens);
}

void CKSekensorCinematicBloc::OnEnd(End a_eEnd)
{
    if (a_eEnd == End::Aborted)
        Speech().Stop(m_pSekens);
}
