#include "core/CKGameDataItemBase.h"

#include "core/CKBodyIo.h"

void CKGameDataItemBase::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_pOwner);
}
