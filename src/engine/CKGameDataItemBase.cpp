#include "engine/CKGameDataItemBase.h"

#include "core/CKBodyIo.h"
#include "engine/CKGameState.h"

void CKGameDataItemBase::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_pOwner);
}

void CKGameDataItemBase::ResetData()
{
    Super::ResetData();
    m_pOwner = nullptr;
}

// Items and states ask an item whether they are active: as owners they could close a ring.
void CKGameDataItemBase::CheckLinks()
{
    if (CastTo<CKGameDataItemBase>(m_pOwner) || CastTo<CKGameState>(m_pOwner))
        m_pOwner = nullptr;
}
