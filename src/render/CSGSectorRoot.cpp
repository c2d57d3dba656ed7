#include "render/CSGSectorRoot.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CSGSectorRoot> s_Descriptor;

void CSGSectorRoot::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_i32SectorNumber, m_pSectorRef);
}
