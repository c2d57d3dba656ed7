#include "engine/CKGameDataBase.h"

#include "core/CKBodyIo.h"

void CKGameDataBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    const bool bLevel = a_rIo.IsIn(CKLoadContext::Level);
    if (a_rIo.IsIn(CKLoadContext::Game) || (bLevel && !IsResident()))
    {
        if (a_rIo.IsReading())
            ResetData();
        a_rIo.Fields(m_sName, m_ui32Flags);
        if (a_rIo.IsReading() && bLevel)
            m_ui32Flags &= ~k_Resident; // data from a level's file go with the level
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
