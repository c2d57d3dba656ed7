#include "enemies/CKGrpPoolSquad.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "enemies/CKQ4EnemyCpnt.h"

static const CKClassDescriptor<CKGrpPoolSquad> s_Descriptor;

void CKGrpPoolSquad::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (IsSaveContext(a_rIo.GetContext()))
        return;
    a_rIo.Counted<u32>(m_apTuningComponents);
    a_rIo.Fields(m_ui8PoolFlag);
}
