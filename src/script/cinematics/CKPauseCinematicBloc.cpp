#include "script/cinematics/CKPauseCinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"

static const CKClassDescriptor<CKPauseCinematicBloc> s_Descriptor;

void CKPauseCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fDuration);
}

void CKPauseCinematicBloc::OnUpdate(const CKTimer& a_rTimer)
{
    if (!(m_fRemaining > 0.0f))
        return Finish();
    m_fRemaining -= a_rTimer.FrameTime();
}
