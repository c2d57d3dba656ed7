#include "script/cinematics/CKStartEventCinematicBloc.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKStartEventCinematicBloc> s_Descriptor;

void CKStartEventCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Events);
}

void CKStartEventCinematicBloc::OnUpdate(const CKTimer&)
{
    m_Events.Send(this);
    Finish();
}
