#include "core/CKGameDataBase.h"

#include "core/CKBodyIo.h"

void CKGameDataBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    const bool bLevel = a_rIo.IsIn(CKLoadContext::Level);
    if (a_rIo.IsIn(CKLoadContext::Game) || (bLevel && !IsResident()))
    {
        a_rIo.Fields(m_sName, m_ui32Flags);
        TransferData(a_rIo);
    }
    if (bLevel)
        TransferLevelData(a_rIo);
}

void CKGameDataBase::Unload()
{
    ReleaseLevelData();
    if (!IsResident())
        ResetData();
}
