#include "render/CKBoxVolumeBase.h"

#include "core/CKClass.h"

void CKBoxVolumeBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_vHalfExtents);
}
